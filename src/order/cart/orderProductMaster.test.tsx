import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';
import type { OrderItem } from '#/order/lines/OrderItem';
import { withSampleCompany } from '#standin/jest/host';
import { useOrderItemProductMasterRefresh } from './useOrderItemProductMasterRefresh';

const company = withSampleCompany();
const item = (productId: string, productNo: string, quantity = 1): OrderItem => ({
  id: productId,
  productId,
  productNo,
  productName: 'Old',
  quantity,
  price: 1,
  priceText: '',
  discount: 0,
  amount: 1,
});

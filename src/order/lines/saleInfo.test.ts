/*
 * Checks how a price, a discount and the promotion mark come out of a product, a server record, an
 * existing line and the order's context. The fixtures `product` and `line` are shared by the
 * tests, which spread them into copies instead of changing them. Their prices differ, 25 and 30,
 * so a result shows which of the two it was taken from. The last tests cover the helpers that fill
 * a product from a line and pick the most frequent value.
 */
import {
  orderItemsHaveSameProduct,
  orderItemToProduct,
  productWithFallbackOrderItem,
  rowToProduct,
} from './cartProduct';
import { frequentValue } from './frequentValue';
import type { OrderItem } from './OrderItem';
import {
  cartPriceCompareResult,
  networkProductToSaleInfo,
  orderItemSaleDiscountPercent,
  saleInfoForOrderItem,
} from './saleInfo';

/**
 * The padded supplier " 0 " reads as no supplier, which leaves room for the one of an order line
 * in a later test.
 */
const product = rowToProduct({
  id: 7,
  product_no: 'P7',
  sale_price: '25',
  is_promotion: '0',
  supplier_id: ' 0 ',
});
const line: OrderItem = {
  id: '1',
  productId: '7',
  priceText: '',
  price: 30,
  discount: 0,
  quantity: 1,
  amount: 30,
};

test('a sales order sells only at the price that the server gives for it', () => {
  const record = { sale_price: 50, price: 50 };
  // The record has `sale_price` and `price`, but a sales order looks at `edml_sale_price` alone,
  // so 50 is not used.
  expect(() => networkProductToSaleInfo(product, record, { orderType: 'sales-order' }, null)).toThrow();
  // A context without an order type is treated as a sales order, and a price that is no number
  // counts as missing.
  expect(() => networkProductToSaleInfo(product, { edml_sale_price: 'abc' }, {}, null)).toThrow();
  expect(networkProductToSaleInfo(product, record, { orderType: 'pre-order' }, null).price).toBe(50);
});

test('the price editor offers earlier prices and those of the client types', () => {
  // The null entry is dropped but still counts as a position, hence the key "3-1" for the entry
  // after it.
  const record = {
    edml_sale_price: '12',
    price_extend: [null, { client_type: '3', price: '9' }],
    client_type_price: '0',
    compare_result: '1',
  };
  const info = networkProductToSaleInfo(
    product,
    record,
    { orderType: 'sales-order', clientTypeId: 3, clientDiscount: 10 },
    {
      last_sale_price: { edml_price: '11', fdml_price: '11.00', currency_symbol: '€' },
    },
  );
  expect(info).toMatchObject({ price: 12, discountPercent: 10, clientTypePrice: 0, compareResult: '1' });
  expect(info.priceOptions).toMatchObject([{ key: '3-1', price: 9, original: true }]);
  // The server sent no last client price, yet its option is there with price 0 and an empty text.
  expect(info.recentPriceOptions).toMatchObject([
    { key: 'last_client_price', price: 0, displayPriceText: '' },
    { key: 'last_sale_price', price: 11, displayPriceText: '11.00', currencySymbol: '€' },
  ]);
});

test('a return is never worth its promotion, so the customer’s discount applies', () => {
  const record = { edml_sale_price: 5, is_promotion: '1' };
  const info = { promotion_price: { price: 4 } };
  const context = { clientDiscount: 10 };
  const returned = networkProductToSaleInfo(product, record, { ...context, orderType: 'return-order' }, info);
  expect(returned).toMatchObject({ isPromotion: false, discountPercent: 10 });
  // The two fixed options remain and only the promotion price is filtered out.
  expect(returned.recentPriceOptions).toHaveLength(2);
  const ordered = networkProductToSaleInfo(product, record, { ...context, orderType: 'pre-order' }, info);
  expect(ordered).toMatchObject({ isPromotion: true, discountPercent: 0 });
  expect(ordered.recentPriceOptions).toHaveLength(3);
});

test('an existing line keeps what it was sold at', () => {
  expect(saleInfoForOrderItem(product, line, {}).price).toBe(30);
  // A line price of 0 counts as none, so the product's 25 is taken.
  expect(saleInfoForOrderItem(product, { ...line, price: 0 }, {}).price).toBe(25);
  expect(orderItemSaleDiscountPercent(line, { orderType: 'sales-order', clientDiscount: 10 })).toBe(0);
  expect(orderItemSaleDiscountPercent(line, { orderType: 'pre-order', clientDiscount: 10 })).toBe(10);
  // A discount of 0 that was typed by hand stays 0 instead of giving way to the customer's 10.
  const typed = { ...line, discountManuallyChanged: true };
  expect(orderItemSaleDiscountPercent(typed, { orderType: 'pre-order', clientDiscount: 10 })).toBe(0);
  expect(
    orderItemSaleDiscountPercent(
      { ...line, is_promotion: '1' },
      { orderType: 'pre-order', clientDiscount: 10 },
    ),
  ).toBe(0);
  expect([
    cartPriceCompareResult(10, 10),
    cartPriceCompareResult(10, undefined),
    cartPriceCompareResult(12, 10),
    cartPriceCompareResult(8, 10),
  ]).toEqual(['', undefined, '1', '2']);
});

test('a product takes what it lacks from the order line', () => {
  expect(product.supplierId).toBeUndefined();
  const supplied = { ...line, supplierId: '9', currencyId: '2' };
  expect(productWithFallbackOrderItem(product, supplied)).toMatchObject({
    supplierId: '9',
    supplierCurrencyId: '2',
    price: 25,
  });
  const ownSupplier = { ...product, supplierId: '4' };
  expect(productWithFallbackOrderItem(ownSupplier, supplied).supplierId).toBe('4');
  // With the third argument the line's supplier wins over the product's own.
  expect(productWithFallbackOrderItem(ownSupplier, supplied, true).supplierId).toBe('9');
  expect(orderItemToProduct({ ...line, productId: '', productNo: 'N' })).toMatchObject({
    id: 'N',
    productName: 'N',
  });
  // Two empty ids and numbers are no match, or all lines without a product would be taken for one.
  expect(
    orderItemsHaveSameProduct(
      { ...line, productId: '', productNo: '' },
      { ...line, productId: '', productNo: '' },
    ),
  ).toBe(false);
});

test('among equally frequent values the caller chooses', () => {
  expect(frequentValue([10, 12, 12, 10], Math.max)).toBe(12);
  expect(frequentValue([10, 12, 12, 10], Math.min)).toBe(10);
  // 10 occurs twice and 12 once, so the chooser has no say, although `Math.max` would prefer 12.
  expect(frequentValue([10, 10, 12], Math.max)).toBe(10);
  expect(frequentValue([], Math.max)).toBeUndefined();
});

import type { ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ProductListItem } from '#/products/productTypes';
import { Button } from '#/ui/Button';
import { useTranslate } from '#/ui/language/useTranslate';
import type { OrderProductCart } from './OrderProductCart';
import type { CartFocusTarget } from './OrderProductEntryFlow';
import type { ProductSaleHistoryContext, SaleHistoryRecord } from './saleHistory';

export interface OrderBarcodeScannerProps {
  cart: OrderProductCart;
  /** The cart's view stands above this folder. */
  CartView: ComponentType<ScannedCartProps>;
  /** Stock-in orders: whose products are scanned. */
  supplierId?: string;
  getProductSelectionBlockedMessage?(product: ProductListItem): Promise<string | undefined>;
  /** The camera stays off while the cart takes the order's lines. */
  preparing?: boolean;
  cartFocusTarget?: CartFocusTarget;
  historyContext: ProductSaleHistoryContext;
  onClose(): void;
  /** False keeps the cart open. */
  onCartClose(): boolean;
  onProductAddedFocusTarget(target: Omit<CartFocusTarget, 'requestKey'>): void;
  onSaleHistoryItemPress?(record: SaleHistoryRecord, productId?: string): void;
}

export interface ScannedCartProps {
  cart: OrderProductCart;
  focusTarget?: CartFocusTarget;
  historyContext: ProductSaleHistoryContext;
  onProductNamePress(): void;
  onSaleHistoryItemPress?(record: SaleHistoryRecord, productId?: string): void;
}

export function OrderBarcodeScanner({ onClose }: OrderBarcodeScannerProps) {
  const translate = useTranslate();
  return (
    <View style={styles.page}>
      <Button text={translate('back')} onPress={onClose} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, zIndex: 50, padding: 40, backgroundColor: '#000000' },
});

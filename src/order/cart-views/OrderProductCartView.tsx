import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderProductCart } from '#/order/cart/OrderProductCart';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import type { ProductSaleHistoryContext, SaleHistoryRecord } from '#/order/cart/saleHistory';
import type { ProductConfig } from '#/order/lines/productConfig';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { CartProductBar } from './CartProductBar';
import { CartProductSection } from './CartProductSection';
import { fixedConfigFlag, resolvePriceCompareDirection } from './cartLayout';
import { useCartProductFit } from './useCartProductFit';

export interface OrderProductCartViewProps {
  cart: OrderProductCart;
  displayConfig: ProductConfig;
  priceDisplay: ProductPriceDisplayConfig;
  historyContext: ProductSaleHistoryContext;
  /** False while something else covers the cart. */
  historyEnabled?: boolean;
  focusTarget?: CartFocusTarget;
  contentBottomInset?: number;
  onProductNamePress: () => void;
  onBeforeWarehouseChange?: () => void;
  onSaleHistoryItemPress?: (record: SaleHistoryRecord, productId: string) => void;
  testID?: string;
}

/** The product that is being entered into the order. */
export function OrderProductCartView({
  cart,
  displayConfig,
  priceDisplay,
  focusTarget,
  contentBottomInset,
  onProductNamePress,
  onBeforeWarehouseChange,
  testID = 'order-product-cart',
}: OrderProductCartViewProps) {
  const t = useTranslate();
  const { activeProduct: active, orderType } = cart;
  const isOn = useAppFixedConfig().boolValueForNestedKeyPath;
  const isPacked =
    orderType !== 'stock-in-order' &&
    displayConfig.colorEnabled &&
    displayConfig.sizeEnabled &&
    fixedConfigFlag(isOn, 'product_fit');
  const fit = useCartProductFit(isPacked ? active?.product.id : undefined);
  useStockAdjustmentNotice(cart);

  return (
    <View testID={testID} style={styles.cart}>
      {active && (
        <CartProductBar
          product={active.product}
          priceText={String(active.saleInfo.price)}
          priceVisible={priceDisplay.visible}
          priceCompareDirection={resolvePriceCompareDirection(
            active.saleInfo.price,
            active.saleInfo.clientTypePrice,
          )}
          discountPercent={active.saleInfo.discountPercent}
          discountDecimalPlaces={priceDisplay.priceLength}
          discountVisible={true}
          saleHistoryAvailable={false}
          onToggleSaleHistory={() => {}}
          onProductNamePress={onProductNamePress}
          onPricePress={() => {}}
          onDiscountPress={() => {}}
        />
      )}
      {!active && <Text style={styles.empty}>{t('no_data')}</Text>}
      {active && fit.isReady && (
        <CartProductSection
          key={active.product.id}
          live={cart.live}
          product={active.product}
          displayConfig={displayConfig}
          productFit={fit.productFit}
          focusTarget={focusTarget}
          contentBottomInset={contentBottomInset}
          onBeforeWarehouseChange={onBeforeWarehouseChange}
          onOpenColorSizePicker={() => {}}
          onOpenCartonSpecification={() => {}}
        />
      )}
    </View>
  );
}

/** Told once, by whichever cart is on screen. */
function useStockAdjustmentNotice({
  stockAdjustmentNotice,
  clearStockAdjustmentNotice,
}: OrderProductCart): void {
  const t = useTranslate();
  useEffect(() => {
    if (!stockAdjustmentNotice) return;
    const message = stockAdjustmentNotice.isManySizeInfo
      ? 'auto_fill_size_storage'
      : 'automatically_adjusted_to_maximum_stock';
    useAppStore.getState().actions.showToast({ message: t(message), duration: 2000 });
    clearStockAdjustmentNotice();
  }, [stockAdjustmentNotice, clearStockAdjustmentNotice, t]);
}

const styles = StyleSheet.create({
  cart: { flex: 1, backgroundColor: normalColors.white },
  empty: { marginTop: 80, fontSize: 16, textAlign: 'center', color: normalColors.grayText },
});

/*
 * Draws the cart view for a scanned product, with display settings derived from the cart's order
 * type, the app's configuration and the history context.
 */
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ScannedCartProps } from '#/order/cart/OrderBarcodeScanner';
import { OrderProductCartView } from './OrderProductCartView';
import { selectionSheetSettings } from './selectionSheetSettings';

/** The cart as it shows under the scanner's frame. */
export function ScannedProductCart(props: ScannedCartProps) {
  const { cart, historyContext } = props;
  const settings = selectionSheetSettings(cart.orderType, useAppFixedConfig(), historyContext);
  // The props named after the spread win over any of the same name in it.
  return (
    <OrderProductCartView
      {...props}
      testID="order-barcode-cart"
      contentBottomInset={0}
      displayConfig={settings.productConfig}
      priceDisplay={settings.priceDisplay}
    />
  );
}

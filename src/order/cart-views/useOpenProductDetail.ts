/*
 * Hands a product's id and number to a native page over the app bridge; a rejected call ends here
 * as a warning and a toast, so callers have nothing to await.
 */
import { useAppBridge } from '#/bridge/useAppBridge';
import type { CartProduct } from '#/order/lines/cartProduct';
import { showToast } from '#/store/showToast';

/** The host's page of a product. */
export function useOpenProductDetail(): (product: CartProduct) => void {
  const { openNativePage } = useAppBridge();
  return ({ id, productNo }) => {
    openNativePage('NativeSaleOrderDetail', 'toProductDeAction', { productId: id, productNo }).catch(
      error => {
        console.warn('[OrderProductCartView] open native product detail failed:', error);
        showToast(t('request_failed'));
      },
    );
  };
}

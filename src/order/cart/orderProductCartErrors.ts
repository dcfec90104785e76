/** How operations of the cart fail: who calls them compares the message, or the type. */

/** A scanned product has no rows, or no stock where stock is a limit. */
export const ORDER_BARCODE_OUT_OF_STOCK_ERROR = 'ORDER_BARCODE_OUT_OF_STOCK';
/** The product has no row of the scanned colour and size. */
export const ORDER_BARCODE_SKU_MISMATCH_ERROR = 'ORDER_BARCODE_SKU_MISMATCH';
/** Whoever asked no longer wants it: nobody is told. */
export const ORDER_PRODUCT_CART_REQUEST_CANCELLED = 'ORDER_PRODUCT_CART_REQUEST_CANCELLED';

/** The order or the user's warehouses changed while the cart was reading for it: what it read is void. */
export class OrderProductCartQueryInvalidatedError extends Error {
  constructor() {
    super(t('Data error'));
    this.name = 'OrderProductCartQueryInvalidatedError';
  }
}

export function throwIfCancelled(signal: AbortSignal | undefined): void {
  if (signal?.aborted) throw new Error(ORDER_PRODUCT_CART_REQUEST_CANCELLED);
}

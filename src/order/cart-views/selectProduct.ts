import { copyNewRecord } from '#/data/copyNewRecord';
import type { LiveCart, OrderProductCart } from '#/order/cart/OrderProductCart';
import type { ProductListItem } from '#/products/productTypes';
import { showToast } from '#/store/showToast';

/** How a product gets from the list into the cart. */
export interface ProductSelection {
  live: LiveCart;
  /** Ends with the sheet; what comes later is dropped without a word. */
  signal: AbortSignal | undefined;
  /** Brings the order's lines of the product into the cart. */
  onBeforeCartOpen(productId: string, signal?: AbortSignal, productNo?: string): Promise<void>;
  /** Why a product may not be added, if so. */
  getProductSelectionBlockedMessage?(product: Pick<ProductListItem, 'id'>): Promise<string | undefined>;
}

/** True when the cart didn't have it yet. */
export async function addPressedProduct(
  { live, signal, onBeforeCartOpen }: ProductSelection,
  item: ProductListItem,
): Promise<boolean> {
  await onBeforeCartOpen(item.id, signal, item.productNo);
  // What was drawn before is another session's cart.
  const cart = live.latest();
  const isNew = !holdsProduct(cart, item.id);
  const warehouseId = cart.multiWarehouseEnabled && warehouseToOpen(cart, item.id);
  const product = await cart.addProductById(item.id, item, {
    quantity: 0,
    refreshNetwork: true,
    signal,
    ...(warehouseId && { warehouseId }),
  });
  if (!product) throw new Error(t('data_acquisition_failed_please_check_the_network'));
  return isNew;
}

/** The product that was just created on the host's page; undefined when the cart can't find it or may not have it. */
export async function addCreatedProduct(
  { live, signal, onBeforeCartOpen, getProductSelectionBlockedMessage }: ProductSelection,
  productId: string,
): Promise<boolean | undefined> {
  await copyNewRecord('product', productId);
  // Not before: the phone may not have known whose product it is.
  const message = await askTwice(() => getProductSelectionBlockedMessage?.({ id: productId }), signal);
  if (message) {
    if (!signal?.aborted) showToast(message);
    return undefined;
  }
  await onBeforeCartOpen(productId, signal);
  const isNew = !holdsProduct(live.latest(), productId);
  const add = () => {
    const { addProductById, multiWarehouseEnabled, defaultWarehouseId } = live.latest();
    return addProductById(productId, undefined, {
      quantity: 0,
      refreshNetwork: true,
      signal,
      ...(multiWarehouseEnabled && defaultWarehouseId && { warehouseId: defaultWarehouseId }),
    });
  };
  try {
    const product = await askTwice(add, signal);
    return product ? isNew : undefined;
  } catch (error) {
    if (isOutdated(error) && holdsProduct(live.latest(), productId)) return isNew;
    throw error;
  }
}

/** The host loads the configuration anew with a created product, and what the cart read meanwhile is void. */
async function askTwice<Answer>(ask: () => Promise<Answer> | undefined, signal: AbortSignal | undefined) {
  try {
    return await ask();
  } catch (error) {
    if (!isOutdated(error) || signal?.aborted) throw error;
    // The cart has to draw with it first.
    await new Promise(resolve => setTimeout(resolve, 0));
    return ask();
  }
}

function isOutdated(error: unknown): boolean {
  return error instanceof Error && error.message === t('Data error');
}

function holdsProduct({ selectedProducts }: OrderProductCart, productId: string): boolean {
  return selectedProducts.some(({ product }) => product.id === productId);
}

/** Where the order has the product already, else the default one. */
export function warehouseToOpen(
  cart: Pick<
    OrderProductCart,
    | 'selectedLines'
    | 'getProductWarehousesWithQuantity'
    | 'editingSalesOrder'
    | 'warehouses'
    | 'defaultWarehouseId'
  >,
  productId: string,
): string {
  const ofLines = cart.selectedLines
    .filter(line => line.productId === productId && line.quantity !== 0)
    .map(({ warehouseId }) => warehouseId);
  const used = ofLines.length > 0 ? ofLines : cart.getProductWarehousesWithQuantity(productId);
  if (cart.editingSalesOrder && used[0]) return used[0];
  const listed = cart.warehouses.length > 1 ? cart.warehouses.find(({ id }) => used.includes(id)) : undefined;
  return listed?.id ?? cart.defaultWarehouseId;
}

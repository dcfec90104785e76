import type { CartProduct } from '#/order/lines/cartProduct';
import type { SkuKey } from '#/order/lines/skuKeys';
import { fallbackSkuRows } from '#/order/lines/skuRows';
import {
  bindProductOptionsToProduct,
  createProductOption,
  type Synchronise,
} from '#/products/colorSizeCommands';
import type { ProductOptionChanges } from '#/products/productTypes';
import {
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getProductSkuRows,
  markCartChanged,
  skuRowWarehouse,
} from './cartState';
import type { OrderProductCart } from './OrderProductCart';
import type { ProductCartDataLoader } from './ProductCartDataLoader';
import { withoutSkuKeys } from './productCartReset';
import { applyCartProductOptionChanges, isOfRemovedOption } from './productOptionRows';

export type OnProductOptionsChanged = (product: CartProduct, changes: ProductOptionChanges) => void;

/** Colours and sizes that a product gains or loses while it is in the cart. */
export function createProductCartOptions(
  store: CartStore,
  loader: Pick<ProductCartDataLoader, 'getProductLockVersion'>,
  syncDataWithServer: Synchronise,
  onProductOptionsChanged: OnProductOptionsChanged,
): Pick<OrderProductCart, 'applyProductOptionChanges' | 'createAndAddProductOption'> {
  async function applyProductOptionChanges(productId: string, changes: ProductOptionChanges): Promise<void> {
    const product = store.read().selectedProductById[productId];
    if (!product) return;
    store.change({ activeProductId: productId });
    const lockVersion = await loader.getProductLockVersion(productId);
    await bindProductOptionsToProduct({ productId, lockVersion, changes, syncDataWithServer });
    // The cart may have been emptied meanwhile; the order's lines still have to follow.
    store.change(state => (state.selectedProductById[productId] ? withOptions(state, product, changes) : {}));
    onProductOptionsChanged(product, changes);
  }

  return {
    applyProductOptionChanges,
    async createAndAddProductOption(productId, draft) {
      const { id, name, code } = await createProductOption(draft, syncDataWithServer);
      const option = { id, name, ...(code && { code }) };
      await applyProductOptionChanges(productId, {
        colors: draft.kind === 'color' ? [option] : [],
        sizes: draft.kind === 'size' ? [option] : [],
        removeColorIds: [],
        removeSizeIds: [],
      });
    },
  };
}

function withOptions(state: CartState, product: CartProduct, changes: ProductOptionChanges): CartChange {
  const productId = product.id;
  const warehouse = skuRowWarehouse(state, state.selectedWarehouseId);
  const known = getProductSkuRows(state, productId);
  const rows = known.length > 0 ? known : fallbackSkuRows(product, warehouse);
  const quantities = getProductSkuQuantities(state, productId);
  const keptKeys = new Set<SkuKey>(
    rows
      .filter(
        ({ key, orderItemKey, cartonSplit }) =>
          state.settings.pricesBySku && (orderItemKey || cartonSplit || (quantities[key] ?? 0) !== 0),
      )
      .map(({ key }) => key),
  );
  const next = (before: typeof rows) =>
    applyCartProductOptionChanges(productId, before, changes, warehouse, keptKeys);

  const removedKeys = rows.filter(row => isOfRemovedOption(row, changes)).map(({ key }) => key);
  const visibleKeys = state.orderItemSkuKeysByProductId[productId];
  return {
    ...(removedKeys.length > 0 && {
      ...markCartChanged(state),
      quantities: withoutSkuKeys(state.quantities, productId, removedKeys),
      selectedSkuPricesByProductId: withoutSkuKeys(
        state.selectedSkuPricesByProductId,
        productId,
        removedKeys,
      ),
      selectedSkuDiscountsByProductId: withoutSkuKeys(
        state.selectedSkuDiscountsByProductId,
        productId,
        removedKeys,
      ),
      serverLineIdBySkuKeyByProductId: withoutSkuKeys(
        state.serverLineIdBySkuKeyByProductId,
        productId,
        removedKeys,
      ),
    }),
    rows: { ...state.rows, [productId]: next(rows) },
    ...(visibleKeys && {
      orderItemSkuKeysByProductId: {
        ...state.orderItemSkuKeysByProductId,
        [productId]: next(rows.filter(({ key }) => visibleKeys.includes(key))).map(({ key }) => key),
      },
    }),
  };
}

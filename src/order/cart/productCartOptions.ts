/*
 * Brings a change of a product's colours or sizes to the server first and then into the cart. The
 * changes are compared with what the local database lists, only the difference is sent, and after
 * that the state is rebuilt in one store change. A failed binding that isn't found done afterwards
 * ends the command before rows or quantities are touched. Creating an option runs through the same
 * path once the server has given it an id.
 */
import type { CartProduct } from '#/order/lines/cartProduct';
import type { SqlRunner } from '#/order/lines/currencies';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuRow } from '#/order/lines/skuRow';
import { fallbackSkuRows } from '#/order/lines/skuRows';
import {
  bindProductOptionsToProduct,
  createProductOption,
  type Synchronise,
} from '#/products/colorSizeCommands';
import { queryProductBoundColorSizeIds } from '#/products/colorSizeQueries';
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

/**
 * Gets the product as it was read before the request, and the changes as they were asked for, not
 * just the part that was missing.
 */
export type OnProductOptionsChanged = (product: CartProduct, changes: ProductOptionChanges) => void;

/** Colours and sizes that a product gains or loses while it is in the cart. */
export function createProductCartOptions(
  store: CartStore,
  loader: Pick<ProductCartDataLoader, 'getProductLockVersion'>,
  host: {
    executeSql: SqlRunner;
    syncDataWithServer: Synchronise;
    onProductOptionsChanged: OnProductOptionsChanged;
  },
): Pick<OrderProductCart, 'applyProductOptionChanges' | 'createAndAddProductOption'> {
  /** The part of the changes that the product doesn't have yet, as far as the phone knows. */
  async function missingChanges(productId: string, changes: ProductOptionChanges) {
    const [colorIds, sizeIds] = await Promise.all([
      queryProductBoundColorSizeIds(host.executeSql, productId, 'color'),
      queryProductBoundColorSizeIds(host.executeSql, productId, 'size'),
    ]);
    // With colours 1 and 2 bound, a wish to add 2 and 3 and to remove 1 and 4 leaves: add 3,
    // remove 1.
    const missing: ProductOptionChanges = {
      colors: changes.colors.filter(({ id }) => !colorIds.includes(id)),
      sizes: changes.sizes.filter(({ id }) => !sizeIds.includes(id)),
      removeColorIds: changes.removeColorIds.filter(id => colorIds.includes(id)),
      removeSizeIds: changes.removeSizeIds.filter(id => sizeIds.includes(id)),
    };
    // Undefined means that nothing is left to do; bindOptions relies on it both before the request
    // and after a failure.
    return Object.values(missing).some(({ length }) => length > 0) ? missing : undefined;
  }

  async function bindOptions(productId: string, changes: ProductOptionChanges): Promise<void> {
    const missing = await missingChanges(productId, changes);
    if (!missing) return;
    try {
      // The lock version is fetched inside the try, so a failure there is also checked against the
      // local database.
      await bindProductOptionsToProduct({
        productId,
        lockVersion: await loader.getProductLockVersion(productId),
        changes: missing,
        syncDataWithServer: host.syncDataWithServer,
      });
    } catch (error) {
      // The phone knows by now what the server has: it may have done it, and only the answer was lost.
      const isDone = await missingChanges(productId, changes).then(
        left => left === undefined,
        () => false,
      );
      // When the second look fails itself, the binding counts as not done and the first error is
      // the one thrown.
      if (!isDone) throw error;
    }
  }

  async function applyProductOptionChanges(productId: string, changes: ProductOptionChanges): Promise<void> {
    // Held from here on, because the product may be gone from the state when the server has
    // answered.
    const product = store.read().selectedProductById[productId];
    if (!product) return;
    store.change({ activeProductId: productId });
    await bindOptions(productId, changes);
    // The cart may have been emptied meanwhile; the order's lines still have to follow.
    store.change(state => (state.selectedProductById[productId] ? withOptions(state, product, changes) : {}));
    host.onProductOptionsChanged(product, changes);
  }

  return {
    applyProductOptionChanges,
    async createAndAddProductOption(productId, draft) {
      const { id, name, code } = await createProductOption(draft, host.syncDataWithServer);
      // An empty code is left out altogether instead of being stored as a blank one.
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

/**
 * Works out the next state without writing it. All maps by key lose the same keys as the rows, so
 * no quantity, price, discount or server line id outlives its row.
 */
function withOptions(state: CartState, product: CartProduct, changes: ProductOptionChanges): CartChange {
  const productId = product.id;
  const warehouse = skuRowWarehouse(state, state.selectedWarehouseId);
  const known = getProductSkuRows(state, productId);
  // A product without rows yet starts from its fallback rows, so that the change has something to
  // work on.
  const rows = known.length > 0 ? known : fallbackSkuRows(product, warehouse);
  const quantities = getProductSkuQuantities(state, productId);
  // Rows that must not give way to a new option: with prices by SKU, those of an order line, of a
  // carton split or with a quantity other than 0, negative ones included. A plain row with
  // quantity 2 thus stays beside the first colour. It doesn't save a row whose own colour is
  // removed.
  const keptKeys = new Set<SkuKey>(
    rows
      .filter(
        ({ key, orderItemKey, cartonSplit }) =>
          state.settings.pricesBySku && (orderItemKey || cartonSplit || (quantities[key] ?? 0) !== 0),
      )
      .map(({ key }) => key),
  );
  const changed = (before: readonly SkuRow[]) =>
    applyCartProductOptionChanges(productId, before, changes, warehouse, keptKeys);
  const nextRows = changed(rows);
  const nextKeys = new Set(nextRows.map(({ key }) => key));
  // From red and blue with red removed, only blue is left in nextKeys, and red's key is the one to
  // clear.
  const goneKeys = rows.map(({ key }) => key).filter(key => !nextKeys.has(key));
  const without = <Value>(map: Record<string, Record<SkuKey, Value>>) =>
    withoutSkuKeys(map, productId, goneKeys);

  const visibleKeys = state.orderItemSkuKeysByProductId[productId];
  // Only the loss of a row's colour or size marks the cart as changed; adding an option doesn't.
  // Visible keys go through the same change on their own and are then limited to nextKeys, so none
  // can point to a row that isn't there. A product without such a list gets none.
  return {
    ...(rows.some(row => isOfRemovedOption(row, changes)) && markCartChanged(state)),
    rows: { ...state.rows, [productId]: nextRows },
    quantities: without(state.quantities),
    selectedSkuPricesByProductId: without(state.selectedSkuPricesByProductId),
    selectedSkuDiscountsByProductId: without(state.selectedSkuDiscountsByProductId),
    serverLineIdBySkuKeyByProductId: without(state.serverLineIdBySkuKeyByProductId),
    ...(visibleKeys && {
      orderItemSkuKeysByProductId: {
        ...state.orderItemSkuKeysByProductId,
        [productId]: changed(rows.filter(({ key }) => visibleKeys.includes(key)))
          .map(({ key }) => key)
          .filter(key => nextKeys.has(key)),
      },
    }),
  };
}

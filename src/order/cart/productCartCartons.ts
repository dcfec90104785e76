/*
 * Adds a carton row of another specification to a product in the cart, or splits an existing
 * carton row into child rows. Both operations read the state once, let a helper work out new rows
 * and quantities, and write everything in a single change, so rows, quantities and prices can't
 * get out of step. They return null on success; on failure they return a reason before the store
 * is touched. An added row gets the entry price and discount, while split children take over those
 * of their parent.
 */
import { splitCartonSkuRow } from '#/order/lines/cartonSplit';
import { saleQuantityError } from '#/order/lines/orderArithmetic';
import { normalizeQuantity } from '#/order/lines/orderValueHelpers';
import type { SkuKey } from '#/order/lines/skuKeys';
import { type SkuRow, skuBaseKey } from '#/order/lines/skuRow';
import { addCartonSpecificationRow } from './cartonSpecificationRow';
import {
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getProductSkuRows,
  markCartChanged,
  skuRowWarehouse,
  withSkuEntries,
} from './cartState';
import type { OrderProductCart } from './OrderProductCart';
import { entryValues } from './productCartQuantities';

export function createProductCartCartons(
  store: CartStore,
): Pick<OrderProductCart, 'addCartonSpecification' | 'splitSkuCarton'> {
  return {
    addCartonSpecification(productId, specification) {
      const state = store.read();
      const { productConfig, pricesBySku } = state.settings;
      const { capability, quantity } = specification;
      if (!state.selectedProductById[productId]) return 'product-not-found';
      // Zero is let through; NaN, infinite and negative quantities are turned away before the
      // carton arithmetic sees them.
      if (!Number.isFinite(quantity) || quantity < 0) return 'invalid-quantity';
      if (saleQuantityError(quantity, capability, productConfig)) return 'invalid-capability';

      const decimalPlaces = productConfig.quantityDecimalPlaces;
      const added = addCartonSpecificationRow(
        productId,
        skuRowWarehouse(state, state.selectedWarehouseId),
        getProductSkuRows(state, productId),
        getProductSkuQuantities(state, productId),
        { ...specification, quantity: normalizeQuantity(quantity, { decimalPlaces }) },
        productConfig,
      );
      // The missing key is the sign of failure here, and the reason only explains it.
      if (added.addedSkuKey === undefined) return added.failureReason ?? 'invalid-capability';
      const key = added.addedSkuKey;
      // Entry values are worked out from the state before this change, so the new row can't be
      // found in it. They are written only where each SKU has its own price and the new row's
      // quantity isn't 0.
      store.change({
        ...withRows(state, productId, added.rows, [key]),
        quantities: { ...state.quantities, [productId]: added.quantities },
        ...(pricesBySku && added.quantities[key] !== 0 && withEntryValues(state, productId, key)),
      });
      return null;
    },

    splitSkuCarton(productId, skuKey, capability) {
      const state = store.read();
      const { includeOriginalQuantityInStockLimit, productConfig } = state.settings;
      const { rows, quantities, failureReason } = splitCartonSkuRow(
        getProductSkuRows(state, productId),
        getProductSkuQuantities(state, productId),
        skuKey,
        capability,
        includeOriginalQuantityInStockLimit,
        productConfig,
      );
      if (failureReason) return failureReason;
      // The parent is looked up among the new rows; if the split no longer has it there, no
      // children are found and nothing is inherited.
      const parent = rows.find(({ key }) => key === skuKey);
      // The order line is compared as well as the base key, so that children of another line with
      // the same base key are not taken for this parent's.
      const children = rows.filter(
        ({ cartonSplit }) =>
          parent &&
          cartonSplit?.parentSkuKey === skuBaseKey(parent) &&
          cartonSplit.parentOrderItemKey === parent.orderItemKey,
      );
      // Children of an earlier split of the same parent are in here too. withRows removes repeated
      // keys, and inherited leaves the values they already have.
      const childKeys = children.map(({ key }) => key);
      store.change({
        ...withRows(state, productId, rows, childKeys),
        quantities: { ...state.quantities, [productId]: quantities },
        selectedSkuPricesByProductId: inherited(
          state.selectedSkuPricesByProductId,
          productId,
          skuKey,
          childKeys,
        ),
        selectedSkuDiscountsByProductId: inherited(
          state.selectedSkuDiscountsByProductId,
          productId,
          skuKey,
          childKeys,
        ),
      });
      return null;
    },
  };
}

function withRows(
  state: CartState,
  productId: string,
  rows: SkuRow[],
  newKeys: readonly SkuKey[],
): CartChange {
  // Only a product that already has such a list gets it extended: ['a', 'b'] with the new keys 'b'
  // and 'c' becomes ['a', 'b', 'c']. Without one, none is started.
  const visibleKeys = state.orderItemSkuKeysByProductId[productId];
  return {
    ...markCartChanged(state),
    activeProductId: productId,
    rows: { ...state.rows, [productId]: rows },
    ...(visibleKeys && {
      orderItemSkuKeysByProductId: {
        ...state.orderItemSkuKeysByProductId,
        [productId]: [...new Set([...visibleKeys, ...newKeys])],
      },
    }),
  };
}

/**
 * Takes price and discount from the same call, so both rest on the same state.
 */
function withEntryValues(state: CartState, productId: string, skuKey: SkuKey): CartChange {
  const { prices, discounts } = entryValues(state, productId, [skuKey]);
  return {
    selectedSkuPricesByProductId: withSkuEntries(state.selectedSkuPricesByProductId, productId, prices),
    selectedSkuDiscountsByProductId: withSkuEntries(
      state.selectedSkuDiscountsByProductId,
      productId,
      discounts,
    ),
  };
}

/** Halves cost what their carton does, unless they have a price of their own. */
function inherited(
  map: Record<string, Record<SkuKey, number>>,
  productId: string,
  parentKey: SkuKey,
  childKeys: readonly SkuKey[],
): Record<string, Record<SkuKey, number>> {
  const held = map[productId] ?? {};
  const ofParent = held[parentKey];
  // With nothing to hand down the same map goes back, and the change leaves it as it was.
  if (ofParent === undefined) return map;
  // If the parent costs 12 and one child already has 10, that child keeps 10 and the other gets
  // 12. A price of 0 counts as a price.
  const missing = childKeys.filter(key => held[key] === undefined);
  return withSkuEntries(map, productId, Object.fromEntries(missing.map(key => [key, ofParent])));
}

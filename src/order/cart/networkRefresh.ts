/*
 * Turns the server's answer about one product in one warehouse into a change of the cart. Prices
 * and discounts go to the sale info of the price scope and to the selected rows; stock goes to the
 * product's rows. Both parts work from the same earlier state and write different fields, so
 * neither sees or overwrites the other's result. What the user has set by hand is held back from
 * the server's values.
 */
import type { CartProduct } from '#/order/lines/cartProduct';
import type { SaleInfo } from '#/order/lines/saleInfo';
import { type SkuRow, uniqueSkuRowsByKey } from '#/order/lines/skuRow';
import {
  fallbackSkuRows,
  isSkuRowOfSupplier,
  mergeSkuRowsWithNetworkRows,
  skuRowsForWarehouse,
} from '#/order/lines/skuRows';
import {
  type CartChange,
  type CartState,
  getProductSkuQuantities,
  getProductSkuRows,
  productPriceScopeKey,
  skuRowsByKey,
  skuRowWarehouse,
  withEntry,
  withSkuEntries,
} from './cartState';
import type { NetworkRefreshResult } from './ProductCartDataLoader';
import { sameForKeys } from './productCartKeys';
import { stockInSupplier } from './stockInSupplier';

/** The cart after the server has told price and stock of a product in a warehouse. */
export function applyNetworkRefresh(
  state: CartState,
  product: CartProduct,
  warehouseId: string,
  { success, saleInfo, rows }: NetworkRefreshResult,
): CartChange {
  // After a failure the cart stays as it is; an empty change is no reset.
  if (!success) return {};
  return {
    ...(saleInfo && withServerPrice(state, product, warehouseId, saleInfo, rows)),
    ...withServerStock(state, product, warehouseId, rows),
  };
}

function withServerPrice(
  state: CartState,
  product: CartProduct,
  warehouseId: string,
  offered: SaleInfo,
  serverRows: readonly SkuRow[],
): CartChange {
  const scope = productPriceScopeKey(state, product.id, warehouseId);
  const held = state.saleInfoByScope[scope];
  const withInfo = (saleInfo: SaleInfo) => ({
    saleInfoByScope: withEntry(state.saleInfoByScope, scope, saleInfo),
  });
  // With a price set by hand only the client type's price and the lists to choose from are
  // renewed. Without held info there is nothing to put them into.
  if (state.manuallyEditedPriceProductIds[scope]) {
    const { clientTypePrice, priceOptions, recentPriceOptions } = offered;
    return held ? withInfo({ ...held, clientTypePrice, priceOptions, recentPriceOptions }) : {};
  }

  const { settings } = state;
  const rows = getProductSkuRows(state, product.id);
  const supplier =
    settings.orderType === 'stock-in-order' ? stockInSupplier(settings.context, product) : undefined;
  // The same product may have rows of several suppliers in a stock-in order, and the offer
  // concerns one of them.
  const here = skuRowsForWarehouse(rows, warehouseId, settings.multiWarehouseEnabled).filter(
    row => !supplier || isSkuRowOfSupplier(row, supplier),
  );
  // An answer may bring a price but no rows; it then applies to the rows already held here.
  const keys = (serverRows.length > 0 ? serverRows : here).map(({ key }) => key);

  const quantities = getProductSkuQuantities(state, product.id);
  // Where each row has its own price, the offer fills gaps only. With quantities a: 2, b: 0, c: 1
  // and a price for c, just a is priced.
  const prices = state.selectedSkuPricesByProductId[product.id] ?? {};
  const unpriced = () =>
    here.map(({ key }) => key).filter(key => (quantities[key] ?? 0) !== 0 && prices[key] === undefined);
  const known = skuRowsByKey(rows);
  // A key that the cart doesn't know yet has no discount by hand, so it gets the offered one.
  const discounted = keys.filter(key => !known.get(key)?.discountManuallyChanged);
  // The check of the length is needed because "every" is true for an empty list, which would keep
  // the old discount with no row to justify it.
  const isDiscountByHand = here.length > 0 && here.every(row => row.discountManuallyChanged);
  return {
    ...withInfo({
      ...offered,
      ...(held?.compareResult && { compareResult: held.compareResult }),
      ...(held && isDiscountByHand && { discountPercent: held.discountPercent }),
    }),
    selectedSkuPricesByProductId: withSkuEntries(
      state.selectedSkuPricesByProductId,
      product.id,
      sameForKeys(settings.pricesBySku ? unpriced() : keys, offered.price),
    ),
    selectedSkuDiscountsByProductId: withSkuEntries(
      state.selectedSkuDiscountsByProductId,
      product.id,
      sameForKeys(discounted, offered.discountPercent),
    ),
  };
}

function withServerStock(
  state: CartState,
  product: CartProduct,
  warehouseId: string,
  serverRows: readonly SkuRow[],
): CartChange {
  const { multiWarehouseEnabled, inventoryUserId, orderType, productConfig } = state.settings;
  const isRestricted = inventoryUserId !== undefined;
  // No rows usually means no news. For a user restricted to certain warehouses it does mean
  // something, so the merge goes on, except in stock-in orders.
  if (serverRows.length === 0 && (!isRestricted || orderType === 'stock-in-order')) return {};
  const held = getProductSkuRows(state, product.id);
  // A product without rows gets fallback ones first, so that the server's stock has something to
  // merge with.
  const rows = held.length > 0 ? held : fallbackSkuRows(product, skuRowWarehouse(state, warehouseId));
  const merged = mergeSkuRowsWithNetworkRows(
    skuRowsForWarehouse(rows, warehouseId, multiWarehouseEnabled),
    serverRows,
    multiWarehouseEnabled,
    productConfig,
    isRestricted,
  );
  // Put aside before the merge and added again after it, as the new list replaces all of the
  // product's rows.
  const elsewhere = multiWarehouseEnabled ? rows.filter(row => row.warehouseId !== warehouseId) : [];
  return { rows: { ...state.rows, [product.id]: uniqueSkuRowsByKey([...elsewhere, ...merged]) } };
}

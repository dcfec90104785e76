/*
 * Merges freshly read rows of a warehouse into those the cart holds for a product. Held rows are
 * first split into those of other warehouses, which pass through untouched, and those of this one.
 * From the latter, the rows of order lines and those still in use are kept; each loaded row then
 * either gives way to the line rows of the same specification or replaces the held row of its key.
 * The state is only read, and the new list is returned.
 */
import { cartonSplitStockDeduction, cartonSplitStockDeductions } from '#/order/lines/cartonSplitDeductions';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { type SkuRow, uniqueSkuRowsByKey } from '#/order/lines/skuRow';
import { skuSpecificationKey } from '#/order/lines/skuRows';
import { groupedBy } from '#/utils/groupedBy';
import { type CartState, getProductSkuQuantities, getProductSkuRows, skuRowsByKey } from './cartState';

/**
 * A product's rows after those of one warehouse were read anew. What the order holds stays, even where the database no
 * longer knows it, and order lines keep rows of their own.
 */
export function mergeLoadedSkuRows(
  state: CartState,
  productId: string,
  warehouseId: string,
  loadedRows: readonly SkuRow[],
  rowsOnHand: readonly SkuRow[] = getProductSkuRows(state, productId),
): SkuRow[] {
  const { multiWarehouseEnabled, inventoryUserId, productConfig, pricesBySku } = state.settings;
  const isRestricted = inventoryUserId !== undefined;
  const quantities = getProductSkuQuantities(state, productId);
  // With a single warehouse no row is elsewhere, so the loaded rows apply to all that are held.
  const isElsewhere = (row: SkuRow) => multiWarehouseEnabled && row.warehouseId !== warehouseId;
  const here = rowsOnHand.filter(row => !isElsewhere(row));
  const known = skuRowsByKey(here);
  const deductions = cartonSplitStockDeductions(here);
  // What carton splits have taken must come off the newly read stock too: 100 loaded with 24 taken
  // leaves 76.
  const stockLeft = (loaded: SkuRow, row: SkuRow) => {
    const taken = cartonSplitStockDeduction(row, deductions);
    return taken === 0 ? loaded.stock : sumOrderQuantities([loaded.stock, -taken]);
  };

  const loadedKeys = new Set(loadedRows.map(({ key }) => key));
  const kept = here
    .filter(
      row =>
        row.orderItemKey ||
        (!loadedKeys.has(row.key) && (row.cartonSplit || (quantities[row.key] ?? 0) !== 0)),
    )
    // What the user's warehouses don't list isn't theirs to sell.
    .map(row => (isRestricted && !row.cartonSplit ? { ...row, stock: 0 } : row));
  const specificationOf = (row: SkuRow) => skuSpecificationKey(row, multiWarehouseEnabled, productConfig);
  const ofLines = groupedBy(
    kept.filter(row => row.orderItemKey),
    specificationOf,
  );

  // Remembers the line rows that found a loaded row, so that the others can be added at the end
  // and none comes twice.
  const placed = new Set<SkuRow>();
  const merged = loadedRows.flatMap(loaded => {
    const bound = ofLines.size > 0 && ofLines.get(specificationOf(loaded));
    // Loaded values win, but fields that only the held row has survive.
    if (!bound) return { ...known.get(loaded.key), ...loaded, stock: stockLeft(loaded, loaded) };
    // Here the line's row wins and takes over little. Several lines may share one specification,
    // so one loaded row can become several. For a restricted user the stock was set to 0 above,
    // and gets its real value back only here.
    return bound.map(row => {
      placed.add(row);
      return {
        ...row,
        ...(pricesBySku && sortIndexesOf(loaded)),
        ...(isRestricted && { stock: stockLeft(loaded, row) }),
        ...(loaded.imageFileUrl && { imageFileUrl: loaded.imageFileUrl }),
      };
    });
  });
  return uniqueSkuRowsByKey([
    ...rowsOnHand.filter(isElsewhere),
    ...merged,
    ...kept.filter(row => !placed.has(row)),
  ]);
}

/** The place of the row's colour and size, as far as it is known. */
export function sortIndexesOf(row: SkuRow): Pick<SkuRow, 'colorSortIndex' | 'sizeSortIndex'> {
  const { colorSortIndex, sizeSortIndex } = row;
  // Unknown places are left out, since spreading an undefined one would overwrite a place already
  // known.
  return {
    ...(colorSortIndex !== undefined && { colorSortIndex }),
    ...(sizeSortIndex !== undefined && { sizeSortIndex }),
  };
}

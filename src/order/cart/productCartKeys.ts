import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import { type SkuRow, uniqueSkuRowsByKey } from '#/order/lines/skuRow';

/** How often price and stock are asked for until the server has answered. */
export const PRODUCT_REQUEST_RETRY_INTERVAL = 5000;
/** After a change of warehouse stock stays hidden at least this long: it would flicker. */
export const WAREHOUSE_INVENTORY_DISPLAY_DELAY = 800;

/** Names what the cart knows of a product in a warehouse: price, stock, remark of a return. */
export function productWarehouseScopeKey(
  productId: string,
  warehouseId: string,
  multiWarehouse: boolean,
): string {
  return `${productId}\n${multiWarehouse ? warehouseId : ''}`;
}

export function productIdOfScopeKey(scopeKey: string): string {
  return scopeKey.slice(0, scopeKey.indexOf('\n'));
}

export function productNetworkDataCacheKey(
  productId: string,
  warehouseId: string,
  priceContextKey: string,
  storageContextKey: string,
): string {
  return [priceContextKey, storageContextKey, warehouseId, productId].join('\n');
}

export function quantityLimitOptions(
  allowNegative: boolean,
  unlimited: boolean,
  maximum: number,
): { allowNegative: boolean; maxQuantity?: number } {
  return unlimited ? { allowNegative } : { allowNegative, maxQuantity: maximum };
}

/** The first row of a key wins. */
export function mergeSkuRowsByKey(rows: readonly SkuRow[], further: readonly SkuRow[]): SkuRow[] {
  return uniqueSkuRowsByKey([...rows, ...further]);
}

/** A price or a discount for several rows. */
export function sameForKeys<Value>(keys: readonly SkuKey[], value: Value): Record<SkuKey, Value> {
  return Object.fromEntries(keys.map(key => [key, value]));
}

/** Old key to new key, by product id. */
export type SkuKeyRenames = Record<string, Record<SkuKey, SkuKey>>;

/** Two rows that become one hold what both held. */
export function migrateSkuQuantitiesByKey(
  quantities: Record<string, SkuQuantities>,
  renames: SkuKeyRenames,
): Record<string, SkuQuantities> {
  return migrateByKey(quantities, renames, (moved, held = 0) => sumOrderQuantities([held, moved]));
}

/** For prices as well as for discounts. */
export function migrateSkuDiscountsByKey(
  values: Record<string, Record<SkuKey, number>>,
  renames: SkuKeyRenames,
): Record<string, Record<SkuKey, number>> {
  return migrateByKey(values, renames, moved => moved);
}

export function migrateSkuServerLineIdsByKey(
  lineIds: Record<string, Record<SkuKey, string>>,
  renames: SkuKeyRenames,
): Record<string, Record<SkuKey, string>> {
  return migrateByKey(lineIds, renames, (moved, held) => held || moved);
}

/** The same map when nothing moves, so that nobody redraws. */
function migrateByKey<Value>(
  maps: Record<string, Record<SkuKey, Value>>,
  renames: SkuKeyRenames,
  merge: (moved: Value, held: Value | undefined) => Value,
): Record<string, Record<SkuKey, Value>> {
  const migrated: Record<string, Record<SkuKey, Value>> = {};
  for (const [productId, keys] of Object.entries(renames)) {
    const values = maps[productId];
    if (!values) continue;
    const moving = Object.entries(keys).filter(([from, to]) => from !== to && Object.hasOwn(values, from));
    if (moving.length === 0) continue;
    const next = { ...values };
    for (const [from, to] of moving) {
      next[to] = merge(next[from] as Value, next[to]);
      delete next[from];
    }
    migrated[productId] = next;
  }
  return Object.keys(migrated).length === 0 ? maps : { ...maps, ...migrated };
}

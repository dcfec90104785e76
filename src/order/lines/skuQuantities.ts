import { trimmedText } from '#/utils/textOf';
import type { OrderItem } from './OrderItem';
import { sumOrderQuantities } from './orderArithmetic';
import type { SkuKey } from './skuKeys';
import type { SkuRow } from './skuRow';
import { createSkuStockLimits, type StockGroupConfig, skuStockLimit } from './skuStockLimits';

export { createSkuStockLimits, skuStockLimit };

/** What the cart holds of each SKU row; a missing key counts as 0. */
export type SkuQuantities = Record<SkuKey, number>;

export interface SkuQuantityChange {
  quantities: SkuQuantities;
  /** New minus old over all changed keys; 0 tells that nothing changed. */
  totalDelta: number;
}

export interface QuantityChangeOptions {
  allowNegative?: boolean;
  /** Replaces every bound worked out from stock. */
  maxQuantity?: number;
  limitByRowStock?: boolean;
  /** Saved lines give their stock back, and rows of one specification share it. */
  includeOriginalQuantityInStockLimit?: boolean;
  /** The rows whose stock counts; those being changed when absent. */
  stockRows?: readonly SkuRow[];
  stockGroupConfig?: StockGroupConfig;
}

export function applySkuQuantityValue(quantities: SkuQuantities, key: SkuKey, value: number): SkuQuantities {
  return { ...quantities, [key]: value };
}

export function applySkuQuantityValueChange(
  quantities: SkuQuantities,
  key: SkuKey,
  value: number,
  options: QuantityChangeOptions = {},
): SkuQuantityChange {
  return withQuantity(quantities, key, boundedValue(value, options.maxQuantity, options));
}

export function applySkuQuantityDelta(
  quantities: SkuQuantities,
  key: SkuKey,
  delta: number,
  options: QuantityChangeOptions = {},
): SkuQuantities {
  return applySkuQuantityDeltaChange(quantities, key, delta, options).quantities;
}

export function applySkuQuantityDeltaChange(
  quantities: SkuQuantities,
  key: SkuKey,
  delta: number,
  options: QuantityChangeOptions = {},
): SkuQuantityChange {
  return withQuantity(
    quantities,
    key,
    quantityAfterDelta(quantities[key] ?? 0, delta, options.maxQuantity, options),
  );
}

export function applyRowsQuantityValue(
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  value: number,
): SkuQuantities {
  return { ...quantities, ...Object.fromEntries(rows.map(row => [row.key, value])) };
}

export function applyRowsQuantityValueChange(
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  value: number,
  options: QuantityChangeOptions = {},
): SkuQuantityChange {
  const working = { ...quantities };
  const maximumOf = rowMaximum(rows, options);
  if (options.limitByRowStock && options.includeOriginalQuantityInStockLimit) {
    // The larger quantities that these rows are about to give up must not eat their shared stock.
    const target = options.allowNegative ? value : Math.max(0, value);
    for (const { key } of rows) {
      if ((working[key] ?? 0) > target) working[key] = target;
    }
  }
  return changeRows(quantities, working, rows, row => boundedValue(value, maximumOf(row, working), options));
}

/** Adds the delta for every entry of the list: a row listed twice gets it twice. */
export function applyRowsQuantityDelta(
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  delta: number,
  options: QuantityChangeOptions = {},
): SkuQuantities {
  const working = { ...quantities };
  const maximumOf = rowMaximum(rows, options);
  for (const row of rows) {
    working[row.key] = quantityAfterDelta(working[row.key] ?? 0, delta, maximumOf(row, working), options);
  }
  return working;
}

export function applyRowsQuantityDeltaChange(
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  delta: number,
  options: QuantityChangeOptions = {},
): SkuQuantityChange {
  const working = { ...quantities };
  const maximumOf = rowMaximum(rows, options);
  return changeRows(quantities, working, rows, row =>
    quantityAfterDelta(working[row.key] ?? 0, delta, maximumOf(row, working), options),
  );
}

export function applySkuQuantityUpdatesChange(
  quantities: SkuQuantities,
  updates: readonly { skuKey: SkuKey; quantity: number }[],
  options: QuantityChangeOptions,
): SkuQuantityChange {
  const working = { ...quantities };
  const rowsByKey = new Map((options.stockRows ?? []).map(row => [row.key, row]));
  const maximumOf = rowMaximum(options.stockRows ?? [], options);
  const deltas: number[] = [];
  for (const { skuKey, quantity } of updates) {
    const row = rowsByKey.get(skuKey);
    const maximum = row ? maximumOf(row, working) : options.maxQuantity;
    const next = boundedValue(quantity, maximum, options);
    deltas.push(next, -(working[skuKey] ?? 0));
    working[skuKey] = next;
  }
  return { quantities: working, totalDelta: sumOrderQuantities(deltas) };
}

/** After new stock: rows early in the list keep their quantities, later ones of the same stock give way. */
export function clampSkuQuantitiesToRowsStockChange(
  quantities: SkuQuantities,
  rows: readonly SkuRow[],
  options: QuantityChangeOptions = {},
): SkuQuantityChange {
  const limits = createSkuStockLimits(
    rows,
    options.includeOriginalQuantityInStockLimit === true,
    options.stockGroupConfig,
  );
  const working = { ...quantities };
  const clamped = rows.filter(row => Number.isFinite(row.stock) && (quantities[row.key] ?? -1) >= 0);
  for (const { key } of clamped) working[key] = 0;
  return changeRows(quantities, working, clamped, row =>
    Math.min(quantities[row.key] ?? 0, Math.max(0, limits(row, working))),
  );
}

export function clearSkuQuantityKeys(quantities: SkuQuantities, keys: readonly SkuKey[]): SkuQuantities {
  return clearSkuQuantityKeysChange(quantities, keys).quantities;
}

export function clearSkuQuantityKeysChange(
  quantities: SkuQuantities,
  keys: readonly SkuKey[],
): SkuQuantityChange {
  const distinct = [...new Set(keys)];
  return {
    quantities: { ...quantities, ...Object.fromEntries(distinct.map(key => [key, 0])) },
    totalDelta: sumOrderQuantities(distinct.map(key => -(quantities[key] ?? 0))),
  };
}

/** What a saved line gives back to stock while it is edited; nothing for a new line. */
export function orderItemStockOriginalQuantity(
  line: Pick<OrderItem, 'serverLineId' | 'originalQuantity' | 'quantity'>,
): number | undefined {
  if (trimmedText(line.serverLineId) === '') return undefined;
  return line.originalQuantity ?? line.quantity;
}

function withQuantity(quantities: SkuQuantities, key: SkuKey, quantity: number): SkuQuantityChange {
  return {
    quantities: { ...quantities, [key]: quantity },
    totalDelta: sumOrderQuantities([quantity, -(quantities[key] ?? 0)]),
  };
}

/** Gives each row's key its next quantity once, in order, so that earlier rows count against later ones. */
function changeRows(
  before: SkuQuantities,
  working: SkuQuantities,
  rows: readonly SkuRow[],
  nextQuantity: (row: SkuRow) => number,
): SkuQuantityChange {
  const changed = new Set<SkuKey>();
  const deltas: number[] = [];
  for (const row of rows) {
    if (changed.has(row.key)) continue;
    changed.add(row.key);
    const next = nextQuantity(row);
    working[row.key] = next;
    deltas.push(next, -(before[row.key] ?? 0));
  }
  return { quantities: working, totalDelta: sumOrderQuantities(deltas) };
}

function rowMaximum(
  changedRows: readonly SkuRow[],
  options: QuantityChangeOptions,
): (row: SkuRow, quantities: SkuQuantities) => number | undefined {
  if (options.maxQuantity !== undefined || !options.limitByRowStock) return () => options.maxQuantity;
  return createSkuStockLimits(
    options.stockRows ?? changedRows,
    options.includeOriginalQuantityInStockLimit === true,
    options.stockGroupConfig,
  );
}

function boundedValue(
  value: number,
  maximum: number | undefined,
  { allowNegative }: QuantityChangeOptions,
): number {
  const allowed = allowNegative ? value : Math.max(0, value);
  return maximum !== undefined && Number.isFinite(maximum)
    ? Math.min(allowed, Math.max(0, maximum))
    : allowed;
}

/** More never lowers a quantity, even one that already lies above its maximum. */
function quantityAfterDelta(
  current: number,
  delta: number,
  maximum: number | undefined,
  options: QuantityChangeOptions,
): number {
  const next = boundedValue(sumOrderQuantities([current, delta]), maximum, options);
  return delta > 0 ? Math.max(current, next) : next;
}

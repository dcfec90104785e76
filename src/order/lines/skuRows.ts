/*
 * Builds and reshapes lists of `SkuRow`, one row for each specification that can be ordered. Stock
 * query results come in through `normalizeSkuRows`, server rows are first put into the same form
 * by `networkStorageRowToSqlRow`, and order lines become rows through the fallback functions. The
 * lists are then merged with fresh stock, scoped to a supplier, hidden in part or searched. The
 * row's `key` ties these steps together, since quantities are looked up by it, so a merge has to
 * keep it. Nothing is remembered between calls, and rows passed in are copied rather than changed.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { cartonSplitStockDeduction, cartonSplitStockDeductions } from './cartonSplitDeductions';
import { type CartProduct, type ProductSupplier, productSupplierData } from './cartProduct';
import { type ColorSizeSortRow, colorSizeSortRanks, sortRowsByColorSizeRanks } from './colorSizeOrder';
import type { OrderItem } from './OrderItem';
import { sumOrderQuantities } from './orderArithmetic';
import { firstNumberValue, numberValue, textValue } from './orderValueHelpers';
import { buildCartonSplitSkuKey, buildSkuKey, ORDER_ITEM_MARK, type SkuKey } from './skuKeys';
import { orderItemStockOriginalQuantity, type SkuQuantities } from './skuQuantities';
import { type SkuRow, skuBaseKey, skuRowIdentity, uniqueSkuRowsByKey } from './skuRow';

/** The warehouse of rows that carry none. */
export interface SkuWarehouse {
  id: string;
  warehouseNo?: string;
  warehouseName?: string;
}

interface SpecificationSwitches {
  colorEnabled?: boolean;
  sizeEnabled?: boolean;
}

interface ColorSizeChoice {
  colorId?: unknown;
  sizeId?: unknown;
}

type SqlRow = Record<string, unknown>;

/** The line key of a new cart line. */
export function buildLineKey(
  product: { id?: string; productNo?: string },
  row: Pick<SkuRow, 'key'>,
  price?: number,
  discount?: number,
): string {
  // Price and discount are part of the key, so one specification at two prices makes two lines. An
  // absent value leaves its place empty while 0 stays: row key K, product 5, price 0 and no
  // discount give `K-5-0-`.
  return [row.key, product.id || product.productNo, price ?? '', discount ?? ''].join('-');
}

/**
 * Takes the first of the three that isn't empty, the server's id before the local ones. An empty
 * result means that the line can't be told apart, and `cartSkuRowsForOrderItem` then leaves its
 * rows unbound.
 */
export function orderItemCartRowIdentity(line: Pick<OrderItem, 'serverLineId' | 'lineKey' | 'id'>): string {
  return textValue(line.serverLineId) || textValue(line.lineKey) || textValue(line.id);
}

/** Reads the stock rows of a product, each key once, by colour and size. */
export function normalizeSkuRows(
  product: Pick<CartProduct, 'id'>,
  result: unknown,
  warehouse?: SkuWarehouse | null,
): SkuRow[] {
  const sqlRows = normalizeSqlRows(result) as SqlRow[];
  // The ranks come from the raw rows because the sort columns are not carried over into `SkuRow`.
  const ranks = colorSizeSortRanks(sortRowsOf(sqlRows));
  const rows = sqlRows.map(row => {
    const colorId = textValue(row.color_id);
    const sizeId = textValue(row.size_id);
    // The row's own warehouse wins; the one passed in fills the gap for rows that name none.
    const warehouseId = textValue(row.warehouse_id) || warehouse?.id || '';
    // A blank or zero carton size counts as 1. `fallbackSkuRows` uses the same defaults, so a
    // plain product gets the same kind of key whether or not it has a stock row.
    const capability = numberValue(row.capability) || 1;
    const dozen = numberValue(row.dozen) || 1;
    const mantissa = textValue(row.mantissa, '1');
    const skuRow: SkuRow = {
      key: buildSkuKey(product.id, warehouseId, colorId, sizeId, capability, dozen, mantissa),
      warehouseId,
      warehouseNo: textValue(row.w_no) || warehouse?.warehouseNo || '',
      warehouseName: textValue(row.w_name) || warehouse?.warehouseName || '',
      colorId,
      colorName: textValue(row.color_name) || textValue(row.color_no),
      sizeId,
      sizeName: textValue(row.size_name) || textValue(row.size_no),
      stock: numberValue(row.sale_storage),
      capability,
      dozen,
      mantissa,
    };
    const colorSortIndex = ranks.colors.get(colorId);
    const sizeSortIndex = ranks.sizes.get(sizeId);
    const imageFileUrl = textValue(row.image_file_url);
    // These fields are set only when they have a value. A key holding `undefined` would wipe out
    // the local row's rank when a server row is spread over it in `mergeSkuRowsWithNetworkRows`.
    if (colorSortIndex !== undefined) skuRow.colorSortIndex = colorSortIndex;
    if (sizeSortIndex !== undefined) skuRow.sizeSortIndex = sizeSortIndex;
    if (imageFileUrl) skuRow.imageFileUrl = imageFileUrl;
    return skuRow;
  });
  return sortRowsByColorSizeRanks(uniqueSkuRowsByKey(rows), ranks);
}

/** A stock row of the server in the form of a local one, so that both give the same keys. */
export function networkStorageRowToSqlRow(row: SqlRow, warehouse?: SkuWarehouse | null): SqlRow {
  // The columns that `sortRowsOf` looks for are not among these, so rows in this form add no
  // colour or size order of their own. For the stock, four fields are offered in order of
  // preference.
  return {
    color_id: row.color_id,
    color_name: row.color_name,
    color_no: row.color_no,
    size_id: row.size_id,
    size_name: row.size_name,
    size_no: row.size_no,
    capability: row.capability,
    dozen: row.dozen,
    mantissa: row.mantissa,
    warehouse_id: row.warehouse_id || warehouse?.id,
    w_name: row.w_name || warehouse?.warehouseName,
    w_no: row.w_no || warehouse?.warehouseNo,
    sale_storage: firstNumberValue(row.edml_quantity, row.edml_sale_storage, row.sale_storage, row.quantity),
  };
}

/**
 * Fresh stock of the server over the rows on screen: bound lines, split cartons and the rows' order stay.
 * `missingHaveNoStock`: what the server does not list is sold out rather than unknown.
 */
export function mergeSkuRowsWithNetworkRows(
  localRows: SkuRow[],
  serverRows: readonly SkuRow[],
  multiWarehouse: boolean,
  config: SpecificationSwitches,
  missingHaveNoStock = false,
): SkuRow[] {
  // An empty answer says nothing about stock unless missing rows count as sold out. The same array
  // goes back, so whatever is remembered for that array remains usable.
  if (serverRows.length === 0 && !missingHaveNoStock) return localRows;

  const keyOf = (row: SkuRow) => mergeKey(row, multiWarehouse, config);
  const fresh = new Map<string, SkuRow>();
  for (const row of serverRows) {
    // With a single warehouse the warehouse fields are blanked, and as this row is later spread
    // over the local one, the merged row has none either. Of two server rows with one merge key
    // the later replaces the earlier; their stock is not added up.
    fresh.set(
      keyOf(row),
      multiWarehouse ? row : { ...row, warehouseId: '', warehouseNo: '', warehouseName: '' },
    );
  }
  // The deductions are taken from the local rows, because it is these that hold the halves of
  // opened cartons.
  const deductions = cartonSplitStockDeductions(localRows);
  // The server's figure still counts cartons that were opened here, so they are taken off again:
  // 10 on the server and 2 opened leave 8. `workOutStockLimits` adds the same deduction back, so
  // the two must stay in step.
  const stockLeft = (server: SkuRow, row: SkuRow) => {
    const taken = cartonSplitStockDeduction(row, deductions);
    return taken === 0 ? server.stock : sumOrderQuantities([server.stock, -taken]);
  };

  const known = new Set<string>();
  const merged = localRows.map(row => {
    // The halves of an opened carton exist in this list alone, so they pass through untouched,
    // even when missing rows count as sold out.
    if (row.cartonSplit) return row;
    const key = keyOf(row);
    // Several lines of one specification share a merge key and all take the same server row.
    // Marking the key here keeps the loop below from adding that row once more.
    known.add(key);
    const server = fresh.get(key);
    if (!server) return missingHaveNoStock ? { ...row, stock: 0 } : row;
    // The order of the spreads matters: the server's fields win, then the key, picture and stock
    // are set on top. Entered quantities hang on the old key, and a bound row's key also carries
    // its line.
    return {
      ...row,
      ...server,
      key: row.key,
      imageFileUrl: server.imageFileUrl || row.imageFileUrl,
      stock: stockLeft(server, row),
    };
  });
  // Specifications that are new on the server go to the end, so the rows already on screen don't
  // move.
  for (const [key, server] of fresh) {
    if (!known.has(key)) merged.push({ ...server, stock: stockLeft(server, server) });
  }
  return uniqueSkuRowsByKey(merged);
}

/** A product without stock rows still has one row to sell. */
export function fallbackSkuRows(
  product: Pick<CartProduct, 'id' | 'inventory'>,
  warehouse?: SkuWarehouse | null,
): SkuRow[] {
  // The values 1, 1 and '1' are those that `normalizeSkuRows` gives to blank columns. Stock is the
  // product's whole inventory, as there is no finer figure.
  return [
    {
      key: buildSkuKey(product.id, warehouse?.id, '', '', 1, 1, '1'),
      warehouseId: warehouse?.id ?? '',
      warehouseNo: warehouse?.warehouseNo ?? '',
      warehouseName: warehouse?.warehouseName ?? '',
      colorId: '',
      colorName: '',
      sizeId: '',
      sizeName: '',
      stock: product.inventory,
      capability: 1,
      dozen: 1,
      mantissa: '1',
    },
  ];
}

/** The row of an order line when no stock row is at hand; both halves when it came out of an opened carton. */
export function fallbackSkuRowsForOrderItem(
  product: Pick<CartProduct, 'id' | 'inventory'>,
  line: OrderItem,
  warehouse?: SkuWarehouse | null,
): SkuRow[] {
  const warehouseId = textValue(line.warehouseId) || warehouse?.id || '';
  const capability = line.capability || 1;
  const dozen = line.dozen || 1;
  const mantissa = textValue(line.mantissa, '1');
  const returnAvailability = textValue(line.is_use) || textValue(line.isUse);
  // A half of an opened carton is keyed by its carton group and its size instead of the product's
  // specification, so the two halves differ in the size alone. The stock falls back with `??`, so
  // a saved stock of 0 stays 0 and doesn't turn into the inventory.
  const row = withoutAbsent({
    key: line.cartonSplit
      ? buildCartonSplitSkuKey(line.cartonSplit.groupKey, capability)
      : buildSkuKey(product.id, warehouseId, line.colorId, line.sizeId, capability, dozen, mantissa),
    warehouseId,
    warehouseNo: line.warehouseNo || warehouse?.warehouseNo || '',
    warehouseName: line.warehouseName || warehouse?.warehouseName || '',
    supplierId: line.supplierId,
    supplierName: line.supplierName,
    currencyId: line.currencyId,
    currencyName: line.currencyName,
    currencySymbol: line.currencySymbol,
    colorId: line.colorId ?? '',
    colorName: line.colorName ?? '',
    sizeId: line.sizeId ?? '',
    sizeName: line.sizeName ?? '',
    imageFileUrl: line.imageFileUrl || line.imageUrl,
    stock: line.stock ?? product.inventory,
    capability,
    dozen,
    mantissa,
    deliveryFeeDetail: line.deliveryFeeDetail,
    perSize: line.perSize,
    perCapability: line.perCapability,
    returnAvailability:
      returnAvailability === '1' || returnAvailability === '2' ? returnAvailability : undefined,
    productRemark: line.productRemark,
    cartonSplit: line.cartonSplit,
  });
  const split = line.cartonSplit;
  // Halves of equal size would get the same key, so one row stands for both. With unequal ones, a
  // line of 5 whose sibling holds 7 gives a second row of 7, which in turn names 5 as its sibling.
  if (!split || split.siblingCapability === capability) return [row];
  const sibling: SkuRow = {
    ...row,
    key: buildCartonSplitSkuKey(split.groupKey, split.siblingCapability),
    capability: split.siblingCapability,
    cartonSplit: { ...split, siblingCapability: capability },
  };
  return [row, sibling];
}

/** The same rows, the first bound to the line, so that two lines of one specification stay two rows. */
export function cartSkuRowsForOrderItem(
  product: Pick<CartProduct, 'id' | 'inventory'>,
  line: OrderItem,
  warehouse?: SkuWarehouse | null,
): SkuRow[] {
  const [first, ...others] = fallbackSkuRowsForOrderItem(product, line, warehouse);
  const identity = orderItemCartRowIdentity(line);
  // Without an identity there is nothing to bind to, so the rows go back with their plain keys.
  if (!first || identity === '') return first ? [first, ...others] : others;
  // The mark and the identity make the key unique to this line, while `orderItemBaseSkuKey` keeps
  // the plain key for matching by specification. A sibling half stays unbound.
  const bound = withoutAbsent({
    ...first,
    key: `${first.key}${ORDER_ITEM_MARK}${identity}`,
    orderItemKey: identity,
    orderItemBaseSkuKey: first.key,
    originalQuantity: orderItemStockOriginalQuantity(line),
    compareResult: line.compareResult,
    discountManuallyChanged: line.discountManuallyChanged === true,
  });
  return [bound, ...others];
}

/**
 * Stock-in orders may take one product from several suppliers and currencies: new rows join those of their own
 * supplier and currency only, and `visibleSkuKeys` names what belongs to it.
 */
export function scopeStockInSkuRowsByCurrency(
  rowsOnHand: readonly SkuRow[],
  newRows: readonly SkuRow[],
  supplier: ProductSupplier,
  config: SpecificationSwitches,
): { rows: SkuRow[]; visibleSkuKeys: SkuKey[] } {
  // Only rows bound to an order line are carried over from this supplier; its unbound ones are
  // made anew from `newRows`.
  const boundInScope = rowsOnHand.filter(row => row.orderItemKey && isSkuRowOfSupplier(row, supplier));
  const placed = new Set<SkuRow>();
  // A new row gives way to all bound lines of its specification, so their keys and quantities
  // survive. If there are none, it is stamped with the supplier and currency. Warehouses are not
  // compared here.
  const scoped = newRows.flatMap(row => {
    const bound = boundInScope.filter(candidate =>
      skuRowsHaveSameSpecification(candidate, row, false, config),
    );
    for (const candidate of bound) placed.add(candidate);
    if (bound.length > 0) return bound;
    return withoutAbsent({
      ...row,
      supplierId: supplier.supplierId,
      supplierName: supplier.supplierName,
      currencyId: supplier.supplierCurrencyId,
      currencyName: supplier.supplierCurrencyName,
      currencySymbol: supplier.supplierCurrencySymbol,
    });
  });
  // Bound lines whose specification is not among the new rows would drop out of sight without
  // this.
  scoped.push(...boundInScope.filter(row => !placed.has(row)));

  const visibleSkuKeys = scoped.map(row => row.key);
  const visible = new Set(visibleSkuKeys);
  // Rows on hand that share a key with a scoped row are replaced by it; the others keep their
  // order and come first.
  return {
    rows: uniqueSkuRowsByKey([...rowsOnHand.filter(row => !visible.has(row.key)), ...scoped]),
    visibleSkuKeys,
  };
}

/** A supplier's goods in another currency are other lines; those without one belong to each of them. */
export function isSkuRowOfSupplier(
  row: Pick<SkuRow, 'supplierId' | 'currencyId'>,
  supplier: ProductSupplier,
): boolean {
  // The check is not symmetric. A row without a currency matches whatever currency is asked for,
  // but a row in currency 1 fails when the supplier is asked for without one.
  const own = productSupplierData({ supplierId: row.supplierId, supplierCurrencyId: row.currencyId });
  const asked = productSupplierData(supplier);
  return (
    own.supplierId === asked.supplierId &&
    (own.supplierCurrencyId === undefined || own.supplierCurrencyId === asked.supplierCurrencyId)
  );
}

/**
 * Hides what is neither in stock, nor chosen, nor asked for, nor the carton that a shown half came out of. What the
 * saved order holds can be put back, so it shows, too.
 */
export function visibleSkuRowsForStockConfig(
  rows: SkuRow[],
  quantities: SkuQuantities,
  showAll: boolean,
  requestedKeys: readonly SkuKey[] = [],
): SkuRow[] {
  if (showAll) return rows;
  const requested = new Set(requestedKeys);
  // Opened cartons are noted twice: by key for plain rows, and by key and line for bound rows. A
  // carton opened out of one line thus doesn't bring up another line of the same specification.
  const splitParents = new Set<SkuKey>();
  const splitParentIdentities = new Set<string>();
  for (const { cartonSplit } of rows) {
    if (!cartonSplit) continue;
    splitParents.add(cartonSplit.parentSkuKey);
    splitParentIdentities.add(skuRowIdentity(cartonSplit.parentSkuKey, cartonSplit.parentOrderItemKey));
  }
  // Quantities are compared with 0 rather than tested for being positive, so a row with a negative
  // quantity shows, too.
  const visible = rows.filter(
    row =>
      row.stock > 0 ||
      (quantities[row.key] ?? 0) !== 0 ||
      (row.originalQuantity ?? 0) !== 0 ||
      requested.has(row.key) ||
      (row.orderItemKey
        ? splitParentIdentities.has(skuRowIdentity(skuBaseKey(row), row.orderItemKey))
        : splitParents.has(skuBaseKey(row))),
  );
  // The same array goes back when nothing is hidden, so callers that compare by identity see no
  // change.
  return visible.length === rows.length ? rows : visible;
}

/**
 * A missing colour or size equals '0'. Colour and size are compared unless their switch is exactly
 * `false`, so leaving `config` out compares both. Halves of different opened cartons differ even
 * if everything else agrees.
 */
export function skuRowsHaveSameSpecification(
  a: SkuRow,
  b: SkuRow,
  compareWarehouses: boolean,
  config?: SpecificationSwitches,
): boolean {
  return (
    (!compareWarehouses || a.warehouseId === b.warehouseId) &&
    (config?.colorEnabled === false || (a.colorId || '0') === (b.colorId || '0')) &&
    (config?.sizeEnabled === false || (a.sizeId || '0') === (b.sizeId || '0')) &&
    a.capability === b.capability &&
    a.dozen === b.dozen &&
    a.mantissa === b.mantissa &&
    (a.cartonSplit?.groupKey ?? '') === (b.cartonSplit?.groupKey ?? '')
  );
}

/** The same rule for looking rows up: equal keys have the same specification. */
export function skuSpecificationKey(
  row: SkuRow,
  compareWarehouses: boolean,
  config?: SpecificationSwitches,
): string {
  // A part that is left out still holds its place as `false`, and the line breaks keep neighbours
  // apart: colour 1 with size 12 can't be mistaken for colour 11 with size 2. Any change to the
  // comparison above has to be made here as well.
  return [
    compareWarehouses && row.warehouseId,
    config?.colorEnabled !== false && (row.colorId || '0'),
    config?.sizeEnabled !== false && (row.sizeId || '0'),
    row.capability,
    row.dozen,
    row.mantissa,
    row.cartonSplit?.groupKey,
  ].join('\n');
}

/** The first row of the chosen colour and size; nothing when neither is chosen. */
export function findExactSkuRow(rows: readonly SkuRow[], choice: ColorSizeChoice): SkuRow | undefined {
  const colorId = chosenId(choice.colorId);
  const sizeId = chosenId(choice.sizeId);
  if (!colorId && !sizeId) return undefined;
  // A part that wasn't chosen matches everything, so with a colour alone the order of the list
  // decides the size.
  return rows.find(row => (!colorId || row.colorId === colorId) && (!sizeId || row.sizeId === sizeId));
}

/**
 * Falls back to the first row when nothing was chosen or nothing fits; an empty list gives
 * `undefined`.
 */
export function preferredSkuRow(rows: readonly SkuRow[], choice: ColorSizeChoice): SkuRow | undefined {
  return findExactSkuRow(rows, choice) ?? rows[0];
}

export function hasSpecifiedSkuOptions(choice: ColorSizeChoice): boolean {
  return Boolean(chosenId(choice.colorId) || chosenId(choice.sizeId));
}

/**
 * Goes by name, so colours with different ids but the same name come out together.
 */
export function colorRows(rows: readonly SkuRow[], colorName: string): SkuRow[] {
  return rows.filter(row => row.colorName === colorName);
}

export function skuRowsForWarehouse(
  rows: readonly SkuRow[],
  warehouseId: string,
  multiWarehouse: boolean,
): SkuRow[] {
  return rows.filter(row => !multiWarehouse || row.warehouseId === warehouseId);
}

/** The colours and sizes whose rows carry what they are sorted by, each once. */
function sortRowsOf(rows: readonly SqlRow[]): ColorSizeSortRow[] {
  const colors = new Map<unknown, ColorSizeSortRow>();
  const sizes = new Map<unknown, ColorSizeSortRow>();
  for (const row of rows) {
    // The sort columns are tested for `undefined` alone: a query that didn't select them gives no
    // sort row, while one that found `null` does.
    if (row.color_id != null && row.color_numeric_sort !== undefined && row.color_sort_name !== undefined) {
      // A later row of the same colour replaces the values but keeps the colour's first place in
      // the map.
      colors.set(row.color_id, {
        kind: 'color',
        id: row.color_id,
        sort_value: row.color_numeric_sort,
        sort_name: row.color_sort_name,
      });
    }
    if (row.size_id != null && row.size_sort !== undefined && row.size_group_name !== undefined) {
      sizes.set(row.size_id, {
        kind: 'size',
        id: row.size_id,
        sort_value: row.size_sort,
        sort_name: row.size_group_name,
      });
    }
  }
  return [...colors.values(), ...sizes.values()];
}

/**
 * Matches local and server rows by specification, as a bound row's own key would find no partner.
 * A colour or size counts only when its switch is on, and an unset switch is off here, unlike in
 * `skuRowsHaveSameSpecification`. With one warehouse, colour 6, sizes off and cartons of 12, the
 * key is `0-6-0-12-1-1`.
 */
function mergeKey(row: SkuRow, multiWarehouse: boolean, config: SpecificationSwitches): string {
  if (row.cartonSplit) return row.key;
  return [
    (multiWarehouse && row.warehouseId) || '0',
    (config.colorEnabled && row.colorId) || '0',
    (config.sizeEnabled && row.sizeId) || '0',
    row.capability,
    row.dozen,
    row.mantissa,
  ].join('-');
}

/**
 * An id of 0 stands for no choice, just like an empty one.
 */
function chosenId(value: unknown): string {
  const id = textValue(value);
  return id === '0' ? '' : id;
}

/** Leaves absent fields out, so that spreading a row over another keeps what the other knows. */
function withoutAbsent(row: { [Field in keyof SkuRow]: SkuRow[Field] | undefined }): SkuRow {
  // Only `undefined` is dropped; 0, empty text and `null` stay. The cast below checks nothing, so
  // the caller has to supply every required field.
  const kept: Record<string, unknown> = {};
  for (const field in row) {
    const value = row[field as keyof SkuRow];
    if (value !== undefined) kept[field] = value;
  }
  return kept as unknown as SkuRow;
}

import { ExactDecimal } from '#/order/lines/orderArithmetic';
import type { SqlStatement } from '#/order/lines/productSql';
import type { SkuKey } from '#/order/lines/skuKeys';
import { createSkuStockLimits, type SkuQuantities, skuStockLimit } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import type { StockGroupConfig } from '#/order/lines/skuStockLimits';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** The pack that a product is sold in: so many pieces of each size in each colour. */
export interface ProductFit {
  cells: readonly ProductFitCell[];
}

export interface ProductFitCell {
  colorId: string;
  sizeId: string;
  /** Pieces in one pack. */
  quantity: number;
}

/** A cell together with the row that it stands for. */
export interface ProductFitEntry extends ProductFitCell {
  skuKey: SkuKey;
  colorName: string;
  sizeName: string;
  stock: number;
  originalQuantity?: number;
}

export interface SkuQuantityUpdate {
  skuKey: SkuKey;
  quantity: number;
}

interface FitQuantityOptions {
  allowNegativeQuantity: boolean;
  enforceStockLimit: boolean;
  /** Saved lines give their stock back, and rows of one specification share it. */
  includeOriginalQuantityInStockLimit: boolean;
  stockRows?: readonly SkuRow[];
  stockGroupConfig?: StockGroupConfig;
  skuQuantities: SkuQuantities;
}

/** The latest pack of a product counts. */
export function buildProductFitSql(productId: string): SqlStatement {
  return {
    sql: 'SELECT fit FROM product_fit WHERE product_id = :productId ORDER BY id DESC LIMIT 1',
    params: { productId },
  };
}

/**
 * Reads a stored table: its first row holds the ids of the sizes, the first cell of each other row the id of a colour.
 * Undefined for what isn't one, or holds nothing.
 */
export function parseProductFit(source: unknown): ProductFit | undefined {
  const table = isRecord(source) ? source : decodedTable(source);
  const header = table?.['1'];
  if (!table || !isRecord(header)) return undefined;
  const cells = new Map<string, ProductFitCell>();
  for (const [rowKey, row] of Object.entries(table)) {
    if (rowKey === '1' || !isRecord(row)) continue;
    const colorId = trimmedText(row['1']);
    for (const [columnKey, heading] of Object.entries(header)) {
      const sizeId = trimmedText(heading);
      const quantity = Number(trimmedText(row[columnKey]));
      const specification = specificationKey({ colorId, sizeId });
      if (columnKey === '1' || !isId(colorId) || !isId(sizeId) || cells.has(specification)) continue;
      if (Number.isFinite(quantity) && quantity > 0) cells.set(specification, { colorId, sizeId, quantity });
    }
  }
  return cells.size > 0 ? { cells: [...cells.values()] } : undefined;
}

export function matchProductFitSkuEntries(
  fit: ProductFit | null | undefined,
  skuRows: readonly SkuRow[],
): ProductFitEntry[] {
  if (!fit) return [];
  const rows = firstRows(skuRows);
  return fit.cells.flatMap(cell => {
    const row = rows.get(specificationKey(cell));
    return row ? entryOf(row, cell) : [];
  });
}

/**
 * What one pack changes. Where a product has one, a specification that it leaves out counts as a single piece;
 * `includeWithoutConfiguredFit` counts so for products without a pack, too.
 */
export function buildProductFitOperationEntries(
  entries: readonly ProductFitEntry[],
  skuRows: readonly SkuRow[],
  { includeWithoutConfiguredFit = false } = {},
): ProductFitEntry[] {
  if (entries.length === 0 && !includeWithoutConfiguredFit) return [];
  const configured = new Map(entries.map(entry => [specificationKey(entry), entry]));
  return [...firstRows(skuRows)].map(
    ([specification, row]) =>
      configured.get(specification) ??
      entryOf(row, { colorId: row.colorId, sizeId: row.sizeId, quantity: 1 }),
  );
}

/** Whole packs only. */
export function productFitPackCount(entries: readonly ProductFitEntry[], quantities: SkuQuantities): number {
  if (entries.length === 0) return 0;
  const packs = entries.map(({ skuKey, quantity }) =>
    new ExactDecimal(Math.max(0, quantities[skuKey] ?? 0)).dividedBy(quantity).floor().toNumber(),
  );
  return Math.min(...packs);
}

/** The quantities that `quantityOf` asks for, as far as the stock allows. */
export function resolveProductFitQuantityUpdates(
  entries: readonly ProductFitEntry[],
  quantityOf: (entry: ProductFitEntry) => number,
  options: FitQuantityOptions,
): { stockLimited: boolean; updates: SkuQuantityUpdate[] } {
  const { enforceStockLimit, includeOriginalQuantityInStockLimit, stockRows = [] } = options;
  const working = { ...options.skuQuantities };
  const rows = new Map(stockRows.map(row => [row.key, row]));
  const limits = createSkuStockLimits(
    stockRows,
    includeOriginalQuantityInStockLimit,
    options.stockGroupConfig,
  );
  const wanted = entries.map(entry => {
    const quantity = quantityOf(entry);
    return { entry, quantity: options.allowNegativeQuantity ? quantity : Math.max(0, quantity) };
  });
  if (enforceStockLimit && includeOriginalQuantityInStockLimit) {
    // What one size gives up is there for the others of its stock.
    for (const { entry, quantity } of wanted) {
      if (quantity < (working[entry.skuKey] ?? 0)) working[entry.skuKey] = quantity;
    }
  }

  let stockLimited = false;
  const updates = wanted.map(({ entry, quantity }) => {
    const { skuKey } = entry;
    const row = rows.get(skuKey);
    const limit = row ? limits(row, working) : skuStockLimit(entry, includeOriginalQuantityInStockLimit);
    const isCut = enforceStockLimit && quantity >= 0 && quantity > limit;
    if (isCut) stockLimited = true;
    const allowed = isCut ? Math.max(0, limit) : quantity;
    working[skuKey] = allowed;
    return { skuKey, quantity: allowed };
  });
  return { stockLimited, updates };
}

/** Some tables went through the server's escaping, even twice. */
function decodedTable(source: unknown): Record<string, unknown> | undefined {
  if (typeof source !== 'string' || source.trim() === '') return undefined;
  let text = source.trim();
  for (let pass = 0; pass < 2; pass += 1) {
    text = text
      .replace(/&amp;/gi, '&')
      .replace(/&quot;|&#34;|&#x22;/gi, '"')
      .replace(/&comma;/gi, ',');
  }
  try {
    const table: unknown = JSON.parse(text.replaceAll("'", '"'));
    return isRecord(table) ? table : undefined;
  } catch {
    // A damaged table sells as a product without a pack.
    return undefined;
  }
}

function firstRows(skuRows: readonly SkuRow[]): Map<string, SkuRow> {
  const rows = new Map<string, SkuRow>();
  for (const row of skuRows) {
    const specification = specificationKey(row);
    if (!rows.has(specification)) rows.set(specification, row);
  }
  return rows;
}

function entryOf(row: SkuRow, { colorId, sizeId, quantity }: ProductFitCell): ProductFitEntry {
  const { key: skuKey, colorName, sizeName, stock, originalQuantity } = row;
  return { colorId, sizeId, quantity, skuKey, colorName, sizeName, stock, originalQuantity };
}

function specificationKey({ colorId, sizeId }: Pick<SkuRow, 'colorId' | 'sizeId'>): string {
  return `${colorId}\n${sizeId}`;
}

function isId(text: string): boolean {
  return text !== '' && text !== '0';
}

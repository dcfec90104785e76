import { serverNumber } from '#/data/serverValues';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { generateUniqueKey } from '#/utils/randomText';
import type { StorageOptionRow, StorageProductRow } from '../storageLookups';
import type { StorageEditLine } from './storageEditLine';
import type { LineSupplier } from './storageSuppliers';

/** What a product comes in: at least one colour and one size, if need be without a name. */
export interface ProductGoods {
  colors: readonly StorageOptionRow[];
  sizes: readonly StorageOptionRow[];
  /** Of new lines. */
  supplier: LineSupplier;
  /** Of new lines, too; empty where only the supplier knows it. */
  price: string;
}

/** Texts as typed, under the keys of their cells. */
export type CellQuantities = Readonly<Record<string, string>>;

export function cellKey(color: { id: string }, size: { id: string }): string {
  return `${color.id || '0'}#${size.id || '0'}`;
}

/** Of two lines with the same goods the later one has the cell. */
export function quantitiesOf(lines: readonly StorageEditLine[]): CellQuantities {
  return Object.fromEntries(
    // Typing would take the comma of the thousands for a point.
    lines.map(({ color, size, quantity }) => [cellKey(color, size), quantity.replaceAll(',', '') || '0']),
  );
}

export function steppedQuantity(quantity: string | undefined, step: 1 | -1): string {
  return String(Math.max(0, sumOrderQuantities([serverNumber(quantity), step])));
}

export function piecesOfColor(
  color: StorageOptionRow,
  { sizes }: ProductGoods,
  quantities: CellQuantities,
): number {
  return sumOrderQuantities(sizes.map(size => serverNumber(quantities[cellKey(color, size)])));
}

/** Of all that the order will have of the product. */
export function piecesOfProduct(
  goods: ProductGoods,
  quantities: CellQuantities,
  lines: readonly StorageEditLine[],
): number {
  const inCells = goods.colors.map(color => piecesOfColor(color, goods, quantities));
  if (inCells.every(pieces => pieces === 0)) return 0;
  const besides = linesWithoutCell(goods, lines).map(({ quantity }) => serverNumber(quantity));
  return sumOrderQuantities([...inCells, ...besides]);
}

/**
 * The product's lines in place of the former ones. A line that no cell stands for stays as it is, but with nothing in any
 * cell the product leaves the order.
 */
export function linesOfCells(
  product: StorageProductRow,
  goods: ProductGoods,
  quantities: CellQuantities,
  lines: readonly StorageEditLine[],
): StorageEditLine[] {
  const former = new Map(lines.map(line => [cellKey(line.color, line.size), line]));
  const entered = goods.colors.flatMap(color =>
    goods.sizes.flatMap(size => {
      const key = cellKey(color, size);
      const quantity = quantities[key] ?? '0';
      if (serverNumber(quantity) <= 0) return [];
      const line = former.get(key) ?? newLine(goods);
      return {
        ...line,
        product: { id: product.id, value: product.product_no },
        color: { id: color.id, value: color.value },
        size: { id: size.id, value: size.value },
        picUrl: color.picUrl || product.mainImage,
        quantity,
      };
    }),
  );
  return entered.length === 0 ? [] : [...entered, ...linesWithoutCell(goods, lines)];
}

/** Their colour or size is no longer the product's, or a later line has the cell. */
function linesWithoutCell(
  { colors, sizes }: ProductGoods,
  lines: readonly StorageEditLine[],
): StorageEditLine[] {
  const inCell = new Map(lines.map(line => [cellKey(line.color, line.size), line]));
  const cells = new Set(colors.flatMap(color => sizes.map(size => cellKey(color, size))));
  return lines.filter(line => {
    const key = cellKey(line.color, line.size);
    return !cells.has(key) || inCell.get(key) !== line;
  });
}

function newLine({ supplier, price }: ProductGoods): StorageEditLine {
  const nothing = { id: '', value: '' };
  return {
    ...supplier,
    key: generateUniqueKey(),
    product: nothing,
    color: nothing,
    size: nothing,
    picUrl: '',
    picRelationType: '1',
    compareResult: '',
    quantity: '',
    price,
    isPriceAwaited: true,
    capability: '',
    dozen: '',
    mantissa: '1',
    deliveryFeeDetail: '',
    perSize: '',
    perCapability: '',
    fundState: '',
    savedFields: {},
  };
}

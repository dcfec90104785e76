import { generateUniqueKey } from '#/utils/randomText';
import { sumOfQuantities } from './quantities';
import type { ClothFit } from './yarnProduction';

/** The colour grid as it is edited: yarns across, colour rows down. */

export interface YarnColumn {
  key: string;
  /** Of the cloth; empty for a name that was typed. */
  id: string;
  name: string;
  type: string;
}

export interface ColorCell {
  key: string;
  colorCode: string;
  colorName: string;
  colorId: string;
}

/** Undyed goods have it in every yarn. */
export type GreigeColor = Omit<ColorCell, 'key'>;

export interface ColorRow {
  id: string;
  /** One for each yarn column, in their order. */
  products: ColorCell[];
  quantity: string;
  remark: string;
}

/** Stands for all colour rows as long as the goods are undyed. */
export const MERGED_ROW_ID = 'COLORED_YARN_MERGED';
const COLORED_YARN = '2';

export function hasColoredYarn(columns: readonly { type: string }[]): boolean {
  return columns.some(({ type }) => type === COLORED_YARN);
}

export function totalQuantity(rows: readonly ColorRow[]): number {
  return sumOfQuantities(rows.map(({ quantity }) => quantity));
}

/** The rows over which the quantities of send-outs are spread. */
export function sendOutRows(
  columns: readonly YarnColumn[],
  rows: readonly ColorRow[],
  greige: GreigeColor,
): ColorRow[] {
  if (hasColoredYarn(columns)) return [...rows];
  return [
    {
      id: MERGED_ROW_ID,
      products: columns.map(({ key }) => ({ key, ...greige })),
      quantity: String(totalQuantity(rows) || ''),
      remark: '',
    },
  ];
}

export function emptyCell(): ColorCell {
  return { key: generateUniqueKey(), colorCode: '', colorName: '', colorId: '' };
}

export function yarnColumnsOf(clothFit: ClothFit): YarnColumn[] {
  return clothFit.map(({ cloth_id, cloth_name, cloth_type }) => ({
    key: generateUniqueKey(),
    id: cloth_id,
    name: cloth_name,
    type: cloth_type,
  }));
}

/** As many rows as the first yarn has colours, unless another count is given. */
export function colorRowsOf(
  clothFit: ClothFit,
  quantityOfRow: (at: number) => string = () => '',
  count = clothFit[0]?.detail.length ?? 0,
): ColorRow[] {
  return Array.from({ length: count }, (_, at) => ({
    id: generateUniqueKey(),
    products: clothFit.map(({ detail }) => ({
      key: generateUniqueKey(),
      colorCode: detail[at]?.color_no ?? '',
      colorName: detail[at]?.color_name ?? '',
      colorId: detail[at]?.color_id ?? '',
    })),
    quantity: quantityOfRow(at),
    remark: '',
  }));
}

/** `cloth_fit` as the server takes it. */
export function clothFitOf(columns: readonly YarnColumn[], rows: readonly ColorRow[]): object[] {
  return columns.map(({ id, name }, at) => ({
    cloth_id: id,
    cloth_name: name,
    detail: rows.map(({ products }) => ({
      color_id: products[at]?.colorId ?? '',
      color_name: products[at]?.colorName ?? '',
      color_no: products[at]?.colorCode ?? '',
    })),
  }));
}

/** `quantity_fit` as the server takes it. What a row without a quantity has, "0" or nothing, depends on the request. */
export function quantityFitOf(rows: readonly ColorRow[], quantityOf: (row: ColorRow) => string): object[] {
  const detail = rows.map(row => ({
    color_id: row.products[0]?.colorId ?? '',
    quantity: quantityOf(row),
  }));
  return [{ size_id: '0', detail }];
}

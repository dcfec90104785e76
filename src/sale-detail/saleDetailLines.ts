import { recordsOf, type ServerFields, serverNumber } from '#/data/serverValues';
import { sumOrderAmounts, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { soldRows } from '#/sales-order/salesOrderResponseLines';
import { formatNumberToEn } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';

const fields = [
  'id',
  'product_id',
  'product_no',
  'w_name',
  'color_id',
  'color_name',
  'size_name',
  'sort',
  'quantity',
  'fdml_quantity',
  'price',
  'dml_price',
  'fdml_price',
  'discount',
  'dml_discount',
  'fdml_discount',
  'discount_money',
  'dml_discount_money',
  'dml_money',
  'capability',
  'fdml_capability',
  'mantissa',
  'compare_result',
  'is_promotion',
] as const;

/** One product in one colour, size and warehouse, in the server's names and with its texts. */
export type SaleDetailLine = Record<(typeof fields)[number], string> & {
  pics: ServerFields[];
  /** Came back, and stands apart from what was sold. */
  isReturned: boolean;
};

export function saleDetailLines(detail: unknown, isReturned: boolean): SaleDetailLine[] {
  return soldRows(detail).map(line => {
    const texts = Object.fromEntries(fields.map(field => [field, textOf(line[field])]));
    return { ...(texts as Record<(typeof fields)[number], string>), pics: recordsOf(line.pics), isReturned };
  });
}

/** By the place that the company gave each size; lines without one come last. */
export function inSizeOrder(lines: readonly SaleDetailLine[]): SaleDetailLine[] {
  const placeOf = ({ sort }: SaleDetailLine) => {
    const place = Number.parseInt(sort, 10);
    return Number.isNaN(place) ? Number.MAX_SAFE_INTEGER : place;
  };
  return [...lines].sort((one, other) => placeOf(one) - placeOf(other));
}

export function quantityText(lines: readonly SaleDetailLine[]): string {
  return formatNumberToEn(sumOrderQuantities(lines.map(line => serverNumber(line.quantity))), 0);
}

export function moneyText(lines: readonly SaleDetailLine[], decimals: number | string): string {
  return formatNumberToEn(sumOrderAmounts(lines.map(line => serverNumber(line.discount_money))), decimals);
}

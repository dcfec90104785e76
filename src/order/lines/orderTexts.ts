import { formatNumberToEn } from '#/utils/numberText';
import { oncePerObject } from '#/utils/oncePerObject';
import { trimmedText } from '#/utils/textOf';
import { formatDiscountInputValue, normalizeDiscountPercent } from './discountPercent';
import type { OrderItem } from './OrderItem';
import { ExactDecimal, sumOrderQuantities } from './orderArithmetic';

export { formatDiscountInputValue };

/** Unlike the one of `orderValueHelpers` it trims and takes no fallback. */
export const textValue = trimmedText;

export function firstTextValue(...values: unknown[]): string {
  for (const value of values) {
    const text = trimmedText(value);
    if (text !== '') return text;
  }
  return '';
}

/** The texts, each once. */
export function distinctTexts(values: readonly unknown[]): string[] {
  return [...new Set(values.map(trimmedText).filter(text => text !== ''))];
}

/** With all of the value's own decimals. */
export function formatQuantity(value: number): string {
  return formatNumberToEn(value, 0);
}

/** In cart and scan views: at most three decimals, no groups, "0" for what is no number. */
export function formatQuantityDisplay(value: number): string {
  if (Number.isSafeInteger(value)) return String(value);
  return Number.isFinite(value) ? new ExactDecimal(value).toDecimalPlaces(3).toFixed() : '0';
}

export function formatAmount(value: number, decimalPlaces = 2): string {
  return formatNumberToEn(value, decimalPlaces, false);
}

/** What is sold and what comes back, apart: "-3 +10". */
export function formatSummaryQuantity(
  lines: readonly OrderItem[],
  quantityOf?: (line: OrderItem) => unknown,
): string {
  return quantityOf ? summaryQuantity(lines, quantityOf) : ownSummaryQuantity(lines);
}

/** A change of lines asks for it several times. */
const ownSummaryQuantity = oncePerObject((lines: readonly OrderItem[]) =>
  summaryQuantity(lines, line => line.quantity),
);

function summaryQuantity(lines: readonly OrderItem[], quantityOf: (line: OrderItem) => unknown): string {
  const quantities = lines.map(line => Number(quantityOf(line))).filter(Number.isFinite);
  const positive = sumOrderQuantities(quantities.filter(quantity => quantity > 0));
  const negative = sumOrderQuantities(quantities.filter(quantity => quantity < 0));
  if (negative === 0) return formatQuantity(positive);
  return positive === 0
    ? formatQuantity(negative)
    : `${formatQuantity(negative)} +${formatQuantity(positive)}`;
}

export function formatQuestionTitle(text: string): string {
  return text.includes('?') ? text : `${text} ?`;
}

/** A typed discount of the whole order; undefined when it is none. */
export function normalizedDiscountPercent(text: string): number | undefined {
  const percent = Number(text.replace(',', '.'));
  return percent >= 0 && percent <= 100 ? normalizeDiscountPercent(percent) : undefined;
}

/** Such as "12.5×3 -10%". The price comes as text, since its callers write it differently. */
export function orderPriceText(price: string, quantity: number, discount: number): string {
  const quantityPart = quantity === 0 ? '' : `×${formatQuantity(quantity)}`;
  const discountPart = discount > 0 && discount <= 100 ? ` -${discount}%` : '';
  return price + quantityPart + discountPart;
}

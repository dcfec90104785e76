import type { StocktakingTotals } from './StocktakingProductGroup';

type Quantities = Pick<StocktakingTotals, 'before' | 'after'>;

/** With two decimals at most. */
export function formatStocktakingQuantity(value: number): string {
  return String(Number.isInteger(value) ? value : Number(value.toFixed(2)));
}

/** Empty where nothing is missing or too much, unless a 0 is wanted. */
export function formatDifference({ before, after }: Quantities, showZero = false): string {
  const text = formatStocktakingQuantity(after - before);
  if (Number(text) === 0) return showZero ? '0' : '';
  return after > before ? `+${text}` : text;
}

export function formatBeforeAfter({ before, after }: Quantities): string {
  return `${formatStocktakingQuantity(before)}→${formatStocktakingQuantity(after)}`;
}

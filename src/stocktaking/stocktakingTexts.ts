import type { StocktakingTotals } from './StocktakingProductGroup';

/** With two decimals at most. */
export function formatStocktakingQuantity(value: number): string {
  return String(Number.isInteger(value) ? value : Number(value.toFixed(2)));
}

/** Empty where nothing is missing or too much, unless a 0 is wanted. */
export function formatDifference({ before, after }: StocktakingTotals, showZero = false): string {
  const text = formatStocktakingQuantity(after - before);
  if (Number(text) === 0) return showZero ? '0' : '';
  return after > before ? `+${text}` : text;
}

export function formatBeforeAfter({ before, after }: StocktakingTotals): string {
  return `${formatStocktakingQuantity(before)}→${formatStocktakingQuantity(after)}`;
}

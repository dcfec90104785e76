/*
 * Finds products by a part of their number, regardless of case and outer spaces, for a list of
 * numbers, for product lines and for sku rows. All three searches clean the typed text in the same
 * way, so they agree on what matches.
 */
import type { BatchProductLine } from './BatchCartLine';
import type { BatchSkuRow } from './skuRows';

/** Product numbers in the order of the lines, each once. */
export function matchingProductNos(lines: readonly BatchProductLine[], text: string): string[] {
  // Every text includes the empty one, so an empty search yields all numbers.
  const needle = needleOf(text);
  const numbers = new Set(lines.map(line => line.product_no));
  return [...numbers].filter(productNo => productNo.toLowerCase().includes(needle));
}

/**
 * An empty search hands back the given array itself, not a copy.
 */
export function matchingProductLines(
  lines: readonly BatchProductLine[],
  text: string,
): readonly BatchProductLine[] {
  const needle = needleOf(text);
  return needle === '' ? lines : lines.filter(line => line.product_no.toLowerCase().includes(needle));
}

/** Whole products, with all that lies under them. */
export function matchingSkuRows(
  rows: readonly BatchSkuRow[],
  lines: readonly BatchProductLine[],
  text: string,
): readonly BatchSkuRow[] {
  if (needleOf(text) === '') return rows;
  const numbers = new Set(matchingProductNos(lines, text));
  // Only headings are compared with the hits; their keys then bring in the rows that belong to the
  // same group.
  const groups = new Set(
    rows.flatMap(row => (row.type === 'product_header' && numbers.has(row.product_no) ? row.key : [])),
  );
  return rows.filter(row => groups.has(row.productGroupKey));
}

export function needleOf(text: string): string {
  return text.trim().toLowerCase();
}

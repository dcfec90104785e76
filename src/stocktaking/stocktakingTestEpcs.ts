import { normalizedEpc } from '#/order/lines/normalizedEpc';

/**
 * To try out a count without the goods, one read of the trigger stands for many tags. They are of products whose
 * supplier's numbers only the sample company knows: elsewhere nothing is counted.
 */

export const STOCKTAKING_TEST_TRIGGER = '099999999999999999999999999999';

/** The supplier's numbers on the test tags. */
export const stocktakingTestNumbers = {
  /** Tags of the short form have room for long product numbers, the others don't. */
  products: [99_999_999_901, 99_999_999_902, 999_903, 999_904],
  colors: [9901, 9902, 9903],
  sizes: [97, 98],
} as const;

const [firstProduct, secondProduct, thirdProduct, fourthProduct] = stocktakingTestNumbers.products;

const testTags = [
  ...tagsOf(firstProduct, 60, shortTag),
  ...tagsOf(secondProduct, 40, shortTag),
  ...tagsOf(thirdProduct, 40, (...numbers) => longTag(30, ...numbers)),
  ...tagsOf(fourthProduct, 30, (...numbers) => longTag(32, ...numbers)),
];

/** The tags that one read stands for: mostly itself. */
export function expandStocktakingTestEpcs(epc: string): readonly string[] {
  return normalizedEpc(epc) === STOCKTAKING_TEST_TRIGGER ? testTags : [epc];
}

type WriteTag = (product: number, color: number, size: number, piece: number) => string;

function tagsOf(product: number, count: number, write: WriteTag): string[] {
  const { colors, sizes } = stocktakingTestNumbers;
  return Array.from({ length: count }, (_, piece) =>
    write(product, colors[piece % colors.length] ?? 0, sizes[piece % sizes.length] ?? 0, piece + 1),
  );
}

function shortTag(product: number, color: number, size: number, piece: number): string {
  return `0${field(product, 11)}${field(color, 4)}${field(size, 2)}${field(piece, 6)}`;
}

function longTag(length: 30 | 32, product: number, color: number, size: number, piece: number): string {
  const numbers = `01${field(0, 8)}${field(product, 6)}${field(color, 4)}${field(size, 4)}`;
  return numbers + field(piece, length - numbers.length);
}

function field(value: number, length: number): string {
  return String(value).padStart(length, '0');
}

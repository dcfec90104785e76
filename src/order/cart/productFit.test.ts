/*
 * Follows a pack from its stored table to the quantities in the cart: reading it, matching it with
 * SKU rows, counting whole packs and filling up within the stock. The first cases go from `table`
 * to `cells`; the pack test takes the same table on to `rows`, and the last one has two rows of
 * its own that share a stock.
 */
import { testSkuRow } from '#standin/jest/cart';
import {
  buildProductFitOperationEntries,
  matchProductFitSkuEntries,
  parseProductFit,
  productFitPackCount,
  resolveProductFitQuantityUpdates,
} from './productFit';

/** One S and two M in red, one M in blue. */
const table = { 1: { 1: '', 2: 1, 3: ' 2 ' }, 2: { 1: '1', 2: '1', 3: 2 }, 3: { 1: 2, 2: '', 3: 1 } };
/**
 * Column by column within each row of the table. The empty cell for S in blue reads as 0 and gives
 * no cell.
 */
const cells = [
  { colorId: '1', sizeId: '1', quantity: 1 },
  { colorId: '1', sizeId: '2', quantity: 2 },
  { colorId: '2', sizeId: '2', quantity: 1 },
];
const text = JSON.stringify(table);

test.each<[string, unknown]>([
  ['a record', table],
  ['its text', ` ${text} `],
  ['a text with single quotes', text.replaceAll('"', "'")],
  ['a text that was escaped twice', text.replaceAll('"', '&amp;quot;').replaceAll(',', '&comma;')],
])('a pack is read from %s', (_, source) => {
  expect(parseProductFit(source)).toEqual({ cells });
});

// In the last table the colour '0' is no id and -1 is no quantity, so no cell is left, and that
// counts as no pack at all.
test.each<[string, unknown]>([
  ['nothing', ' '],
  ['a list', '[{"1": {"2": 1}}]'],
  ['a damaged text', text.slice(1)],
  ['a table without sizes', '{"1": [1, 2], "2": {"1": 3, "2": 1}}'],
  ['a table without colours or numbers', '{"1": {"2": 1}, "2": {"1": 0, "2": 1}, "3": {"1": 3, "2": "-1"}}'],
])('%s is no pack', (_, source) => {
  expect(parseProductFit(source)).toBeUndefined();
});

const rows = [
  testSkuRow({ sizeId: '1', stock: 5 }),
  testSkuRow({ sizeId: '2', stock: 7 }),
  testSkuRow({ sizeId: '2', capability: 12 }),
  testSkuRow({ sizeId: '3', stock: 1 }),
];
/**
 * The third row is skipped, as it repeats the specification of the second and the first row of
 * each counts.
 */
const [small = '', medium = '', , large = ''] = rows.map(({ key }) => key);

test('a pack changes the rows that are there; what it leaves out counts one piece', () => {
  // The M in blue has no row here and drops out.
  const entries = matchProductFitSkuEntries(parseProductFit(table), rows);
  expect(entries.map(({ skuKey, quantity }) => [skuKey, quantity])).toEqual([
    [small, 1],
    [medium, 2],
  ]);
  const operation = buildProductFitOperationEntries(entries, rows);
  expect(operation.map(({ skuKey, quantity }) => [skuKey, quantity])).toEqual([
    [small, 1],
    [medium, 2],
    [large, 1],
  ]);
  expect(buildProductFitOperationEntries([], rows)).toEqual([]);
  expect(buildProductFitOperationEntries([], rows, { includeWithoutConfiguredFit: true })).toHaveLength(3);

  // 5 pieces of S make 5 packs, 7 of M at 2 each make 3.5, and the smallest whole number counts:
  // 3.
  expect(productFitPackCount(entries, { [small]: 5, [medium]: 7 })).toBe(3);
  expect([productFitPackCount(entries, { [small]: 5 }), productFitPackCount([], {})]).toEqual([0, 0]);

  const fill = (packs: number, enforceStockLimit: boolean) =>
    resolveProductFitQuantityUpdates(operation, ({ quantity }) => packs * quantity, {
      allowNegativeQuantity: false,
      enforceStockLimit,
      includeOriginalQuantityInStockLimit: false,
      skuQuantities: {},
    });
  const quantities = ({ stockLimited, updates }: ReturnType<typeof fill>) => [
    stockLimited,
    ...updates.map(({ quantity }) => quantity),
  ];
  // Four packs ask for 4, 8 and 4 pieces; the stock of 5, 7 and 1 cuts the last two.
  expect(quantities(fill(4, true))).toEqual([true, 4, 7, 1]);
  expect(quantities(fill(4, false))).toEqual([false, 4, 8, 4]);
  // Negative wishes become 0 before they meet the stock, so this doesn't count as limited.
  expect(quantities(fill(-1, true))).toEqual([false, 0, 0, 0]);
});

test('what one line gives up another of the same goods may take', () => {
  const stockRows = [
    testSkuRow({ sizeId: '1', stock: 2, originalQuantity: 4, orderItemKey: '7' }),
    testSkuRow({ key: 'second', sizeId: '1', stock: 2, orderItemKey: '8' }),
  ];
  const [first = '', second = ''] = stockRows.map(({ key }) => key);
  // Each row goes in alone, since of two rows with one specification only the first would get an
  // entry.
  const entries = stockRows.flatMap(row =>
    buildProductFitOperationEntries([], [row], { includeWithoutConfiguredFit: true }),
  );
  // The 2 in stock and the 4 saved make 6 to share. The first line goes down to 1, which leaves 5
  // of the 9 that the second asks for. The reversed order shows that the second gets them even
  // when its turn comes first.
  const { updates } = resolveProductFitQuantityUpdates(
    [...entries].reverse(),
    ({ skuKey }) => (skuKey === first ? 1 : 9),
    {
      allowNegativeQuantity: false,
      enforceStockLimit: true,
      includeOriginalQuantityInStockLimit: true,
      stockRows,
      skuQuantities: { [first]: 4 },
    },
  );
  expect(updates).toEqual([
    { skuKey: second, quantity: 5 },
    { skuKey: first, quantity: 1 },
  ]);
});

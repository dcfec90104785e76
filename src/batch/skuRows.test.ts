/*
 * Checks the rows that come from cart products under different permissions, and the keys that can
 * be selected in them. The same five lines run through the real path each time, from cart lines
 * and permission to flat rows, and written() reduces the result to short texts that can be
 * compared.
 */
import { buildBatchPermission } from './batchPermissions';
import { distinctKeys, selectableKeys } from './batchSelection';
import { cartLinesFromCartProducts } from './inApp/batchLines';
import { buildSkuFlatRows } from './inApp/batchSkuRows';
import type { BatchSkuRow } from './skuRows';

const line = (key: string, fields: object) => ({
  __lineKey: key,
  product_no: 'A1',
  color_id: 1,
  color_name: 'Red',
  size_name: 'M',
  price: 10,
  discount: 0,
  quantity: 2,
  capability: 12,
  w_name: 'Prato',
  ...fields,
});
/**
 * Each line differs from the defaults in what it tests: the order by sort, an empty size in a
 * split carton, another price without a capability, a negative quantity, and a second colour.
 */
const products = [
  line('m', { sort: '2' }),
  line('s', { sort: '1', size_name: '', __isCartonSplit: true }),
  line('dear', { price: 12, quantity: 3, capability: '' }),
  line('back', { quantity: -1 }),
  line('blue', { color_id: 2, color_name: 'Blue' }),
];

/**
 * The tables use format 1 for pieces and 2 for cartons. The config lookup finds nothing, which
 * does no harm as the texts leave pictures out.
 */
function rowsOf(sale: object, storage_format = '1'): BatchSkuRow[] {
  const permission = buildBatchPermission({ sale: { ...sale }, storage_format });
  return buildSkuFlatRows(cartLinesFromCartProducts(products), permission, () => undefined);
}

/** Each row in a few words: what it is, what it shows, and a bar where its product ends. */
function written(rows: readonly BatchSkuRow[]): string[] {
  return rows.map(row => {
    // Not every kind of row has isLastIndex, hence the check with "in".
    const end = 'isLastIndex' in row && row.isLastIndex ? ' |' : '';
    switch (row.type) {
      case 'product_header':
        return `${row.product_no}: ${row.quantity}`;
      case 'color_group':
        return `${row.color_name} ${row.price}: ${row.quantity}${end}`;
      case 'size_row':
        return `- ${row.size_name} ${row.displayQuantity}${end}`;
      case 'box_group':
        return row.boxHeaders
          .map(
            box =>
              `${box.lines.map(({ price, displayQuantity }) => `${price}: ${displayQuantity}`).join(', ')}`,
          )
          .join(' / ');
      default:
        return `${row.isFirstInColor ? row.color_name : '-'} ${row.price}: ${row.displayQuantity}${end}`;
    }
  });
}

// For pieces the returned line gets a heading of its own, so A1 has 9 (2 + 2 + 3 + 2) and then -1.
// Cartons keep it with the rest, which makes 8. There the empty size is shown as the capability
// 12, and the empty capability counts as 1, as in "3 × 1". The line with sort 1 comes before the
// one with sort 2.
test.each([
  [
    'pieces by colour and size, what comes back apart',
    rowsOf({ color: '1', size: '1' }),
    [
      'A1: 9',
      'Red 10: 4',
      '-  2',
      '- M 2',
      'Red 12: 3',
      '- M 3',
      'Blue 10: 2 |',
      '- M 2 |',
      'A1: -1',
      'Red 10: -1 |',
      '- M -1 |',
    ],
  ],
  [
    'pieces by colour',
    rowsOf({ color: '1' }),
    ['A1: 9', 'Red 10: 2', '- 10: 2', '- 12: 3', 'Blue 10: 2 |', 'A1: -1', 'Red 10: -1 |'],
  ],
  ['pieces by size', rowsOf({ size: '1' }), ['A1: 9', 'A1: -1']],
  [
    'cartons by colour and size',
    rowsOf({ color: '1', size: '1' }, '2'),
    [
      'A1: 8',
      'Red 10: 3',
      '- 12 2 × 12',
      '- M 2 × 12',
      '- M -1 × 12',
      'Red 12: 3',
      '- M 3 × 1',
      'Blue 10: 2 |',
      '- M 2 × 12 |',
    ],
  ],
  [
    'cartons by colour',
    rowsOf({ color: '1' }, '2'),
    ['A1: 8', 'Red 10: 2 × 12', '- 10: 2 × 12', '- 12: 3 × 1', '- 10: -1 × 12', 'Blue 10: 2 × 12 |'],
  ],
  ['cartons', rowsOf({}, '2'), ['A1: 8', '10: 2 × 12, 10: 2 × 12, 10: -1 × 12, 10: 2 × 12 / 12: 3 × 1']],
])('%s', (_, rows, lines) => {
  expect(written(rows)).toEqual(lines);
});

// With sizes alone only the headings are left as rows, and the keys of their lines must still be
// found through them.
test.each([
  ['colours and sizes', { color: '1', size: '1' }, '1'],
  ['sizes alone, which have no rows of their own', { size: '1' }, '1'],
  ['cartons', {}, '2'],
])('"select all" takes every line that is not locked: %s', (_, sale, storageFormat) => {
  const keys = selectableKeys(rowsOf(sale, storageFormat), new Set(['order-item:m']));
  // Both sides are sorted, since only the set of keys matters here. The locked "m" is the one line
  // left out.
  expect([...keys].sort()).toEqual(['back', 'blue', 'dear', 's'].map(key => `order-item:${key}`));
});

// The count runs for each key by itself: the third "sr_1" gets #2 although "sr_2" stands in
// between.
test('rows of lines that share one key are still told apart', () => {
  expect(distinctKeys(['sr_1', 'sr_1', 'sr_2', 'sr_1'])).toEqual(['sr_1', 'sr_1#1', 'sr_2', 'sr_1#2']);
});

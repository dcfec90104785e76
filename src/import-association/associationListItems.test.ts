/*
 * Checks how rows are turned into the flat list of lines that make up the product cards. It covers
 * which lines a card has, that their keys are unique and stay put while prices change, and that an
 * edit to one product leaves the line objects of the others untouched.
 */
import type { AssociationRow } from './AssociationRow';
import { type AssociationItemOptions, createAssociationItemSource } from './associationListItems';
import { withLocalItem } from './localItemChoice';
import { storageProductToAssociationRow } from './storageProductToAssociationRow';

const permissions = { showPurchasePrice: true, showSalePrices: false, userClientTypeIds: ['1'] };

/**
 * Each row has one purchase and one sale price. With the permissions above only the purchase price
 * is shown.
 */
function row(productNo: string, colors: Record<string, string[]>): AssociationRow {
  const product = Object.entries(colors).map(([colorName, sizes]) => ({
    colorName,
    quantity: 1,
    sizes: sizes.map(sizeName => ({ sizeName, quantity: 1 })),
  }));
  const made = storageProductToAssociationRow({ productNo, quantity: 1, colors: product }, 0);
  const priceFields = [
    { key: 'p', label: '', value: '1', kind: 'purchase' },
    { key: 's', label: '', value: '2', kind: 'sale', clientType: '1' },
  ] as const;
  return { ...made, local: { ...made.local, priceFields } };
}

// M occurs in both colours but gives one line, hence two sizes in the first case. A section whose
// lines are all left out loses its heading as well.
test.each<[string, Record<string, string[]>, AssociationItemOptions, string]>([
  [
    'each colour and size once',
    { red: ['S', 'M'], blue: ['M'] },
    { permissions },
    'images productNo section color color section size size section price',
  ],
  [
    'no sizes without a name',
    { red: [' ', ''] },
    { permissions },
    'images productNo section color section price',
  ],
  [
    'no sizes where the goods have none',
    { red: ['S'] },
    { permissions, showSize: false },
    'images productNo section color section price',
  ],
  [
    'no prices that the user may not see',
    { red: ['S'] },
    { permissions: { ...permissions, showPurchasePrice: false } },
    'images productNo section color section size',
  ],
])('a card has %s', (_what, colors, options, expected) => {
  // 'A###' is the key of a product that has a number but no link or supplier.
  const items = createAssociationItemSource()([row('A', colors)], ['A###'], options);
  expect(items.map(({ type }) => type).join(' ')).toBe(expected);
  expect(items.filter(({ isLastInProduct }) => isLastInProduct)).toEqual([items.at(-1)]);
  expect(new Set(items.map(({ key }) => key)).size).toBe(items.length);
});

test('a price keeps its field when the prices of the chosen item arrive', () => {
  const made = row('A', { red: ['S'] });
  const keysOf = (...fields: [key: string, kind: 'purchase' | 'sale'][]) => {
    const priceFields = fields.map(([key, kind]) => ({ key, kind, label: '', value: '', clientType: '1' }));
    const items = createAssociationItemSource()(
      [{ ...made, local: { ...made.local, priceFields } }],
      [made.upstream.key],
      { permissions: { ...permissions, showSalePrices: true } },
    );
    return items.flatMap(item => (item.type === 'price' ? [item.key] : []));
  };
  // The purchase price first has the key 'purchase' and later '1_0_1', and it moves from second to
  // first place. Its line must still keep the same key, or the field being typed in would close.
  const [shops, purchase] = keysOf(['2_1_1', 'sale'], ['purchase', 'purchase']);
  const arrived = keysOf(['1_0_1', 'purchase'], ['2_1_1', 'sale'], ['2_1_1', 'sale'], ['1_0_2', 'purchase']);
  expect(arrived.slice(0, 2)).toEqual([purchase, shops]);
  // Repeated names are counted, so the second sale price and the second purchase price get keys of
  // their own.
  expect(new Set(arrived).size).toBe(4);
});

test('one changed product leaves the cards of the others as they were', () => {
  // One source has to serve both calls, since it remembers the lines by row object. The same
  // permissions object matters too: another one would empty that memory.
  const itemsOf = createAssociationItemSource();
  const rows = [row('A', { red: ['S'] }), row('B', { red: ['S'] })];
  const keys = ['A###', 'B###'];
  const before = itemsOf(rows, keys, { permissions });
  const after = itemsOf(withLocalItem(rows, 'A###', { id: '', name: 'X' }), keys, { permissions });
  // Compared by identity: exactly the half that belongs to A may be new objects.
  const changed = after.filter((item, at) => item !== before[at]);
  expect(changed.map(item => item.row.upstream.key)).toEqual(Array(before.length / 2).fill('A###'));
});

/*
 * Pins the order of colours and sizes from the bottom up: first the sort keys and how they
 * compare, then the pinyin letter, then the sorting of colours and sizes, and last the ranks that
 * put order rows in place. The later cases rest on the earlier ones, so a wrong key can also upset
 * the sorts below.
 */
import { compareSortKeys, firstGbkCode, gbkChineseSortKey, utf8GeneralSortKey } from './collation';
import {
  buildColorSizeSortQuery,
  colorSizeSortRanks,
  firstPinyin,
  sortColors,
  sortRowsByColorSizeRanks,
  sortSizes,
} from './colorSizeOrder';

test.each([
  [utf8GeneralSortKey, 'Müller', 'MULLER'],
  [utf8GeneralSortKey, 'Straße', 'STRASE'],
  [utf8GeneralSortKey, 'red ', 'RED'],
  [utf8GeneralSortKey, 'Ａ', 'ａ'],
  [utf8GeneralSortKey, '👕', '?'],
  [gbkChineseSortKey, 'A~', 'ay'],
  [gbkChineseSortKey, '€', '?'],
])('%p takes %j and %j for the same', (keyOf, a, b) => {
  expect(compareSortKeys(keyOf(a), keyOf(b))).toBe(0);
});

// "Straße" has a single S weight for ß, so its sixth place holds E against the S of "STRASSE". The
// tab sorts before nothing at all because the shorter key counts as filled with spaces, which
// weigh more.
test.each([
  [utf8GeneralSortKey, 'Straße', 'STRASSE'],
  [utf8GeneralSortKey, 'Able', 'Æble'],
  [gbkChineseSortKey, ']', '['],
  [gbkChineseSortKey, 'red\t', 'red'],
  [gbkChineseSortKey, 'zzz', '啊'],
  [gbkChineseSortKey, '藏青', '墨绿'],
])('%p puts %j before %j', (keyOf, a, b) => {
  expect(compareSortKeys(keyOf(a), keyOf(b))).toBeLessThan(0);
});

test('what is absent comes first', () => {
  expect(compareSortKeys(undefined, '')).toBe(-1);
  expect(compareSortKeys(0, null)).toBe(1);
  expect(compareSortKeys(10, 9)).toBe(1);
  expect([firstGbkCode('啊'), firstGbkCode('A'), firstGbkCode('👕'), firstGbkCode('')]).toEqual([
    0xb0a1,
    65,
    63,
    undefined,
  ]);
  // A digit and a full-width letter have codes below the first initial and get no letter. The last
  // initial has no upper end, so 亍, whose code lies beyond its start, comes out as Z.
  expect([
    firstPinyin('abc'),
    firstPinyin('1号'),
    firstPinyin('ＡＢ'),
    firstPinyin('秋冬'),
    firstPinyin('亍'),
  ]).toEqual(['a', undefined, undefined, 'Q', 'Z']);
});

// The text "2" ties with the number 2, so "Azure" goes before "blue"; a and e tie in both and keep
// their input order.
test('colours by their sort value, then by name', () => {
  const colors = [
    ['a', 10],
    ['b', 2],
    ['c', null],
    ['d', '2'],
    ['e', 10],
  ].map(([id, numeric_sort]) => ({
    id: String(id),
    numeric_sort,
    color_name: id === 'd' ? 'Azure' : 'blue',
  }));
  expect(
    sortColors(colors)
      .map(({ id }) => id)
      .join(''),
  ).toBe('cdbae');
  expect(() => sortColors([{ id: '1', numeric_sort: 'abc' }])).toThrow('Invalid color/size sort value');
});

test('sizes by the pinyin letter of their group, its name, then their sort value', () => {
  // 小码 and XL share the letter X; the name then decides, with ASCII before Chinese.
  const groups = ['小码', 'tops', '123', 'ABC', 'XL'];
  const sizes = groups.flatMap(group_name =>
    [2, null, 1].map(sort => ({ id: `${group_name}${sort ?? ''}`, sort, group_name })),
  );
  expect(sortSizes(sizes).map(({ id }) => id)).toEqual([
    '123',
    '1231',
    '1232',
    'ABC',
    'ABC1',
    'ABC2',
    'tops',
    'tops1',
    'tops2',
    'XL',
    'XL1',
    'XL2',
    '小码',
    '小码1',
    '小码2',
  ]);
});

test('rows follow the ranks of their colours and sizes', () => {
  // Colour 3 has an empty sort value, read as null, and so ranks before colour 5; size 2 ranks
  // before size 1.
  const ranks = colorSizeSortRanks([
    { kind: 'color', id: 5, sort_value: '2', sort_name: 'b' },
    { kind: 'color', id: 3, sort_value: '', sort_name: 'a' },
    { kind: 'size', id: 1, sort_value: 2, sort_name: '' },
    { kind: 'size', id: 2, sort_value: 1, sort_name: '' },
  ]);
  const rows = ['5-1', '5-2', '3-1'].map(text => ({ colorId: text[0] ?? '', sizeId: text[2] ?? '' }));
  expect(sortRowsByColorSizeRanks(rows, ranks)).toEqual([rows[2], rows[1], rows[0]]);
  expect(buildColorSizeSortQuery(['3', '3', '5'], []).params).toEqual({ colorId0: '3', colorId1: '5' });
  expect(buildColorSizeSortQuery([], [])).toEqual({ sql: '', params: {} });
});

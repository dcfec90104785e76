/*
 * Checks how loosely shaped options are read, how a selection becomes additions and removals, how
 * these rewrite the SKU rows of a product, and which rights a configuration yields. The row cases
 * write rows as short texts such as "R-S", build them with stock, and read the outcome back in the
 * same notation, so one string shows which rows stayed, which are new and in what order.
 */
import { buildColorSizeChangeSet, normalizeColorSizeOption } from './colorSizeOptions';
import { resolveColorSizePermissions } from './colorSizeRights';
import { applyProductOptionChangesToSkuRows } from './productOptionSkuRows';
import type { ColorSizeOption, NewSkuRow } from './productTypes';

// The kind is 'color' throughout, so a lone `size_id` gives no id and therefore null. '2' means no
// for `isCanCancelSelect`, and a code stands in for a missing name.
test.each([
  [' ', null],
  [12, { id: '12', name: '12' }],
  [
    { pid: 5, show_name: 'S', isCanCancelSelect: '2' },
    { id: '5', name: 'S', canUnselect: false },
  ],
  [
    { color_id: '7', color_no: 'R', to_hide: 2, selected: '' },
    { id: '7', name: 'R', code: 'R', toHide: '2', selected: false },
  ],
  [{ size_id: '7' }, null],
  [['5'], null],
])('%j is the colour %j', (value, option) => {
  expect(normalizeColorSizeOption(value, 'color')).toEqual(option);
});

test('a change set tells what came and what went', () => {
  // The number 2 and the text '2' are one id, so that colour neither came nor went. The bare '3'
  // repeats the object before it and is dropped, which is why the name Red survives.
  const changes = buildColorSizeChangeSet({
    originalColorIds: ['1', 2],
    originalSizeIds: [],
    selectedColors: ['2', { id: 3, name: 'Red' }, '3'],
    selectedSizes: [],
  });
  expect(changes).toMatchObject({
    colors: [{ id: '3', name: 'Red' }],
    removeColorIds: ['1'],
    currentColorIds: ['2', '3'],
    sizes: [],
    removeSizeIds: [],
  });
  expect([changes.addColorArr, changes.removeColorIDArr]).toEqual([changes.colors, changes.removeColorIds]);
});

describe('the rows of a product after a change', () => {
  const none = { colors: [], sizes: [], removeColorIds: [], removeSizeIds: [] };
  const options = (...ids: string[]): ColorSizeOption[] => ids.map(id => ({ id, name: id }));
  // Rows may say "no colour" or "no size" as '' or as '0'; both get the default name.
  const isNone = (id: string) => id === '' || id === '0';

  /** "R-S" is red in S; a missing colour or size is empty. */
  function rows(...specifications: string[]): NewSkuRow[] {
    return specifications.map(specification => {
      // "R-" gives 'R' and '', and "-" gives two empty ids.
      const [colorId = '', sizeId = ''] = specification.split('-');
      const names = {
        colorName: isNone(colorId) ? '默认' : colorId,
        sizeName: isNone(sizeId) ? '默认' : sizeId,
      };
      // The stock must not be 0: it is how a kept row is told from a new one below.
      return { key: `old-${specification}`, colorId, sizeId, ...names, stock: 5 };
    });
  }

  test.each([
    [
      'a new colour in all sizes',
      ['R-S', 'R-M', 'B-S', 'B-M'],
      { colors: options('G') },
      '+G-S +G-M R-S R-M B-S B-M',
    ],
    [
      'a new size in all colours',
      ['R-S', 'R-M', 'B-S', 'B-M'],
      { sizes: options('L') },
      '+R-L R-S R-M +B-L B-S B-M',
    ],
    ['both at once', ['R-S'], { colors: options('G'), sizes: options('L') }, '+G-L +G-S +R-L R-S'],
    ['the first colour', ['-'], { colors: options('R') }, '+R-'],
    ['the first colour and size', ['-'], { colors: options('R'), sizes: options('S') }, '+R-S'],
    ['the first size of colours', ['R-', 'B-0'], { sizes: options('S') }, '+R-S +B-S'],
    ['a colour less', ['R-S', 'B-S'], { removeColorIds: ['R'] }, 'B-S'],
    ['no colour left', ['R-S', 'R-M', 'B-S'], { removeColorIds: ['R', 'B'] }, '+-S +-M'],
    [
      'another colour for the only one',
      ['R-S', 'R-M'],
      { colors: options('G'), removeColorIds: ['R'] },
      '+G-S +G-M',
    ],
    ['the same without sizes', ['R-0'], { colors: options('G'), removeColorIds: ['R'] }, '+G-'],
    ['nothing changed', ['R-S', '-'], {}, 'R-S -'],
  ])('%s', (_change, before, changes, after) => {
    const changed = applyProductOptionChangesToSkuRows('12', rows(...before), { ...none, ...changes });
    // A new row has stock 0 and gets the plus sign. Joining the rows checks their order as well:
    // '+R-L R-S R-M' has the new size ahead of the kept rows of its colour.
    expect(changed.map(row => `${row.stock ? '' : '+'}${row.colorId}-${row.sizeId}`).join(' ')).toBe(after);
  });

  test('a new row has a key of its own, names, and no stock', () => {
    const [row] = applyProductOptionChangesToSkuRows('12', rows('-'), { ...none, colors: options('R') });
    // The key has 0 in the place of the missing size, while `sizeId` itself stays empty.
    expect(row).toEqual({
      key: '12-R-0',
      colorId: 'R',
      colorName: 'R',
      sizeId: '',
      sizeName: '默认',
      stock: 0,
    });
  });
});

test('rights are read once the configuration is there', () => {
  // Verbs count regardless of case and outer spaces. The text 'all' is no list, so it grants
  // nothing for sizes.
  const read = (path: string) => (path === 'purview.Color' ? [' Insert ', 'SORT'] : 'all');
  const rights = { insert: true, update: false, delete: false, sort: true };
  expect(resolveColorSizePermissions(read, true)).toEqual({
    color: rights,
    size: { insert: false, update: false, delete: false, sort: false },
  });
  // The same reading allows everything as long as the rights aren't enforced.
  expect(resolveColorSizePermissions(read, false).size.delete).toBe(true);
});

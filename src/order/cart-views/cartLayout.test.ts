/*
 * Checks the cart's list, its row filter, the search for a focused row and the texts on a few
 * shared rows. The id '0' stands for no colour or size in them. Rows are built once and compared
 * as they are, so a test that needs another variant copies one instead of changing it.
 */
import { resolveProductConfig } from '#/order/lines/productConfig';
import type { SkuRow } from '#/order/lines/skuRow';
import { testSkuRow } from '#standin/jest/cart';
import {
  cartGridItems,
  focusedSkuRow,
  quantityInputSkuRows,
  resolvePriceCompareDirection,
  skuRowLabel,
} from './cartLayout';

/**
 * Answers for 'config.sale' and leaves other paths undefined; '1' switches a specification on and
 * '0' off.
 */
const config = (color: string, size: string) =>
  resolveProductConfig(
    path => (path === 'config.sale' ? { color, size, storage_format: '1' } : undefined),
    'sale',
  );
const both = config('1', '1');

/**
 * Turns the items into names, so that order and headings can be compared as one plain array.
 */
const listed = (rows: SkuRow[], hasFit = false) =>
  cartGridItems(rows, both, hasFit).map(item =>
    item.type === 'color'
      ? `${item.section.colorName}${item.isTitleOnly ? ' (title)' : ''}`
      : item.row.sizeName,
  );
const row = (colorId: string, colorName: string, sizeId: string, sizeName: string) =>
  testSkuRow({ colorId, colorName, sizeId, sizeName });

const redS = row('1', 'Red', '1', 'S');
const redM = row('1', 'Red', '2', 'M');
const blueS = row('2', 'Blue', '1', 'S');
const bare = row('3', 'Green', '0', '默认');

test('sizes stand under their colour, which counts itself only where that says more than its size', () => {
  // Red has two sizes, so Blue's heading counts too, although it has one row.
  expect(listed([redS, blueS, redM])).toEqual(['Red', 'S', 'M', 'Blue', 'S']);
  expect(listed([redS, blueS])).toEqual(['Red (title)', 'S', 'Blue (title)', 'S']);
  expect(listed([redS, blueS], true)).toEqual(['Red', 'S', 'Blue', 'S']);
  // Green has no size: its heading stands alone, without a row below.
  expect(listed([redS, redM, bare])).toEqual(['Red', 'S', 'M', 'Green (title)']);
  expect(cartGridItems([redS, blueS], config('0', '1'), false).map(({ type }) => type)).toEqual([
    'size',
    'size',
  ]);
});

test('what has no colour or size can only be ordered where those do not count, or where it was', () => {
  const colorless = row('0', '默认', '1', 'S');
  // The saved quantity is 0 on purpose: the filter has to look for undefined, not for a falsy
  // value.
  const saved = { ...colorless, orderItemKey: 'line-1', originalQuantity: 0 };
  const rows = [redS, colorless, saved, bare];
  expect(quantityInputSkuRows(rows, both)).toEqual([redS, saved, bare]);
  expect(quantityInputSkuRows(rows, config('0', '1'))).toEqual([redS, colorless, saved]);
  // `toBe` asks for the very same array, not an equal copy.
  expect(quantityInputSkuRows(rows, config('0', '0'))).toBe(rows);
});

// Ids of '0' and '' set no condition. A target with nothing else must find nothing, rather than
// the first row.
test.each([
  [{ skuKey: blueS.key }, blueS],
  [{ colorId: '1', sizeId: '2' }, redM],
  [{ colorId: '2' }, blueS],
  [{ colorId: '0', sizeId: '' }, undefined],
  [{ skuKey: 'gone', colorId: '9' }, undefined],
])('%j is found in the list', (target, found) => {
  expect(focusedSkuRow([redS, redM, blueS], target)).toBe(found);
});

test('texts leave out the colour and size that stand for none', () => {
  expect(skuRowLabel(redS, both)).toBe('Red / S');
  expect(skuRowLabel(bare, both)).toBe('Green');
  // The size counts here but stands for none, so the colour steps in.
  expect(skuRowLabel(bare, config('0', '1'))).toBe('Green');
  expect(skuRowLabel(row('0', '默认', '0', '默认'), both)).toBe('');
  expect([10, 9, 8].map(price => resolvePriceCompareDirection(price, 9))).toEqual(['up', '', 'down']);
  expect(resolvePriceCompareDirection(10, undefined)).toBe('');
});

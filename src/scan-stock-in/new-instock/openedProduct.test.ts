/*
 * Checks where a change of the association rows ends up when a product's sheet is open, has closed
 * or was opened after the change was asked for. Two rows with the keys 1 and 2 are linked to local
 * items through changedInSheet, and the product numbers are read back from the rows and the sheet.
 */
import type { AssociationRow } from '#/import-association/AssociationRow';
import { withLocalItem } from '#/import-association/localItemChoice';
import { saleOrderProductToAssociationRow } from '../scanInstock';
import { buildSaleOrderFromScanPayload } from '../scannedSaleOrder';
import { changedInSheet, type OpenedProduct } from './openedProduct';

const rows = buildSaleOrderFromScanPayload({
  mapped_detail: [1, 2].map(order_product_id => ({
    order_product_id,
    price_list: [{ type: 1, price: '5' }],
  })),
}).products.map(saleOrderProductToAssociationRow);
const [first, second] = rows as [AssociationRow, AssociationRow];

/**
 * The new object in `opening` identifies the sheet: two calls with the same row stand for two
 * separate openings.
 */
const open = (row: AssociationRow): OpenedProduct => ({ opening: {}, row, edited: row });
const link = (key: string, name: string) => (latest: readonly AssociationRow[]) =>
  withLocalItem(latest, key, { id: '9', name });
/**
 * The last entry is the sheet's: undefined when none is open, empty when its product has no item
 * yet.
 */
const itemsOf = (changed: ReturnType<typeof changedInSheet>) => [
  ...changed.rows.map(({ local }) => local.localProductNo),
  changed.opened?.edited.local.localProductNo,
];

test('what is said of the opened product stays in its sheet', () => {
  const sheet = open(first);
  const changed = changedInSheet(rows, sheet, sheet, link('1', 'A'));
  expect(itemsOf(changed)).toEqual(['', '', 'A']);
  // The very same array, not an equal copy, since each row was put back from `rows`.
  expect(changed.rows).toBe(rows);
  // The next change builds on it, though it was asked for before.
  expect(itemsOf(changedInSheet(rows, changed.opened, sheet, latest => latest))).toEqual(['', '', 'A']);
});

test('an item that the host has created for another product gets there at once', () => {
  // Only the sheet's copy is marked, so the last check shows that its edits outlive a change to
  // another row.
  const sheet = { ...open(first), edited: { ...first, isRelated: true } };
  const changed = changedInSheet(rows, sheet, sheet, link('2', 'B'));
  expect(itemsOf(changed)).toEqual(['', 'B', '']);
  expect(changed.opened?.edited.isRelated).toBe(true);
});

test('an answer for a sheet that has closed is dropped', () => {
  const sheet = open(first);
  expect(itemsOf(changedInSheet(rows, undefined, sheet, link('1', 'A')))).toEqual(['', '', undefined]);
  expect(itemsOf(changedInSheet(rows, open(first), sheet, link('1', 'A')))).toEqual(['', '', '']);
});

test('a sheet follows its row, when an item comes for it that was asked for before it opened', () => {
  // Without an asker no row is held back: row 2 is replaced, and the sheet takes the new one over.
  expect(itemsOf(changedInSheet(rows, open(second), undefined, link('2', 'B')))).toEqual(['', 'B', 'B']);
});

/*
 * Checks how an answer of the list is read into rows and pages, and how rows are sorted by
 * arrival. The tables give each row just the fields that matter, so they also fix which field
 * wins.
 */
import { byArrival, readStorageListPage } from './storageListPage';

const rowOf = (row: object) => readStorageListPage({ list: [row] }, 1).rows[0];

// A 0 gives way to a later field that has a quantity. End zeros are only cut from exactly two
// decimals, so "3.100" stays.
test.each([
  [{ dml_sum_qua: '1,234.50' }, '1234.5'],
  [{ dml_sum_qua: 0, sum_quantity: '12.00' }, '12'],
  [{ dml_sum_quantity: '3.100' }, '3.100'],
  [{}, '0'],
])('the pieces of %j are shown as "%s"', (row, text) => {
  expect(rowOf(row)?.quantity).toBe(text);
});

// Whole-number keys are walked in ascending order, so currency 1 comes before 2 although it is
// written after it.
test.each([
  [
    { currency_id_sum: { 2: { dml_money: '5.00', currency_symbol: '€' }, 1: { dml_money: '7.10' }, 3: {} } },
    '7.10\n5.00 €',
  ],
  [{ currency_id_sum: { 1: { dml_money: '' } }, dml_total_price: '9.00' }, '9.00'],
  [{}, '0'],
])('the money of %j is shown as %j', (row, text) => {
  expect(rowOf(row)?.money).toBe(text);
});

// B and C arrived on the same day, so the higher number goes first. The year 99 is read as 2099,
// which puts E on top.
test('the latest arrival comes first, however its day is written, and goods without a day last', () => {
  const list = {
    none: [{ instock_no: 'A', fmd_real_arrive_date: '' }],
    some: [
      { instock_no: 'B', real_arrive_date: '2024-3-5' },
      { instock_no: 'C', fmd_real_arrive_date: '5/3/24' },
      { instock_no: 'D', fmd_real_arrive_date: '06/03/2024' },
      { instock_no: 'E', fmd_real_arrive_date: '31/12/99' },
    ],
  };
  const { rows } = readStorageListPage({ list: { list } }, 1);
  expect(byArrival(rows).map(({ instockNo }) => instockNo)).toEqual(['E', 'D', 'C', 'B', 'A']);
});

const pages = { totalPages: 0, totalRows: 0, listRows: 20 };

test.each([[null], [[]], [{ list: [] }], [{ list: null, pageInfo: pages }], [{ pageInfo: pages }]])(
  '%j has no rows and no further page',
  list => {
    expect(readStorageListPage({ list }, 1)).toEqual({ rows: [], hasMore: false });
  },
);

// 45 rows at 20 a page make 3 pages. Without page details, any page with rows is taken to have a
// successor.
test.each([
  [{ totalPages: 3 }, 2, true],
  [{ totalPages: 3 }, 3, false],
  [{ total_rows: '45', list_rows: '20' }, 2, true],
  [{ total_rows: '45', list_rows: '20' }, 3, false],
  [undefined, 9, true],
])('with %j there is a page after page %i: %s', (pageInfo, page, hasMore) => {
  expect(readStorageListPage({ list: [{ id: 1 }], pageInfo }, page).hasMore).toBe(hasMore);
  expect(readStorageListPage({ list: [], pageInfo }, page).hasMore).toBe(false);
});

/*
 * Tests the way from order lines to cell quantities and back, together with the sums and the steps
 * of plus and minus. The fixtures have two colours and one size, so "1#5" and "2#5" are the cells.
 */
import type { StorageOptionRow, StorageProductRow } from '../storageLookups';
import {
  type CellQuantities,
  linesOfCells,
  type ProductGoods,
  piecesOfProduct,
  quantitiesOf,
  steppedQuantity,
} from './storageCells';
import { detailToLine } from './storageEditLine';

const option = (id: string): StorageOptionRow => ({ id, value: `name ${id}`, no: '', picUrl: '' });
const product = { id: '7', product_no: 'P7', mainImage: 'p7.png' } as StorageProductRow;
const supplier = { factory: { id: '9', value: 'Ricci' }, currency: { id: '2', value: 'EUR' } };
const goods: ProductGoods = {
  colors: [option('1'), option('2')],
  sizes: [option('5')],
  supplier,
  price: '2.5',
};

/**
 * Price 3 and factory 4 differ from the 2.5 and 9 of the goods, so a summary reveals whether a
 * line was kept or newly made.
 */
const line = (color_id: string, quantity: string, price = '3') =>
  detailToLine({ product_id: '7', color_id, size_id: '5', quantity, price, factory_id: '4' });
const summary = (lines: ReturnType<typeof linesOfCells>) =>
  lines.map(({ color, quantity, price, factory }) => [color.id, quantity, price, factory.id].join(' '));

test('cells become lines: known ones keep all but their pieces, new ones take price and supplier', () => {
  const known = line('2', '1,200.00');
  const quantities: CellQuantities = { ...quantitiesOf([known]), '1#5': '1.5' };
  expect(quantities['2#5']).toBe('1200.00');
  const lines = linesOfCells(product, goods, quantities, [known]);
  // The order follows the colours of the goods, which puts the new line before the known one.
  expect(summary(lines)).toEqual(['1 1.5 2.5 9', '2 1200.00 3 4']);
  // The name comes from the goods, and the picture from the product because the colour has none.
  expect(lines[1]).toMatchObject({ key: known.key, color: { value: 'name 2' }, picUrl: 'p7.png' });
});

test('lines that no cell stands for stay and are counted, until every cell is empty', () => {
  // Of a colour that is gone, and one that a later line has taken the cell from.
  const lines = [line('8', '4'), line('1', '0.1'), line('1', '0.2')];
  const quantities = quantitiesOf(lines);
  // Cell "1#5" holds 0.2 from the later line; the 4 of colour 8 and the earlier 0.1 are added,
  // which makes 4.3.
  expect(piecesOfProduct(goods, quantities, lines)).toBe(4.3);
  expect(summary(linesOfCells(product, goods, quantities, lines))).toEqual([
    '1 0.2 3 4',
    '8 4 3 4',
    '1 0.1 3 4',
  ]);
  // The entry "8#5" is still 4, but colour 8 is not among the goods and so doesn't keep the
  // product in the order.
  const emptied = { ...quantities, '1#5': '' };
  expect(piecesOfProduct(goods, emptied, lines)).toBe(0);
  expect(linesOfCells(product, goods, emptied, lines)).toEqual([]);
});

test.each([
  ['2.5', 1, '3.5'],
  ['0.1', 1, '1.1'],
  ['0.5', -1, '0'],
  ['', -1, '0'],
  [undefined, 1, '1'],
] as const)('a press changes "%s" by %i to "%s"', (quantity, step, changed) => {
  expect(steppedQuantity(quantity, step)).toBe(changed);
});

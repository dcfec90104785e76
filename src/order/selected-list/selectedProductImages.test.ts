/*
 * Checks which picture each colour gets, per order type, and that unchanged parts of a model stay
 * the same objects. Models are built by the real builder from minimal lines. One test reads
 * gallery rows through the SQL statement, and the others use rows made by hand, listed newest
 * first as the query gives them.
 */
import type { OrderType } from '#/order/lines/saleInfo';
import { withSampleCompany } from '#standin/jest/host';
import { buildOrderSelectedProducts } from './buildOrderSelectedProducts';
import {
  applyOrderSelectedProductImages,
  buildOrderProductImagesSql,
  pictureProductIds,
  selectBatchProductImage,
  selectSalesProductImage,
} from './selectedProductImages';

const company = withSampleCompany();

/**
 * Each tuple becomes one line with its position as id, and every line carries own.png as the
 * picture sent with it.
 */
function model(orderType: OrderType, ...colors: [productId: string, colorId?: string][]) {
  const permission = {
    price: true,
    money: true,
    discount: true,
    mantissa: true,
    multiStorage: false,
    moneyLength: 2,
  };
  const items = colors.map(([productId, colorId], at) => ({
    ...{ id: `${at}`, productId, colorId, priceText: '', price: 1, discount: 0, quantity: 1, amount: 1 },
    upstreamOrderImageUrl: 'own.png',
  }));
  const displayConfig = { configType: 'QUANTITY_COLOR', capabilityEnabled: false } as const;
  return buildOrderSelectedProducts({ items, permission, displayConfig, orderType });
}

test('the gallery of the products in the list gives the pictures', () => {
  // Product 7 comes twice, without a colour and with one that the gallery has no picture for, so
  // its id must be listed once and both colours must show the cover.
  const shown = model('sales-order', ['7'], ['9'], ['7', '999999']);
  expect(pictureProductIds(shown)).toEqual(['7', '9']);
  expect(pictureProductIds(model('pre-order', ['7']))).toEqual([]);
  const { sql, params } = buildOrderProductImagesSql(['7', '9']);
  const rows = company.server.rows(sql, params);
  const cover = rows.find(row => row.relation_id === 7 && row.cover === 1);
  const [first] = applyOrderSelectedProductImages(shown, rows).groups;
  expect(first?.colors.map(color => color.picUrl)).toEqual([cover?.file_url, cover?.file_url]);
});

/**
 * Every row belongs to product 1, and it is a cover only when 1 is passed as the last argument.
 */
const row = (target_id: unknown, file_url: string, cover = 2) => ({
  relation_id: 1,
  target_id,
  cover,
  file_url,
});

test.each([
  ['sales-order', '5', 'colour.png'],
  ['sales-order', '6', 'cover.png'],
  ['return-order', undefined, 'product.png'],
  ['stock-in-order', '5', 'colour.png'],
  ['stock-in-order', '6', 'product.png'],
  ['pre-order', '5', 'own.png'],
] as const)('in a %s colour %s shows %s', (orderType, colorId, picture) => {
  // Colour 6 has no row of its own. A sales order then takes the cover of colour 4, but a stock-in
  // order passes over other colours and takes the product's picture.
  const images = [row(5, 'colour.png'), row('0', 'product.png'), row(4, 'cover.png', 1)];
  const [group] = applyOrderSelectedProductImages(model(orderType, ['1', colorId]), images).groups;
  expect(group?.colors[0]?.picUrl).toBe(picture);
});

test('a product without pictures keeps only those that a supplier sent with it', () => {
  const pictureOf = (orderType: OrderType) =>
    applyOrderSelectedProductImages(model(orderType, ['1', '5']), []).groups[0]?.colors[0]?.picUrl;
  // The sales order drops own.png, which the model had before.
  expect([pictureOf('sales-order'), pictureOf('stock-in-order')]).toEqual([null, 'own.png']);
});

test('pictures that don’t change leave the model as it is, and the others are set once', () => {
  // The gallery names the file that the colour already shows, so nothing is copied.
  const images = [row(5, 'own.png')];
  const same = model('sales-order', ['1', '5']);
  expect(applyOrderSelectedProductImages(same, images)).toBe(same);
  // Product 2 has no rows, so its picture turns to null and its group is copied. The second pass
  // with the same `images` must return that very copy, while product 1 stays untouched.
  const other = model('sales-order', ['1', '5'], ['2', '5']);
  const [first, second] = [1, 2].map(() => applyOrderSelectedProductImages(other, images));
  expect(second?.groups[1]).toBe(first?.groups[1]);
  expect(first?.groups[0]).toBe(other.groups[0]);
});

test('of two covers the older counts, and rows of several colours take any of them last', () => {
  // The later row is the older one, and it replaces the cover found before it.
  const covers = [row(4, 'new.png', 1), row(5, 'old.png', 1)];
  expect(selectSalesProductImage(covers, '6')?.file_url).toBe('old.png');
  expect(selectSalesProductImage([], '6')).toBeUndefined();
  // Colour 4 is passed over for want of a file. The row added below stands for the whole product
  // and wins even with an empty file.
  const colors = [row(4, ''), row(5, 'five.png')];
  expect(selectBatchProductImage(colors, new Set(['4', '5']))?.file_url).toBe('five.png');
  expect(selectBatchProductImage([...colors, row(null, '')], new Set(['5']))?.file_url).toBe('');
});

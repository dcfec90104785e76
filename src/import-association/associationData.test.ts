/*
 * Checks the look-ups behind the linking editor (products, colours, sizes, accessories, pictures
 * and prices) against a small set of tables filled once by SQL. The tests only read from them, so
 * they share the rows and can run in any order. Expected values follow from the rows inserted in
 * `withSmallTables`; changing a row there may touch several tests. The last ones also cover how
 * typed and stored prices are turned into text.
 */
import {
  getAssociationProductComplete,
  searchAssociationAccessories,
  searchAssociationProductColors,
  searchAssociationProductSizes,
  searchAssociationProducts,
} from '#/instock-lookups/associationPickers';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import {
  buildAssociationGalleryImageUrl,
  buildAssociationProductPic,
  fetchAssociationProductColorImageMap,
  fetchAssociationProductColorImageMaps,
  fetchAssociationProductImage,
} from './associationPictures';
import { fetchAssociationProductPriceFields, formatSqlPriceValue } from './associationPrices';
import { typedPrices } from './PriceInputRow';

/**
 * Called while the file loads, so that its `beforeAll` is registered ahead of the tests.
 */
const company = withSmallTables();
/**
 * The keys of `upload_dir` match `relation_type` in the gallery: '1' for pictures of products, '6'
 * for those of accessories.
 */
const picPath = {
  uploads_path: '/uploads/',
  sys_path: 'sys88/',
  upload_dir: { '1': 'product/', '6': 'accessory/' },
};
/**
 * The same number as `accessory_factory_class_id` in the store, which is how the look-ups tell
 * accessories from products.
 */
const ACCESSORIES = 3;

/** Products A1, A12 and B7 of two suppliers, with what hangs on them. */
function withSmallTables() {
  const company = withSampleCompany();
  beforeAll(async () => {
    // A9 has another `to_hide` than the rest and must not turn up in any search. The doubled quote
    // is SQL for a single one, so the product is called O'A1. Picture 4 has no file, and the stock
    // row is there twice to show that a size is still listed once.
    await company.host.sql(`
      DELETE FROM product; DELETE FROM gallery; DELETE FROM accessory; DELETE FROM storage;
      DELETE FROM product_color; DELETE FROM product_size; DELETE FROM product_price_extend;
      INSERT INTO product (id, product_no, factory_id, to_hide) VALUES
        (1, 'A12', 50, 1), (2, 'A1', 50, 1), (3, 'B7', 60, 1), (4, 'A9', 50, 2), (5, 'O''A1', 60, 1);
      INSERT INTO gallery (id, relation_type, relation_id, target_id, cover, file_url) VALUES
        (1, 1, 1, 0, 2, 'plain.jpg'), (2, 1, 1, 8, 2, 'red-old.jpg'), (3, 1, 1, 8, 2, 'red.jpg'), (4, 1, 1, 9, 2, ''),
        (5, 1, 2, 8, 1, 'cover.jpg'), (6, 1, 2, 8, 2, 'later.jpg'), (7, 1, 2, 0, 2, 'plain.jpg'),
        (8, 6, 1, 0, 1, 'button-1.jpg'), (9, 6, 1, 0, 1, 'button-2.jpg');
      INSERT INTO accessory (id, accessory_name, price, to_hide) VALUES (1, 'Button', 0, 1), (2, 'Button', 1, 1), (3, 'Zip', 1.5, 1);
      INSERT INTO product_color VALUES (1, 1), (1, 2);
      INSERT INTO product_size VALUES (1, 1), (1, 2);
      INSERT INTO storage (product_id, color_id, size_id) VALUES (1, 1, 2), (1, 1, 2);
      INSERT INTO product_price_extend (id, product_id, type, client_type, currency_id, price) VALUES
        (1, 1, 1, 0, 2, '1,234.505'), (2, 2, 1, 0, 2, '0.00'), (3, 1, 2, 1, 2, '7'), (4, 1, 2, 1, 3, '0')
    `);
    useAppStore.setState({ fixConfiguration: { accessory_factory_class_id: '3', material_price_length: 3 } });
  });
  return company;
}

// Shorter numbers come first, so B7 stands before A12. The term is trimmed and its case ignored,
// and a quote in it must not break the query. The supplier narrows the result only if the flag is
// set and an id is given: '50' with false finds all four.
test.each([
  ['', '', false, ['A1', 'B7', 'A12', "O'A1"]],
  [' a1 ', '', false, ['A1', 'A12', "O'A1"]],
  ["o'", '', false, ["O'A1"]],
  ['', '50', true, ['A1', 'A12']],
  ['', '50', false, ['A1', 'B7', 'A12', "O'A1"]],
  ['', '', true, ['A1', 'B7', 'A12', "O'A1"]],
])('products for %j of supplier %j (only theirs: %j)', async (term, supplierId, onlyTheirs, expected) => {
  const found = await searchAssociationProducts(term, supplierId, onlyTheirs);
  expect(found.map(({ value }) => value)).toEqual(expected);
  // The source for suggestions must give the same answer when these values reach it as `extra`.
  const extra = { supplierId, productFactoryEnabled: onlyTheirs };
  expect(await getAssociationProductComplete({ term, extra })).toEqual(found);
});

test('products come in pages, with their picture', async () => {
  expect(await searchAssociationProducts('', '', false, 0, 1)).toEqual([
    { id: '2', value: 'A1', fileUrl: 'cover.jpg' },
  ]);
  // The fourth argument is a page and not an offset. In the order A1, B7, A12, O'A1 with one per
  // page, page 3 is A12; 0 gives the first page too, and a page past the end is empty.
  expect(await searchAssociationProducts('', '', false, 3, 1)).toEqual([
    { id: '1', value: 'A12', fileUrl: 'plain.jpg' },
  ]);
  expect(await searchAssociationProducts('', '', false, 9, 1)).toEqual([]);
});

test('accessories come once for each name, a product’s sizes as its colour was in stock', async () => {
  expect((await searchAssociationAccessories('')).map(({ value }) => value)).toEqual(['Zip', 'Button']);
  // Sorted, as the order of colours and sizes isn't what is tested.
  const ids = (options: { id: string }[]) => options.map(({ id }) => id).sort();
  expect(ids(await searchAssociationProductColors('1'))).toEqual(['1', '2']);
  // Colour 1 was in stock in size 2 only, so that is all it offers. Colour 2 never was, so all
  // sizes of the product are offered. A blank product id finds nothing.
  expect(ids(await searchAssociationProductSizes('1', '1'))).toEqual(['2']);
  expect(ids(await searchAssociationProductSizes('1', '2'))).toEqual(['1', '2']);
  expect(await searchAssociationProductSizes(' ', '1')).toEqual([]);
});

test('a product shows its cover, else the picture of no colour; an accessory its oldest', async () => {
  // Product 1 has no cover, so its picture without a colour wins over the red ones; product 2 has
  // both, and the cover wins. Product 3 has no pictures, and '' is no product.
  const files = ['1', '2', '3', ''].map(async id => (await fetchAssociationProductImage(id))?.fileUrl);
  expect(await Promise.all(files)).toEqual(['plain.jpg', 'cover.jpg', undefined, undefined]);
  const button = await fetchAssociationProductImage('1', ACCESSORIES);
  expect(buildAssociationProductPic(button, 'http://shop', picPath)).toEqual({
    file_url: 'http://shop/uploads/sys88/accessory/button-1.jpg',
    pics_path: '',
    cover: 1,
  });
  // A full address is left as it is, whatever the case of its scheme.
  expect(buildAssociationGalleryImageUrl('HTTP://else/a.jpg', 'http://shop', picPath)).toBe(
    'HTTP://else/a.jpg',
  );
  // '5' has no folder in `upload_dir` and falls back to that of products. An empty root leaves a
  // path from the slash on.
  expect(buildAssociationGalleryImageUrl('a.jpg', '', picPath, '5')).toBe('/uploads/sys88/product/a.jpg');
});

test('each colour has its cover, else its newest picture; an accessory one for all', async () => {
  const folder = '/uploads/sys88';
  // Colour 8 of product 1 has two pictures and no cover, so the newer one, red.jpg, is taken;
  // colour 9 has an empty file name and is left out. ' 2' and '2' are one product, and product 3
  // without pictures has no entry.
  expect(await fetchAssociationProductColorImageMaps(['1', ' 2', '2', '', '3'], '', picPath)).toEqual({
    1: { 8: `${folder}/product/red.jpg` },
    2: { 8: `${folder}/product/cover.jpg` },
  });
  expect(await fetchAssociationProductColorImageMap('3', '', picPath)).toEqual({});
  // Accessories have no colours, so the picture goes under `default`. Here an item without
  // pictures does get an entry, an empty one.
  expect(await fetchAssociationProductColorImageMaps(['1', '3'], '', picPath, ACCESSORIES)).toEqual({
    1: { default: `${folder}/accessory/button-1.jpg` },
    3: {},
  });
});

test('an item’s purchase price in the currency, and what each client type pays', async () => {
  // The currency is trimmed, the comma in '1,234.505' is dropped, and two decimals round it to
  // 1234.51. The key joins type, client type and currency.
  const [purchase, ...sales] = await fetchAssociationProductPriceFields('1', ' 2 ', { priceLength: '2' });
  expect(purchase).toMatchObject({ key: '1_0_2', kind: 'purchase', value: '1234.51', currencyId: '2' });
  const inUse = await company.host.sql('SELECT id FROM client_type WHERE to_hide = 1');
  // One for each client type in use, and one more because client type 1 has prices in two
  // currencies.
  expect(sales).toHaveLength(inUse.length + 1);
  // A sale price of 0 stays '0.00'. Client type 2 has no price and gets an empty one, with 0 for
  // its currency.
  expect(sales.map(({ key, value }) => [key, value])).toEqual(
    expect.arrayContaining([
      ['2_1_2', '7.00'],
      ['2_1_3', '0.00'],
      ['2_2_0', ''],
    ]),
  );
  expect(await fetchAssociationProductPriceFields('', '2')).toEqual([]);
});

test('a typed price loses all that is no number, and several stay apart', () => {
  // With one decimal, 12,55 becomes 12.5: digits are cut off, not rounded. In 1.234,5 the last
  // mark is the decimal one. A separator at the end stays, or a second price could not be typed.
  expect(['30-', '12、', '12,55、1.234,5 €'].map(text => typedPrices(text, 1))).toEqual([
    '30',
    '12、',
    '12.5、1234.5',
  ]);
});

test('a purchase price of 0 is none for scanned goods and for accessories', async () => {
  // The purchase price is the first field; with no fields at all this gives undefined.
  const purchase = async (...args: Parameters<typeof fetchAssociationProductPriceFields>) =>
    (await fetchAssociationProductPriceFields(...args))[0]?.value;
  // The same stored 0.00 is shown for a plain product and emptied with `factoryClassId` 1. For
  // accessories the three decimals come from `material_price_length` in the store, which makes 1.5
  // into 1.500.
  expect(await purchase('2', '2', { priceLength: 2 })).toBe('0.00');
  expect(await purchase('2', '2', { priceLength: 2, factoryClassId: 1 })).toBe('');
  expect(await purchase('1', '2', { factoryClassId: ACCESSORIES })).toBe('');
  expect(await purchase('3', '2', { factoryClassId: ACCESSORIES })).toBe('1.500');
});

// Halves are rounded away from zero, so -2.5 becomes -3 where `Math.round` would give -2. Without
// a usable number of decimals (-1 or undefined) the value stays as it is, and so does text that is
// no number; null becomes empty.
test.each([
  [12.345, 2, '12.35'],
  ['-2.5', '0', '-3'],
  ['1.5', -1, '1.5'],
  ['1.5', undefined, '1.5'],
  ['on request', 2, 'on request'],
  [null, 2, ''],
])('the price %j with %j decimals is shown as %j', (value, decimals, expected) => {
  expect(formatSqlPriceValue(value, decimals)).toBe(expected);
});

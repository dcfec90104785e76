/*
 * Runs the stock-in lookups against a sample company's database, to which a few products, stocks,
 * colours and pictures are added first. The tests share these rows and only read them.
 */
import { withSampleCompany } from '#standin/jest/host';
import {
  getStorageAddProducts,
  getStorageProductColorPic,
  getStorageProductColors,
  getStorageProductSizes,
  getStorageWarehouseComplete,
} from './storageLookups';

const company = withSampleCompany();

beforeAll(async () => {
  // Product 9001 has two classes and two storage rows, so a join with the classes would double its
  // stock of 4 + 7 = 11. Only the 4 has mantissa 1.
  await company.host.sql(`
    INSERT INTO product (id, product_no, product_name, to_hide) VALUES (9001, 'ZZ''1', 'Old', 1), (9002, 'ZZ2', 'Old', 1);
    INSERT INTO product_class_info (product_id, product_class_id) VALUES (9001, 1), (9001, 2);
    INSERT INTO storage (product_id, quantity, mantissa) VALUES (9001, 4, 1), (9001, 7, 2);
    INSERT INTO color (id, color_name, color_no) VALUES (901, '', 'N1');
    INSERT INTO product_color (product_id, color_id) VALUES (9001, 901), (9001, 1);
    INSERT INTO product_size (product_id, size_id) VALUES (9001, 1);
    INSERT INTO gallery (id, relation_type, relation_id, target_id, cover, file_url) VALUES
      (90001, 1, 9001, 901, 2, 'n1.png'), (90002, 1, 9001, 1, 1, 'cover.png'), (90003, 1, 9001, 0, 2, 'all.png')`);
});

test('products are found with their stock, each piece counted once', async () => {
  // By number, and by stock.
  for (const sortType of [0, 5]) {
    const [found, ...others] = await getStorageAddProducts({ keyword: " zz'1 ", sortType });
    expect(others).toEqual([]);
    expect(found).toMatchObject({
      id: '9001',
      quantity: '11',
      sum_mantissa_quantity: '4',
      mainImage: 'cover.png',
    });
  }
  // A page size of 0 is raised to 1 and page -1 is taken as 0, so the first two requests give the
  // same row. Order 1 descends, which puts ZZ2 before ZZ'1.
  const pages = [-1, 0, 1].map(page =>
    getStorageAddProducts({ keyword: 'zz', page, pageSize: 0, sortType: 1 }),
  );
  expect((await Promise.all(pages)).map(([row]) => row?.product_no)).toEqual(['ZZ2', 'ZZ2', "ZZ'1"]);
  expect((await getStorageAddProducts({ keyword: 'ZZ2' }))[0]).toMatchObject({
    quantity: '0',
    mainImage: '',
  });
});

test('a product’s colours come with their pictures, its sizes without', async () => {
  // Colour 901 has an empty name, so its number stands in as the value.
  expect(await getStorageProductColors('9001')).toMatchObject([
    { id: '1', picUrl: 'cover.png' },
    { id: '901', value: 'N1', no: 'N1', picUrl: 'n1.png' },
  ]);
  expect(await getStorageProductSizes(9001)).toMatchObject([{ id: '1', picUrl: '' }]);
  expect(await getStorageProductSizes('x')).toEqual([]);
});

// An empty colour counts as 0: the picture with target 0 then ranks before the cover, which
// belongs to colour 1.
test.each([
  ['901', 'n1.png'],
  ['1', 'cover.png'],
  ['', 'all.png'],
])('the best picture for colour "%s" is %s', async (color, file) => {
  expect(await getStorageProductColorPic('9001', color)).toMatchObject([{ file_url: file }]);
});

test('a warehouse is offered to everybody', async () => {
  const offered = await getStorageWarehouseComplete({});
  expect(offered.length).toBeGreaterThan(3);
});

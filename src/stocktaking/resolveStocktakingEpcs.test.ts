/*
 * Runs the SKU look-up against the sample company's database, after replacing the stock or gallery
 * rows of one product. The first two tests pass a single tag and vary its colour, the warehouse or
 * the rows; the last sends a whole expanded set of tags through both resolvers.
 */
import { resolveEpcSkuIdsFromEpcs } from '#/rfid/epcSkuResolver';
import { withSampleCompany } from '#standin/jest/host';
import { resolveStocktakingEpcs } from './resolveStocktakingEpcs';
import { expandStocktakingTestEpcs, STOCKTAKING_TEST_TRIGGER } from './stocktakingTestEpcs';

const company = withSampleCompany();

const PRODUCT = '5';
/**
 * The blanks and the small letter are deliberate: results must carry '0A'.
 */
const tagOf = (color_id: string) => ({
  epc: ' 0a ',
  skuIds: { product_id: PRODUCT, color_id, size_id: '1' },
});

test('the stock before a count is that of the warehouse, or of all', async () => {
  const { host } = company;
  await host.sql(`DELETE FROM storage WHERE product_id = ${PRODUCT}`);
  await host.sql(`INSERT INTO storage (product_id, warehouse_id, color_id, size_id, quantity)
    VALUES (${PRODUCT}, 1, 1, 1, 3), (${PRODUCT}, 2, 1, 1, 4), (${PRODUCT}, 2, 1, 1, 1)`);
  const before = async (color: string, warehouse?: string) =>
    (await resolveStocktakingEpcs([tagOf(color)], warehouse)).map(sku => [sku.epc, sku.beforeQuantity]);
  // Warehouse 2 has two rows, 4 + 1 = 5; with warehouse 1 the sum is 3 + 5 = 8. A known colour
  // without stock gives 0, an unknown one gives no result.
  expect(await before('1', ' 2 ')).toEqual([['0A', 5]]);
  expect(await before('1')).toEqual([['0A', 8]]);
  expect(await before('2', '2')).toEqual([['0A', 0]]);
  // The quotes stay part of the warehouse's text, which matches no storage row.
  expect(await before('1', "2' OR '1'='1")).toEqual([['0A', 0]]);
  expect(await before('99999')).toEqual([]);
});

test('a colour shows its own picture, else the cover, else one of no colour', async () => {
  const { host } = company;
  await host.sql(`DELETE FROM gallery WHERE relation_type = 1 AND relation_id = ${PRODUCT}`);
  await host.sql(`INSERT INTO gallery (id, relation_type, relation_id, target_id, cover, file_url) VALUES
    (900001, 1, ${PRODUCT}, 0, 0, 'plain'), (900002, 1, ${PRODUCT}, 3, 1, 'cover'),
    (900003, 1, ${PRODUCT}, 1, 0, ' '), (900004, 1, ${PRODUCT}, 2, 0, 'own'), (900005, 1, ${PRODUCT}, 2, 0, 'later')`);
  const pictureOf = async (color: string) =>
    (await resolveStocktakingEpcs([tagOf(color)])).map(({ imageFileUrl }) => imageFileUrl);
  // Colour 2 has two pictures and the lower id wins. Colour 1 has just a blank one, which is
  // skipped in favour of the cover, though that belongs to colour 3.
  expect(await pictureOf('2')).toEqual(['own']);
  expect(await pictureOf('1')).toEqual(['cover']);
  await host.sql('DELETE FROM gallery WHERE id = 900002');
  expect(await pictureOf('1')).toEqual(['plain']);
  await host.sql('DELETE FROM gallery WHERE id = 900001');
  expect(await pictureOf('1')).toEqual([null]);
});

test('one read of the trigger stands for 170 tags of known goods', async () => {
  const tags = expandStocktakingTestEpcs(` ${STOCKTAKING_TEST_TRIGGER} `);
  expect(new Set(tags).size).toBe(170);
  expect(await resolveStocktakingEpcs(await resolveEpcSkuIdsFromEpcs(tags))).toHaveLength(170);
});

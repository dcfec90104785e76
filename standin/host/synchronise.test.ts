/*
 * Changes rows on the server and compares the phone's copy before and after two synchronisations.
 * The first leaves out "sync_del", the second names it.
 */
import { withSampleCompany } from '../jest/host';

const company = withSampleCompany();

test('the phone’s copy changes only in what the app asks for, and loses records only with "sync_del"', async () => {
  const { server, host } = company;
  const sync = (...tables: string[]) => host.modules.AppDataRepository?.syncDataWithServer?.(tables);
  // A product with several colours, so that some remain when one is deleted.
  const [several] = server.rows('SELECT product_id FROM product_color GROUP BY 1 HAVING COUNT(*) > 1');
  const product = Number(several?.product_id);
  const list = async (sql: string) => (await host.sql(sql)).map(row => Object.values(row)[0]);
  const read = async () => ({
    companies: await list('SELECT comp_name FROM company WHERE id IN (1, 2) ORDER BY id'),
    colors: await list(`SELECT color_id FROM product_color WHERE product_id = ${product} ORDER BY color_id`),
    stock: await list(`SELECT SUM(quantity) FROM storage WHERE product_id = ${product}`),
  });
  // Taken before the server changes, as the baseline for all later comparisons.
  const before = await read();
  const [firstColor, ...otherColors] = before.colors;

  server.run('DELETE FROM company WHERE id = 1');
  server.run("UPDATE company SET comp_name = 'Renamed' WHERE id = 2");
  server.run('DELETE FROM product_color WHERE product_id = :product AND color_id = :firstColor', {
    product,
    firstColor,
  });
  server.run('INSERT INTO product_color (product_id, color_id) VALUES (:product, 999)', { product });
  server.run('UPDATE storage SET quantity = 0 WHERE product_id = :product', { product });
  // Nothing has been synchronised yet, so the phone still shows the old rows.
  expect(await read()).toEqual(before);

  await sync('company', 'product_color', 'storage');
  // Updates and the new colour 999 have arrived, but the deleted company and colour are still
  // there.
  expect(await read()).toEqual({
    companies: [before.companies[0], 'Renamed'],
    colors: [...before.colors, 999],
    stock: [0],
  });

  // Now the deletions arrive too; stock stays 0 from the earlier round.
  await sync('company', 'product_color', 'sync_del');
  expect(await read()).toEqual({ companies: ['Renamed'], colors: [...otherColors, 999], stock: [0] });
});

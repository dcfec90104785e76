/*
 * Checks the business server from outside: how bracketed form names nest, and that the sample
 * company, its stock counts, its price lookups and its customers' trade figures stay consistent.
 * Apart from the first, each test starts its own server on a free port, reads it through `rows` or
 * over HTTP and closes it at the end, so no test sees the changes of another.
 */
import { startBusinessServer } from './businessServer';
import { nestFields } from './requestBody';

test('bracketed names become nested records and lists', () => {
  const pairs: [string, string][] = [
    ['client_id', '3'],
    ['detail[0][product_id]', '12'],
    ['detail[0][sizes][0]', 'M'],
    ['detail[1][product_id]', '13'],
    ['query[a.product_id]', '9'],
    ['ids[]', '4'],
    ['ids[]', '5'],
  ];
  expect(nestFields(pairs)).toEqual({
    client_id: '3',
    detail: [{ product_id: '12', sizes: ['M'] }, { product_id: '13' }],
    query: { 'a.product_id': '9' },
    ids: ['4', '5'],
  });
});

test('the sample company is the same at every start, and ids compare with quoted texts', async () => {
  const [first, second] = await Promise.all([startBusinessServer(), startBusinessServer()]);
  // Compares the exported database files byte by byte, so an unseeded random value or the present
  // time in the sample data would fail here.
  expect(Buffer.compare(first.database.export(), second.database.export())).toBe(0);
  const sql = "SELECT comp_name FROM company WHERE comp_type = '1' AND id IN ('1', '2', '3')";
  expect(first.rows(sql)).toHaveLength(3);
  expect(
    first.rows("SELECT id FROM company WHERE comp_type = 1 AND comp_name LIKE '%''%'").length,
  ).toBeGreaterThan(5);
  await Promise.all([first.close(), second.close()]);
});

test('stock counted in cartons, or without colours, is the same goods', async () => {
  const { rows, countStock, close } = await startBusinessServer();
  // Quantity times capability gives the pieces of a row: 2 cartons of 12 must count like 24 single
  // pieces.
  const pieces = () =>
    rows('SELECT product_id, SUM(quantity * capability) FROM storage GROUP BY 1 ORDER BY 1');
  const counted = pieces();
  countStock({ inCartons: true });
  expect(pieces()).toEqual(counted);
  const opened =
    'SELECT 1 FROM storage s JOIN product p ON p.id = s.product_id WHERE s.capability < p.capability';
  // A carton with fewer pieces than the product's full one must carry mantissa 2, never 1.
  expect(rows(`${opened} AND mantissa = 1`)).toEqual([]);
  expect(rows(`${opened} AND mantissa = 2`).length).toBeGreaterThan(1000);
  countStock({ withoutColors: true });
  expect(pieces()).toEqual(counted);
  expect(rows('SELECT DISTINCT color_id FROM storage')).toEqual([{ color_id: 0 }]);
  // The empty format goes back to single pieces, with 1 in both packing columns of every row.
  countStock({});
  expect(pieces()).toEqual(counted);
  expect(rows('SELECT 1 FROM storage WHERE capability <> 1 OR mantissa <> 1')).toEqual([]);
  await close();
});

test('the prices of a product are found by its index, whether its id is a number or a text', async () => {
  const { rows, close } = await startBusinessServer();
  // Both types are tried because a comparison between a number and a text can keep SQLite from
  // using an index.
  for (const id of ['p.id', 'CAST(p.id AS TEXT)']) {
    const price = `SELECT price FROM product_price_extend WHERE product_id = ${id} LIMIT 1`;
    const plan = rows(`EXPLAIN QUERY PLAN SELECT (${price}) FROM product p`);
    expect(plan.map(({ detail }) => detail)).toContainEqual(
      expect.stringMatching(/^SEARCH product_price_extend USING INDEX/),
    );
    expect(rows(`SELECT id FROM product p WHERE (${price}) IS NULL`)).toEqual([]);
  }
  await close();
});

test('what a customer bought on a day does not depend on the days asked for', async () => {
  const { apiUrl, logIn, close } = await startBusinessServer();
  const { session_id } = logIn();
  async function tradeOn(date: string, start_date: string, end_date: string) {
    const body = new URLSearchParams({ client_id: '3', start_date, end_date });
    const address = `${apiUrl}/Ajax/getClientAnalysisInfo?session_id=${session_id}`;
    const { data } = await (await fetch(address, { method: 'POST', body })).json();
    return data.analysis.find((day: { date: string }) => day.date === date);
  }
  const trade = await tradeOn('2026-10-02', '2026-09-24', '2026-12-22');
  expect(trade.order_total).toBeGreaterThan(0);
  // 2 October is day 8 of the first range and day 1 of the second, counted from 0, so figures
  // drawn from one random sequence per request would differ.
  expect(await tradeOn('2026-10-02', '2026-10-01', '2026-10-31')).toEqual(trade);
  await close();
});

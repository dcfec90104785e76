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
  const sql = "SELECT comp_name FROM company WHERE comp_type = '1' AND id IN ('1', '2', '3')";
  expect(first.rows(sql)).toHaveLength(3);
  expect(first.rows(sql)).toEqual(second.rows(sql));
  expect(
    first.rows("SELECT id FROM company WHERE comp_type = 1 AND comp_name LIKE '%''%'").length,
  ).toBeGreaterThan(5);
  await Promise.all([first.close(), second.close()]);
});

/*
 * Runs the calls for document marks against the server of a sample company. The steps of the test
 * share that server's state, so their order matters.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { getMarkList, setMark } from './saleOrderService';

const company = withSampleCompany();

// The store and the HTTP client each hold the address, so both are set before the first call.
beforeAll(() => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
});

test('a document takes one of the marks in place of the one that it has', async () => {
  const { data } = await getMarkList({ mark_type: '1' });
  expect(data).toContainEqual({ id: '2', mark_name: 'Packed', background_color_code: '#2288fe' });

  const mark = async (id: string, org_id?: string) =>
    (await setMark({ module: 'SaleOrder', module_id: '1', id, org_id })).status;
  // Mark "2" is set first and then replaced by "1". The last call still names "2" as the present
  // mark, which is out of date by then, and so must not succeed.
  expect(await mark('2')).toBe(1);
  expect(await mark('1', '2')).toBe(1);
  // Someone else has given it another meanwhile.
  expect(await mark('2', '2')).not.toBe(1);
});

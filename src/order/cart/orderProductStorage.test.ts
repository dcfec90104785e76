/*
 * Checks what is sent to the server for a product's stock, prices and earlier sales, and how its
 * answers are read. A local server stands in: each test sets the answer for a path, and a mock
 * records the query and body that arrive. The address and the common query come from the app's
 * store, so they are set before each test.
 */
import { useAppStore } from '#/store/useAppStore';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { actions } from '#standin/server/actions';
import type { Answer } from '#standin/server/businessServer';
import { emptyOrderProductStorageResult, fetchOrderProductStorage } from './orderProductStorage';
import { fetchProductSaleHistoryInitial, fetchProductSaleHistoryPage } from './orderSaleHistoryApi';

const company = withSampleCompany();
const asked = jest.fn();

function answerWith(path: string, answer: Answer) {
  actions[path] = ({ query, body }) => {
    // Takes out the parameters common to the requests, so that the tests compare just those a call
    // adds itself.
    const { session_id, sys_id, visit_server_id, l, is_android, ...own } = query;
    asked(own, body);
    return answer;
  };
}

beforeEach(() => {
  asked.mockClear();
  setTestConfig({});
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
});

/**
 * The spaces around the client's id and the empty currency are there on purpose: the id has to
 * arrive as "3", the currency not at all.
 */
const order = {
  clientId: ' 3 ',
  currencyId: '',
  basicId: '1',
  countryId: '5',
  orderDate: '5/3/24 10:00',
  flow: 'sale',
  warehouseId: '2',
};

// The sales order turns 5/3/24, day first, into 2024-03-05, while the pre-order sends the date as
// entered. The return order leaves out country and date and has a flow of its own in place of
// "sale".
test.each([
  ['sales-order', true, { country_id: '5', order_date: '2024-03-05', flow: 'sale' }],
  ['pre-order', false, { country_id: '5', order_date: '5/3/24 10:00', flow: 'sale' }],
  ['return-order', false, { flow: 'returnSaleOrder' }],
] as const)(
  'a %s asks for stock and prices with what counts for it',
  async (orderType, severalWarehouses, body) => {
    answerWith('/App/saleStorage', {});
    const context = { ...order, orderType, multiWarehouseEnabled: severalWarehouses };
    const result = await fetchOrderProductStorage(' 10 ', context);
    expect(result).toEqual({ ok: true, info: 'OK', rows: [], product: null, priceInfo: {} });
    // The warehouse narrows the query only where the company runs several.
    const query = { 'a.product_id': '10', ...(severalWarehouses && { 'a.warehouse_id': '2' }) };
    expect(asked.mock.calls).toEqual([[{ client_id: '3' }, { basic_id: '1', ...body, query }]]);
  },
);

test('only status 1 is an answer, and without a product nothing is asked', async () => {
  answerWith('/App/saleStorage', { status: null, info: '' });
  expect(await fetchOrderProductStorage('10', order)).toEqual({
    ...emptyOrderProductStorageResult,
    info: t('data_acquisition_failed_please_check_the_network'),
  });
  // The shared empty result itself comes back, and the count below stays at 1 from the request
  // before.
  expect(await fetchOrderProductStorage(' ', order)).toBe(emptyOrderProductStorageResult);
  expect(asked).toHaveBeenCalledTimes(1);
});

test('earlier sales come with the stock, else from their own list', async () => {
  // Entries that aren't records, null and the list, are dropped. Page numbers arrive as text: "1"
  // becomes 1, and the unreadable "x" becomes 0.
  const sales = { list: [{ id: '7' }, null, []], pageInfo: { nowPage: '1', totalPages: 'x' } };
  const found = { items: [{ id: '7' }], pageInfo: { nowPage: 1, totalPages: 0 } };
  answerWith('/Ajax/getSaleRecordList', { list: sales });
  answerWith('/App/saleStorage', { list: { sale_record: sales } });
  expect(await fetchProductSaleHistoryInitial('10', order)).toEqual(found);
  // The stock's answer already held the sales, so their own list wasn't asked.
  expect(asked).toHaveBeenCalledTimes(1);
  // A refused stock request leads to the separate list, which holds the same sales.
  answerWith('/App/saleStorage', { status: 0 });
  expect(await fetchProductSaleHistoryInitial('10', { clientId: '3' })).toEqual(found);
  // Page 1 is asked for under both names. The basic id is "1" although this context gives none.
  const page = {
    nextPage: '1',
    p: '1',
    client_id: '3',
    basic_id: '1',
    product_id: '10',
    module: 'SaleOrder',
  };
  expect(asked).toHaveBeenLastCalledWith(page, {});
  // A broken page number is cut, not rounded: 2.7 asks for page 2.
  await fetchProductSaleHistoryPage('10', order, 2.7);
  expect(asked).toHaveBeenLastCalledWith({ ...page, nextPage: '2', p: '2' }, {});
  asked.mockClear();
  // Without a client there are no earlier sales to look for, so neither path is called.
  expect((await fetchProductSaleHistoryInitial('10', {})).items).toEqual([]);
  expect(asked).not.toHaveBeenCalled();
});

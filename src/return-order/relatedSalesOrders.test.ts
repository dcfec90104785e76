/*
 * Checks how pages of related sales orders are read, first from bare answers and then through the
 * HTTP client against the sample company's server. The table fixes the places where list and page
 * numbers may stand; the second test covers paging and the server's refusal.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { getReturnOrderRelatedSalesOrders, mapReturnOrderRelatedSalesOrderPage } from './relatedSalesOrders';

const company = withSampleCompany();
/**
 * The blanks around the id must be gone in the result.
 */
const row = { id: ' 7 ', sale_order_no: 'XS7' };
const items = [{ id: '7', orderNo: 'XS7' }];

// Each answer is read as page 3. Without a usable total, missing or -1, the current page counts as
// the last. Texts become numbers, and 4.9 pages count as 4, so page 3 has more. Rows lacking an id
// or an order number are left out.
test.each([
  [{ list: [row] }, { nowPage: 3, totalPages: 3, hasMore: false }],
  [
    { data: { list: [row], pageInfo: { nowPage: '2', totalPages: '5' } } },
    { nowPage: 2, totalPages: 5, hasMore: true },
  ],
  [{ list: { list: [row], pageInfo: { totalPages: -1 } } }, { nowPage: 3, totalPages: 3, hasMore: false }],
  [
    {
      data: { list: { list: [{ id: '8' }, row, { id: '', sale_order_no: 'XS9' }] } },
      pageInfo: { totalPages: 4.9 },
    },
    { nowPage: 3, totalPages: 4, hasMore: true },
  ],
])('sales orders are found wherever the server puts them: %j', (answer, page) => {
  expect(mapReturnOrderRelatedSalesOrderPage(answer, 3)).toEqual({ items, ...page });
});

test('the server names the sales of a customer page by page, or says why not', async () => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
  const query = { clientId: '3', currencyId: '2', basicId: '1', saleOrderNo: ' XS1030 ' };
  // Without nextPage the first page is read: 50 of 60 orders, with the other 10 on page 2.
  const first = await getReturnOrderRelatedSalesOrders(query);
  expect(first).toMatchObject({ nowPage: 1, hasMore: true, items: { length: 50 } });
  const last = await getReturnOrderRelatedSalesOrders({ ...query, nextPage: 2 });
  expect(last).toMatchObject({ nowPage: 2, hasMore: false, items: { length: 10 } });

  // This answer has a text but no list, and the text must become the error.
  server.behave('/Ajax/getReturnRelationSaleOrderList', { status: '1', info: 'Ask the office.', times: 1 });
  await expect(getReturnOrderRelatedSalesOrders(query)).rejects.toThrow('Ask the office.');
});

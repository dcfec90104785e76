/*
 * Runs the sale history hook against a sample company's server, and the joining of pages on plain
 * data. The hook tests first search for products with more than one page, then render the hook
 * with that first page and ask for further ones. The store is pointed at the server before each
 * test.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import {
  emptyOrderSaleHistoryResult,
  fetchProductSaleHistoryInitial,
} from '#/order/cart/orderSaleHistoryApi';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { withFurtherPage } from './saleHistoryRows';
import { useOrderSaleHistory } from './useOrderSaleHistory';

const company = withSampleCompany();
const context = { clientId: '3', currencyId: '2' };

/** The first products that this customer bought more than one page of. */
async function longHistories(count: number) {
  const found = [];
  // Ids are tried from 1 upwards until there are enough, so the sample must hold at least `count`
  // long histories.
  for (let id = 1; found.length < count; id += 1) {
    const initialResult = await fetchProductSaleHistoryInitial(String(id), context);
    if (initialResult.pageInfo.totalPages > 1)
      found.push({ enabled: true, productId: String(id), context, initialResult });
  }
  return found;
}

beforeEach(() => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
});

test('further pages follow the first, a refused one when it is asked for again', async () => {
  const [history] = await longHistories(1);
  if (!history) throw new Error('There is no long history');
  const { result } = renderHook(useOrderSaleHistory, { initialProps: history });
  const loadMore = () => act(() => result.current.loadMore());
  expect(result.current).toMatchObject({ available: true, hasMore: true, canLoadMore: true });

  // The refusal counts for one request: the first call leaves page 1 and its 20 records, and the
  // loop then asks for page 2 again.
  company.server.behave('/Ajax/getSaleRecordList', { status: 0, times: 1 });
  await loadMore();
  expect(result.current.pageInfo.nowPage).toBe(1);
  expect(result.current.items).toHaveLength(20);
  while (result.current.hasMore) await loadMore();
  const ids = result.current.items.map(({ sale_order_id }) => sale_order_id);
  expect(ids.length).toBeGreaterThan(20);
  expect(new Set(ids).size).toBe(ids.length);
});

test('a page that comes after another product has come on screen is dropped', async () => {
  const [first, second] = await longHistories(2);
  if (!first || !second) throw new Error('There are no long histories');
  const { result, rerender } = renderHook(useOrderSaleHistory, { initialProps: first });
  // The promise is kept instead of awaited, so the page is still under way when the other product
  // is rendered.
  let late = Promise.resolve();
  act(() => {
    late = result.current.loadMore();
  });
  expect(result.current).toMatchObject({ loadingMore: true, canLoadMore: false });
  rerender(second);
  expect(result.current).toMatchObject({ loadingMore: false, items: second.initialResult.items });
  // The late page is stored under the first product's history, which the hook no longer shows.
  await act(() => late);
  expect(result.current.items).toEqual(second.initialResult.items);
  rerender({ ...second, enabled: false });
  await waitFor(() => expect(result.current.available).toBe(false));
});

test('records that only look alike are all listed, the same one once', () => {
  const sale = { id: 1, fdml_price: '9.00' };
  const nameless = { fdml_price: '9.00' };
  const shown = { items: [sale, nameless], pageInfo: { nowPage: 1, totalPages: 3 } };
  // The equal copy of `sale` is left out, while the one with another price stays despite the same
  // id. The page's own numbers are 0, so 1 + 1 gives page 2 and the total stays 3.
  const page = {
    items: [{ ...sale }, nameless, { ...sale, fdml_price: '8' }],
    pageInfo: { nowPage: 0, totalPages: 0 },
  };
  expect(withFurtherPage(shown, page)).toEqual({
    items: [sale, nameless, nameless, { ...sale, fdml_price: '8' }],
    pageInfo: { nowPage: 2, totalPages: 3 },
  });
  // An empty page gives back the very same object.
  expect(withFurtherPage(shown, emptyOrderSaleHistoryResult)).toBe(shown);
});

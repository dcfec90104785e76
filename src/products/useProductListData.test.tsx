/*
 * Runs the product list hook against a sample company's database, with the native calls answered
 * by the tests. `openList` draws the hook and waits for its first load; `settle` waits for each
 * later one. SQL normally gets its rows from the sample data, and a test replaces that answer to
 * delay or fail a query. The host records its calls, from which the tests tell how many pages were
 * asked for, with what parameters, and whether products were synchronised.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { SqlRequest } from '#/bridge/platform';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { withSampleCompany } from '#standin/jest/host';
import { setProductListSortPreference } from './productListPreferences';
import { type ProductListDataOptions, useProductListData } from './useProductListData';

const company = withSampleCompany();
const salesOrder: ProductListDataOptions = {
  clientTypeId: '2',
  countryId: '1',
  orderDate: '2026-12-23',
  hideOutOfStockProducts: true,
  inventoryUserId: '7',
  useStorageInventory: true,
  inventorySpecifications: { colorEnabled: true, sizeEnabled: true },
};

function answerSql(answer: (request: SqlRequest) => unknown) {
  company.host.answer('AppDataRepository', 'executeNativeSql', answer);
}
const readRows = ({ sql, bindings }: SqlRequest) => company.server.rows(sql, bindings ?? {});
/**
 * Only the page query binds an offset, so the detail and price queries that follow it are not
 * counted as pages.
 */
const isPage = ({ sql }: SqlRequest) => sql.includes(':offset');
/** What the list has asked for, page by page. */
const pages = () =>
  company.host.calls
    .filter(({ method }) => method === 'executeNativeSql')
    .map(({ args }) => args[0] as SqlRequest)
    .filter(isPage)
    .map(({ bindings }) => bindings);
const synchronisations = () => company.host.calls.filter(({ method }) => method === 'syncDataWithServer');

async function openList(options: ProductListDataOptions = salesOrder) {
  const { result, rerender } = renderHook(useProductListData, {
    initialProps: options,
    wrapper: AppFixedConfigProvider,
  });
  // A first page and a further page report through different flags, so both have to be off.
  const settle = () =>
    waitFor(() => expect([result.current.loading, result.current.loadingMore]).toEqual([false, false]));
  await settle();
  const ids = () => result.current.items.map(({ id }) => Number(id));
  return { list: result, rerender, settle, ids };
}

beforeEach(() => {
  setProductListSortPreference('productNo', 'asc');
  answerSql(readRows);
  company.host.answer('AppDataRepository', 'syncDataWithServer', () => 'sync_success');
  // The record is shared by the tests; calls left over from one would be counted in the next.
  company.host.calls.length = 0;
});

test('pages follow one another to the last product, each listed once', async () => {
  const { list, settle, ids } = await openList({});
  const listed = company.server
    .rows('SELECT id FROM product WHERE to_hide = 1 ORDER BY product_no COLLATE NOCASE')
    .map(({ id }) => Number(id));
  expect(ids()).toEqual(listed.slice(0, 40));
  // A new product ahead of the others moves the last one into the next page.
  company.server.run("INSERT INTO product (id, product_no, to_hide) VALUES (9999, '0', 1)");
  while (list.current.hasMore) {
    // The second call comes before the hook is drawn again. It has to see that a page is already
    // on its way and load nothing, else the count of pages below would be too high.
    act(() => {
      list.current.loadMore();
      list.current.loadMore();
    });
    expect(list.current.loadingMore).toBe(true);
    await settle();
  }
  // The new product stands on a page that was read before it came, so it is missing here. The
  // product that it pushed over the page's edge is read twice but listed once.
  expect(ids()).toEqual(listed);
  // The new product counts in the database: with 80 listed products there are 81 rows, which take
  // three pages.
  expect(pages()).toHaveLength(Math.ceil((listed.length + 1) / 40));
  company.server.run('DELETE FROM product WHERE id = 9999');
});

test('of a burst of typing only the last text is searched; submitting searches at once', async () => {
  const { list, settle } = await openList();
  const all = pages().length;
  for (const text of ['2', '26', '260']) act(() => list.current.setKeyword(text));
  // The field shows the typed text at once, while the result of the first search, made for an
  // empty keyword, no longer fits it.
  expect([list.current.keyword, list.current.searchHistoryResult]).toEqual(['260', null]);
  await waitFor(() => expect(pages()).toHaveLength(all + 1));
  await settle();
  act(() => list.current.setKeyword('26017'));
  act(() => list.current.submitKeyword());
  expect(list.current.loading).toBe(true);
  await settle();
  // Longer than the hook's pause of 300 milliseconds, so a search still waiting from the typing
  // would have run by now and would show up in the pages.
  await act(() => new Promise(resolve => setTimeout(resolve, 350)));
  expect(
    pages()
      .slice(all)
      .map(bindings => bindings?.keywordLike),
  ).toEqual(['%260%', '%26017%']);
  const found = { keyword: '26017', resultCount: list.current.items.length };
  expect(list.current.searchHistoryResult).toEqual(found);
  act(() => list.current.setKeyword('260175'));
  expect(list.current.searchHistoryResult).toBeNull();
  // Typing back to the searched text brings its result back without another search, since the
  // result is only hidden while the texts differ.
  act(() => list.current.setKeyword('26017'));
  expect(list.current.searchHistoryResult).toEqual(found);
});

test('sales figures are brought up to date before products are sorted by them', async () => {
  const { list, settle } = await openList();
  await act(() => list.current.setSortKey('sales'));
  await settle();
  expect(synchronisations().map(({ args }) => args)).toEqual([[{ data: ['product'] }]]);
  const sales = list.current.items.map(item => item.sales);
  // Chosen without a direction, sales run from the highest down.
  expect(sales).toEqual([...sales].sort((a, b) => b - a));

  // An error without a text makes the hook fall back on its own message.
  company.host.answer('AppDataRepository', 'syncDataWithServer', () => Promise.reject(new Error('')));
  await act(() => list.current.setSortKey('lastInstockDate'));
  // The sort key is still the old one, because the new one is saved only after the synchronisation
  // has succeeded.
  expect(list.current).toMatchObject({
    items: [],
    errorMessage: '产品数据同步失败',
    loading: false,
    sortKey: 'sales',
  });

  // Stock is sorted without a synchronisation, so the failing answer above doesn't get in the way.
  await act(() => list.current.setSort('inventory', 'asc'));
  await settle();
  expect(list.current).toMatchObject({ sortKey: 'inventory', errorMessage: '' });
  const stock = list.current.items.map(item => item.inventory);
  expect(stock).toEqual([...stock].sort((a, b) => a - b));
  // The sales order hides products that are out of stock, so even the lowest figure is above zero.
  expect(stock[0]).toBeGreaterThan(0);
});

test('a late answer of an earlier search changes nothing', async () => {
  const { list, settle } = await openList();
  let answerFirst = () => {};
  // Holds back the answer to the first search until the test releases it; everything else is
  // answered as usual.
  answerSql(request => {
    if (request.bindings?.keywordLike !== '%2600%') return readRows(request);
    return new Promise(resolve => {
      answerFirst = () => resolve(readRows(request));
    });
  });
  act(() => list.current.submitKeyword('2600'));
  act(() => list.current.submitKeyword('26017'));
  await settle();
  const { items } = list.current;
  // The first answer arrives after the second search is done. The same array afterwards shows that
  // the late one didn't touch the list.
  await act(async () => answerFirst());
  expect(list.current.items).toBe(items);
  expect(items).toHaveLength(1);
});

test('a page that failed can be asked for again; a failed first page leaves no products', async () => {
  const { list, settle } = await openList();
  answerSql(() => Promise.reject(new Error('busy')));
  act(() => list.current.loadMore());
  await settle();
  // The products of the first page stay, and `hasMore` stays true, so the user can try again.
  expect([list.current.items.length, list.current.errorMessage, list.current.hasMore]).toEqual([
    40,
    'busy',
    true,
  ]);
  answerSql(readRows);
  act(() => list.current.loadMore());
  await settle();
  expect([list.current.items.length, list.current.errorMessage]).toEqual([80, '']);
  // With the first page there is nothing to fall back on: the list is emptied and nothing more is
  // offered.
  answerSql(() => Promise.reject(new Error('')));
  act(() => list.current.reload());
  await settle();
  expect(list.current).toMatchObject({ items: [], hasMore: false, errorMessage: '产品列表加载失败' });
});

test('what stays the same stays on screen while the list is loaded again', async () => {
  const { list, settle } = await openList({ ...salesOrder, keepItemsOnRefresh: true });
  const { items } = list.current;
  act(() => list.current.reload());
  expect([list.current.items, list.current.loading]).toEqual([items, true]);
  await settle();
  // Nothing has changed in the database, so the very same array is kept, not an equal copy.
  expect(list.current.items).toBe(items);
  const [changed, kept] = items;
  company.server.run("UPDATE product SET product_name = 'Renamed' WHERE id = :id", { id: changed?.id });
  act(() => list.current.reload());
  await settle();
  expect(list.current.items[0]).toEqual({ ...changed, productName: 'Renamed' });
  // Only the renamed product becomes a new object; its neighbour keeps its identity.
  expect(list.current.items[1]).toBe(kept);
});

test('nothing loads while the list is not wanted, and it can let go of its products', async () => {
  const { list, rerender, settle } = await openList({ ...salesOrder, enabled: false });
  expect(pages()).toEqual([]);
  rerender(salesOrder);
  expect(list.current.loading).toBe(true);
  await settle();
  // Switching off alone keeps the products; they go only when `clearItemsOnDisable` is set as
  // well.
  rerender({ ...salesOrder, enabled: false });
  expect(list.current.items).toHaveLength(40);
  rerender({ ...salesOrder, enabled: false, clearItemsOnDisable: true });
  expect(list.current.items).toEqual([]);
});

test('stock-in orders show what suppliers take in each currency, and one product is found by its id', async () => {
  const { list } = await openList({ orderType: 'stock-in-order' });
  const [first] = list.current.items;
  expect(first?.stockInPrices?.map(({ currencySymbol }) => currencySymbol)).toEqual(['￥', '€']);
  expect(first?.stockInPrices?.[1]?.price).toBeGreaterThan(0);
  const product = await list.current.getProductById(` ${first?.id} `);
  // A product read by its id comes without purchase prices, so those of the list are filled in
  // before the two are compared.
  expect({ ...product, stockInPrices: first?.stockInPrices }).toEqual(first);
  await expect(list.current.getProductById('0')).resolves.toBeNull();
});

/*
 * Runs the price hook with its real SQL against the sample company's database and checks the
 * prices that come out. Before each test the prices of product 1 and its neighbours are set to
 * known values and the record of host calls is emptied. The tests then cover the fallback prices,
 * a customer's own price with promotions, a list that grows, and batches with a failure. What was
 * asked for is read back from the recorded calls rather than from the hook.
 */
import { renderHook, waitFor } from '@testing-library/react-native';
import type { SqlRequest } from '#/bridge/platform';
import { withSampleCompany } from '#standin/jest/host';
import type { ProductListItem } from './productTypes';
import { useSalesProductSelectionPrices } from './useSalesProductSelectionPrices';

const company = withSampleCompany();
/**
 * Gives the binding names of each SQL call in order, so a test can see how many products went into
 * each query.
 */
const priced = () =>
  company.host.calls
    .filter(({ method }) => method === 'executeNativeSql')
    .map(({ args }) => Object.keys((args[0] as SqlRequest).bindings ?? {}));

const rules = {
  enabled: true,
  standardCurrency: true,
  multiClient: true,
  clientId: '',
  clientTypeId: '',
  priceLength: 2,
};

function products(...ids: number[]): ProductListItem[] {
  return ids.map(id => ({ id: String(id), price: 0 }) as ProductListItem);
}

/**
 * Prices product 1 alone under changed rules. A failed pricing leaves no items and would show here
 * as two undefined values.
 */
async function priceOf(item: Partial<ProductListItem>, changes: Partial<typeof rules>) {
  // Built once outside the hook's callback: a new array on each render would count as a new list
  // and start the pricing again.
  const items = [{ ...products(1)[0], ...item } as ProductListItem];
  const { result } = renderHook(() => useSalesProductSelectionPrices({ items, ...rules, ...changes }));
  await waitFor(() => expect(result.current.loading).toBe(false));
  const [product] = result.current.items;
  return [product?.price, product?.promotionPrice];
}

beforeEach(async () => {
  company.host.answer('AppDataRepository', 'executeNativeSql', ({ sql, bindings }: SqlRequest) =>
    company.server.rows(sql, bindings ?? {}),
  );
  // Customers' own prices would win over the three general ones, so none may be left.
  company.server.run('DELETE FROM product_price_extend');
  company.server.run(
    'UPDATE product SET wholesale_price = 10.126, retail_price = 20, sale_price = 30 WHERE id <= 900',
  );
  // Empties the array in place, so that calls made before the test aren't counted by priced().
  company.host.calls.length = 0;
});

// With no customer, or with multiClient off, the sale price of 30 applies. Type 1 pays wholesale,
// 10.126 rounded to two places as 10.13, and type 2 pays retail, 20. Type 5 has no price and gets
// 0, as does a currency other than the standard one.
test.each([
  [{}, 30],
  [{ clientId: '3', multiClient: false, clientTypeId: '1' }, 30],
  [{ clientId: '3', clientTypeId: '1' }, 10.13],
  [{ clientId: '3', clientTypeId: '2' }, 20],
  [{ clientId: '3', clientTypeId: '5' }, 0],
  [{ clientId: '3', clientTypeId: '2', standardCurrency: false }, 0],
])('without a price of their own customers of %j pay %d', async (changes, price) => {
  // Without a promotion the promotion price equals the price.
  expect(await priceOf({}, changes)).toEqual([price, price]);
});

test('a customer without a type pays by what kind of company they are', async () => {
  // The rules carry an empty clientTypeId here, so the type 2 that leads to the retail price comes
  // from the company's row.
  company.server.run('UPDATE company SET detail_type = 2 WHERE id = 3');
  expect(await priceOf({}, { clientId: '3' })).toEqual([20, 20]);
});

test('a price of their own counts in every currency and stays unrounded; promotions follow it', async () => {
  // Two rows fit the same product and type. The first one's price is expected, with its thousands
  // comma read as 1234.567.
  company.server.run(
    "INSERT INTO product_price_extend (id, product_id, client_type, price) VALUES (1, 1, 2, '1,234.567'), (2, 1, 2, '5')",
  );
  const own = { clientId: '3', clientTypeId: '2', standardCurrency: false };
  expect(await priceOf({}, own)).toEqual([1234.567, 1234.567]);
  // A discount of 8 means eight tenths: 1234.567 × 0.8 = 987.6536. It goes before the fixed
  // promotion price of 70, which counts only when there is no discount.
  expect(await priceOf({ promotionDiscount: 8, promotionStraightDown: 70 }, own)).toEqual([
    1234.567, 987.6536,
  ]);
  expect(await priceOf({ promotionStraightDown: 70 }, own)).toEqual([1234.567, 70]);
});

test('a further page is priced alone while the earlier products stay', async () => {
  const first = products(1, 2);
  const { result, rerender } = renderHook(useSalesProductSelectionPrices, {
    initialProps: { ...rules, items: first },
  });
  expect(result.current).toEqual({ items: [], loading: true });
  await waitFor(() => expect(result.current.items).toHaveLength(2));
  const before = result.current.items;
  // The first two entries are the same objects as before, which is what lets the hook keep their
  // prices.
  const items = [...first, ...products(3)];
  rerender({ ...rules, items });
  expect(result.current).toEqual({ items: before, loading: false, loadingMore: true });
  await waitFor(() => expect(result.current.items).toHaveLength(3));
  expect(result.current.items.slice(0, 2).every((item, at) => item === before[at])).toBe(true);
  // The second query binds one name only: products 1 and 2 weren't asked for again.
  expect(priced()).toEqual([['productId0', 'productId1'], ['productId0']]);

  // A changed rule makes the held prices useless, so the list is emptied at once instead of
  // showing old figures.
  rerender({ ...rules, items, priceLength: 1 });
  expect(result.current).toEqual({ items: [], loading: true });
  await waitFor(() => expect(result.current.items).toHaveLength(3));
  rerender({ ...rules, items, enabled: false });
  expect(result.current).toEqual({ items, loading: false });
});

test('long lists are priced in batches, and a product that is gone fails them all', async () => {
  // 411 products make one batch of 400 and one of 11. The last id stands for a product that the
  // database lacks.
  const items = products(...Array.from({ length: 410 }, (_, at) => at + 1), 99_999);
  const { result } = renderHook(() => useSalesProductSelectionPrices({ ...rules, items }));
  await waitFor(() => expect(result.current.loading).toBe(false));
  // Prices found for the other products aren't shown: one missing product leaves the whole list
  // empty with an error.
  expect(result.current).toEqual({
    items: [],
    loading: false,
    error: t('data_acquisition_failed_please_check_the_network'),
  });
  expect(priced().map(names => names.length)).toEqual([400, 11]);
});

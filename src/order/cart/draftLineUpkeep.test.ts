/*
 * Runs the upkeep of stock-in lines against a small page whose draft takes each patch, so a second
 * run sees what the first one wrote. The look-up of currencies and the reading of products are
 * mocks, so the tests can make them fail and count the calls. The removal of lost colours and
 * sizes is tried apart from that, as it is a plain function of the draft.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { CartProduct } from '#/order/lines/cartProduct';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sampleProduct } from '#standin/jest/cart';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { createStockInLineUpkeep, removedOptionsPatch } from './draftLineUpkeep';

beforeEach(() => setTestConfig());

const line = (id: string, change: Partial<OrderItem> = {}): OrderItem => ({
  id,
  productId: '5',
  productNo: 'A-5',
  supplierId: '1',
  price: 10,
  priceText: '',
  discount: 0,
  quantity: 1,
  amount: 10,
  ...change,
});

const config = {
  orderType: 'stock-in-order' as const,
  titles: { create: '', edit: '', view: '' },
  createDefaultDraft: () => createBasicOrderDraft(),
};

/**
 * The upkeep returns before its answers are in. The mocks settle in microtasks, which have all run
 * by the time setImmediate fires.
 */
const settled = () => new Promise(setImmediate);

function openPage(items: OrderItem[]) {
  const page = {
    draft: { ...createBasicOrderDraft(), currencyId: '2', currencyName: 'EUR', currencySymbol: '€', items },
  };
  // One upkeep for all runs of a page: it remembers which lines it has asked about, and a fresh
  // one would ask again.
  const upkeep = createStockInLineUpkeep();
  const executeSql = jest.fn(
    async (): Promise<unknown> => ({ success: true, rows: [{ id: '3', value: 'USD', symbol: '$' }] }),
  );
  const readProduct = jest.fn(async (): Promise<CartProduct | null> => null);
  const run = async () => {
    upkeep.run({
      config,
      getDraft: () => page.draft,
      onDraftChange(patch: Partial<OrderDraft>) {
        page.draft = { ...page.draft, ...patch } as typeof page.draft;
      },
      executeSql,
      cart: { getProductById: readProduct, getProductByNo: readProduct },
    });
    await settled();
  };
  return { page, executeSql, readProduct, run };
}

test("a purchased line gets its currency's name and symbol; a failed look-up is made again", async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const { page, executeSql, run } = openPage([
    line('bare', { currencyId: '3', currencyName: '3' }),
    line('named', { currencyId: '3', currencyName: 'US-Dollar' }),
    line('other', { currencyId: '9', currencyName: '9' }),
  ]);
  // The first run fails and forgets what it asked, so the second asks again and fills "bare" and
  // "named". The third asks for "other" alone, whose list is now a new one; the fourth finds that
  // same list and stays silent. That makes three calls.
  executeSql.mockRejectedValueOnce(new Error('busy'));
  await run();
  await run();
  expect(page.draft.items).toMatchObject([
    { currencyName: 'USD', currencySymbol: '$' },
    { currencyName: 'US-Dollar', currencySymbol: '$' },
    { currencyName: '9' },
  ]);
  await run();
  await run();
  // What isn't found isn't asked for again.
  expect(executeSql).toHaveBeenCalledTimes(3);
});

test("a purchased line without a supplier gets its product's, with the currency of one source", async () => {
  const { page, readProduct, run } = openPage([
    line('bare', { supplierId: undefined }),
    line('priced', { supplierId: undefined, currencyId: '2', currencySymbol: '€', currencyName: 'EUR' }),
  ]);
  readProduct.mockResolvedValue({
    ...sampleProduct,
    supplierId: '7',
    supplierCurrencyId: '3',
    supplierCurrencyName: 'USD',
  });
  // The order changes once more before the products are read.
  await Promise.all([run(), run()]);
  // "bare" has no currency and takes the product's; "priced" keeps its own, though the product
  // names another.
  expect(page.draft.items).toMatchObject([
    { supplierId: '7', currencyId: '3', currencyName: 'USD' },
    { supplierId: '7', currencyId: '2', currencySymbol: '€' },
  ]);
  // The product tells no symbol, and the order's € belongs to currency 2, so the place stays
  // empty.
  expect(page.draft.items[0]?.currencySymbol).toBeUndefined();
});

test('a colour that a product loses leaves the order, but not with other products, nor where funds have locked it', () => {
  // "red" goes for its colour, "small" for its size alone, and "numbered" is matched by its
  // product number because it has no id.
  const items = [
    line('red', { colorId: '1' }),
    line('small', { colorId: '2', sizeId: '1' }),
    line('numbered', { productId: undefined, colorId: '1' }),
    line('kept', { colorId: '2' }),
    line('other', { productId: '6', colorId: '1' }),
    line('locked', { colorId: '1', fundState: '1' }),
  ];
  const draft = { ...createBasicOrderDraft(), items };
  const changes = { colors: [], sizes: [], removeColorIds: ['1'], removeSizeIds: ['1'] };
  const patch = removedOptionsPatch(config, draft, sampleProduct, changes);
  expect(patch?.items?.map(({ id }) => id)).toEqual(['kept', 'other', 'locked']);
  // Without lines nothing can leave, so there is no patch at all.
  expect(removedOptionsPatch(config, { ...draft, items: [] }, sampleProduct, changes)).toBeUndefined();
});

/*
 * Drives the price and stock refresh together with the real upkeep and warehouse selection, on a
 * store whose server and local row loads answer only when a test says so. openCart wires them up
 * and hands back the log of requests, the open row loads and functions that release answers. A
 * test changes the store or its settings, lets pending promises run with settle or the fake clock,
 * then reads the log and the store. Answers are released oldest first, so a request that has been
 * superseded is answered before its successor.
 */
import type { CartProduct } from '#/order/lines/cartProduct';
import { stockInPriceInfo } from '#/order/lines/saleInfo';
import type { SkuRow } from '#/order/lines/skuRow';
import { sampleProduct, testCartSettings, testCartStore, testSkuRow } from '#standin/jest/cart';
import type { OrderProductCartContext } from './cartSettings';
import { type CartChange, productPriceScopeKey } from './cartState';
import { applyNetworkRefresh } from './networkRefresh';
import type { NetworkRefreshResult } from './ProductCartDataLoader';
import { createProductCartRefresh, type WarehouseRefreshEntry } from './productCartRefresh';
import { startProductCartUpkeep } from './productCartUpkeep';
import { createProductCartWarehouseSelection } from './productCartWarehouseSelection';

const { id } = sampleProduct;
const others = { '6': { ...sampleProduct, id: '6' }, '7': { ...sampleProduct, id: '7' } };
const severalWarehouses = { multi_storage: '1', default_warehouse_id: '1' };
const north = testSkuRow({ warehouseId: '1', stock: 0 });
const south = testSkuRow({ warehouseId: '2', stock: 0 });
/**
 * Without rows such an answer settles price and stock but touches no quantity, because quantities
 * are cut to the stock only when the answer brings rows.
 */
const answered = (rows: SkuRow[] = []): NetworkRefreshResult => ({
  success: true,
  rows,
  saleInfo: stockInPriceInfo(12),
});
/**
 * There is no isRefused here, so outside stock-in orders the scope is noted as lost, not as
 * refused, and the product stays due for another request.
 */
const refused: NetworkRefreshResult = { success: false, rows: [] };

const openCarts: (() => void)[] = [];
beforeEach(() => jest.useFakeTimers());
// The carts are stopped while the fake clock is still in place, so that their timers are cleared
// on the clock that set them. splice(0) also empties the list for the next test.
afterEach(() => {
  for (const stop of openCarts.splice(0)) stop();
  jest.useRealTimers();
});

/** A cart that is kept up to date by a server that answers when it is told to. */
async function openCart(
  context: OrderProductCartContext = {},
  contents: CartChange = {},
  configuration?: Record<string, unknown>,
) {
  // The given contents replace the default rows as a whole: a test that passes empty rows gets a
  // product without any.
  const store = testCartStore(context, { rows: { [id]: [testSkuRow()] }, ...contents }, configuration);
  const asked: string[] = [];
  const waiting: ((result: NetworkRefreshResult) => void)[] = [];
  const loads: { warehouseId?: string; answer(rows: SkuRow[] | Error): void }[] = [];
  const loader = {
    async refreshProductSkuRowsFromNetwork(
      product: CartProduct,
      warehouseId: string,
      isCurrent: () => boolean,
    ) {
      // Logged before the answer is awaited, so the list shows what was sent even if its result is
      // later dropped.
      asked.push(warehouseId ? `${product.id} in ${warehouseId}` : product.id);
      const result = await new Promise<NetworkRefreshResult>(resolve => waiting.push(resolve));
      // The rows have to reach the store before the refresh goes on, since it cuts quantities by
      // the rows in the store and not by those in the result.
      if (isCurrent()) store.change(state => applyNetworkRefresh(state, product, warehouseId, result));
      return result;
    },
    loadProductSkuRows: (_product: object, _quantity?: number, _replace?: boolean, warehouseId?: string) =>
      new Promise<SkuRow[]>((resolve, reject) => {
        loads.push({
          warehouseId,
          answer: rows => (rows instanceof Error ? reject(rows) : resolve(rows)),
        });
      }),
  };
  // Every statement gets the same two warehouses as its answer, whatever it asks for.
  const run = jest.fn(
    async (..._statement: unknown[]): Promise<unknown> => ({
      success: true,
      rows: [
        { id: 1, w_no: 'N', w_name: 'North', is_default: 1 },
        { id: 2, w_no: 'S', w_name: 'South', is_default: 0 },
      ],
    }),
  );
  // One map for both: the selection gets it to write to, the refresh sees it as read-only and
  // finds there which products wait for a switch.
  const switches = new Map<string, WarehouseRefreshEntry>();
  const refresh = createProductCartRefresh(store, loader, switches);
  const selection = createProductCartWarehouseSelection(store, loader, refresh, switches, () => undefined);
  openCarts.push(startProductCartUpkeep(store, loader, refresh, selection, run));
  // Moving the clock by zero runs the promises that are due without letting any delay pass.
  const settle = () => jest.advanceTimersByTimeAsync(0);
  await settle();
  return {
    store,
    asked,
    loads,
    run,
    settle,
    selectWarehouse: selection.selectWarehouse,
    isPriceSettled: (productId = id) =>
      store.read().priceRequestCompletedByScope[productPriceScopeKey(store.read(), productId)] === true,
    async answer(result: NetworkRefreshResult) {
      waiting.shift()?.(result);
      await settle();
    },
    // The list is emptied first, so requests that follow from these answers stay open.
    async answerAll(result: NetworkRefreshResult) {
      for (const answer of waiting.splice(0)) answer(result);
      await settle();
    },
  };
}

// Product 6 is on screen and goes before 5, although 5 comes first among the keys. Its failed
// request leaves it unsettled, but the pass goes on to 5 instead of trying 6 again; 7 is deferred
// and left out.
test('one product after the other, that on screen first, and each until the server has answered', async () => {
  const { store, asked, answer, isPriceSettled } = await openCart(
    {},
    {
      activeProductId: '6',
      selectedProductById: { [id]: sampleProduct, ...others },
      deferredProductIds: { '7': true },
    },
  );
  expect(asked).toEqual(['6']);
  await answer(refused);
  await answer(answered());
  expect(asked).toEqual(['6', '5']);
  expect([isPriceSettled('6'), isPriceSettled('5')]).toEqual([false, true]);

  // Five seconds later only 6 is asked for again, as 5 has been settled.
  await jest.advanceTimersByTimeAsync(5000);
  expect(asked).toEqual(['6', '5', '6']);
  // 7 is released while the request for 6 is still open. The next product is picked from the state
  // after each answer, so 7 follows in the same pass.
  store.change({ deferredProductIds: {}, selectedProductById: { ...store.read().selectedProductById } });
  await answer(answered());
  expect(asked).toEqual(['6', '5', '6', '7']);
  await answer(answered());
  await jest.advanceTimersByTimeAsync(5000);
  expect(asked).toHaveLength(4);
});

test('a stock-in order goes on without the price that the server refuses', async () => {
  const { asked, answer, isPriceSettled } = await openCart({ orderType: 'stock-in-order' });
  await answer(refused);
  await jest.advanceTimersByTimeAsync(5000);
  expect([asked.length, isPriceSettled()]).toEqual([1, true]);
});

// The first answer released belongs to customer 1 and must not settle the price for customer 2;
// only the second one does.
test('another customer means other prices, but not for those set by hand; a late answer is dropped', async () => {
  const { store, asked, answer, isPriceSettled, settle } = await openCart({ clientId: '1' });
  store.configure(testCartSettings({ clientId: '2' }));
  await settle();
  expect(asked).toEqual([id, id]);
  await answer(answered());
  expect(isPriceSettled()).toBe(false);
  await answer(answered());
  expect(isPriceSettled()).toBe(true);

  // The key is the product id, a line break and the warehouse id, which is empty here. With the
  // price set by hand and the stock known, customer 3 causes no request, whereas a new order date
  // does.
  store.change({ manuallyEditedPriceProductIds: { [`${id}\n`]: true } });
  store.configure(testCartSettings({ clientId: '3' }));
  await settle();
  expect(asked).toHaveLength(2);
  store.configure(testCartSettings({ clientId: '3', orderDate: '2026-12-23' }));
  await settle();
  expect(asked).toHaveLength(3);
});

// The last column is what remains of 5 entered pieces when the first answer reports a stock of 3.
// Only the pre-order without overselling drops to 3, and only then is a notice raised.
test.each<[string, OrderProductCartContext, Record<string, unknown>, number]>([
  ['a pre-order gives way to it', { orderType: 'pre-order' }, {}, 3],
  ['unless the company sells what it does not have', { orderType: 'pre-order' }, { allow_oversell: '1' }, 5],
  ['a sales order keeps what was typed', {}, {}, 5],
])('less stock than was entered: %s', async (_, context, configuration, left) => {
  const row = testSkuRow();
  const { store, answer } = await openCart(
    context,
    { quantities: { [id]: { [row.key]: 5 } } },
    configuration,
  );
  await answer(answered([{ ...row, stock: 3 }]));
  expect(store.read().quantities[id]).toEqual({ [row.key]: left });
  expect(store.read().stockAdjustmentNotice).toEqual(
    left === 5 ? null : { productNo: 'A-5', requestKey: 1, isManySizeInfo: false },
  );
});

describe('with several warehouses', () => {
  const open = (context: OrderProductCartContext = {}, contents: CartChange = {}) =>
    openCart(context, { rows: { [id]: [north, south] }, ...contents }, severalWarehouses);

  // Warehouse 1 is selected and 5 is asked for there in any case. Its quantity lies in warehouse 2
  // and has no price, which starts a second request beside the first; 6 and 7 have none there.
  test('quantities without a price are asked for in the others too', async () => {
    const contents = {
      selectedProductById: { [id]: sampleProduct, ...others },
      quantities: { [id]: { [south.key]: 1 } },
    };
    const { asked } = await open({ orderType: 'return-order' }, contents);
    expect(asked.slice(-2)).toEqual(['5 in 1', '5 in 2']);
  });

  test('a new warehouse hides the stock until it is known, at least for a moment', async () => {
    const { store, loads, answerAll, settle, selectWarehouse } = await open();
    const isHidden = () => store.read().inventoryHiddenByProductId[id] === true;
    selectWarehouse('2');
    expect([isHidden(), store.read().selectedWarehouseId]).toEqual([true, '2']);
    // The local rows arrive at once, yet the stock stays hidden until 800 ms have passed.
    loads.at(-1)?.answer([{ ...south, stock: 4 }]);
    await settle();
    expect(isHidden()).toBe(true);
    await jest.advanceTimersByTimeAsync(800);
    expect(isHidden()).toBe(false);

    // Back and forth once more, so that the load for warehouse 2 is the last one and the one
    // before it belongs to warehouse 1.
    selectWarehouse('1');
    await settle();
    selectWarehouse('2');
    loads.at(-2)?.answer([{ ...north, stock: 4 }]);
    // A failed local load doesn't stop the refresh. The delay alone reveals nothing now; the
    // server's answer has to do it.
    loads.at(-1)?.answer(new Error('No such table'));
    await jest.advanceTimersByTimeAsync(800);
    expect(isHidden()).toBe(true);
    await answerAll(answered());
    expect(isHidden()).toBe(false);
  });

  // The row has only the name South, which the warehouse list resolves to id 2. Its key changes
  // with that, so quantity and price must move to the new key, and warehouse 2 is selected in
  // place of the default 1.
  test('rows without a warehouse join the one that they name, with all that was entered under them', async () => {
    const loose = testSkuRow({ warehouseName: 'South' });
    const { store } = await open(
      {},
      {
        rows: { [id]: [loose] },
        quantities: { [id]: { [loose.key]: 2 } },
        selectedSkuPricesByProductId: { [id]: { [loose.key]: 9 } },
      },
    );
    expect(store.read()).toMatchObject({
      selectedWarehouseId: '2',
      rows: { [id]: [{ key: south.key, warehouseId: '2', warehouseNo: 'S' }] },
      quantities: { [id]: { [south.key]: 2 } },
      selectedSkuPricesByProductId: { [id]: { [south.key]: 9 } },
    });
  });
});

// An empty list is an answer too. Neither its arrival nor a later copy of the rows object may
// start a second lookup.
test('a product without rows is looked up once, not for ever', async () => {
  const { store, loads, settle } = await openCart({}, { rows: {} });
  expect(loads).toHaveLength(1);
  store.change({ rows: { [id]: [] } });
  loads[0]?.answer([]);
  await settle();
  store.change({ rows: { ...store.read().rows } });
  await settle();
  expect(loads).toHaveLength(1);
});

/*
 * Runs the quantity and carton actions against a real cart store and checks the state they leave,
 * the values they return and the toast they show. `openCart` joins both sets of actions on one
 * store, so that a test can read the outcome of either in the same place. The rows are constants
 * shared by the tests, while every cart gets a store of its own.
 */
import { stockInPriceInfo } from '#/order/lines/saleInfo';
import { useAppStore } from '#/store/useAppStore';
import { sampleProduct, testCartStore, testSkuRow } from '#standin/jest/cart';
import type { OrderProductCartContext } from './cartSettings';
import type { CartChange, CartStore } from './cartState';
import { createProductCartCartons } from './productCartCartons';
import { createProductCartQuantities } from './productCartQuantities';

/**
 * The toast lives in the app store, not in the cart, so all carts opened here share it.
 */
const toast = () => useAppStore.getState().ui.toast?.message;

const { id } = sampleProduct;
const small = testSkuRow();
const medium = testSkuRow({ sizeId: '2', sizeName: 'M' });
/**
 * The scarce row: with 2 in stock it is the one that runs into the limit in the tests below.
 */
const large = testSkuRow({ sizeId: '3', sizeName: 'L', stock: 2 });
const blue = testSkuRow({ colorId: '2', colorName: 'Blue' });
/**
 * A scope key is the product id, a line break and the warehouse. With this entry the requests for
 * price and stock count as answered.
 */
const settled = { [`${id}\n`]: true as const };

/**
 * `contents` is spread last and replaces whole fields: an empty `priceRequestCompletedByScope`
 * puts the price back on its way, while the sale info with its price of 12 stays.
 */
function openCart(
  context: OrderProductCartContext = {},
  contents: CartChange = {},
  configuration?: Record<string, unknown>,
  isLoadingRows = false,
) {
  const store = testCartStore(
    context,
    {
      rows: { [id]: [small, medium, large, blue] },
      priceRequestCompletedByScope: settled,
      storageRequestCompletedByScope: settled,
      saleInfoByScope: {
        [`${id}\n`]: stockInPriceInfo(12),
      },
      ...contents,
    },
    configuration,
  );
  return {
    store,
    ...createProductCartQuantities(store, { isLoadingRows: () => isLoadingRows }),
    ...createProductCartCartons(store),
  };
}

/**
 * Undefined until the product gets its first quantity, which is how the tests see that nothing was
 * written.
 */
const held = (store: CartStore) => store.read().quantities[id];
const prices = (store: CartStore) => store.read().selectedSkuPricesByProductId[id];

// The numbers are the quantity before, the step and the quantity after. With 2 in stock, 2 plus 1
// stays 2, but a 5 that is already there stays 5 instead of being cut to 2.
test.each<[string, OrderProductCartContext, CartChange, number, number, number]>([
  ['stock holds it back', {}, {}, 2, 1, 2],
  ['until the server has told the stock, nothing does', {}, { storageRequestCompletedByScope: {} }, 2, 1, 3],
  ['more than the stock stays, but grows no further', {}, {}, 5, 1, 5],
  ['returned goods are not in stock yet', { orderType: 'return-order' }, {}, 2, 1, 3],
  ['nothing goes below nothing', {}, {}, 0, -1, 0],
  ['but where returns are sold along', { allowNegativeQuantity: true }, {}, 0, -1, -1],
])('plus and minus: %s', (_, context, contents, before, step, after) => {
  const cart = openCart(context, { quantities: { [id]: { [large.key]: before } }, ...contents });
  // Only the sign of the step counts here; the actions themselves go by one.
  const change = step > 0 ? cart.addSkuQuantity : cart.subtractSkuQuantity;
  expect(change(id, large.key)).toBe(after);
  expect(held(cart.store)).toEqual({ [large.key]: after });
});

test('a saved line gives its stock back while it is edited', () => {
  // The line was saved with 3 and the stock is 2, so up to 5 can be set and the 9 ends there.
  const bound = { ...large, key: `${large.key}::order-item::77`, orderItemKey: '77', originalQuantity: 3 };
  const { setSkuQuantity } = openCart({}, { rows: { [id]: [bound] } });
  expect(setSkuQuantity(id, bound.key, 9)).toBe(5);
});

test('a whole colour gets what its stock allows, and the user is told', () => {
  const { store, setColorQuantity, addColorQuantity, subtractColorQuantity } = openCart();
  setColorQuantity(id, 'Red', 5);
  // The blue row gets nothing. The large one stops at its stock of 2, and that shortfall raises
  // the notice.
  expect(held(store)).toEqual({ [small.key]: 5, [medium.key]: 5, [large.key]: 2 });
  const notice = { productNo: 'A-5', requestKey: 1, isManySizeInfo: true };
  expect(store.read().stockAdjustmentNotice).toEqual(notice);

  // The list of keys narrows the colour, so medium stays at 5. Large can't grow past 2, which
  // counts as a new shortfall and raises `requestKey` to 2.
  addColorQuantity(id, 'Red', [small.key, large.key]);
  expect(held(store)).toEqual({ [small.key]: 6, [medium.key]: 5, [large.key]: 2 });
  expect(store.read().stockAdjustmentNotice).toEqual({ ...notice, requestKey: 2 });

  subtractColorQuantity(id, 'Red');
  expect(held(store)).toEqual({ [small.key]: 5, [medium.key]: 4, [large.key]: 1 });
  // Taking away never raises a notice, so the key stays at 2.
  expect(store.read().stockAdjustmentNotice?.requestKey).toBe(2);

  const before = store.read();
  setColorQuantity(id, 'Green', 5);
  // The same object, not just an equal one: a colour without rows must not touch the cart.
  expect(store.read()).toBe(before);
});

test('a quantity that can not be is refused with a word', () => {
  const { store, setSkuQuantity, setColorQuantity } = openCart();
  setColorQuantity(id, 'Red', 1.5);
  expect(toast()).toBe(t('numeric_format_error'));
  // A refused quantity returns what the row holds, here nothing yet.
  expect(setSkuQuantity(id, small.key, 1.5)).toBe(0);
  expect(held(store)).toBeUndefined();
  // A calculated quantity skips the check for typed ones and has to pass only the one made before
  // writing, which accepts 1.5 here.
  expect(setSkuQuantity(id, small.key, 1.5, 'calculated')).toBe(1.5);

  const cartons = {
    sale: { color: '1', size: '1', storage_format: '2' },
    capability_format: '2',
    quantity_format: '0',
  };
  const half = testSkuRow({ capability: 0.5 });
  const cart = openCart({}, { rows: { [id]: [half, small] } }, cartons);
  expect(cart.addSkuQuantity(id, half.key)).toBe(0);
  // The 2 of the small row goes down with the refused row: the updates are written together or not
  // at all.
  cart.setSkuQuantities(id, [
    { skuKey: small.key, quantity: 2 },
    { skuKey: half.key, quantity: 1 },
  ]);
  expect(held(cart.store)).toBeUndefined();
  expect(toast()).toBe(t('Box Amount Specs Error'));
});

test('a row takes the price of the other lines with its first quantity and loses it with its last', () => {
  const { store, setSkuQuantities, setSkuQuantity } = openCart();
  setSkuQuantity(id, small.key, 1);
  expect(prices(store)).toEqual({ [small.key]: 12 });
  // A price of 15 on the line now differs from the 12 in the sale info, which shows below where a
  // new row takes its price from.
  store.change({ selectedSkuPricesByProductId: { [id]: { [small.key]: 15 } } });
  setSkuQuantities(id, [
    { skuKey: small.key, quantity: 0 },
    { skuKey: medium.key, quantity: 3 },
  ]);
  // Small is emptied in the same call, yet medium still gets its 15, because prices are looked up
  // in the state before the change.
  expect(prices(store)).toEqual({ [medium.key]: 15 });
  setSkuQuantity(id, medium.key, 0);
  setSkuQuantity(id, medium.key, 1);
  // With the last line emptied no row has a price left, so the next first quantity falls back to
  // the 12 of the sale info.
  expect(prices(store)).toEqual({ [medium.key]: 12 });
});

test('a press that comes when the warehouse has changed still finds the price of its own row', () => {
  const south = testSkuRow({ warehouseId: '2' });
  // Price and sale info are known for warehouse 2 only, while warehouse 1 is selected. A lookup by
  // the selected warehouse would find no price.
  const scope = `${id}\n2`;
  const { store, addSkuQuantity } = openCart(
    {},
    {
      selectedWarehouseId: '1',
      rows: { [id]: [south] },
      priceRequestCompletedByScope: { [scope]: true },
      saleInfoByScope: { [scope]: stockInPriceInfo(9) },
    },
    { multi_storage: '1' },
  );
  addSkuQuantity(id, south.key);
  expect(prices(store)).toEqual({ [south.key]: 9 });
  // A product that is not selected is ignored and leaves no entry behind.
  addSkuQuantity('gone', south.key);
  expect(store.read().quantities).toEqual({ [id]: { [south.key]: 1 } });
});

test('while the price is on its way a row has none; other orders price the product, not its rows', () => {
  // The sale info still says 12, but until the request is completed that price is not used.
  const waiting = openCart({}, { priceRequestCompletedByScope: {} });
  waiting.addSkuQuantity(id, small.key);
  expect(prices(waiting.store)).toBeUndefined();

  const preOrder = openCart({ orderType: 'pre-order' });
  preOrder.addSkuQuantity(id, small.key);
  expect(prices(preOrder.store)).toBeUndefined();
});

test('a new row shares the discount of the lines that the order has, unless it has its own', () => {
  // The saved line is the one that holds a quantity, so its 5 percent is what new rows share.
  // Large keeps its 20 because its discount was changed by hand.
  const bound = { ...small, key: `${small.key}::order-item::77`, orderItemKey: '77' };
  const { store, setSkuQuantities } = openCart(
    {},
    {
      rows: { [id]: [bound, medium, { ...large, discountManuallyChanged: true }] },
      quantities: { [id]: { [bound.key]: 1 } },
      selectedSkuDiscountsByProductId: { [id]: { [bound.key]: 5, [large.key]: 20 } },
    },
  );
  setSkuQuantities(id, [
    { skuKey: medium.key, quantity: 1 },
    { skuKey: large.key, quantity: 1 },
  ]);
  const discounts = { [bound.key]: 5, [medium.key]: 5, [large.key]: 20 };
  expect(store.read().selectedSkuDiscountsByProductId[id]).toEqual(discounts);
});

test('a product without rows is sold by the one that stands in for them', () => {
  // This has to match the key that `fallbackSkuRows` builds for the product; a press with another
  // key finds no row and changes nothing.
  const standIn = `${id}-0-0-0-1-1-1`;
  const { store, addSkuQuantity } = openCart({}, { rows: {} });
  expect(addSkuQuantity(id, standIn)).toBe(1);
  expect(store.read().rows[id]).toMatchObject([{ key: standIn, stock: 40 }]);
  expect(store.read().blockOrder).toEqual([JSON.stringify([id, ''])]);
});

// The answer names the reason for a refusal, null means that the carton was added. Each change
// spoils one value of an otherwise valid specification.
test.each([
  ['product-not-found', '6', {}],
  ['invalid-quantity', id, { quantity: -1 }],
  ['invalid-capability', id, { capability: 1.5 }],
  ['duplicate', id, { capability: 1 }],
  [null, id, {}],
])('a carton packed by hand: %s', (answer, productId, change) => {
  const cartons = { sale: { color: '1', size: '1', storage_format: '2' } };
  const { store, addCartonSpecification } = openCart({}, { selectedWarehouseId: '3' }, cartons);
  const before = store.read();
  const specification = {
    colorId: '1',
    colorName: '',
    sizeId: '1',
    sizeName: 'S',
    capability: 12,
    quantity: 2,
  };
  expect(addCartonSpecification(productId, { ...specification, ...change })).toBe(answer);
  if (answer) {
    // A refusal must leave the very same state object.
    expect(store.read()).toBe(before);
    return;
  }
  const key = `${id}-0-1-1-12-1-1`;
  // The new row comes last and gets a default name for the empty colour name. Its stock of 0 does
  // not hold back the quantity of 2 packed into it.
  expect(store.read().rows[id]?.at(-1)).toMatchObject({ key, colorName: '默认', warehouseId: '', stock: 0 });
  expect(held(store)).toEqual({ [key]: 2 });
  expect(prices(store)).toEqual({ [key]: 12 });
});

test('the halves of an opened carton cost what the carton does', () => {
  const carton = testSkuRow({ capability: 12 });
  const { store, splitSkuCarton } = openCart(
    {},
    {
      rows: { [id]: [carton] },
      quantities: { [id]: { [carton.key]: 10 } },
      selectedSkuPricesByProductId: { [id]: { [carton.key]: 9 } },
      orderItemSkuKeysByProductId: { [id]: [carton.key] },
    },
    { sale: { color: '1', size: '1', storage_format: '2' } },
  );
  expect(splitSkuCarton(id, 'other', 4)).toBe('sku-not-found');
  // Taking all 12 out of a carton of 12 leaves no second half, so it is refused.
  expect(splitSkuCarton(id, carton.key, 12)).toBe('invalid-capability');
  expect(splitSkuCarton(id, carton.key, 4)).toBeNull();
  const keys = store.read().rows[id]?.map(({ key }) => key) ?? [];
  // One of the 10 cartons is opened: 9 stay, and rows of 4 and 8 join them. Both cost 9 like the
  // carton.
  expect(store.read().rows[id]?.map(({ capability }) => capability)).toEqual([12, 4, 8]);
  expect(prices(store)).toEqual(Object.fromEntries(keys.map(key => [key, 9])));
  expect(store.read().orderItemSkuKeysByProductId[id]).toEqual(keys);
  expect(held(store)).toEqual({ [carton.key]: 9 });
  // A half can't be split again.
  expect(splitSkuCarton(id, keys[1] ?? '', 2)).toBe('generated');
});

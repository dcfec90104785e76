/*
 * Checks how prices, discounts, remarks and return conditions entered by hand settle in the cart,
 * and what a later server answer may still replace. Each test opens a store with two sizes, calls
 * the setters and compares the state by scope, by product and by row. The order type in the
 * context decides which rows are reached.
 */
import { stockInPriceInfo } from '#/order/lines/saleInfo';
import { sampleProduct, testCartStore, testSkuRow } from '#standin/jest/cart';
import type { OrderProductCartContext } from './cartSettings';
import { type CartChange, getProductRemark, getReturnAvailability } from './cartState';
import { applyNetworkRefresh } from './networkRefresh';
import { createProductCartPrices } from './productCartPrices';

const { id } = sampleProduct;
/**
 * The scope key without a warehouse: the part after the line break stays empty when the cart
 * doesn't tell warehouses apart.
 */
const scope = `${id}\n`;
/**
 * Only this size gets a quantity in openCart, which shows whether a price reaches rows with a
 * quantity or all of them.
 */
const small = testSkuRow();
const medium = testSkuRow({ sizeId: '2' });

/**
 * Contents replace whole maps: a test that passes its own quantities loses the default 2.
 */
function openCart(context: OrderProductCartContext = {}, contents: CartChange = {}) {
  const store = testCartStore(context, {
    rows: { [id]: [small, medium] },
    quantities: { [id]: { [small.key]: 2 } },
    ...contents,
  });
  return { store, ...createProductCartPrices(store) };
}

test.each<[string, OrderProductCartContext, Record<string, number>]>([
  ['rows with a quantity', {}, { [small.key]: 7 }],
  ['all rows', { orderType: 'stock-in-order' }, { [small.key]: 7, [medium.key]: 7 }],
])('a price by hand goes to %s, and no answer of the server replaces it', (_, context, prices) => {
  const { store, setProductPriceAndDiscount, setProductPrice } = openCart(context);
  // Neither NaN nor -1 is taken as a price, and the valid discount of 5 beside the -1 isn't taken
  // alone either: the version stays 0.
  setProductPrice(id, Number.NaN);
  setProductPriceAndDiscount(id, -1, 5);
  expect(store.read().changeVersion).toBe(0);

  // A discount of 120 is out of range and ends as 0, not as 100. Unlike the price, it goes to both
  // sizes in either order type.
  setProductPriceAndDiscount(id, 7, 120);
  expect(store.read()).toMatchObject({
    changeVersion: 1,
    manuallyEditedPriceProductIds: { [scope]: true },
    priceRequestCompletedByScope: { [scope]: true },
    saleInfoByScope: { [scope]: { price: 7, discountPercent: 0 } },
    selectedSkuPricesByProductId: { [id]: prices },
    selectedSkuDiscountsByProductId: { [id]: { [small.key]: 0, [medium.key]: 0 } },
  });
  expect(store.read().rows[id]?.every(row => row.discountManuallyChanged)).toBe(true);
});

test('a discount alone leaves the price to the server', () => {
  const { store, setProductPriceAndDiscount } = openCart();
  // With the price undefined the scope isn't marked as completed, so the server's price is still
  // awaited.
  setProductPriceAndDiscount(id, undefined, 20);
  expect(store.read()).toMatchObject({
    manuallyEditedPriceProductIds: {},
    priceRequestCompletedByScope: {},
    selectedSkuPricesByProductId: {},
    selectedSkuDiscountsByProductId: { [id]: { [small.key]: 20, [medium.key]: 20 } },
  });

  // The answer brings 12 as the price, but the 20 entered before must survive it. Only the small
  // size takes the 12, having a quantity.
  const answer = { success: true, rows: [], saleInfo: stockInPriceInfo(12) };
  store.change(state => applyNetworkRefresh(state, sampleProduct, '', answer));
  expect(store.read()).toMatchObject({
    saleInfoByScope: { [scope]: { price: 12, discountPercent: 20 } },
    selectedSkuPricesByProductId: { [id]: { [small.key]: 12 } },
    selectedSkuDiscountsByProductId: { [id]: { [small.key]: 20, [medium.key]: 20 } },
  });
});

test('a price alone leaves each size its discount', () => {
  // Two different values, so that one discount written over both sizes would be noticed.
  const discounts = { [small.key]: 20, [medium.key]: 5 };
  const { store, setProductPriceAndDiscount } = openCart(
    {},
    { selectedSkuDiscountsByProductId: { [id]: discounts } },
  );
  setProductPriceAndDiscount(id, 7);
  expect(store.read()).toMatchObject({
    selectedSkuPricesByProductId: { [id]: { [small.key]: 7 } },
    selectedSkuDiscountsByProductId: { [id]: discounts },
    rows: { [id]: [small, medium] },
  });
});

test('prices that are there are kept; a sales order still waits for those that are not', () => {
  // A price known for the product but for no single size: in a sales order that isn't enough to
  // count the request as completed.
  const priced = { saleInfoByScope: { [scope]: stockInPriceInfo(12) }, priceRequestCompletedByScope: {} };
  const waiting = openCart({}, priced);
  waiting.preserveSelectedProductPrices();
  expect(waiting.store.read().priceRequestCompletedByScope).toEqual({});

  // The one size with a quantity has its price, which is enough here although medium has none.
  // Keeping it marks the price as edited by hand but doesn't count as a change of the cart.
  const settled = openCart({}, { selectedSkuPricesByProductId: { [id]: { [small.key]: 12 } } });
  settled.preserveSelectedProductPrices();
  expect(settled.store.read().manuallyEditedPriceProductIds).toEqual({ [scope]: true });
  expect(settled.store.read().changeVersion).toBe(0);
});

test('a return keeps remark and condition with each row, other orders with the product', () => {
  const returned = openCart({ orderType: 'return-order' });
  returned.setProductRemark(id, 'Torn');
  returned.setProductReturnAvailability(id, '2');
  expect(returned.store.read().rows[id]).toMatchObject([
    { productRemark: 'Torn', returnAvailability: '2' },
    { productRemark: 'Torn', returnAvailability: '2' },
  ]);
  expect(getProductRemark(returned.store.read(), id)).toBe('Torn');

  const sold = openCart();
  sold.setProductRemark(id, '');
  sold.setProductReturnAvailability(id, '2');
  // The rows stay as they were, yet both getters find the values: they read from the row in a
  // return and from the product elsewhere.
  expect(sold.store.read().rows[id]).toEqual([small, medium]);
  expect(getProductRemark(sold.store.read(), id)).toBe('');
  expect(getReturnAvailability(sold.store.read(), id)).toBe('2');
});

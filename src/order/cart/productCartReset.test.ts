/*
 * Checks which cart entries are emptied when lines are deleted from the order or a whole product
 * is cleared. Each test applies the computed change to a store and compares what is left.
 * Quantities go to zero but keep their keys, whereas prices and discounts lose theirs.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { sampleProduct, testCartStore, testSkuRow } from '#standin/jest/cart';
import type { CartChange } from './cartState';
import { clearOrderItems, clearProductQuantities } from './productCartReset';

const { id } = sampleProduct;
const small = testSkuRow();
const medium = testSkuRow({ sizeId: '2' });
const saved = {
  ...small,
  key: `${small.key}::order-item::77`,
  orderItemKey: '77',
  orderItemBaseSkuKey: small.key,
};
const line: OrderItem = {
  id: 'x',
  productId: id,
  colorId: '1',
  sizeId: '1',
  priceText: '',
  price: 1,
  discount: 0,
  quantity: 2,
  amount: 2,
};

function openCart(contents: CartChange, configuration?: Record<string, unknown>) {
  return testCartStore({}, contents, configuration);
}

// The last column lists the keys that go to zero; the other quantities must stay as they were.
test.each<[string, Partial<OrderItem>, string[]]>([
  ['a saved line by its id', { serverLineId: '77' }, [saved.key]],
  ['a new line by its specification', { lineKey: 'new' }, [small.key]],
  [
    'a line of the product number alone',
    { productId: undefined, productNo: 'A-5', sizeId: '2' },
    [medium.key],
  ],
  ['nothing for a product that is not there', { productId: '6' }, []],
])('lines deleted from the order leave the cart: %s', (_, change, cleared) => {
  const quantities = { [saved.key]: 1, [small.key]: 2, [medium.key]: 3 };
  // The company's only warehouse stands in its configuration, not in the rows.
  const store = openCart(
    { rows: { [id]: [saved, small, medium] }, quantities: { [id]: quantities } },
    { default_warehouse_id: '3' },
  );
  store.change(state => clearOrderItems(state, [{ ...line, ...change }]));
  expect(store.read().quantities[id]).toEqual({
    ...quantities,
    ...Object.fromEntries(cleared.map(key => [key, 0])),
  });
});

test('clearing a product takes prices and discounts along, in the selected warehouse only', () => {
  const north = testSkuRow({ warehouseId: '1' });
  const south = testSkuRow({ warehouseId: '2' });
  const both = { [north.key]: 4, [south.key]: 4 };
  const store = openCart(
    {
      selectedWarehouseId: '2',
      rows: { [id]: [north, south] },
      quantities: { [id]: both },
      selectedSkuPricesByProductId: { [id]: both },
      selectedSkuDiscountsByProductId: { [id]: both },
    },
    { multi_storage: '1' },
  );
  store.change(state => clearProductQuantities(state, id));
  // Warehouse 2 holds nothing any more and drops out of the block order, which leaves warehouse 1.
  expect(store.read()).toMatchObject({
    changeVersion: 1,
    quantities: { [id]: { [north.key]: 4, [south.key]: 0 } },
    blockOrder: [JSON.stringify([id, '1'])],
  });
  // The key must be gone, not zero, since a discount of zero is a choice of its own.
  expect(store.read().selectedSkuPricesByProductId[id]).toEqual({ [north.key]: 4 });
  expect(store.read().selectedSkuDiscountsByProductId[id]).toEqual({ [north.key]: 4 });
});

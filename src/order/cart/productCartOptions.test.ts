/*
 * Checks what happens to a cart's rows, quantities, prices and visible keys when a product's
 * colours change. Each test fills a store through openCart, runs one of the two option commands
 * against a mocked server and reads the store again. The mocked post decides whether the server
 * agrees, and the mocked callback shows whether the order was told.
 */
import { httpClient } from '#/network/HttpClient';
import type { ProductOptionChanges } from '#/products/productTypes';
import { sampleProduct, testCartStore, testSkuRow } from '#standin/jest/cart';
import type { OrderProductCartContext } from './cartSettings';
import { type CartChange, emptiedCart } from './cartState';
import { createProductCartOptions } from './productCartOptions';

const { id } = sampleProduct;
const red = testSkuRow();
const blue = testSkuRow({ colorId: '2', colorName: 'Blue' });
const plain = testSkuRow({ colorId: '', colorName: '', sizeId: '', sizeName: '' });
const noChanges: ProductOptionChanges = { colors: [], sizes: [], removeColorIds: [], removeSizeIds: [] };
const green = { id: '3', name: 'Green' };

// Gives httpClient.post its real method back, so that the status one test asked for can't leak
// into the next.
afterEach(() => jest.restoreAllMocks());

function openCart(context: OrderProductCartContext, contents: CartChange, status = 1) {
  const post = jest.spyOn(httpClient, 'post').mockResolvedValue({ status, id: 3, info: 'Locked' });
  const store = testCartStore(context, contents, { default_warehouse_id: '7' });
  const onProductOptionsChanged = jest.fn();
  // Every SQL query gets this one row, so colours and sizes alike are answered with id 1.
  const bound = async () => [{ id: 1 }];
  const host = { executeSql: bound, syncDataWithServer: async () => true, onProductOptionsChanged };
  const loader = { getProductLockVersion: async () => '4' };
  return { store, post, onProductOptionsChanged, ...createProductCartOptions(store, loader, host) };
}

test('a removed colour takes along all that was entered for it', async () => {
  const both = { [red.key]: 2, [blue.key]: 3 };
  const { store, applyProductOptionChanges, onProductOptionsChanged } = openCart(
    {},
    {
      rows: { [id]: [red, blue] },
      quantities: { [id]: both },
      selectedSkuPricesByProductId: { [id]: both },
      orderItemSkuKeysByProductId: { [id]: [red.key] },
    },
  );
  const changes = { ...noChanges, removeColorIds: ['1'] };
  await applyProductOptionChanges(id, changes);
  expect(store.read()).toMatchObject({ changeVersion: 1, orderItemSkuKeysByProductId: { [id]: [] } });
  expect(store.read().rows[id]).toEqual([blue]);
  expect(store.read().quantities[id]).toEqual({ [blue.key]: 3 });
  expect(store.read().selectedSkuPricesByProductId[id]).toEqual({ [blue.key]: 3 });
  expect(onProductOptionsChanged).toHaveBeenCalledWith(sampleProduct, changes);
});

// The 3 in the expected key is the id that the mocked post gives the new colour.
test.each<[string, OrderProductCartContext, string[]]>([
  ['stays beside it while the sale holds some', {}, [`${id}-0-3-0-1-1-1`, plain.key]],
  ['gives way to it in a stock-in order', { orderType: 'stock-in-order' }, [`${id}-0-3-0-1-1-1`]],
])("a product's first colour: the row without one %s", async (_, context, keys) => {
  const contents = { rows: { [id]: [plain] }, quantities: { [id]: { [plain.key]: 2 } } };
  const { store, post, createAndAddProductOption } = openCart(context, contents);
  await createAndAddProductOption(id, { kind: 'color', name: 'Green' });
  expect(post.mock.calls.map(([path]) => path)).toEqual(['/Color/insert', '/Product/update']);
  expect(store.read().rows[id]?.map(({ key }) => key)).toEqual(keys);
  expect(store.read().rows[id]?.[0]).toMatchObject({ capability: 1, warehouseId: '', stock: 0 });
  // The new row comes first and gets no quantity entry. In the sale the 2 stays with the plain
  // row; in the stock-in order it goes with its row.
  expect(Object.keys(store.read().quantities[id] ?? {})).toEqual(keys.slice(1));
});

test('nothing changes before the server agrees, nor in a cart that was emptied meanwhile', async () => {
  const refused = openCart({}, { rows: { [id]: [red] } }, 0);
  const before = refused.store.read();
  const changes = { ...noChanges, colors: [green] };
  await expect(refused.applyProductOptionChanges(id, changes)).rejects.toThrow('Locked');
  // Compares identity, so even a new state object with equal values would fail.
  expect(refused.store.read()).toBe(before);

  const { store, applyProductOptionChanges, onProductOptionsChanged } = openCart(
    {},
    { rows: { [id]: [red] } },
  );
  // Not awaited on purpose: the product has been read by now, and the cart is emptied while the
  // binding is still under way. The second openCart has set the shared spy to status 1, so this
  // binding is accepted.
  const applied = applyProductOptionChanges(id, changes);
  store.change(emptiedCart());
  await applied;
  expect(store.read().rows).toEqual({});
  expect(onProductOptionsChanged).toHaveBeenCalledTimes(1);
});

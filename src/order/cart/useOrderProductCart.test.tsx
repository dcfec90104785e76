/*
 * Runs the cart hook against a sample company with its own host database and server, and checks
 * prices, warehouses, stock limits and redrawing. Each test opens a cart holding one product at
 * quantity 0, changes it, and where needed waits until neither prices nor stock are pending. Most
 * assertions read the cart's latest state, which can be ahead of the last render; the final test
 * is about just that difference.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { withSampleCompany } from '#standin/jest/host';
import { setStock } from '#standin/server/cartActions';
import type { OrderProductCartContext } from './cartSettings';
import { useLiveCart } from './useLiveCart';
import { useOrderProductCart } from './useOrderProductCart';

const company = withSampleCompany();
const PRODUCT = '1';
const customer = { clientId: '12', orderDate: '2026-12-23', currencyId: '2' };

/**
 * Quantity 0 makes the product active without selecting anything, so a test starts with its size
 * rows but no lines. `context` overrides the customer's fields for the first render; a later
 * `rerender` replaces the whole context, so it has to pass the customer again.
 */
async function openCart(context: OrderProductCartContext = {}) {
  const { result, rerender } = renderHook(
    (initialProps: OrderProductCartContext) => useOrderProductCart(initialProps, () => {}),
    { initialProps: { ...customer, ...context }, wrapper: AppFixedConfigProvider },
  );
  await waitFor(() => expect(result.current.selectedWarehouse?.warehouseName).toBe('Prato'));
  const settle = () =>
    waitFor(() => {
      const { hasPendingPriceRequest, hasPendingStorageRequest } = result.current;
      expect([hasPendingPriceRequest, hasPendingStorageRequest]).toEqual([false, false]);
    });
  await act(async () => {
    await result.current.addProductById(PRODUCT, undefined, { quantity: 0, refreshNetwork: true });
    // Whoever has waited finds the product before it is drawn.
    expect(result.current.latest().activeProduct?.product.id).toBe(PRODUCT);
  });
  // The getter asks `latest()` on every access. Changed quantities alone don't redraw the hook, so
  // `result.current` would not be replaced after them; `drawn` is handed out for tests that look
  // at the rendering itself.
  const cart = {
    get current() {
      return result.current.latest();
    },
  };
  const [first, second] = cart.current.activeProduct?.skuRows ?? [];
  if (!first || !second) throw new Error('The product has no sizes.');
  return { cart, drawn: result, first, second, rerender, settle };
}

test("a product has the customer's price; another customer has another, unless it was agreed on", async () => {
  const { cart, first, second, rerender, settle } = await openCart();
  act(() => {
    cart.current.addSkuQuantity(PRODUCT, first.key);
  });
  // A quantity entered before its price has arrived counts as unpriced and is held back from the
  // lines. After `settle` the same piece appears as a line at 52.68.
  expect([cart.current.hasUnpricedQuantities, cart.current.selectedLines]).toEqual([true, []]);
  await settle();
  const [line] = cart.current.selectedLines;
  expect(line).toMatchObject({ productId: PRODUCT, quantity: 1, price: 52.68, warehouseId: '1' });

  // The pending flag is checked without waiting: the new customer must invalidate the price as
  // soon as the render is committed, not when the request goes out.
  rerender({ ...customer, clientId: '13' });
  expect(cart.current.hasPendingPriceRequest).toBe(true);
  await settle();
  expect(cart.current.activeProduct?.saleInfo.clientTypePrice).not.toBe(52.68);

  // A price set by hand outlives the change of customer: back at customer 12 the line stays at 50
  // with 10 discount instead of 52.68, and the second size, added only afterwards, takes the same
  // pair.
  act(() => cart.current.setProductPriceAndDiscount(PRODUCT, 50, 10));
  rerender(customer);
  await settle();
  act(() => {
    cart.current.setSkuQuantity(PRODUCT, second.key, 2);
  });
  expect(
    cart.current.selectedLines.map(({ price, discount, quantity }) => [price, discount, quantity]),
  ).toEqual([
    [50, 10, 1],
    [50, 10, 2],
  ]);
});

test('a sale takes its price along into another warehouse and keeps what it has in the first', async () => {
  const { cart, first, settle } = await openCart();
  await settle();
  act(() => {
    cart.current.setSkuQuantity(PRODUCT, first.key, 2);
    cart.current.setProductPriceAndDiscount(PRODUCT, 40, 0);
  });
  // Right after the switch the inventory is hidden, because the rows of warehouse 2 are still to
  // be read. Waiting for it to become visible ensures that the row picked next is a real one with
  // stock.
  act(() => cart.current.selectWarehouse('2'));
  expect(cart.current.isProductInventoryVisible(PRODUCT)).toBe(false);
  await waitFor(() => expect(cart.current.isProductInventoryVisible(PRODUCT)).toBe(true));
  const there = cart.current.activeProduct?.skuRows.find(({ stock }) => stock > 0);
  expect(there?.warehouseId).toBe('2');
  act(() => {
    cart.current.setSkuQuantity(PRODUCT, there?.key ?? '', 1);
  });
  const lines = cart.current.selectedLines.map(({ warehouseId, quantity, price }) => [
    warehouseId,
    quantity,
    price,
  ]);
  // No price was set in warehouse 2; its one piece takes the 40 agreed on in warehouse 1, whose 2
  // pieces stay a line of their own.
  expect(lines).toEqual([
    ['1', 2, 40],
    ['2', 1, 40],
  ]);
});

test('while the sizes of another warehouse are being read, nothing is sold without one', async () => {
  const { cart } = await openCart();
  act(() => cart.current.selectWarehouse('2'));
  // Until the read ends, the product shows a row with a key but blank colour and size. Its key is
  // kept here, to be pressed once now and once after the real rows have replaced it.
  const [standIn] = cart.current.activeProduct?.skuRows ?? [];
  const standInKey = standIn?.key ?? '';
  const press = () =>
    act(() => {
      cart.current.addSkuQuantity(PRODUCT, standInKey);
      cart.current.setSkuQuantity(PRODUCT, standInKey, 3);
      cart.current.setSkuQuantities(PRODUCT, [{ skuKey: standInKey, quantity: 3 }]);
    });
  expect(standIn).toMatchObject({ colorId: '', sizeId: '', warehouseId: '2' });
  press();
  await waitFor(() => expect(cart.current.activeProduct?.skuRows[0]?.sizeId).not.toBe(''));
  // The finger was faster than the screen.
  press();
  // Neither round of presses may leave a quantity, through any of the three setters, and no blank
  // row may remain beside the real ones.
  expect(cart.current.selectedQuantities).toEqual({ [PRODUCT]: 0 });
  expect(cart.current.activeProduct?.skuRows.filter(({ sizeId }) => sizeId === '')).toEqual([]);

  // Withdrawn meanwhile, it has none to read.
  await company.host.sql(`UPDATE product SET to_hide = 2 WHERE id = ${PRODUCT}`);
  act(() => cart.current.selectWarehouse('3'));
  // With no sizes to read, the product's own row becomes sellable once the read has ended. The add
  // is retried until it answers 1, so refused attempts must not count.
  const own = cart.current.activeProduct?.skuRows[0]?.key ?? '';
  await waitFor(() => expect(cart.current.addSkuQuantity(PRODUCT, own)).toBe(1));
  await company.host.sql(`UPDATE product SET to_hide = 1 WHERE id = ${PRODUCT}`);
});

test('a pre-order gives way when the goods were sold elsewhere', async () => {
  // The stock is set before the cart opens. The 5 pieces entered are cut to the 3 in stock once
  // the cart has settled, and a notice tells of it.
  setStock(company.server, PRODUCT, 3, { warehouse_id: 1 });
  const { cart, first, settle } = await openCart({ orderType: 'pre-order' });
  act(() => {
    cart.current.setSkuQuantity(PRODUCT, first.key, 5);
  });
  await settle();
  expect(cart.current.selectedLines).toMatchObject([{ quantity: 3 }]);
  expect(cart.current.stockAdjustmentNotice).toMatchObject({ isManySizeInfo: false });
});

test('a row on screen is drawn again for its own quantity only, and what stands around it for none', async () => {
  const { cart, drawn: around, first, second, settle } = await openCart({ orderType: 'return-order' });
  await settle();
  const drawn = jest.fn();
  const { live } = cart.current;
  const before = around.current;
  // The mock records the selected quantity at every render. Adding the second size must not render
  // it again; adding the first does, which gives exactly the calls `undefined` and 1.
  renderHook(() => drawn(useLiveCart(live, ({ activeProduct }) => activeProduct?.skuQuantities[first.key])));
  act(() => {
    cart.current.addSkuQuantity(PRODUCT, second.key);
  });
  act(() => {
    cart.current.addSkuQuantity(PRODUCT, first.key);
  });
  expect(drawn.mock.calls).toEqual([[undefined], [1]]);
  // Compared by identity: two quantity changes must leave the hook's result the very same object.
  // The price change after it does have to produce a new one.
  expect(around.current).toBe(before);
  act(() => cart.current.setProductPriceAndDiscount(PRODUCT, 50, 0));
  expect(around.current.activeProduct?.saleInfo.price).toBe(50);
});

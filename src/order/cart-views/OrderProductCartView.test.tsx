/*
 * Runs the cart view with a real cart hook against a sample company's server, and presses what a
 * user would press. The Cart component renders the view and publishes the live cart after each
 * commit, so that tests can compare the screen with the cart behind it. openCart comes first in
 * each test: it renders, waits for the warehouse, adds a product and waits until its price and
 * stock requests are done. The helpers after it look up sizes, press by label and work the number
 * pad.
 */
import { act, configure, fireEvent, render, screen, waitFor, within } from '@testing-library/react-native';
import { useEffect } from 'react';
import { View } from 'react-native';
import { AppFixedConfigProvider, useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderProductCartContext } from '#/order/cart/cartSettings';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useOrderProductCart } from '#/order/cart/useOrderProductCart';
import { resolveOrderProductConfigFromFixedConfig } from '#/order/lines/productConfig';
import { useAppStore } from '#/store/useAppStore';
import { CustomInputPanelProvider } from '#/ui/inputpanel/CustomInputPanelProvider';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { setStock } from '#standin/server/cartActions';
import { OrderProductCartView, type OrderProductCartViewProps } from './OrderProductCartView';

// Longer than the wait set below, so that a wait that fails can report what was missing before
// jest ends the whole test.
jest.setTimeout(60_000);
configure({ asyncUtilTimeout: 10_000 });

const company = withSampleCompany();
/**
 * Set by the effect in Cart, so there is nothing to read before openCart has rendered.
 */
let live: LiveCart;
/**
 * Reads the state at the moment of the call. A result kept over a press or an await may be out of
 * date, which is why the tests ask again each time.
 */
const cart = () => live.latest();

interface Props extends Partial<OrderProductCartViewProps> {
  context: OrderProductCartContext;
}

/**
 * Stands in for a screen that owns the cart. The view's props are spread last, so a test can
 * replace or add any of them.
 */
function Cart({ context, ...view }: Props) {
  const config = useAppFixedConfig();
  const own = useOrderProductCart(context, () => {});
  // Without a dependency list it runs after each commit, so `live` belongs to the cart that was
  // rendered last.
  useEffect(() => {
    live = own.live;
  });
  return (
    <OrderProductCartView
      cart={own}
      displayConfig={resolveOrderProductConfigFromFixedConfig(context.orderType ?? '', config)}
      priceDisplay={{ visible: true, currencySymbol: '€', priceLength: 2 }}
      historyContext={context}
      onProductNamePress={() => {}}
      {...view}
    />
  );
}

/** With this product on screen, once its stock is known. */
async function openCart(productId: string, { context, ...view }: Partial<Props> = {}) {
  // A test's own context is spread over these defaults, so it may name just the fields that matter
  // to it.
  const order = { clientId: '12', orderDate: '2026-12-23', currencyId: '2', ...context };
  render(
    <AppFixedConfigProvider>
      <TestScreen>
        <CustomInputPanelProvider>
          <Cart context={order} {...view} />
        </CustomInputPanelProvider>
      </TestScreen>
    </AppFixedConfigProvider>,
  );
  // Until Cart has committed, cart() throws, and waitFor simply tries again. After that it waits
  // for a warehouse if the company works with several.
  await waitFor(() => expect(cart().multiWarehouseEnabled && !cart().selectedWarehouse).toBe(false));
  await act(async () => {
    await cart().addProductById(productId, undefined, { refreshNetwork: true });
  });
  // Presses made before the stock is known would be counted against other limits than the tests
  // expect.
  await waitFor(() =>
    expect([cart().hasPendingPriceRequest, cart().hasPendingStorageRequest]).toEqual([false, false]),
  );
  await screen.findByTestId('product-selection-cart-total');
  // Lets promises that are already settled bring their state updates in before the test goes on.
  await act(async () => {});
}

/**
 * Takes the first row with this size name, whatever its colour. A missing size throws, so a test
 * that calls this also proves that the size is there.
 */
const row = (size: string) => {
  const found = cart().activeProduct?.skuRows.find(({ sizeName }) => sizeName === size);
  if (!found) throw new Error(`No size ${size}`);
  return found;
};
/**
 * Where several elements share a label the last one is pressed. It throws when there is none, so
 * inside waitFor it is retried until the element appears, and then pressed once.
 */
const press = (label: string) => fireEvent.press(screen.getAllByLabelText(label).at(-1) as never);
const addOne = (size: string) => press(`product-selection-cart-sku-row-${row(size).key}`);
const shown = (size: string) =>
  screen.getByLabelText(`product-selection-cart-sku-quantity-${row(size).key}`).props.accessibilityValue.text;
const toast = () => useAppStore.getState().ui.toast?.message;

/**
 * Opens the pad, enters the keys and confirms. Without keys it confirms a pad in which nothing was
 * typed.
 */
async function type(label: string, ...keys: string[]) {
  press(label);
  const backdrop = await screen.findByLabelText('custom-input-panel-backdrop');
  // The test renderer lays nothing out, so the backdrop has to be told its size by hand.
  const layout = { x: 0, y: 0, width: 360, height: 640 };
  fireEvent(backdrop, 'layout', { nativeEvent: { layout } });
  for (const key of keys) press(`number-pad-key-${key}`);
  press('number-pad-key-ok');
}
const sizesShown = () => cart().activeProduct?.skuRows.map(({ sizeName }) => shown(sizeName));

beforeAll(() => {
  // Gives two colours one name, so that code which goes by name instead of id would mix them up.
  company.server.run("UPDATE color SET color_name = 'Twin' WHERE color_name IN ('Black', 'Pink')", {});
});
// Answers at once with a frame of 60 by 40 at 200, 300 on the page; under jest there is no native
// side to measure anything.
beforeEach(() => {
  jest
    .spyOn(View.prototype as unknown as Measurable, 'measure')
    .mockImplementation(tell => tell(0, 0, 60, 40, 200, 300));
});

interface Measurable {
  measure(tell: (...frame: number[]) => void): void;
}

test('a size counts up to its stock, which the next one then takes over', async () => {
  await openCart('1');
  // L has a stock of 2, so the third press adds nothing and raises the message.
  for (let presses = 0; presses < 3; presses += 1) addOne('L');
  expect([shown('L'), toast()]).toEqual(['2', 'At most 2 pieces']);
  // XXL follows L in the list and takes over its 2, which makes a total of 4.
  press(`product-selection-cart-sku-ditto-${row('XXL').key}`);
  expect(sizesShown()).toEqual(['0', '0', '0', '2', '2']);
  expect(screen.queryByText('Same')).toBeNull();
  expect(screen.getByTestId('product-selection-cart-total')).toHaveTextContent('4');
});

test('quick taps at the edge of a plus all count for its size, and for no other', async () => {
  await openCart('1');
  const rowOf = (size: string) => screen.getByLabelText(`product-selection-cart-sku-row-${row(size).key}`);
  const colour = `product-selection-cart-color-group-${row('XXL').colorName}`;
  // These are the places on which a finger at the edge may land in turn: the plus, its row, the
  // row of another size and the heading of the colour.
  const hit = [
    within(rowOf('XXL')).getByLabelText('product-selection-cart-plus'),
    rowOf('XXL'),
    rowOf('XS'),
    screen.getAllByLabelText(colour).at(-1) as never,
  ];
  for (let tap = 0; tap < 16; tap += 1) {
    // The point stays the same and the taps come 80 ms apart, from 1000 to 2200.
    const nativeEvent = { pageX: 350, pageY: 590, timestamp: 1000 + 80 * tap };
    fireEvent.press(hit[tap % 4] as never, { nativeEvent });
  }
  expect(shown('XXL')).toBe('8');
  // The total equals the 8 of XXL, so neither XS nor the rest of the colour got anything.
  expect(screen.getByTestId('product-selection-cart-total')).toHaveTextContent('8');
});

test("a colour's quantity goes to each size, unless all have it or nothing was typed", async () => {
  await openCart('1');
  addOne('XS');
  await type('product-selection-cart-color-quantity-Navy');
  expect(sizesShown()).toEqual(['1', '0', '0', '0', '0']);
  await type('product-selection-cart-color-quantity-Navy', '1');
  expect(sizesShown()).toEqual(['1', '1', '1', '1', '1']);
  // Kept from before the next entry. All sizes already have 1, so typing 1 again must leave the
  // version as it is.
  const { changeVersion } = cart();
  await type('product-selection-cart-color-quantity-Navy', '1');
  expect(cart().changeVersion).toBe(changeVersion);
  // Each press on the heading adds one to each size: 1 becomes 2, then 3. L stops at its stock of
  // 2, which is what the message tells.
  press('product-selection-cart-color-group-Navy');
  press('product-selection-cart-color-group-Navy');
  expect([sizesShown(), toast()]).toEqual([
    ['3', '3', '3', '2', '3'],
    'Some sizes were filled up to their stock only',
  ]);
});

test('a colour is filled pack by pack, and its namesake stays as it is', async () => {
  await openCart('10', { context: { orderType: 'return-order' } });
  // Goes by the id, as the name is the same for both colours. A size without an entry counts as 0.
  const ofColor = (id: string | undefined) =>
    cart()
      .activeProduct?.skuRows.filter(({ colorId }) => colorId === id)
      .map(({ key }) => cart().activeProduct?.skuQuantities[key] ?? 0);
  // The set keeps the order of the rows, so `first` is the colour that is listed first.
  const [first, second] = new Set(cart().activeProduct?.skuRows.map(({ colorId }) => colorId));
  await waitFor(() => press('product-selection-cart-color-group-Twin'));
  expect([ofColor(first), ofColor(second)]).toEqual([
    [1, 2, 2, 1],
    [0, 0, 0, 0],
  ]);
  press('product-selection-cart-product-fit-detail');
  expect(screen.getAllByText('Twin').length).toBeGreaterThan(1);
});

test('cleared sizes stay in their places, sold out as they may be', async () => {
  await openCart('1');
  press('product-selection-cart-delete-product');
  expect(toast()).toBe('Add a product first');
  addOne('L');
  setStock(company.server, '1', 0, { warehouse_id: 1 });
  press('product-selection-cart-delete-product');
  press('Confirm');
  expect(cart().activeProduct?.quantity).toBe(0);
  await act(async () => {
    await cart().addProductById('1', undefined, { refreshNetwork: true });
  });
  await act(async () => {});
  // The new stock has arrived, so the sizes are really sold out when L is looked up below. Had its
  // row gone, the lookup would throw.
  expect(row('XS').stock).toBe(0);
  expect(shown('L')).toBe('0');
});

test('the order hears of another warehouse once the cart has it', async () => {
  // The expectation runs inside the callback, at the moment of the call, and so checks the order
  // of the two events and not just their outcome.
  const onBeforeWarehouseChange = jest.fn(() => expect(cart().selectedWarehouseId).toBe('2'));
  await openCart('2', { onBeforeWarehouseChange });
  press('product-selection-cart-warehouse-dropdown');
  // The options are labelled by name, so the name is looked up from the id.
  const name = cart().warehouses.find(({ id }) => id === '2')?.warehouseName;
  await waitFor(() => press(`product-selection-cart-warehouse-option-${name}`));
  await waitFor(() => expect(onBeforeWarehouseChange).toHaveBeenCalledTimes(1));
});

test.each([
  ['price', 'edit-price', 'Unit price'],
  ['discount', 'edit-discount', 'Discount'],
  ['remark', 'product-remark', 'Remarks'],
])('a %s that is being typed goes with its product', async (_, button, field) => {
  // The view offers the remark on return orders only, so all three cases use one.
  await openCart('1', { context: { orderType: 'return-order' } });
  press(`product-selection-cart-${button}`);
  fireEvent.changeText(await screen.findByLabelText(field), '7');
  await act(async () => {
    await cart().addProductById('2', undefined, { refreshNetwork: true });
  });
  expect(screen.queryByLabelText(field)).toBeNull();
  // Coming back to the first product must not bring the editor back: it was closed, not just out
  // of sight.
  await act(async () => {
    await cart().addProductById('1');
  });
  expect(screen.queryByLabelText(field)).toBeNull();
});

test('a number pad goes with the product whose size it counts', async () => {
  await openCart('4');
  press(`product-selection-cart-sku-quantity-${cart().activeProduct?.skuRows[0]?.key}`);
  expect(await screen.findByLabelText('custom-input-panel-backdrop')).toBeTruthy();
  await act(async () => {
    await cart().addProductById('2');
  });
  expect(screen.queryByLabelText('custom-input-panel-backdrop')).toBeNull();
});

test('stock-in orders add to the stock that they show, and know no packs or limits', async () => {
  await openCart('10', { context: { orderType: 'stock-in-order' } });
  // Holds the row from before the entry, so its stock is the figure that 999 is added to.
  const [first] = cart().activeProduct?.skuRows ?? [];
  if (!first) throw new Error('The product has no sizes');
  const stock = () => screen.getByTestId(`product-selection-cart-sku-stock-action-${first.key}`);
  expect(stock()).toHaveTextContent(String(first.stock));
  await type(`product-selection-cart-sku-quantity-${first.key}`, '9', '9', '9');
  expect(stock()).toHaveTextContent(String(first.stock + 999));
});

test('a purchase price stands in the currency of the supplier who was chosen, not of the product’s own', async () => {
  await openCart('3', { context: { orderType: 'stock-in-order', supplierId: '100015', currencyId: '2' } });
  // Asks for a digit and the sign, with or without a space between them, so the amount itself
  // doesn't matter.
  expect(screen.getByLabelText('product-selection-cart-edit-price')).toHaveTextContent(/\d ?€/);
});

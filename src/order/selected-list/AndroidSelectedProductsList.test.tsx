/*
 * Tests the selected products as drawn by a played host list, which records the rows, settings and
 * commands it is given. Models come from `buildOrderSelectedProducts`, and `draw` mounts the list
 * around them. One test edits an order at random and compares the updated list with a freshly
 * mounted one; the others check when the host draws at all, how measured heights and focus reach
 * it, and how its events come back to the owner's callbacks. `playHostList` has to run before the
 * render whose list it is to record.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import type { OrderItem } from '#/order/lines/OrderItem';
import { collectOrderItemChanges } from '#/order/lines/orderItemChanges';
import type { ProductConfigType } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { createRandom } from '#standin/company/random';
import { type PlayedHostList, playHostList } from '#standin/jest/hostList';
import { TestScreen } from '#standin/jest/TestScreen';
import { buildOrderSelectedProducts } from './buildOrderSelectedProducts';
import { SelectedProductsList, type SelectedProductsListProps } from './SelectedProductsList';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

const permission = {
  price: true,
  money: true,
  discount: true,
  mantissa: true,
  multiStorage: true,
  moneyLength: 2,
};

/**
 * `fields` is spread last and so wins over the defaults, even with an explicit undefined, as for a
 * line without `productId`. The default id joins product and colour: '1' and 'red' give '1red'.
 */
const line = (productId: string, colorName: string, fields: Partial<OrderItem> = {}): OrderItem => ({
  ...{ id: productId + colorName, productId, productNo: `No ${productId}`, colorName, sizeName: 'M' },
  ...{ priceText: '', price: 10, discount: 0, quantity: 1, amount: 10 },
  ...fields,
});

/**
 * With `former` the model is built on the previous one and the changes since; without it, from the
 * lines alone.
 */
function modelOf(
  items: readonly OrderItem[],
  orderType: OrderType = 'sales-order',
  configType: ProductConfigType = 'QUANTITY_COLOR_SIZE',
  former?: Pick<Parameters<typeof buildOrderSelectedProducts>[0], 'previousModel' | 'itemChanges'>,
): OrderSelectedProductsModel {
  return buildOrderSelectedProducts({
    ...{ items, orderType, permission, returnAvailabilityEnabled: true },
    displayConfig: { configType, capabilityEnabled: false },
    ...former,
  });
}

/**
 * `virtualized` stands before the spread, so a test can still turn it off.
 */
const draw = (props: SelectedProductsListProps) => (
  <TestScreen>
    <GestureHandlerRootView>
      <SelectedProductsList virtualized={true} {...props} />
    </GestureHandlerRootView>
  </TestScreen>
);

const hostList = () => screen.getByTestId('order-selected-products-native');

test.each<[OrderType, ProductConfigType]>([
  ['sales-order', 'QUANTITY_COLOR_SIZE'],
  ['sales-order', 'QUANTITY'],
  ['return-order', 'CARTON'],
  ['stock-in-order', 'QUANTITY_COLOR'],
  ['stock-in-order', 'QUANTITY'],
])('after any edits the host holds what a new list would get (%s, %s)', async (orderType, configType) => {
  const views = playHostList();
  const { chance, integer, pick } = createRandom(7);
  // Few products, colours, suppliers and warehouses, so that lines often fall into the same group
  // and edits join and split groups.
  const someLine = (id: number) =>
    line(String(integer(1, 4)), pick(['red', 'blue']), {
      ...{ id: String(id), quantity: integer(-2, 9), amount: integer(0, 2000), price: pick([5, 7.5]) },
      ...{ supplierId: pick(['', 'S1', 'S2']), warehouseName: pick(['A', 'B']), is_use: pick(['1', '2']) },
    });
  // Draws new random properties and new callbacks at each call. Call it once a step and give the
  // result to both lists, or they would differ for that reason alone.
  const owner = (): Partial<SelectedProductsListProps> => ({
    onPreview: () => {},
    ...(chance(0.8) && { onSkuPress: () => {} }),
    contentPaddingBottom: integer(0, 1),
    renderProductFooter: group => (group.sourceItems.length > 1 ? <Text>{group.productNo}</Text> : null),
  });
  let items: readonly OrderItem[] = [someLine(0)];
  let model = modelOf(items, orderType, configType);
  const user = render(draw({ model }));
  let held = views.shift();
  for (let step = 1; step < 60; step += 1) {
    const before = items;
    const at = integer(0, items.length - 1);
    // Half of the steps insert a line. Of the rest, 70% replace one under its old id (35% of all)
    // and the others remove: one line in 13.5% of the steps, the whole list in 1.5%. An empty list
    // can only grow.
    if (items.length === 0 || chance(0.5)) items = items.toSpliced(at, 0, someLine(step));
    else if (chance(0.7)) items = items.with(at, { ...someLine(step), id: items[at]?.id ?? '' });
    else items = chance(0.1) ? [] : items.toSpliced(at, 1);
    // Has to span exactly the step from the previous model's lines to the new ones, since both go
    // into the next build.
    const itemChanges = collectOrderItemChanges(before, items);
    model = modelOf(items, orderType, configType, { previousModel: model, itemChanges });
    const props = owner();
    user.rerender(draw({ model, ...props }));
    // Without lines the host's list goes; the next one is another.
    held = views.shift() ?? held;
    // No host list is drawn without lines, so there is nothing to compare.
    if (items.length === 0) continue;
    // The yardstick: the same lines and properties, but a model without a past and a list that has
    // just been mounted.
    const other = render(draw({ model: modelOf(items, orderType, configType), ...props }));
    // Takes the second list out of `views`; left there, the next step would mistake it for a
    // replacement of `held`.
    const anew = views.shift() as PlayedHostList;
    expect(held?.shown()).toEqual(anew.shown());
    expect(held?.settings()).toEqual(anew.settings());
    other.unmount();
  }
  await act(async () => {});
});

test('the host draws what it can: long lists with lines, and footers only where it places them', async () => {
  const model = modelOf([line('1', 'red')]);
  // Unmounts before it answers, so that no case finds the list of the one before.
  const isHostList = (props: Partial<SelectedProductsListProps>) => {
    const { unmount } = render(draw({ model, ...props }));
    const found = screen.queryByTestId('order-selected-products-native') !== null;
    unmount();
    return found;
  };
  playHostList();
  expect(isHostList({})).toBe(true);
  expect(isHostList({ renderProductFooter: () => null })).toBe(true);
  expect(isHostList({ virtualized: false })).toBe(false);
  expect(isHostList({ model: modelOf([]) })).toBe(false);
  // A host that can't place footers still draws a list that has none.
  playHostList({ supportsProductFooters: false });
  expect(isHostList({})).toBe(true);
  expect(isHostList({ renderProductFooter: () => null })).toBe(false);
  await act(async () => {});
});

test('the app’s own content goes to the host with its height; the list begins with the wanted product', async () => {
  const views = playHostList();
  // The third line has no `productId`, only an `orderProductId`. The wanted ' 9 ' must find it by
  // that, and in spite of the spaces.
  const model = modelOf([
    line('1', 'red'),
    line('2', 'red'),
    line('3', 'red', { productId: undefined, orderProductId: '9' }),
  ]);
  render(
    draw({
      model,
      listHeaderComponent: <Text>Customer</Text>,
      renderProductFooter: group => (group.productNo === 'No 2' ? <Text>Below</Text> : null),
      focusProductId: ' 9 ',
    }),
  );
  const [view] = views as [PlayedHostList];
  // The focus is not sent yet: it follows once the header's height is known.
  expect(view.commands.map(([name]) => name)).toEqual(['applyUpdate']);
  expect(view.shown()?.map(row => row?.type)).toEqual([
    'product',
    'color',
    'size',
    'product',
    'color',
    'size',
    'productFooter',
    'product',
    'color',
    'size',
  ]);
  // Nothing is measured in a test, so the heights are reported by hand.
  const layOut = (name: string, height: number) =>
    fireEvent(screen.getByTestId(`order-selected-products-native-${name}`), 'layout', {
      nativeEvent: { layout: { height } },
    });
  layOut('header', 120);
  expect(hostList().props).toMatchObject({ headerHeight: 120, footerHeight: 0 });
  expect(view.commands.at(-1)).toEqual(['focusRow', JSON.stringify(['product', model.groups[2]?.key])]);
  // Rows 0 to 2 are the first product and 3 to 5 the second, so its footer is row 6 and shares the
  // group of the size row above it.
  layOut(`product-footer-${model.groups[1]?.key}`, 48);
  expect(view.shown()?.[6]).toMatchObject({
    key: screen.getByTestId(/product-footer/).props.nativeID,
    groupKey: view.shown()?.[5]?.groupKey,
    contentHeight: 48,
  });
  await act(async () => {});
});

test('what the user does in the host’s list is told as in the app’s own', async () => {
  const views = playHostList();
  const told: unknown[] = [];
  // Notes the callback's name and its arguments in one shared list, so the order of calls is
  // checked too.
  const tell =
    (name: string) =>
    (...values: unknown[]) =>
      told.push([name, ...values]);
  // Only the first line is a return with a picture; the second shows what happens without either.
  const items = [
    line('1', 'red', { quantity: -1, is_use: '2', imageUrl: 'https://pictures/1.jpg' }),
    line('2', 'blue'),
  ];
  const model = modelOf(items);
  const closers: ((() => void) | null)[] = [];
  const owner = {
    model,
    onProductHeaderPress: tell('product'),
    onProductReturnAvailabilityChange: tell('availability'),
    onColorGroupPress: tell('colour'),
    onSkuDelete: tell('delete'),
    onPreview: tell('preview'),
    onScroll: tell('scroll'),
    onScrollBeginDrag: tell('drag'),
    onTouchMove: tell('move'),
    onTouchCancel: tell('cancel'),
    onNativeSwipeCloserReady: (closer: (() => void) | null) => closers.push(closer),
  };
  const { unmount } = render(draw(owner));
  const [view] = views as [PlayedHostList];
  const keyOf = (type: string, nth: number) =>
    view.shown()?.filter(row => row?.type === type)[nth]?.key ?? '';
  const perform = (key: string, action: string) =>
    fireEvent(hostList(), 'itemAction', { nativeEvent: { key, action } });

  // Eight actions, five of them told. Silent are the availability of the second product, a colour
  // press on a size row, and a key that no row has.
  perform(keyOf('product', 1), 'productPress');
  perform(keyOf('product', 0), 'returnChange');
  perform(keyOf('product', 1), 'returnChange');
  perform(keyOf('color', 1), 'colorPress');
  perform(keyOf('size', 0), 'skuDelete');
  perform(keyOf('size', 0), 'colorPress');
  perform('gone', 'skuDelete');
  perform(JSON.stringify(['image', keyOf('color', 0)]), 'preview');
  const common = { productId: '2', productNo: 'No 2', items: items.slice(1) };
  expect(told.splice(0)).toEqual([
    ['product', common],
    ['availability', model.groups[0], '1'],
    ['colour', { ...common, productName: '', colorName: 'blue' }],
    ['delete', items[0]],
    ['preview', ['https://pictures/1.jpg'], 0],
  ]);
  // The owner's `onPreview` takes the colour with a picture. For the one without, the app's own
  // viewer opens and the owner hears nothing.
  expect(screen.queryByTestId('image-viewer')).toBeNull();
  perform(JSON.stringify(['image', keyOf('color', 1)]), 'preview');
  expect(screen.getByTestId('image-viewer')).toBeTruthy();

  const scroll = { offset: 120, width: 360, height: 600, contentHeight: 2000 };
  const place = { locationX: 1, locationY: 2, pageX: 3, pageY: 4, timestamp: 5, target: '6' };
  // 'begin' is told as the start of a drag and 'move' as a scroll; 'end' is not passed on.
  for (const phase of ['begin', 'end', 'move'])
    fireEvent(hostList(), 'listScroll', { nativeEvent: { phase, ...scroll } });
  // 'lost' becomes a cancel, with no touches left and the finger only among the changed ones;
  // 'end' tells nothing here either.
  for (const phase of ['move', 'end', 'lost'])
    fireEvent(hostList(), 'listTouch', { nativeEvent: { phase, ...place } });
  // The host's flat numbers, in the shape of React Native's own scroll event.
  const scrolled = {
    nativeEvent: {
      contentOffset: { x: 0, y: 120 },
      contentSize: { width: 360, height: 2000 },
      layoutMeasurement: { width: 360, height: 600 },
    },
  };
  expect(told).toMatchObject([
    ['drag', scrolled],
    ['scroll', scrolled],
    ['move', { nativeEvent: { pageY: 4, touches: [place], changedTouches: [place] } }],
    ['cancel', { nativeEvent: { touches: [], changedTouches: [place] } }],
  ]);

  // The second tap of someone who tapped twice falls on the row that has moved up, or in, meanwhile.
  told.splice(0);
  // The tap at 9200 comes 200 after the first and is dropped, though it hits another row. The one
  // at 9900, 700 after the dropped tap, counts again, so each line is deleted once.
  for (const [timestamp, sku] of [
    [9000, 0],
    [9200, 1],
    [9900, 1],
  ] as const) {
    // The action itself carries no time; the touch that starts before it does, so it has to come
    // first.
    fireEvent(hostList(), 'listTouch', { nativeEvent: { phase: 'start', ...place, timestamp } });
    perform(keyOf('size', sku), 'skuDelete');
  }
  expect(told).toEqual(items.map(item => ['delete', item]));

  closers[0]?.();
  expect(view.commands.at(-1)).toEqual(['closeSwipeActions']);
  await act(async () => {});
  unmount();
  // One closer served the whole life of the list, and unmounting takes it back with null.
  expect(closers.slice(1)).toEqual([null]);
});

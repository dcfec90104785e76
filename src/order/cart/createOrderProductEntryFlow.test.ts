/*
 * Checks what reaches the lines of an order when its user picks products in the sheet or scans
 * them. Each test opens an entry on the sample company, changes the cart through it, closes the
 * sheet or scanner and reads the draft back. Closing the sheet hides it first and leaves the
 * writing pending until `rest`, while `hide` stands for another app covering this one. `settled`
 * waits for the answers, so a test that leaves it out, or calls it late, is about what happens
 * before they come.
 */
import { waitFor } from '@testing-library/react-native';
import type { OrderItem } from '#/order/lines/OrderItem';
import { productHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { useAppStore } from '#/store/useAppStore';
import { shirtLine } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';
import { openProductEntry } from '#standin/jest/productEntry';
import { actions } from '#standin/server/actions';
import type { Action } from '#standin/server/businessServer';
import { setStock } from '#standin/server/cartActions';

const company = withSampleCompany();
const shirt = '10';
const dress = '11';

/**
 * Unless a test says otherwise a line holds 5 pieces at a price of 99, which is where the sums
 * below start. `id` and `lineKey` are kept equal, so one name finds the line both in the draft and
 * in the cart.
 */
const orderLine = (change: Partial<OrderItem> = {}) =>
  shirtLine({ id: 'shirt', lineKey: 'shirt', ...change });
const dressLine = orderLine({ id: 'dress', lineKey: 'dress', productId: dress, productNo: 'N26011' });

type Entry = Awaited<ReturnType<typeof openProductEntry>>;

/**
 * Reads the draft at the time of the call. The draft is replaced as a whole when it changes, so a
 * list taken earlier doesn't follow.
 */
const linesOf = ({ order }: Entry) => order.draft.items.map(({ id, quantity }) => `${id} ${quantity}`);

/** The row of a line that came out of the order. */
function rowOf({ cart }: Entry, lineId = 'shirt'): string {
  // Searches the rows of all selected products, so the product needn't be the active one. A line
  // that the cart doesn't know gives '', which matches no row.
  const rows = cart().selectedProducts.flatMap(({ skuRows }) => skuRows);
  return rows.find(({ orderItemKey }) => orderItemKey === lineId)?.key ?? '';
}

/**
 * Opens the sheet the way a press on a product's header in the order does. The items are passed as
 * the caller has them, so a test can hand over lines that are out of date.
 */
const pressBlock = ({ flow }: Entry, ...sourceItems: OrderItem[]) =>
  flow.openProductSelectionWithOrderItems(
    productHeaderPressPayload({ sourceItems, productNo: sourceItems[0]?.productNo ?? '' }),
  );

test('a sheet that was only looked at leaves the order as it is', async () => {
  const entry = await openProductEntry(company, { items: [orderLine()] });
  const { flow, page, see, rest } = entry;
  flow.openProductSelection();
  flow.closeProductSelection();
  // The sheet is gone from view, but the writing is still to come. It is `rest` that lets it
  // happen, and since nothing was changed the draft must not be renewed even then.
  expect(see()).toMatchObject({ productSelectionVisible: false, productSelectionCommitPending: true });
  rest();
  flow.openProductSelection();
  await entry.choose(shirt);
  flow.closeProductSelection();
  rest();
  expect(see().productSelectionCommitPending).toBe(false);
  expect(page.onDraftChange).not.toHaveBeenCalled();
});

test('the sheet stays while a price is on its way', async () => {
  const entry = await openProductEntry(company, {});
  const { flow, cart, see, settled } = entry;
  flow.openProductSelection();
  await entry.choose(shirt);
  cart().addSkuQuantity(shirt, cart().activeProduct?.skuRows[0]?.key ?? '');
  // The elements are evaluated in order: the attempt to close comes first, and the visibility is
  // read after it. False means that the sheet refused to close.
  expect([flow.closeProductSelection(), see().productSelectionVisible]).toEqual([false, true]);
  await settled();
  expect(flow.closeProductSelection()).toBe(true);
});

test.each<[string, (entry: Entry) => void]>([
  ['leaves the page', entry => entry.leave()],
  ['opens the scanner', entry => entry.flow.openBarcodeScanner()],
  ['opens the sheet again', entry => entry.flow.openProductSelection()],
])('what was entered is in the order when the user at once %s', async (_name, go) => {
  const entry = await openProductEntry(company, { items: [orderLine(), dressLine] });
  entry.flow.openProductSelection();
  await entry.choose(shirt, 'N26010');
  entry.cart().setSkuQuantity(shirt, rowOf(entry), 3);
  entry.flow.closeProductSelection();
  // Still 5 here, because `rest` hasn't run. Each of the three ways out has to write the pending 3
  // by itself and at once; otherwise the entry would be lost or come too late.
  expect(linesOf(entry)).toEqual(['shirt 5', 'dress 5']);
  go(entry);
  expect(linesOf(entry)).toEqual(['shirt 3', 'dress 5']);
});

test('what an open cart holds is in the order while another app covers it, and the sheet goes on', async () => {
  const entry = await openProductEntry(company, { items: [orderLine({ epcTags: ['A1'] }), dressLine] });
  const { flow, cart, hide, order, page } = entry;
  flow.openProductSelection();
  await entry.choose(shirt, 'N26010');
  hide();
  // Choosing a product has changed nothing yet, so covering the app writes nothing either.
  expect(page.onDraftChange).not.toHaveBeenCalled();
  // A row without an `orderItemKey` has no line in the order yet, so adding to it must make a new
  // one.
  const other = cart().activeProduct?.skuRows.find(({ orderItemKey }) => !orderItemKey)?.key ?? '';
  cart().addSkuQuantity(shirt, other);
  cart().setSkuQuantity(shirt, rowOf(entry), 6);
  await entry.settled();
  hide();
  // The new line with its 1 stands before the shirt line, now 6, and the dress keeps its 5.
  expect(order.draft.items.map(({ quantity }) => quantity)).toEqual([1, 6, 5]);
  // Typed again after a 0, the line would have lost its tags.
  cart().setSkuQuantity(shirt, rowOf(entry), 0);
  // The draft is written while the row stands at 0. The tags must outlast this, since the 7 that
  // follows belongs to the same line.
  hide();
  cart().setSkuQuantity(shirt, rowOf(entry), 7);
  cart().setSkuQuantity(shirt, other, 0);
  flow.closeProductSelection();
  entry.rest();
  expect(linesOf(entry)).toEqual(['shirt 7', 'dress 5']);
  expect(order.draft.items[0]?.epcTags).toEqual(['A1']);
});

test('a product that is opened again before its row was drawn anew keeps what was entered', async () => {
  const items = [orderLine(), orderLine({ id: 'pink', lineKey: 'pink', colorId: '17', colorName: 'Pink' })];
  const entry = await openProductEntry(company, { items });
  const { flow, cart } = entry;
  await pressBlock(entry, ...items);
  cart().setSkuQuantity(shirt, rowOf(entry), 3);
  cart().setSkuQuantity(shirt, rowOf(entry, 'pink'), 0);
  flow.closeProductSelection();
  // There is no `rest` between closing and this press, and `items` still says 5 and 5. The entered
  // 3 and 0 must win over these older quantities.
  await pressBlock(entry, ...items);
  // Only the remark changes in this round, so the 3 and the missing pink line at the end can come
  // from the first round alone.
  cart().setProductRemark(shirt, 'urgent');
  flow.closeProductSelection();
  entry.rest();
  expect(linesOf(entry)).toEqual(['shirt 3']);
});

test('a product that is chosen again after the cart was emptied under the sheet has one line', async () => {
  const entry = await openProductEntry(company, { items: [orderLine()] });
  entry.flow.openProductSelection();
  await entry.choose(shirt, 'N26010');
  // The cart forgets the line while the order still has it. Chosen again, the product must be tied
  // to that line anew, so that 5 and 1 make one line of 6 and not a second line beside the 5.
  entry.cart().clear();
  await entry.choose(shirt, 'N26010');
  entry.cart().addSkuQuantity(shirt, rowOf(entry));
  await entry.settled();
  entry.flow.closeProductSelection();
  entry.rest();
  expect(linesOf(entry)).toEqual(['shirt 6']);
});

test.each(['pre-order', 'return-order', 'stock-in-order'] as const)(
  '%s: of two lines for the same goods neither is lost, but what was saved counts once',
  async orderType => {
    const saved = orderLine({ id: '70', lineKey: '70', serverLineId: '70' });
    // Three lines of the same goods: 70 with 5, shirt with 5 and more with 2. Only 70 is given a
    // server id here. Once it is set to 6, shirt's 5 is no longer counted beside it and more keeps
    // its 2, which leaves 8 pieces.
    const items = [saved, orderLine(), orderLine({ id: 'more', lineKey: 'more', quantity: 2 })];
    const configuration = { allow_oversell: '1' };
    const entry = await openProductEntry(company, { orderType, items, configuration });
    entry.flow.openProductSelection();
    await entry.choose(shirt);
    entry.cart().setSkuQuantity(shirt, rowOf(entry, '70'), 6);
    await entry.settled();
    entry.flow.closeProductSelection();
    entry.rest();
    expect(linesOf(entry)).toEqual(['70 6', 'more 2']);
  },
);

test('a press after the sheet has closed fails', async () => {
  const { flow, see } = await openProductEntry(company, {});
  flow.openProductSelection();
  // This signal belongs to the first opening. Opening the sheet again must not revive it, or a
  // slow press from the closed sheet would put its product into the new one.
  const signal = see().productSelectionSignal;
  flow.closeProductSelection();
  flow.openProductSelection();
  await expect(flow.prepareProductSelectionCart(shirt, signal)).rejects.toThrow(
    'ORDER_PRODUCT_CART_REQUEST_CANCELLED',
  );
});

test.each(['sales-order', 'pre-order', 'stock-in-order'] as const)(
  'in a %s a further product keeps its lines after another was opened from the order',
  async orderType => {
    const items = [orderLine(), dressLine];
    const configuration = { allow_oversell: '1' };
    const entry = await openProductEntry(company, { orderType, items, configuration });
    const { flow, cart, see } = entry;
    // Only the shirt line is handed over. The dress has to find its own line when it is chosen
    // afterwards, or it would be entered a second time.
    await pressBlock(entry, orderLine());
    expect(see()).toMatchObject({ productSelectionVisible: true, productSelectionInitialStep: 'cart' });
    expect(cart().activeProduct?.product.id).toBe(shirt);
    await entry.choose(dress);
    cart().setSkuQuantity(dress, rowOf(entry, 'dress'), 6);
    await entry.settled();
    flow.closeProductSelection();
    entry.rest();
    // Sorted, because the test is about the quantities and not about where the lines stand.
    expect(linesOf(entry).sort()).toEqual(['dress 6', 'shirt 5']);
  },
);

test('a return is edited one group at a time', async () => {
  // The two lines differ in their remark, which puts them into separate groups although the
  // product is the same.
  const torn = orderLine({ id: 'torn', lineKey: 'torn', productRemark: 'torn', quantity: 2 });
  const items = [orderLine({ productRemark: '' }), torn];
  const entry = await openProductEntry(company, { orderType: 'return-order', mode: 'edit', items });
  entry.flow.openProductSelection();
  await entry.choose(shirt, 'N26010');
  entry.cart().setSkuQuantity(shirt, rowOf(entry), 1);
  await entry.settled();
  entry.flow.closeProductSelection();
  entry.rest();
  // Choosing the product has opened the group without a remark. Its 5 became 1, and the torn
  // pieces, which weren't in the cart, must not be taken for removed.
  expect(linesOf(entry)).toEqual(['shirt 1', 'torn 2']);

  // Now the other way round: the torn group is edited, and the 1 from the first round has to stay.
  await pressBlock(entry, torn);
  entry.cart().setSkuQuantity(shirt, rowOf(entry, 'torn'), 4);
  await entry.settled();
  entry.flow.closeProductSelection();
  entry.rest();
  expect(linesOf(entry)).toEqual(['shirt 1', 'torn 4']);
});

test('a new price after a look into another warehouse leaves one line', async () => {
  const entry = await openProductEntry(company, {});
  const { flow, cart, order } = entry;
  flow.openProductSelection();
  await entry.choose(shirt);
  cart().addSkuQuantity(shirt, cart().activeProduct?.skuRows[0]?.key ?? '');
  await entry.settled();
  cart().selectWarehouse('2');
  // Writes the draft without closing the sheet, here while the other warehouse is selected. The
  // piece was taken from the first one, so neither this nor the next writing may add it again.
  flow.commitProductCartToDraft();
  cart().selectWarehouse('1');
  flow.commitProductCartToDraft();
  cart().setProductPriceAndDiscount(shirt, 50, 0);
  flow.closeProductSelection();
  entry.rest();
  // One line is the point: the price of 50 has to replace the one already written and not start a
  // line of its own.
  expect(order.draft.items).toMatchObject([{ quantity: 1, price: 50 }]);
});

test('stock that was sold elsewhere is cut from a pre-order after the sheet has closed, and from its line only', async () => {
  const entry = await openProductEntry(company, { orderType: 'pre-order', items: [orderLine(), dressLine] });
  // The order holds 5, but only 3 are left from now on. The sheet is closed before the answer can
  // say so, so the cut has to reach a line that is already back in the order.
  setStock(company.server, shirt, 3, {});
  entry.flow.openProductSelection();
  await entry.choose(shirt);
  entry.flow.closeProductSelection();
  entry.rest();
  await entry.settled();
  // Gives callbacks that wait on the last answer a turn before the draft is read.
  await Promise.resolve();
  expect(linesOf(entry)).toEqual(['shirt 3', 'dress 5']);
  expect(useAppStore.getState().ui.toast?.message).toBe(t('automatically_adjusted_to_maximum_stock'));
});

test('a price that comes after the sheet of a pre-order has closed reaches its line, unless the user has set one', async () => {
  const entry = await openProductEntry(company, { orderType: 'pre-order', items: [dressLine] });
  const { flow, cart, order } = entry;
  flow.openProductSelection();
  await entry.choose(shirt);
  const [first, second] = cart().activeProduct?.skuRows ?? [];
  cart().addSkuQuantity(shirt, first?.key ?? '');
  cart().addSkuQuantity(shirt, second?.key ?? '');
  flow.closeProductSelection();
  entry.rest();
  const prices = () => order.draft.items.map(({ price }) => price);
  // The dress keeps its 99. Both new shirt lines are written at 151 for the time being, as a
  // pre-order doesn't wait for its price.
  expect(prices()).toEqual([99, 151, 151]);
  // Stands for the user who types a price of 7 into the last line while the answer is still out.
  order.draft = {
    ...order.draft,
    items: order.draft.items.map((line, at) => (at === 2 ? { ...line, price: 7 } : line)),
  };
  await entry.settled();
  await Promise.resolve();
  // The answer turns 151 into 90.6 on the line that nobody touched; the typed 7 stays.
  expect(prices()).toEqual([99, 90.6, 7]);
});

test.each<[string, (entry: Entry) => unknown]>([
  [
    'another product',
    entry => {
      entry.flow.openProductSelection();
      return entry.choose(dress);
    },
  ],
  ['the same product again', entry => pressBlock(entry, ...entry.order.draft.items)],
  ['the scanner', entry => entry.flow.openBarcodeScanner()],
])('it also does when the user at once opens %s', async (_name, open) => {
  const entry = await openProductEntry(company, { orderType: 'pre-order' });
  entry.flow.openProductSelection();
  await entry.choose(shirt);
  entry.cart().addSkuQuantity(shirt, entry.cart().activeProduct?.skuRows[0]?.key ?? '');
  entry.flow.closeProductSelection();
  entry.rest();
  expect(entry.order.draft.items).toMatchObject([{ price: 151 }]);
  await open(entry);
  // Needed for the scanner, which gets ready in steps. `settled` is left out on purpose: opening
  // the next thing must itself bring the price of 90.6 into the order before the cart turns to
  // something else.
  while (entry.see().barcodeScannerPreparing) await new Promise(setImmediate);
  expect(entry.order.draft.items).toMatchObject([{ price: 90.6 }]);
});

test('without a connection the next product opens at once', async () => {
  company.server.behave('/App/saleStorage', { disconnect: 'before' });
  const entry = await openProductEntry(company, { orderType: 'pre-order' });
  entry.flow.openProductSelection();
  await entry.choose(shirt);
  entry.cart().addSkuQuantity(shirt, entry.cart().activeProduct?.skuRows[0]?.key ?? '');
  entry.flow.closeProductSelection();
  entry.rest();
  // The clock starts only when no answer is expected any more, so it measures the press alone and
  // not the failing request.
  await waitFor(() => expect(entry.cart().areAnswersComing).toBe(false));
  const since = Date.now();
  await pressBlock(entry, ...entry.order.draft.items);
  expect(Date.now() - since).toBeLessThan(5000);
  expect(entry.see().productSelectionVisible).toBe(true);
  company.server.behave('/App/saleStorage');
});

describe('the order can be saved', () => {
  // The real action is kept, because a test below replaces it in the shared table. It is put back
  // after each test together with the server's normal behaviour, or later tests would meet the
  // refusal.
  const saleStorage = actions['/App/saleStorage'] as Action;
  afterEach(() => {
    actions['/App/saleStorage'] = saleStorage;
    company.server.behave('/App/saleStorage');
  });
  const isAwaited = (entry: Entry) => entry.cart().awaitsAnswers;
  // Takes one piece of the first row on show, so the product has to be the active one.
  const take = ({ cart }: Entry, productId: string) =>
    cart().addSkuQuantity(productId, cart().activeProduct?.skuRows[0]?.key ?? '');

  test.each(['sales-order', 'pre-order'] as const)(
    'in a %s when the server refuses a product that was only looked at',
    async orderType => {
      // Refuses the shirt only; a request for another product goes on to the real action.
      actions['/App/saleStorage'] = call =>
        (call.body.query as Record<string, unknown>)['a.product_id'] === shirt
          ? { status: 0, info: 'Locked' }
          : saleStorage(call);
      const entry = await openProductEntry(company, { orderType });
      entry.flow.openProductSelection();
      await entry.choose(shirt);
      await entry.choose(dress);
      take(entry, dress);
      expect(isAwaited(entry)).toBe(true);
      await waitFor(() => expect(isAwaited(entry)).toBe(false));
      // The shirt's price is still open, yet nothing is awaited: a product without any quantity
      // must not hold up the saving of the others.
      expect(entry.cart().isProductPriceRequestPending(shirt)).toBe(true);
    },
  );

  test('with what a pre-order took of it once it has refused, but not while no answer comes', async () => {
    company.server.behave('/App/saleStorage', { disconnect: 'before' });
    const entry = await openProductEntry(company, { orderType: 'pre-order' });
    entry.flow.openProductSelection();
    await entry.choose(shirt);
    take(entry, shirt);
    // Leaves time for the request to fail. Without the pause the check below would only see that
    // it had just been sent.
    await new Promise(resolve => setTimeout(resolve, 100));
    expect(isAwaited(entry)).toBe(true);
    company.server.behave('/App/saleStorage', { status: 0, info: 'Locked' });
    // Going to the other warehouse and back has the price asked for again, and this time the
    // server answers. A refusal ends the waiting, while a broken connection doesn't.
    entry.cart().selectWarehouse('2');
    entry.cart().selectWarehouse('1');
    await waitFor(() => expect(isAwaited(entry)).toBe(false));
  });
});

test('purchases wait for their price, or the next entry would leave them at the sale price', async () => {
  const entry = await openProductEntry(company, { orderType: 'stock-in-order' });
  const { flow, cart, see, order, settled } = entry;
  flow.openProductSelection();
  await entry.choose(shirt);
  cart().addSkuQuantity(shirt, cart().activeProduct?.skuRows[0]?.key ?? '');
  entry.hide();
  // Unlike a pre-order, which is written at a provisional price, a purchase without its price
  // stays out of the draft altogether, even when the app is covered.
  expect(order.draft.items).toEqual([]);
  expect([flow.closeProductSelection(), useAppStore.getState().ui.toast?.message]).toEqual([
    false,
    t('price_loading'),
  ]);
  await settled();
  expect(flow.closeProductSelection()).toBe(true);
  flow.openBarcodeScanner();
  while (see().barcodeScannerPreparing) await new Promise(setImmediate);
  await cart().addProductById(dress, undefined, { quantity: 1, refreshNetwork: true });
  flow.closeBarcodeScanner();
  // The scanner keeps to the same rule as the sheet: it stays open until the price of the scanned
  // dress is there.
  expect(see().barcodeScannerVisible).toBe(true);
  await settled();
  flow.closeBarcodeScanner();
  expect(see().barcodeScannerVisible).toBe(false);
  expect(order.draft.items.map(({ price }) => price)).toEqual([294.45, 191.1]);
});

test('a discount of 0 that was typed into a pre-order outlasts another size', async () => {
  // A typed 0 is easily mistaken for no discount at all. The customer's 15 would show up in the
  // new line if that happened, so both lines are expected at 0.
  const items = [orderLine({ discount: 0, discountManuallyChanged: true })];
  const entry = await openProductEntry(company, { orderType: 'pre-order', items, clientDiscount: 15 });
  await pressBlock(entry, ...items);
  const other = entry.cart().activeProduct?.skuRows.find(({ orderItemKey }) => !orderItemKey);
  entry.cart().addSkuQuantity(shirt, other?.key ?? '');
  entry.flow.closeProductSelection();
  entry.rest();
  expect(entry.order.draft.items.map(({ discount }) => discount)).toEqual([0, 0]);
});

/**
 * One piece of colour 1 and size 2. `incrementExistingSku` puts it on top of what the row has, so
 * 5 becomes 6 where the cart knows the line.
 */
const scan = {
  quantity: 1,
  colorId: '1',
  sizeId: '2',
  barcodeTarget: 'sku',
  incrementExistingSku: true,
  confirmedPrice: 99,
  skipNetworkRefresh: true,
} as const;

test("a scan adds to the order's lines, and closing the scanner writes them", async () => {
  const entry = await openProductEntry(company, { items: [dressLine, orderLine()] });
  const { flow, cart, see, page } = entry;
  flow.openBarcodeScanner();
  // Both are checked before anything is awaited: the scanner reports that it is getting ready and
  // the page turns to the selected lines at once.
  expect([see().barcodeScannerPreparing, page.setActiveTab.mock.calls]).toEqual([true, [['selected']]]);
  // Each round lets pending work go on until the cart holds the order's lines. A scan before that
  // would have no line to add to.
  while (see().barcodeScannerPreparing) await new Promise(setImmediate);
  await cart().addProductById(shirt, undefined, scan);
  const target = { productId: shirt, highlight: true };
  flow.handleBarcodeProductAddedFocusTarget(target);
  flow.handleBarcodeProductAddedFocusTarget(target);
  // The same target came twice. The counter makes the second request differ from the first, so
  // scanning the same goods again can be noticed.
  expect(see().cartFocusTarget).toEqual({ ...target, requestKey: 2 });
  flow.closeBarcodeScanner();
  expect([see().barcodeScannerVisible, see().cartFocusTarget]).toEqual([false, undefined]);
  expect(linesOf(entry)).toEqual(['dress 5', 'shirt 6']);
});

test('a scan for a stock-in can be taken back after another app has covered it', async () => {
  const entry = await openProductEntry(company, { orderType: 'stock-in-order', items: [orderLine()] });
  const { flow, cart, see, hide } = entry;
  flow.openBarcodeScanner();
  while (see().barcodeScannerPreparing) await new Promise(setImmediate);
  // A quantity of 0 makes the product active and brings its rows without taking a piece.
  await cart().addProductById(shirt, undefined, { quantity: 0 });
  const rows = cart().activeProduct?.skuRows.slice(0, 3) ?? [];
  for (const { key } of rows) cart().addSkuQuantity(shirt, key);
  await waitFor(() => expect(cart().awaitsAnswers).toBe(false));
  const before = linesOf(entry);
  hide();
  // Covering the app has written the scanned pieces, so taking them back now means changing the
  // draft and not just the cart.
  expect(linesOf(entry)).not.toEqual(before);
  for (const { key } of rows) cart().setSkuQuantity(shirt, key, 0);
  flow.commitBarcodeCartToDraft();
  expect(linesOf(entry)).toEqual(before);
  // The cart still knows the line that was there before.
  cart().setSkuQuantity(shirt, rowOf(entry), 7);
  flow.closeBarcodeScanner();
  expect(linesOf(entry)).toEqual(['shirt 7']);
});

test('what is scanned comes from the default warehouse, wherever the lines of the order do', async () => {
  const items = [orderLine({ warehouseId: '2', warehouseNo: 'MI1', warehouseName: 'Milan' })];
  const { flow, cart, see } = await openProductEntry(company, { items });
  for (const opening of ['first', 'second']) {
    flow.openBarcodeScanner();
    while (see().barcodeScannerPreparing) await new Promise(setImmediate);
    // The name of the round is in the array only so that a failure tells which opening it was. The
    // second one matters because the cart has been used by then.
    expect([opening, cart().selectedWarehouseId]).toEqual([opening, '1']);
    flow.closeBarcodeScanner();
  }
});

test('more of a product whose lines come from elsewhere gets colour, size and price of the default warehouse', async () => {
  const items = [orderLine({ warehouseId: '2', warehouseNo: 'MI1', warehouseName: 'Milan' })];
  const { flow, cart, see, order } = await openProductEntry(company, { items });
  flow.openBarcodeScanner();
  while (see().barcodeScannerPreparing) await new Promise(setImmediate);
  const [row] = await waitFor(() => {
    const rows = cart().activeProduct?.skuRows ?? [];
    expect(rows.length).toBeGreaterThan(1);
    return rows;
  });
  cart().addSkuQuantity(shirt, row?.key ?? '');
  // Closing waits for the price of the new piece, which is expected at 90.6 below. The line from
  // the other warehouse keeps its 99.
  await waitFor(() => expect(cart().hasUnpricedQuantities).toBe(false));
  flow.closeBarcodeScanner();
  expect(order.draft.items).toMatchObject([
    { warehouseId: '2', price: 99 },
    { warehouseId: '1', colorId: '1', price: 90.6 },
  ]);
});

test('a scanner whose lines could not be read takes nothing out of the order', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const items = [orderLine(), dressLine];
  const entry = await openProductEntry(company, { orderType: 'stock-in-order', items });
  const { flow, cart, see, executeSql } = entry;
  // The next statement fails, and it is the one that opening the scanner runs to read the lines.
  executeSql.mockRejectedValueOnce(new Error('busy'));
  flow.openBarcodeScanner({ currencyId: '0' });
  while (see().barcodeScannerPreparing) await new Promise(setImmediate);
  await cart().addProductById(shirt, undefined, scan);
  flow.closeBarcodeScanner();
  // The cart never learned of the two lines, so it must leave both as they are. The scanned piece
  // gets a line of its own, whose id isn't known beforehand; only its quantity is checked.
  expect(linesOf(entry)).toEqual(['shirt 5', 'dress 5', expect.stringMatching(/ 1$/)]);
});

test('goods that were stored without a currency are counted on, whatever their supplier is paid in now', async () => {
  // The supplier is read from the product itself, so the line differs from a present purchase in
  // its currency and not in its supplier.
  const [product] = company.server.rows(`SELECT factory_id FROM product WHERE id = ${shirt}`);
  const supplierId = String(product?.factory_id);
  const items = [orderLine({ supplierId, currencyId: '0', currencyName: '0', currencySymbol: '' })];
  const entry = await openProductEntry(company, { orderType: 'stock-in-order', items });
  const { flow, cart, order } = entry;
  await pressBlock(entry, ...items);
  // The row of the old line has to be among those on show. Only then does the added piece go onto
  // its 5, and price and currency stay as they were.
  expect(cart().activeProduct?.skuRows.map(({ key }) => key)).toContain(rowOf(entry));
  cart().addSkuQuantity(shirt, rowOf(entry));
  await entry.settled();
  flow.closeProductSelection();
  entry.rest();
  expect(order.draft.items).toMatchObject([{ id: 'shirt', quantity: 6, price: 99, currencyId: '0' }]);
});

test('a purchase that funds have locked takes no more of its supplier', async () => {
  const products = company.server.rows(
    'SELECT id, factory_id FROM product WHERE factory_id > 0 AND to_hide = 1',
  );
  const [first] = products;
  // Looks for a product other than the first one: with true from the same supplier, with false
  // from a different one.
  const idOf = (isSame: boolean) =>
    String(
      products.find(({ id, factory_id }) => id !== first?.id && (factory_id === first?.factory_id) === isSame)
        ?.id,
    );
  const supplierId = String(first?.factory_id);
  const items = [orderLine({ productId: String(first?.id), supplierId, fundState: '1' })];
  const { flow } = await openProductEntry(company, { orderType: 'stock-in-order', items });
  expect(await flow.getProductSelectionBlockedMessage({ id: idOf(true) })).toBe(t('supplier_product_locked'));
  // The lock holds for one supplier, so goods of another can still be chosen.
  expect(await flow.getProductSelectionBlockedMessage({ id: idOf(false) })).toBeUndefined();
  // Another supplier may have been chosen for the same product.
  flow.openProductSelection({ supplierId: '9' });
  expect(await flow.getProductSelectionBlockedMessage({ id: idOf(true) })).toBeUndefined();
});

test('lines that funds have locked stay out of the cart, whichever way leads to their product', async () => {
  const items = [orderLine({ fundState: '1' }), dressLine];
  const entry = await openProductEntry(company, { orderType: 'stock-in-order', items });
  const { flow, cart } = entry;
  await pressBlock(entry, dressLine);
  await entry.choose(shirt);
  // The quantity is 0 and not 5, as the locked line isn't taken into the cart. It must not be
  // taken for removed either: the order still has its 5 at the end.
  expect(cart().activeProduct).toMatchObject({ product: { id: shirt }, quantity: 0 });
  // The shirt is the active product here, but the change goes by product id and reaches the dress
  // all the same.
  cart().setSkuQuantity(dress, rowOf(entry, 'dress'), 3);
  await entry.settled();
  flow.closeProductSelection();
  entry.rest();
  expect(linesOf(entry)).toEqual(['shirt 5', 'dress 3']);
});

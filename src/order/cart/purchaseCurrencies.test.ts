/*
 * Puts one product into a stock-in order on lines that differ in currency or supplier, and checks
 * that typing a price, clearing, scanning and choosing from the list touch the right line. The
 * tests open an entry over given lines, act on its cart as a user would, and compare the result.
 * Mostly that is the order's draft after the selection is closed, so a change has to survive the
 * way from the cart back into the order. The last test also runs for a pre-order.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { productHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { shirtLine } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';
import { openProductEntry } from '#standin/jest/productEntry';

/** One product in one stock-in, bought in two currencies or of two suppliers. Its own supplier takes ￥ today. */

const company = withSampleCompany();
const trousers = '10';

/**
 * `change` is spread last and so wins over the defaults. The id doubles as the line key, which
 * lets the expectations tell the lines apart by id.
 */
const bought = (id: string, change: Partial<OrderItem>) =>
  shirtLine({ id, lineKey: id, supplierId: '100003', discount: 0, ...change });
const pink = { colorId: '17', colorName: 'Pink' };
const inYuan = bought('yuan', { currencyId: '1', price: 150 });
/**
 * The tag is there to be found again: a line that is passed over must come back with it.
 */
const inEuros = bought('euros', { currencyId: '2', price: 20, ...pink, epcTags: ['A1'] });
/**
 * It shares currency "1" with `inYuan`, so the currency can't be what keeps the two apart. The id
 * stays "euros", which lets both cases share one expectation.
 */
const ofOther = { ...inEuros, supplierId: '100010', currencyId: '1' };

type Entry = Awaited<ReturnType<typeof openProductEntry>>;

async function openStockIn(items: OrderItem[]) {
  const entry = await openProductEntry(company, { orderType: 'stock-in-order', items });
  entry.flow.openProductSelection();
  return entry;
}

async function choose(entry: Entry) {
  entry.cart().showAllSkuRows();
  await entry.choose(trousers);
  await entry.settled();
}

/** Of the first size that no line has. */
function addPiece({ cart }: Entry) {
  const free = cart().activeProduct?.skuRows.find(({ orderItemKey }) => !orderItemKey);
  cart().addSkuQuantity(trousers, free?.key ?? '');
}

/**
 * The selection is closed before the draft is read, so the tests see what reached the order and
 * not what the cart shows.
 */
function linesAfter({ flow, rest, order }: Entry) {
  flow.closeProductSelection();
  rest();
  return order.draft.items;
}

test.each([
  ['in another currency', inEuros],
  ['of another supplier', ofOther],
])('price, discount and "Clear" leave the lines %s as they are', async (_, other) => {
  const priced = await openStockIn([other, inYuan]);
  await choose(priced);
  // 22 and 5 may reach the yuan line alone; the other keeps price 20 and discount 0.
  priced.cart().setProductPriceAndDiscount(trousers, 22, 5);
  expect(linesAfter(priced)).toMatchObject([
    { id: 'euros', price: 20, discount: 0, quantity: 5, epcTags: ['A1'] },
    { id: 'yuan', price: 22, discount: 5, quantity: 5 },
  ]);

  // A fresh entry over the same lines, so that the price typed above has no part in what "Clear"
  // does.
  const cleared = await openStockIn([other, inYuan]);
  await choose(cleared);
  cleared.cart().clearProductQuantities(trousers);
  // The cleared line was at 150, and the new piece must cost that again, in currency "1".
  addPiece(cleared);
  expect(linesAfter(cleared)).toMatchObject([
    { id: 'euros', price: 20, quantity: 5 },
    { currencyId: '1', price: 150, quantity: 1 },
  ]);
});

test('a product that was opened from the order stays in its currency when it is chosen from the list', async () => {
  const entry = await openStockIn([inEuros, inYuan]);
  const payload = productHeaderPressPayload({ sourceItems: [inEuros], productNo: 'N26010' });
  // The euro line is handed over as the source, which sets the currency for what follows. One
  // piece is added before and one after the choice from the list; both must end in a single new
  // line of 2 at 20.
  await entry.flow.openProductSelectionWithOrderItems(payload);
  addPiece(entry);
  await choose(entry);
  addPiece(entry);
  expect(linesAfter(entry)).toMatchObject([
    { id: 'euros', currencyId: '2', price: 20, quantity: 5 },
    { currencyId: '2', price: 20, quantity: 2 },
    inYuan,
  ]);
});

// In the first case the yuan line's 150 beats the confirmed 290 of the scan. In the second there
// is just a euro line, whose 20 must not be used, so 290 holds.
test.each<[string, OrderItem[], number]>([
  ['the lines in its currency do', [inYuan, inEuros], 150],
  ['its label says where there are none', [inEuros], 290],
])('a scanned size costs what %s', async (_, items, price) => {
  const entry = await openStockIn(items);
  const { flow, cart, see } = entry;
  flow.openBarcodeScanner();
  // A scan has to wait until the cart has taken in the order's lines; the loop gives way to
  // pending work between two looks.
  while (see().barcodeScannerPreparing) await new Promise(setImmediate);
  await cart().addProductById(trousers, undefined, {
    quantity: 1,
    colorId: '1',
    sizeId: '6',
    barcodeTarget: 'sku',
    confirmedPrice: 290,
    skipNetworkRefresh: true,
  });
  flow.closeBarcodeScanner();
  // The lines from the order hold 5 pieces, so a quantity of 1 picks out the scanned one.
  const added = entry.order.draft.items.filter(({ quantity }) => quantity === 1);
  expect(added).toMatchObject([{ currencyId: '1', price }]);
});

test('a discount that is typed before the price has come is kept', async () => {
  const entry = await openStockIn([inEuros]);
  // The helper `choose` isn't used here, as it would wait for the price. The discount has to be
  // typed before `settled`.
  await entry.choose(trousers);
  entry.cart().setProductPriceAndDiscount(trousers, undefined, 10);
  await entry.settled();
  expect(entry.cart().activeProduct?.saleInfo).toMatchObject({ price: 294.45, discountPercent: 10 });
});

test.each(['stock-in-order', 'pre-order'] as const)(
  'in a %s the price that was typed holds for what is entered after "Clear" and another look at the list',
  async orderType => {
    const entry = await openProductEntry(company, { orderType });
    entry.flow.openProductSelection();
    await choose(entry);
    addPiece(entry);
    entry.cart().setProductPriceAndDiscount(trousers, 50);
    // Choosing again must not bring the list price back over the typed 50, neither now nor after
    // "Clear", when no line is left to carry it.
    await choose(entry);
    expect(entry.cart().selectedLines).toMatchObject([{ price: 50 }]);
    entry.cart().clearProductQuantities(trousers);
    await choose(entry);
    addPiece(entry);
    expect(linesAfter(entry)).toMatchObject([{ price: 50, quantity: 1 }]);
  },
);

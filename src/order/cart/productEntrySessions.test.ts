/*
 * Plays random sessions of the product sheet and the barcode scanner over an unsteady network, and
 * checks that the order then holds what the cart showed. useSheet and useScanner each play one
 * session and answer with the expected quantities, which the test compares with the draft. It then
 * changes the order by hand and checks that late answers leave it alone. Each seed plays five
 * sessions on a new order and five more on the same lines opened for editing. One random generator
 * per seed makes the choices for the user and the network alike.
 */
import { Network } from '#/network/Network';
import type { OrderItem } from '#/order/lines/OrderItem';
import { productHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { createRandom, type Random } from '#standin/company/random';
import { withSampleCompany } from '#standin/jest/host';
import { openProductEntry } from '#standin/jest/productEntry';
import { setStock } from '#standin/server/cartActions';
import type { OrderProductCart } from './OrderProductCart';

const company = withSampleCompany();
// The sessions wait in real time, and ten of them can outlast Jest's default limit.
jest.setTimeout(60_000);
// Without this the next case would bind the spy as if it were the real post, and its mock would
// call itself.
afterEach(() => jest.restoreAllMocks());

const products = ['1', '2', '3', '17'];
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/** Answers come late, not at all, and in another order than they were asked for. */
function unsteadyNetwork(random: Random) {
  // Taken before the spy moves in, so that the mock can still reach the real method.
  const post = Network.session.post.bind(Network.session);
  jest.spyOn(Network.session, 'post').mockImplementation(async (...request) => {
    // Each request waits for a time of its own, so one that was sent later can overtake an earlier
    // one.
    await pause(random.integer(0, 15));
    const [path, options] = request;
    return post(random.chance(0.05) ? '/App/lost' : path, options);
  });
}

type Quantities = Record<string, number>;

/** What a line is about, whatever it is called. */
function quantitiesOf(
  lines: readonly Pick<
    OrderItem,
    'productId' | 'warehouseId' | 'colorId' | 'sizeId' | 'capability' | 'quantity'
  >[],
): Quantities {
  const quantities: Quantities = {};
  for (const line of lines) {
    const { productId, warehouseId, colorId, sizeId, capability } = line;
    // A missing colour or size and the id '0' are the same here: product 3 in warehouse 1 without
    // a colour, in size 2 with capability 1, is '3 1 0 2 1' either way.
    const name = [productId, warehouseId, colorId || '0', sizeId || '0', capability].join(' ');
    // A second line for the same goods fails here instead of hiding the first.
    expect(quantities[name]).toBeUndefined();
    quantities[name] = line.quantity;
  }
  return quantities;
}

/**
 * Rows at zero are left out, since the order is to have no line for them; negative quantities
 * count.
 */
function shownBy({ selectedProducts }: OrderProductCart): Quantities {
  return quantitiesOf(
    selectedProducts.flatMap(({ product, skuRows, skuQuantities }) =>
      skuRows
        .filter(({ key }) => (skuQuantities[key] ?? 0) !== 0)
        .map(row => ({ ...row, productId: product.id, quantity: skuQuantities[row.key] ?? 0 })),
    ),
  );
}

/**
 * Makes one random change to the active product, and none while there is no such product or it has
 * no rows.
 */
function enterSomething(cart: OrderProductCart, random: Random): void {
  const { activeProduct: active } = cart;
  if (!active || active.skuRows.length === 0) return;
  const { id } = active.product;
  const row = random.pick(active.skuRows);
  // Numbers without a case of their own add to a row, which makes that the most frequent step and
  // keeps the cart from staying empty.
  switch (random.integer(0, 6)) {
    case 0:
      cart.subtractSkuQuantity(id, row.key);
      break;
    case 1:
      cart.setSkuQuantity(id, row.key, random.integer(0, 9));
      break;
    case 2:
      cart.addColorQuantity(id, row.colorName);
      break;
    case 3:
      cart.setProductPriceAndDiscount(id, random.integer(5, 90), random.integer(0, 20));
      break;
    default:
      cart.addSkuQuantity(id, row.key);
  }
}

type Entry = Awaited<ReturnType<typeof openProductEntry>>;

/** The order once the cart has been emptied for an entry: until then pre-orders take over what the last one's cost. */
function othersAtOpening({ order, page }: Entry, before: readonly OrderItem[]): readonly OrderItem[] {
  const { items } = order.draft;
  if (page.config.orderType !== 'pre-order') expect(quantitiesOf(items)).toEqual(quantitiesOf(before));
  // The draft's lines and not those of `before`: what a pre-order has changed by now belongs to
  // the basis of what is expected.
  return items;
}

/** Answers with what the order is to hold once the sheet has closed. */
async function useSheet(entry: Entry, random: Random): Promise<Quantities> {
  const { flow, cart, order, choose, see, hide } = entry;
  let { items } = order.draft;
  const pressed = items.length > 0 && random.chance(0.4) ? random.pick(items) : undefined;
  if (pressed) {
    const { productId, productNo = '', warehouseId } = pressed;
    const ofPressed = (line: OrderItem) => line.productId === productId && line.warehouseId === warehouseId;
    // A press covers the product's lines in this one warehouse, so they are gathered the way a
    // header shows them.
    const sourceItems = items.filter(ofPressed);
    await flow.openProductSelectionWithOrderItems(productHeaderPressPayload({ sourceItems, productNo }));
    // Sold out while the press waited for the last answers, it has left the order: no sheet opens to enter anything in.
    if (!see().productSelectionVisible) expect(order.draft.items.filter(ofPressed)).toEqual([]);
  }
  // Where the press opened no sheet, or nothing was pressed, the session goes on with a plain
  // product selection.
  const isFromLines = see().productSelectionVisible;
  if (!isFromLines) flow.openProductSelection();

  let isOpening = true;
  // Counts down to 0, so there is at least one round. After a press the last round chooses no
  // product and goes on with what the cart has open.
  for (let choice = random.integer(0, 3); choice >= 0; choice -= 1) {
    // A product that can't be read stays out of the cart, and may be tried again.
    if (!isFromLines || choice > 0) await choose(random.pick(products)).catch(() => {});
    // Read once, after the first choice: later the draft may already hold lines that were
    // committed from the cart, and these would be counted as lines from before.
    if (isOpening) items = othersAtOpening(entry, items);
    isOpening = false;
    for (let step = random.integer(0, 8); step > 0; step -= 1) {
      enterSomething(cart(), random);
      if (random.chance(0.3)) await pause(random.integer(0, 10));
      if (random.chance(0.2)) hide();
      if (random.chance(0.1)) {
        cart().selectWarehouse(random.pick(['1', '2', '3']));
        // Puts a half-finished cart into the order, which must not show in the result once the
        // sheet has closed.
        flow.commitProductCartToDraft();
      }
      // The stock changes on the server alone, so the cart may go on with numbers that later
      // answers contradict.
      if (random.chance(0.1)) setStock(company.server, random.pick(products), random.integer(0, 40), {});
    }
  }
  // Closing is asked for again until it succeeds. Only then is the cart read, as answers still
  // under way may change it.
  while (!flow.closeProductSelection()) await pause(20);
  return withCart(items, cart());
}

async function useScanner(entry: Entry, random: Random): Promise<Quantities> {
  const { flow, cart, order, page, see } = entry;
  const before = order.draft.items;
  flow.openBarcodeScanner();
  while (see().barcodeScannerPreparing) await pause(1);
  const items = othersAtOpening(entry, before);
  for (let scan = random.integer(0, 6); scan > 0; scan -= 1) {
    const options = { quantity: 1, barcodeTarget: 'single', incrementExistingSku: true } as const;
    const price = { confirmedPrice: 12, skipNetworkRefresh: true };
    // Waits for each scan; one that fails leaves the session running, and what the cart shows
    // afterwards still counts.
    await cart()
      .addProductById(random.pick(products), undefined, { ...options, ...price })
      .catch(() => {});
    if (random.chance(0.5)) enterSomething(cart(), random);
    if (random.chance(0.2)) entry.hide();
  }
  for (;;) {
    flow.closeBarcodeScanner();
    if (!see().barcodeScannerVisible) break;
    await pause(20);
  }
  // Scans for a stock-in order replace just the lines of the same goods. If the order has 4 in
  // size 1 and 3 in size 2, and the cart shows 5 in size 1, the 3 stay; for the other types they
  // would go.
  const isAddition = page.config.orderType === 'stock-in-order';
  return isAddition ? { ...quantitiesOf(items), ...shownBy(cart()) } : withCart(items, cart());
}

/** Products that the cart has give way to what it shows of them. */
function withCart(items: readonly OrderItem[], cart: OrderProductCart): Quantities {
  // Goes by product and not by line: a product that the cart has at zero throughout leaves the
  // expected order, in all its warehouses.
  const entered = new Set(cart.selectedProducts.map(({ product }) => product.id));
  const others = items.filter(({ productId = '' }) => !entered.has(productId));
  return { ...quantitiesOf(others), ...shownBy(cart) };
}

/** As the server sends them back. */
function saved(items: readonly OrderItem[]): OrderItem[] {
  return items.map((line, at) => {
    const id = String(700 + at);
    return { ...line, id, lineKey: id, serverLineId: id, originalQuantity: line.quantity };
  });
}

// The two remainders run independently, so the first twelve seeds already pair each type of order
// with both settings. Seed 0 is a sales order with '0', seed 3 a stock-in order with '0'.
test.each(
  Array.from({ length: 16 }, (_, seed) => ({
    seed,
    orderType:
      (['sales-order', 'pre-order', 'return-order', 'stock-in-order'] as const)[seed % 4] ?? 'sales-order',
    multi_storage: seed % 3 === 0 ? '0' : '1',
  })),
)('$orderType $seed holds what the cart showed', async ({ seed, orderType, multi_storage }) => {
  const random = createRandom(seed + 1);
  unsteadyNetwork(random);
  const configuration = { multi_storage };
  const created = await openProductEntry(company, { orderType, configuration });
  for (const mode of ['create', 'edit'] as const) {
    // The edit round starts from what the create round left, given both as the current and as the
    // original lines.
    const items = saved(created.order.draft.items);
    const entry =
      mode === 'create'
        ? created
        : await openProductEntry(company, { orderType, mode, configuration, items, originalItems: items });
    const { flow, order, cart, executeSql } = entry;
    const ofOrder = () => quantitiesOf(order.draft.items);
    for (let session = 0; session < 5; session += 1) {
      const isPhoneBusy = random.chance(0.2);
      if (isPhoneBusy) executeSql.mockRejectedValueOnce(new Error('busy'));
      // A failing database call is prepared for sheet sessions only, so the scanner is left out
      // when the phone is busy.
      const expected = await (random.chance(0.3) && !isPhoneBusy ? useScanner : useSheet)(entry, random);
      // However the user goes on, resting, scanning again or leaving, the order must hold the
      // same.
      random.pick([entry.rest, flow.openBarcodeScanner, entry.leave])();
      expect(ofOrder()).toEqual(expected);
      flow.closeBarcodeScanner();

      // The user goes on in the order's page, while answers come that nobody waits for any more.
      const [changed, ...others] = order.draft.items;
      // An answer that wrote the cart's quantities back would overwrite the 77 and be noticed
      // below.
      if (changed) order.draft = { ...order.draft, items: [{ ...changed, quantity: 77 }, ...others] };
      const before = ofOrder();
      await pause(random.integer(0, 30));
      const shown = shownBy(cart());
      for (const [name, quantity] of Object.entries(before)) {
        // A line that has gone counts as 0, which is allowed just for a pre-order whose cart shows
        // 0 as well.
        const left = ofOrder()[name] ?? 0;
        // Only pre-orders give way to stock that was sold elsewhere.
        if (left !== quantity) expect([orderType, left]).toEqual(['pre-order', shown[name] ?? 0]);
      }
    }
    entry.leave();
  }
});

/*
 * Tests how commitCart merges the cart into an order, with lines written as short texts. orderLine
 * turns a text into an order line, cartLine turns that into a line of the cart, and commitOf
 * builds the whole commit from lists of them. Two tables check where lines go and which fields
 * they keep, and one test checks the fields that only the order knows. The last test writes random
 * carts again and again, feeding each result into the next commit, because lines may get lost or
 * doubled only on a later write.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { CartLine } from '#/order/lines/orderItemConversions';
import { createRandom } from '#standin/company/random';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { type CartCommit, commitCart } from './cartCommit';

beforeEach(() => setTestConfig());

/** "A-red 5": five of product A in red; "@2" stands for a warehouse. The name is the line's key too. */
function orderLine(text: string): OrderItem {
  const [name = '', quantity] = text.split(' ');
  // The pattern has no end anchor, so what follows colour and warehouse is part of the name only:
  // 'A-red@1-10' is product A in red at warehouse 1, and the 10 doesn't set the price, which is 10
  // for every line.
  const [, product, colorName, warehouseId = ''] = /^(\w+)-(\w+)(?:@(\d))?/.exec(name) ?? [];
  return {
    id: name,
    lineKey: name,
    productId: product,
    productNo: `no-${product}`,
    colorId: colorName,
    colorName,
    sizeId: '0',
    warehouseId,
    price: 10,
    priceText: '',
    discount: 0,
    quantity: Number(quantity),
    amount: 10 * Number(quantity),
  };
}

/**
 * The id and the price text are dropped, so the lineKey is what ties a line of the cart to one of
 * the order.
 */
const cartLine = ({ id: _id, priceText: _text, lineKey = '', ...line }: OrderItem): CartLine => ({
  ...line,
  lineKey,
});

const shown = (items: readonly OrderItem[] = []) => items.map(({ id, quantity }) => `${id} ${quantity}`);

/**
 * The cart and the draft are left out of the inherited fields because they are given here in a
 * shorter form.
 */
interface Given extends Partial<Omit<CartCommit, 'cart' | 'draft'>> {
  order: string[];
  /** Names of the order's lines that came into the cart. */
  held: string[];
  /**
   * What is held but not listed here was taken to 0.
   */
  cart: string[];
  draft?: Partial<OrderDraft>;
  warehouses?: boolean;
}

/**
 * Because given is spread after the defaults, an explicit entry of undefined replaces
 * 'product-list'; the rows for a closed cart depend on that. The items come after the draft's
 * changes, so a row can't replace them there. The held lines in orderLines are the same objects as
 * in the draft.
 */
function commitOf({ order, held, cart, warehouses = false, draft, ...given }: Given): CartCommit {
  const items = order.map(orderLine);
  return {
    orderType: 'sales-order',
    mode: 'create',
    originalItems: [],
    entry: 'product-list',
    ...given,
    draft: { ...createBasicOrderDraft(), ...draft, items },
    cart: {
      selectedLines: cart.map(text => cartLine(orderLine(text))),
      orderLines: Object.fromEntries(
        items.filter(({ id }) => held.includes(id)).map(line => [line.id, line]),
      ),
      multiWarehouseEnabled: warehouses,
      selectedWarehouseId: '1',
      allowNegativeQuantity: false,
    },
  };
}

// Each row has a name, the commit and the order's lines afterwards, where undefined means that
// nothing is written. In the stock-in scan, A-red is held but gone from the cart and stays at 1,
// B-red goes from 2 to 5 in its place, and D-red, which replaces no line, goes to the end. With
// the entry ended, A-red is cut from 5 to 3, while C-red is dropped because it has no line in the
// order to take the place of. The changed price shows as another key, -12 for -10, so that line is
// paired by its specification and keeps its old name.
test.each<[string, Given, string[] | undefined]>([
  [
    'a product that was chosen has its new lines where it stood',
    { order: ['A-red 1', 'B-red 2', 'C-red 3'], held: ['B-red'], cart: ['B-blue 4', 'B-red 5'] },
    ['A-red 1', 'B-blue 4', 'B-red 5', 'C-red 3'],
  ],
  [
    'what was taken to 0 leaves the order',
    { order: ['A-red 1', 'B-red 2'], held: ['B-red'], cart: [] },
    ['A-red 1'],
  ],
  [
    'a cart that was never filled takes nothing away',
    { entry: 'barcode-scanner', order: ['A-red 1', 'B-red 2'], held: [], cart: [] },
    undefined,
  ],
  [
    'after a failed restore a scan adds, and the order keeps what it has',
    { entry: 'barcode-scanner', order: ['A-red 1', 'B-red 2'], held: [], cart: ['C-red 3'] },
    ['A-red 1', 'B-red 2', 'C-red 3'],
  ],
  [
    'lines of other warehouses stay with a product that was opened from the order',
    {
      entry: 'product-block',
      warehouses: true,
      order: ['A-red@1 1', 'B-red@1 2', 'A-red@2 3'],
      held: ['A-red@1', 'A-red@2'],
      cart: ['A-red@1 9', 'A-red@2 3'],
    },
    ['A-red@1 9', 'B-red@1 2', 'A-red@2 3'],
  ],
  [
    'a pre-order with several warehouses gets the quantities of each',
    {
      orderType: 'pre-order',
      entry: 'product-block',
      warehouses: true,
      order: ['A-red@1 1', 'B-red@1 2'],
      held: ['A-red@1'],
      cart: ['A-red@1 1', 'A-red@2 4'],
    },
    ['A-red@1 1', 'B-red@1 2', 'A-red@2 4'],
  ],
  [
    'a line stays where and what it is when its price, and with it its name in the cart, has changed',
    {
      orderType: 'pre-order',
      warehouses: true,
      order: ['A-red@1-10 1', 'B-red@1 2'],
      held: ['A-red@1-10'],
      cart: ['A-red@1-12 1'],
    },
    ['A-red@1-10 1', 'B-red@1 2'],
  ],
  [
    'a pre-order has the product that was opened last at its end',
    {
      orderType: 'pre-order',
      entry: 'product-block',
      order: ['A-red 1', 'B-red 2'],
      held: ['A-red'],
      cart: ['A-red 7'],
    },
    ['B-red 2', 'A-red 7'],
  ],
  [
    'a stock-in scan keeps what was taken to 0 in its cart',
    {
      orderType: 'stock-in-order',
      entry: 'barcode-scanner',
      order: ['A-red 1', 'B-red 2', 'C-red 3'],
      held: ['A-red', 'B-red', 'C-red'],
      cart: ['D-red 1', 'B-red 5', 'C-red 3'],
    },
    ['A-red 1', 'B-red 5', 'C-red 3', 'D-red 1'],
  ],
  [
    'a purchase has the chosen products together where the first of them stood',
    {
      orderType: 'stock-in-order',
      order: ['A-red 1', 'B-red 2', 'A-blue 3'],
      held: ['A-red', 'A-blue'],
      cart: ['A-blue 4', 'A-green 5'],
    },
    ['A-blue 4', 'A-green 5', 'B-red 2'],
  ],
  [
    'once nothing is entered any more, only cuts reach the order',
    {
      orderType: 'pre-order',
      entry: undefined,
      order: ['A-red 5', 'B-red 2'],
      held: ['A-red', 'B-red'],
      cart: ['A-red 3', 'B-red 2', 'C-red 1'],
    },
    ['A-red 3', 'B-red 2'],
  ],
  [
    'and none where nothing was cut',
    {
      orderType: 'pre-order',
      entry: undefined,
      order: ['A-red 5', 'B-red 2'],
      held: ['A-red'],
      cart: ['A-red 5'],
    },
    undefined,
  ],
])('%s', (_name, given, expected) => {
  const committed = commitCart(commitOf(given));
  // The undefined is passed on by hand, since shown would turn it into an empty list, and an
  // emptied order is a different result from no write.
  expect(committed && shown(committed.items)).toEqual(expected);
});

test('a line keeps what the cart knows nothing of, and a new one invents none of it', () => {
  // The cart's lines below are built from text and have none of these fields, so a committed line
  // can get them only from the order's line that it replaces.
  const kept = {
    epcTags: ['E1'],
    fundState: '1',
    orderProductId: '7',
    orderProductNo: 'S-7',
    orderColorId: '8',
    orderColorName: 'rouge',
    orderSizeId: '9',
    orderSizeName: 'grand',
    upstreamOrderImageUrl: 'x.jpg',
    isReturn: true,
  };
  const given = commitOf({ order: ['A-red 1'], held: ['A-red'], cart: ['A-red 2', 'A-blue 1'] });
  // The new line objects go into both the draft and orderLines, so that the cart holds the same
  // lines as the order.
  const items = given.draft.items.map(line => ({ ...line, ...kept }));
  const [red, blue] =
    commitCart({
      ...given,
      draft: { ...given.draft, items },
      cart: { ...given.cart, orderLines: Object.fromEntries(items.map(line => [line.id, line])) },
    })?.items ?? [];
  expect(red).toMatchObject({ quantity: 2, ...kept });
  // The names of the fields are compared, not their values, so even a field set to undefined on
  // the new line would fail.
  expect(Object.keys(blue ?? {}).filter(field => field in kept)).toEqual([]);
});

const source = { warehouseId: '4', warehouseName: 'Milano' };
const dollars = { currencyId: '3', currencyName: 'USD', currencySymbol: '$' };

// The first object changes the commit, the second adds fields to the order's line before it is
// committed, and the third has the fields expected on the result. In the edited sale the warehouse
// stands only in originalItems, so it can come from nowhere else.
test.each<[string, Partial<Given>, Partial<OrderItem>, Partial<OrderItem>]>([
  [
    'a copied sale goes out of the warehouses that its lines came from',
    {
      draft: {
        document: {
          kind: 'sales-order',
          meta: {},
          modules: {},
          extensions: { 'sales.sourceWarehouseAssigned': true },
        },
      },
    },
    source,
    source,
  ],
  [
    'an edited sale goes out of the warehouses that it was saved with',
    { mode: 'edit', originalItems: [{ ...orderLine('A-red 1'), ...source, serverLineId: '70' }] },
    { serverLineId: '70' },
    source,
  ],
  [
    "a purchase takes a currency whole: the order's symbol doesn't stand by the name of another",
    { orderType: 'stock-in-order', draft: { currencyId: '2', currencyName: 'EUR', currencySymbol: '€' } },
    { currencyId: '3', currencyName: 'USD' },
    { currencyId: '3', currencyName: 'USD', currencySymbol: undefined },
  ],
  ["a sale has the order's currency", { draft: dollars }, {}, dollars],
  [
    'a purchased line keeps its supplier',
    { orderType: 'stock-in-order', supplier: { supplierId: '1', supplierName: 'Tex' } },
    { supplierId: '1', supplierName: 'Tex Ltd.' },
    { supplierId: '1', supplierName: 'Tex Ltd.' },
  ],
])('%s', (_name, changes, held, expected) => {
  // Nothing is held at first because orderLines is built by hand below, from the line with its
  // added fields.
  const given = commitOf({ order: ['A-red 1'], held: [], cart: ['A-red 2'], ...changes });
  const [line] = given.draft.items.map(item => ({ ...item, ...held }));
  if (!line) throw new Error();
  const { serverLineId, currencyId, currencyName } = line;
  // A line with a server id is known to the cart by that id, so '70' has to be both the lineKey of
  // the selected line and the key in orderLines. The other line keeps its name for both.
  const [committed] =
    commitCart({
      ...given,
      draft: { ...given.draft, items: [line] },
      cart: {
        ...given.cart,
        selectedLines: given.cart.selectedLines.map(row => ({
          ...row,
          ...(serverLineId && { lineKey: serverLineId, serverLineId }),
          currencyId,
          currencyName,
        })),
        orderLines: { [serverLineId ?? line.id]: line },
      },
    })?.items ?? [];
  // Laying the expected fields over the line must change nothing. Since toEqual treats undefined
  // like a missing field, the expected currencySymbol of undefined holds whether the line lacks a
  // symbol or has it as undefined.
  expect({ ...committed, ...expected }).toEqual(committed);
});

test('however often the cart is written, the order has each of its lines once', () => {
  const random = createRandom(5);
  for (let round = 0; round < 400; round += 1) {
    const orderType = random.pick(['sales-order', 'pre-order', 'return-order', 'stock-in-order'] as const);
    // Of what was entered anew the name holds the price, so a line that the cart doesn't know may have it too.
    const names = ['A-red-10', 'A-blue-10', 'B-red-10', 'B-blue-10', 'C-red-10'];
    // The range starts at 1 because commitCart leaves negative lines of the order alone when
    // negative quantities aren't allowed.
    const quantityOf = () => random.integer(1, 9);
    const order = random.sample(names, random.integer(0, 5)).map(name => `${name} ${quantityOf()}`);
    // About six in ten of the order's lines are known to the cart; the rest are those that it must
    // not touch.
    const held = order.map(text => text.split(' ')[0] ?? '').filter(() => random.chance(0.6));
    let commit = commitOf({
      orderType,
      mode: random.pick(['create', 'edit']),
      entry: random.pick(['product-list', 'product-block', 'barcode-scanner']),
      order,
      held,
      cart: [],
      warehouses: random.chance(0.5),
    });
    // Taken once, before the first write, so these lines must come through all four writes with
    // name and quantity unchanged.
    const others = shown(commit.draft.items.filter(({ id }) => !held.includes(id)));
    // Here a line that has left the cart stays in the order, so the order may hold more than the
    // cart does.
    const keepsEmptied = orderType === 'stock-in-order' && commit.entry === 'barcode-scanner';

    for (let write = 0; write < 4; write += 1) {
      // Each write replaces the whole selection, so lines come, go and return between writes.
      const selectedLines = random.sample(names, random.integer(0, 4)).map(name => {
        const line = cartLine(orderLine(`${name} ${quantityOf()}`));
        const price = random.integer(8, 11);
        // A held line keeps its key when its price changes. Others are named by price: 'A-red-10'
        // at 9 becomes 'A-red-9', but at 10 it keeps a name that an order line unknown to the cart
        // may have too, and is then committed as 'A-red-10-2'.
        return held.includes(name)
          ? { ...line, price }
          : { ...line, price, lineKey: name.replace('10', String(price)) };
      });
      commit = { ...commit, cart: { ...commit.cart, selectedLines } };
      const committed = commitCart(commit);
      // With nothing to write, the order as it stands has to pass the same checks.
      const { items } = committed ?? commit.draft;
      // Names are left out because a commit may change them, and sorting leaves out the places.
      const quantities = (lines: readonly { productId?: string; colorId?: string; quantity: number }[]) =>
        lines.map(line => `${line.productId}-${line.colorId} ${line.quantity}`).sort();
      // Whatever isn't one of the untouched lines must have come from the cart.
      const ofCart = items.filter(line => !others.includes(`${line.id} ${line.quantity}`));
      const expected = quantities(selectedLines);
      if (keepsEmptied) expect(quantities(ofCart)).toEqual(expect.arrayContaining(expected));
      else expect(quantities(ofCart)).toEqual(expected);
      expect(shown(items)).toEqual(expect.arrayContaining(others));
      // The checks with arrayContaining would accept a line that is there twice; this one doesn't.
      expect(new Set(items.map(({ id }) => id)).size).toBe(items.length);
      // Items and orderLines have to move on together. With the old orderLines, the next commit
      // wouldn't know the lines just added as the cart's own and would add them a second time.
      commit = {
        ...commit,
        draft: { ...commit.draft, items },
        cart: { ...commit.cart, orderLines: committed?.orderLines ?? commit.cart.orderLines },
      };
    }
  }
});

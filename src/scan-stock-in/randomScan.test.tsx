/*
 * Plays a user who maps a supplier's order at random and books it over a bad connection, then
 * compares what the screens showed with what the server stored. Screens, lists and the stored
 * document are all reduced to the same Goods record, so that any two can be compared key by key.
 * The helpers in the test keep a model of the user's words in said and chosen, and each step
 * updates it before comparing. Differences gather in faults and are asserted at the end. The
 * random generators are seeded, so a run's choices can be repeated.
 */
import { measureParentSize } from '@shopify/flash-list/dist/recyclerview/utils/measureLayout';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Keyboard, View } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import { AssociationList } from '#/import-association/AssociationList';
import { AssociationProductCard } from '#/import-association/AssociationProductCard';
import type { AssociationListItem } from '#/import-association/associationListItems';
import { httpClient } from '#/network/HttpClient';
import { createRandom } from '#standin/company/random';
import { codeOfOrder, supplierOrders } from '#standin/company/supplierOrders';
import { playBadConnection } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import type { Fields } from '#standin/server/requestBody';
import { rowsOf } from '#standin/server/saleOrderStock';
import { accessoryStore } from '#standin/server/scannedStockIn';
import { stockInStore } from '#standin/server/stockInActions';
import { GoodsList } from './new-instock/GoodsList';
import type { InstockDetailRow } from './new-instock/instockDraft';
import type { InstockSkuGroup } from './new-instock/instockGroups';

// Most of the app is read in during the first one, which takes a busy machine half a minute.
jest.setTimeout(120_000);

const company = withSampleCompany({
  instock_logistics_funds: '0',
  instock: { instock_logistics_funds: '0' },
});
/** Lists float only beside a field that has a place. */
const places = View.prototype as never as {
  measure: (tell: (...frame: number[]) => void) => void;
};
beforeEach(async () => {
  // Opens the database, which takes real time.
  await company.host.sql('SELECT 1');
  // By itself the clock runs on for the bad connection.
  jest.useFakeTimers({ advanceTimers: true, doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  // High enough for all rows.
  jest.mocked(measureParentSize).mockReturnValue({ width: 360, height: 9000 });
  // In order: x, y, width, height, and the position on the page.
  jest.spyOn(places, 'measure').mockImplementation(tell => tell(0, 0, 300, 36, 10, 100));
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const STEP = 50;
/** The server answers in between. */
const wait = (time: number) =>
  act(async () => {
    for (let left = time; left > 0; left -= STEP) {
      await jest.advanceTimersByTimeAsync(STEP);
      // setImmediate is left real above, so each step of fake time gives real input and output one
      // turn. wait(600) makes twelve such turns.
      await new Promise(resolve => setImmediate(resolve));
    }
  });

type Element = ReactTestInstance;
/**
 * Screens further down the stack stay mounted but hidden, and queries would skip them by default.
 */
const hidden = { includeHiddenElements: true };
const textIn = (part: Element | string): string =>
  typeof part === 'string' ? part : part.children.map(textIn).join('');

/**
 * What the supplier's goods are here, as a screen or the server has it: under "S1" the item, under "S1 C1" and "S1 Z1"
 * its colours and sizes, under "S1 price Retail" and so on what it costs.
 */
type Goods = Record<string, string>;
/**
 * Brings prices to one spelling: "12.50" becomes "12.5", while an empty or unreadable one becomes
 * "0".
 */
const plainPrice = (price: unknown) => String(Number(price) || 0);
const isPrice = (key: string) => key.includes(' price ');
/** What is called as the supplier calls it is listed without a name of its own. */
const toldName = (key: string, name: string) => (key.split(' ').at(-1) === name ? '' : name);

/** The fields of a list or a sheet, by what they are about. */
function fieldsIn(cards: Element | null | undefined): Map<string, Element> {
  const lines = cards?.findAll(({ props }) => props.item?.row && props.card) ?? [];
  return new Map(
    lines.flatMap(line => {
      // Only host elements have a string as type. The first with a value is taken, since the
      // components around it can carry the same props.
      const field = line.findAll(
        ({ type, props }) =>
          typeof type === 'string' && (props.accessibilityValue?.text ?? props.value) != null,
      )[0];
      return field ? [[keyOf(line.props.item), field]] : [];
    }),
  );
}

function keyOf(item: AssociationListItem): string {
  const { supplierProductNo } = item.row.upstream;
  if (item.type === 'color') return `${supplierProductNo} ${item.sku.colorName}`;
  if (item.type === 'size') return `${supplierProductNo} ${item.sku.sizeName}`;
  // The label ends up in the key, so it must match what storedGoods builds from the server's
  // client types, with "Purchase" for the purchase price.
  return item.type === 'price' ? `${supplierProductNo} price ${item.priceField.label}` : supplierProductNo;
}

function valuesOf(fields: Map<string, Element>): Goods {
  const shown = [...fields].map(([key, { props }]) => {
    const value: string = props.accessibilityValue?.text ?? props.value;
    return [key, isPrice(key) ? plainPrice(value) : toldName(key, value)];
  });
  return Object.fromEntries(shown);
}

/** As the new stock-in lists them. */
function listedGoods(): Goods {
  const goods: Goods = {};
  const list = screen.UNSAFE_getByType(GoodsList);
  const textsOf = (part: Element) => part.findAll(({ type }) => (type as unknown) === 'Text').map(textIn);
  for (const heading of list.findAll(({ props }) => props.product && props.onEdit !== undefined)) {
    const { supplierProductNo }: InstockDetailRow = heading.props.product;
    const [name = '', ...others] = textsOf(heading);
    goods[supplierProductNo] = localName(name);
    // A text such as "Retail(12.50)" becomes the entry "S1 price Retail" with "12.5".
    for (const [, label, price] of others.join(' ').matchAll(/(\w[\w ]*)\(([\d.]+)\)/g)) {
      goods[`${supplierProductNo} price ${label}`] = plainPrice(price);
    }
  }
  for (const part of list.findAll(({ props }) => props.group && props.display)) {
    const { lines }: InstockSkuGroup = part.props.group;
    for (const text of textsOf(part)) {
      const [name] = text.split(' → ');
      // Groups carry only the order's product id, so the key relies on the supplier calling
      // product 1 "S1".
      const key = `S${lines[0]?.orderProductId} ${name}`;
      // Other texts of the group, such as amounts, don't begin like a colour or size. The first
      // local name found for a key is kept, and a later text without one can't erase it.
      if (/^[CZ]\d/.test(text)) goods[key] ||= localName(text);
    }
  }
  return goods;
}
/**
 * "C1 → Red" gives "Red"; a text without an arrow gives an empty name.
 */
const localName = (text: string) => text.split(' → ')[1] ?? '';

/** By the ids that went with the names. */
function storedGoods({ detail }: Fields): Goods {
  const goods: Goods = {};
  // Looks the name up by the stored id instead of trusting the name sent along, so an id that
  // belongs to another item shows up as a difference.
  const nameOf = (table: string, column: string, id: unknown) =>
    company.server.rows(`SELECT ${column} AS name FROM ${table} WHERE id = :id`, { id: String(id) })[0]?.name;
  const tell = (key: string, name: unknown, isSent: unknown) => {
    goods[key] = isSent ? toldName(key, String(name)) : '';
  };
  const types = company.server.rows('SELECT id, client_type_name AS name FROM client_type');
  for (const line of rowsOf(detail)) {
    const product = `S${line.order_product_id}`;
    if ('accessory_id' in line) {
      tell(product, nameOf('accessory', 'accessory_name', line.accessory_id), line.accessory_name);
    } else tell(product, nameOf('product', 'product_no', line.product_id), line.product_no);
    for (const part of ['color', 'size']) {
      const key = `${product} ${line[`order_${part}_name`]}`;
      const name = nameOf(part, `${part}_name`, line[`${part}_id`]);
      // A line without a colour or size leaves the key ending in a space, and there is nothing to
      // compare.
      if (!key.endsWith(' ')) tell(key, name, line[`${part}_name`]);
    }
    for (const { type, client_type, price } of rowsOf(line.price_list)) {
      // Type 1 is the purchase price; the others take their label from the client type.
      const label = type === 1 ? 'Purchase' : types.find(({ id }) => String(id) === client_type)?.name;
      goods[`${product} price ${label}`] = plainPrice(price);
    }
  }
  return goods;
}

test.each([
  ['Products, partly linked', 301],
  ['Products, none linked', 302],
  ['Accessories, partly linked', 403],
])('%s: they are booked once, as the screen showed them', async (title, run) => {
  // SEED shifts all choices: without it the first case uses 301, with SEED=2 it uses 2301.
  const seed = run + 1000 * Number(process.env.SEED ?? 0);
  const random = createRandom(seed);
  // Numbers of their own: how fast the machine is doesn't change what the user does.
  const [connection, disk] = [playBadConnection(createRandom(seed + 100)), createRandom(seed + 200)];
  const { host, server } = company;
  const order = supplierOrders.find(known => known.title === title);
  if (!order) throw new Error(`No order ${title}`);
  const isAccessory = order.kind === 'accessory';
  host.answer('AppDataRepository', 'executeSql', async sql => {
    // The local database answers late and out of step, so that answers can arrive after the user
    // has moved on.
    await new Promise(resolve => setTimeout(resolve, disk.integer(0, 150)));
    // Reading prices fails now and then; the goods must still match in the end.
    if (/product_price_extend/.test(String(sql)) && disk.chance(0.3)) throw new Error('Locked');
    return { success: true, rows: await host.sql(String(sql)) };
  });
  // isOpened searches these calls later, so those of an earlier case must be gone.
  host.calls.length = 0;
  const navigation = await openScreen(company, 'SelectSupplier', {
    scanTk: codeOfOrder(order),
    factoryClassId: isAccessory ? 3 : 1,
  });
  const top = () => navigation.getState().routes.at(-1)?.name;
  function press(name: string | RegExp) {
    // The last match belongs to the screen on top. A missing button is passed over, as a user
    // can't press it either.
    const button = screen.queryAllByRole('button', { name, ...hidden }).at(-1);
    if (button) fireEvent.press(button);
  }
  async function pressTwice(name: string | RegExp, time: number) {
    // Pressed twice without a pause, so that a double tap must not act twice.
    press(name);
    press(name);
    await wait(time);
  }

  const faults: unknown[] = [];
  function compare(when: string, shown: Goods, expected: Goods) {
    for (const [key, value] of Object.entries(expected)) {
      // Keys that are not on show are passed over, because a screen may hold only part of the
      // goods.
      if (key in shown && shown[key] !== value) faults.push({ when, key, shown: shown[key], value });
    }
  }
  /** What the user has said last, as far as nothing else may change it. */
  let said: Goods = {};
  /** The items that he has chosen, as long as he typed no price of theirs. */
  let chosen: Goods = {};
  function say(key: string, text: string) {
    const [product = ''] = key.split(' ');
    said[key] = toldName(key, text);
    // What is chosen for another product may fill it again.
    if (text === '') delete said[key];
    // A colour or size has no bearing on prices. A product or a typed price does, so the code
    // below forgets what was expected of the product's other prices.
    if (key !== product && !isPrice(key)) return;
    delete chosen[product];
    // The other prices follow.
    for (const other of Object.keys(said)) {
      // The space after the product keeps "S1" from matching "S10".
      if (isPrice(other) && other !== key && other.startsWith(`${product} `)) delete said[other];
    }
  }
  function choose(key: string, name: string) {
    say(key, name);
    // Must follow say, which deletes the product's entry from chosen.
    if (!key.includes(' ')) chosen[key] = name;
  }

  /** The sheet's, where one may be open. */
  const fields = () =>
    fieldsIn(
      top() === 'NewInstock'
        ? screen.UNSAFE_queryAllByType(AssociationProductCard)[0]?.parent
        : screen.UNSAFE_queryAllByType(AssociationList)[0],
    );
  let inUse = '';
  function leaveField() {
    // The screen, too, may have gone.
    if (inUse === '') return;
    const field = fields().get(inUse);
    // Cleared before the blur, so that a dismissal of the keyboard set off by it finds no field
    // and doesn't blur twice.
    inUse = '';
    if (field) fireEvent(field, 'blur');
  }
  jest.spyOn(Keyboard, 'dismiss').mockImplementation(() => void setTimeout(leaveField, 30));
  async function type(key: string, text: string) {
    leaveField();
    // Looked up anew for each event, since a render in between can replace the element.
    const field = () => fields().get(key) as Element;
    fireEvent.press(field());
    await wait(STEP);
    // A sale price goes with the item that had it.
    if (isPrice(key) && !fields().has(key)) return;
    fireEvent(field(), 'focus');
    fireEvent.changeText(field(), text);
    inUse = key;
    say(key, isPrice(key) ? plainPrice(text.replace(',', '.')) : text);
  }

  /** For which product the host is asked to create an item. */
  let created = '';
  async function pickOrCreate(key: string) {
    // Emptying the field brings up the options, and the wait gives the search time to fill them.
    await type(key, '');
    await wait(400);
    const isNew = !key.includes(' ') && random.chance(0.2);
    const found = isNew
      ? screen.queryAllByText('+ New product', hidden)
      : screen.queryAllByRole('menuitem', hidden);
    if (found.length === 0) return;
    // The press on the option ends the editing, so no blur may be sent to this field later.
    inUse = '';
    const option = random.pick(found);
    // The name isn't known until the host answers, so nothing is expected of the field yet.
    if (isNew) created = key;
    else choose(key, textIn(option));
    fireEvent.press(option);
  }
  async function edit() {
    const keys = [...fields().keys()];
    if (keys.length === 0) return;
    const key = random.pick(keys);
    // The comma must be read as a decimal point: "12,5" is expected as "12.5".
    if (isPrice(key)) await type(key, random.pick(['12,5', '3', '40']));
    else if (random.chance(0.3)) await type(key, `typed ${random.integer(1, 9)}`);
    else await pickOrCreate(key);
    await wait(STEP);
    compare('edited', valuesOf(fields()), said);
  }
  async function answerOfHost() {
    host.emit('NativeNotNewProduct', { productID: '10', productNo: 'N26010' });
    // The event is sent even when nobody asked for an item, and then it must change nothing that
    // was said.
    if (created) choose(created, 'N26010');
    created = '';
    await wait(400);
  }

  async function compareList() {
    const shown = listedGoods();
    compare('listed', shown, said);
    for (const [product, item] of Object.entries(chosen)) {
      // Asks the sample database directly, past the delays and failures above. The commas are
      // thousands separators: "1,200.00" has to become "1200".
      const prices = await host.sql(`SELECT t.client_type_name AS type, REPLACE(e.price, ',', '') AS price
        FROM product_price_extend e JOIN client_type t ON t.id = e.client_type JOIN product p ON p.id = e.product_id
        WHERE e.type = 2 AND p.product_no = '${item}'`);
      const own = prices.map(({ type: name, price }) => [`${product} price ${name}`, plainPrice(price)]);
      compare('priced', shown, Object.fromEntries(own));
    }
  }
  async function goOn() {
    created = '';
    // Takes all names on the screen, including those the user never touched. Prices are left to
    // compareList.
    const entered = Object.entries(valuesOf(fields())).filter(([key]) => !isPrice(key));
    await pressTwice(/^(Next|Skip)$/, 900);
    compare('gone on', listedGoods(), Object.fromEntries(entered));
    await compareList();
  }
  async function goBack() {
    created = '';
    const listed = listedGoods();
    press('Back');
    await wait(300);
    compare('gone back', valuesOf(fields()), listed);
  }
  async function correct() {
    press(`Edit ${random.pick(Object.keys(listedGoods()).filter(key => !key.includes(' ')))}`);
    await wait(300);
    // Copies, because the edits below change both records in place.
    let kept = [{ ...said }, { ...chosen }];
    await edit();
    await edit();
    if (random.chance(0.3)) {
      await pressTwice(/^(Next|Previous)$/, 700);
      // Paging keeps what was entered for the product just left, so closing the sheet now undoes
      // only the edits after it.
      kept = [{ ...said }, { ...chosen }];
      await edit();
    }
    const isConfirmed = random.chance(0.7);
    fireEvent.press(screen.getAllByText(isConfirmed ? 'Confirm' : 'Close', hidden).at(-1) as Element);
    // Put back before the comparison, so that the list is held to the state before the discarded
    // edits.
    if (!isConfirmed) [said = {}, chosen = {}] = kept;
    await wait(700);
    await compareList();
  }

  await wait(300);
  await connection.insist(async () => {
    await pressTwice('Hughes Tex 15', 600);
    return top() === 'ProductAssociation';
  });
  for (let left = 9; left > 0; left -= 1) {
    // Repeated entries weigh the choice: an edit comes up in three of five steps.
    const steps =
      top() === 'NewInstock' ? [correct, answerOfHost, goBack] : [edit, edit, edit, answerOfHost, goOn];
    await random.pick(steps)();
  }
  // Saving is possible only from the list, and the nine steps may have ended before it.
  if (top() !== 'NewInstock') await goOn();

  // Whatever else goes wrong, the answer to the stored order gets lost.
  const save = isAccessory ? '/AccessoryInstock/insert' : '/Instock/insert';
  server.behave(save, { disconnect: 'after', times: 1 });
  const sent: Goods[] = [];
  const isSaved = () => screen.queryAllByText('Saved', hidden).length > 0;
  const isOpened = () => host.calls.some(({ args }) => JSON.stringify(args).includes('detailAction'));
  await connection.insist(async attempt => {
    if (attempt > 0 && random.chance(0.3)) await correct();
    if (attempt > 0 && random.chance(0.2)) {
      await goBack();
      await edit();
      await goOn();
    }
    // Noted before each attempt, because the goods may change between attempts and any of them may
    // be the one that was stored.
    sent.push(listedGoods());
    await pressTwice('Save', 600);
    return isSaved() || isOpened();
  });
  expect(faults).toEqual([]);
  const { calls } = jest.mocked(httpClient.post).mock;
  // With it the server knows repeated requests, whichever form they came from.
  const tokens = () => calls.flatMap(([path, body]) => (path === save ? [(body as Fields).api_token] : []));
  // Repeats share one token, even after the user went back and changed the goods in between.
  expect(new Set(tokens()).size).toBe(1);

  const { ordersOf } = isAccessory ? accessoryStore : stockInStore;
  const stored = ordersOf(server).filter(({ document }) => document.sale_order_id === order.id);
  expect(stored).toHaveLength(1);
  const goods = storedGoods(stored[0]?.document ?? {});
  // With "Saved" on show the last list must be the stored one. Otherwise the order only opened,
  // and it may stem from an earlier attempt whose answer was lost.
  expect(isSaved() ? sent.slice(-1) : sent).toContainEqual(goods);

  const requests = tokens().length;
  // Once booked, neither saving again nor leaving and returning to the list may send another
  // request.
  await pressTwice('Save', 600);
  await goBack();
  await pressTwice(/^(Next|Skip)$/, 900);
  await pressTwice('Save', 600);
  expect(top()).toBe('NewInstock');
  expect(tokens()).toHaveLength(requests);
});

/*
 * Drives the yarn order's form through its store, as presses would, against a mocked server, and
 * checks what the state and the payload then hold. Typically a test creates a form, sets the
 * answer of `askServer`, chooses a product, client or factory, and compares rows, send-outs or
 * prices. The answer has to be set first, since the choice is what asks for it. One test presses
 * at random while answers arrive in mixed order; the others follow fixed sequences. Product
 * numbers run through yarn, colour and knitter ids, so a value shows which product it came from.
 */
import fc from 'fast-check';
import { DateFormat } from '#/utils/DateFormatter';
import { withAddedColumn, withAddedRow, withColumn, withoutRow, withRowQuantity } from './colorGrid';
import { hasColoredYarn } from './colorRows';
import { createYarnForm } from './createYarnForm';
import {
  openedSendOuts,
  rowsOf,
  sectionOf,
  toggleRefusal,
  typedKnitterIssue,
  withToggledProcess,
} from './processSendOuts';
import { getBasicInfoByYarnProduction } from './productionApi';
import type { ProductionSettings } from './productionSettings';
import { type OutsourcingRow, remaindersOf, typedPrice, withSendOut, withTypedQuantity } from './sendOuts';
import { hasUnsavedChanges, isLookingUp, withRecord, withSettings, type YarnForm } from './yarnForm';
import { readYarnProduction } from './yarnProduction';

jest.mock('./productionApi');
/**
 * Automatic mocking replaces what the module exports, so no request leaves the tests; this handle
 * is where they set the answers.
 */
const askServer = jest.mocked(getBasicInfoByYarnProduction);

const names: Record<number, string> = { 7: '针织', 2: '加工', 3: '染洗', 6: '洗软', 9: '拉毛', 5: '整烫' };
/**
 * The processes stand in this order and not by id. Knitting, 7, comes first, and some tests
 * address a step by its position here.
 */
const settings: ProductionSettings = {
  processes: [7, 2, 3, 6, 9, 5].map(id => ({
    id,
    name: names[id] ?? '',
    isRetrieved: true,
    isPaidByWeight: false,
    factoryClassId: '5',
  })),
  showsPrices: true,
  dateFormat: DateFormat.ISO,
  greige: { colorId: '2', colorCode: '002', colorName: 'White' },
  emptyRows: 3,
};

/**
 * Colour ids are ten times the product plus the row: product 2 has 21 to 23, product 3 has 31 to
 * 33, so no two products share a colour. Yarn ids are built alike: product 2 has three yarns, 20
 * to 22, and product 3, as 3 % 3 is 0, has just 30.
 */
const color = (id: number) => ({ color_id: id, color_no: `0${id}`, color_name: `Colour ${id}` });
/** Even products are of coloured yarn; each has one yarn more than the one before. */
const productInfo = (id: number) => ({
  status: 1,
  data: {
    cloth_fit: Array.from({ length: 1 + (id % 3) }, (_, yarn) => ({
      cloth_id: `${id}${yarn}`,
      cloth_name: `Yarn ${id}`,
      type: id % 2 === 0 ? '2' : '1',
      detail: [1, 2, 3].map(row => color(10 * id + row)),
    })),
    last_process: { 7: { factory_id: 70 + id, factory_name: `Knitter ${id}`, fdml_price: '1.20' } },
    pics: [],
  },
});

/**
 * Throws instead of returning undefined, so a wrong id fails with its number and not with a type
 * error further on.
 */
const step = (form: YarnForm, id: number) => {
  const found = form.processes.find(process => process.id === id);
  if (!found) throw new Error(`No process ${id}`);
  return found;
};
const sendOutsOf = (form: YarnForm, id: number) => step(form, id).processConfig.Outsourcin;
const activeIds = (form: YarnForm) => form.processes.filter(({ isActive }) => isActive).map(({ id }) => id);

/**
 * Types the quantities by row position once the choice has been answered, so they land in the
 * product's colour rows. The answer stays in force for later choices until a test sets another.
 */
async function chosenProduct(id: number, quantities: number[]) {
  askServer.mockResolvedValue(productInfo(id));
  const form = createYarnForm(settings);
  await form.chooseProduct({ id: String(id), value: `P${id}` });
  quantities.forEach((quantity, at) => {
    form.change(state => withRowQuantity(state, state.rows[at]?.id ?? '', String(quantity)));
  });
  return form;
}

/**
 * `at` and `value` mean nothing by themselves: a press reduces them by modulo to what exists at
 * that moment, so a sequence stays valid when fast-check shortens it.
 */
const presses = fc.array(
  fc.record({
    press: fc.constantFrom(
      'product',
      'quantity',
      'color',
      'row',
      'column',
      'delete',
      'cloth',
      'process',
      'factory',
      'sendOuts',
      'settings',
    ),
    at: fc.nat(12),
    value: fc.nat(99),
  }),
  { maxLength: 40 },
);

/** The server fails to tell of it. */
const UNREAD = 8;

test('whatever is pressed, and whenever the server answers, quantities stay with their colours', async () => {
  // The fixed seed below gives the same 100 sequences on every run, so a failure can be repeated.
  await fc.assert(
    fc.asyncProperty(fc.scheduler(), presses, async (scheduler, steps) => {
      // Answers go to the scheduler, which decides when each of them arrives. A factory's price is
      // its own id, so a price that lands at the wrong factory shows: factory 142 must cost 142.
      askServer.mockImplementation(({ by_type, product_id, factory_id }) => {
        const price = { status: 1, data: { price: factory_id, edml_price: factory_id } };
        const info = Number(product_id) === UNREAD ? { status: 0 } : productInfo(Number(product_id));
        return scheduler.schedule(Promise.resolve(by_type === 'factory' ? price : info));
      });
      const form = createYarnForm(settings);
      // What was typed last, by row id. A row whose id isn't in here must end with an empty
      // quantity.
      const typed = new Map<string, string>();
      let product: number | undefined;
      for (const { press, at, value } of steps) {
        const { rows, columns, processes } = form.getState();
        // Without rows the modulo is NaN, which finds nothing and gives an empty id; quantity and
        // colour presses are then passed over.
        const row = rows[at % rows.length]?.id ?? '';
        const process = processes[at % processes.length]?.id ?? 0;
        if (press === 'product') {
          // Gives 0 to 8, where 8 is the product the server fails on. The choice isn't awaited, so
          // that later presses meet it while it is still open.
          product = value % 9;
          void form.chooseProduct({ id: String(product), value: '' });
        } else if (press === 'quantity' && row) {
          typed.set(row, String(value));
          form.change(state => withRowQuantity(state, row, String(value)));
        } else if (press === 'color' && row) {
          // Multiples of 7 pick no colour: 14 gives an empty id, 15 gives '1'. With so few ids the
          // same colour is often picked twice.
          const colorId = String(value % 7 || '');
          form.chooseColor(row, at % columns.length, { colorId, colorCode: colorId, colorName: colorId });
        } else if (press === 'row') form.change(withAddedRow);
        else if (press === 'column') form.change(withAddedColumn);
        else if (press === 'delete') form.change(state => withoutRow(state, row));
        else if (press === 'settings') form.change(state => withSettings(state, { ...settings }));
        else if (press === 'process') {
          // Respects the form's own refusal. A toggle by force could switch dyeing on for coloured
          // yarn, which `checkGrid` forbids.
          if (!toggleRefusal(form.getState(), step(form.getState(), process)))
            form.change(state => withToggledProcess(state, process));
        } else if (press === 'cloth') {
          const key = columns[at % columns.length]?.key ?? '';
          form.change(state => withColumn(state, key, { type: String(1 + (value % 2)) }));
        } else if (press === 'factory') {
          const [sendOut] = sendOutsOf(form.getState(), 7);
          // Ids from 100 up mark knitters chosen by a press. Those that come with a product are 70
          // to 77 and cost 1.20, so the price check at the end leaves them out.
          void form.chooseFactory(7, sendOut?.key ?? '', { id: String(100 + value), value: 'Knitter' });
        } else if (press === 'sendOuts') divide(form.getState(), value);
        // On about a third of the presses one waiting answer is let in, so that answers fall
        // between presses and not just after the last. `waitOne` fails when nothing waits, hence
        // the count.
        if (value % 3 === 0 && scheduler.count() > 0) await scheduler.waitOne();
        checkGrid(form.getState());
      }
      // Lets the remaining answers arrive. Before that, an open look-up or a missing price would
      // be no mistake.
      await scheduler.waitIdle();
      const state = form.getState();
      checkGrid(state);
      // Walks over the rows that are left, so what was typed into a deleted row no longer counts.
      for (const { id, quantity } of state.rows) expect(quantity).toBe(typed.get(id) ?? '');
      // Another product's yarns would have its number.
      for (const { id } of state.columns) if (id !== '') expect(Math.floor(Number(id) / 10)).toBe(product);
      // Nothing is awaited any more, and each knitter that was chosen has its own price.
      expect(isLookingUp(state)).toBe(false);
      for (const { company, price } of sendOutsOf(state, 7))
        if (Number(company.id) >= 100) expect(price).toBe(company.id);

      // Plays one edit of the knitters' send-outs through: open them, type a share for the first
      // row, confirm. An odd share also names a factory without a call of `chooseFactory`, so the
      // confirmation itself must lead to the price that the last checks demand.
      function divide(state: YarnForm, share: number) {
        const knitting = sendOutsOf(state, 7);
        const sendOutKey = knitting[0]?.key ?? '';
        const [key = ''] = rowsOf(state).map(({ id }) => id);
        const opened = withTypedQuantity(openedSendOuts(state, knitting, sendOutKey), 0, key, String(share));
        const company = { id: String(100 + share), value: 'Knitter' };
        // Confirmed before its price has come.
        const chosen = withSendOut(opened, sendOutKey, { company, isPriceAwaited: true });
        form.confirmSendOuts(7, share % 2 === 0 ? opened : chosen);
        // With 50 in a row and 20 typed, a further send-out must hold the other 30 for nothing to
        // remain. With 80 typed the remainder is -30, which `remaindersOf` gives as nothing, too.
        const left = remaindersOf(rowsOf(state), sendOutsOf(form.getState(), 7) as OutsourcingRow[], '');
        expect(left.every(({ quantity }) => quantity === '')).toBe(true);
      }
    }),
    { seed: 25, numRuns: 100 },
  );
});

/**
 * Must hold after each press, even with answers still open: a row has one cell per column,
 * coloured yarn excludes dyeing, and no send-out refers to a row that is gone. The known ids come
 * from `rowsOf` and not from `rows`, because undyed goods are sent out under one merged key
 * instead of their rows' ids.
 */
function checkGrid(state: YarnForm) {
  const { columns, rows, processes } = state;
  expect(rows.every(({ products }) => products.length === columns.length)).toBe(true);
  if (hasColoredYarn(columns)) expect(step(state, 3).isActive).toBe(false);
  const known = new Set(rowsOf(state).map(({ id }) => id));
  for (const { processConfig } of processes)
    for (const { outingData } of processConfig.Outsourcin)
      for (const { key } of outingData) expect(known).toContain(key);
}

test('settings that arrive late, or anew, take nothing back of a stored order', async () => {
  const { processes } = settings;
  const unknown = { ...settings, processes: [] };
  // One quantity comes as text and one as a number; both must leave as text.
  const stored = readYarnProduction({
    id: 9,
    client_id: 4,
    product_id: 5,
    cloth_fit: [{ cloth_id: 1, cloth_name: 'Linen', cloth_type: 1, detail: [color(1), color(2)] }],
    quantity_fit: [{ detail: [{ quantity: '30' }, { quantity: 50 }] }],
    yarn_production_process: { 7: { price: '1.50', readonly: true }, 3: { price: '2.00' } },
  });
  const form = createYarnForm(unknown, true);
  form.change(state => withRecord(state, stored));
  // JavaScript lists integer-like keys in ascending order, so 3 stands before 7 however the record
  // was written. Without settings there is no other order to go by; once they arrive, knitting
  // moves to the front.
  expect(form.payload('2026-12-21')).toMatchObject({
    yarn_production_process: [{ process_order_type: '3' }, { process_order_type: '7' }],
  });
  form.change(state => withSettings(state, settings));
  expect(activeIds(form.getState())).toEqual([7, 3]);
  form.change(state => withToggledProcess(state, 2));
  form.change(state => withSettings(state, unknown));
  // The processes vanish and come back as fresh copies. What was switched on must therefore hang
  // on their ids, not on the objects or on the list being there all the time.
  form.change(state =>
    withSettings(state, { ...settings, processes: processes.map(process => ({ ...process })) }),
  );
  expect(activeIds(form.getState())).toEqual([7, 2, 3]);
  // Arrays in `toMatchObject` must agree in length, so a process too many fails here as well.
  // Prices lose their trailing zeros: 1.50 goes out as 1.5 and 2.00 as 2.
  expect(form.payload('2026-12-21')).toMatchObject({
    id: '9',
    quantity_fit: [{ detail: [{ quantity: '30' }, { quantity: '50' }] }],
    yarn_production_process: [
      { process_order_type: '7', price: '1.5' },
      { process_order_type: '2', price: '' },
      { process_order_type: '3', price: '2' },
    ],
  });
  const refusals = form.getState().processes.map(process => toggleRefusal(form.getState(), process)?.message);
  expect(refusals.slice(0, 3)).toEqual(['针织工序必选，不可跳过', undefined, undefined]);
});

test('an empty form takes the number of rows from late settings, one with contents keeps its rows', () => {
  const late = (edit: (form: ReturnType<typeof createYarnForm>) => void) => {
    // Begins with three empty rows and no processes; `edit` runs before the settings that ask for
    // five. One typed quantity is enough to make the form count as filled, and it keeps its three.
    const form = createYarnForm({ ...settings, processes: [] });
    edit(form);
    form.change(state => withSettings(state, { ...settings, emptyRows: 5 }));
    return form.getState().rows.length;
  };
  expect(late(() => {})).toBe(5);
  expect(late(({ change }) => change(state => withRowQuantity(state, state.rows[0]?.id ?? '', '1')))).toBe(3);
});

test('goods that become coloured, or undyed, keep the factories that came by themselves, and only those', async () => {
  const form = await chosenProduct(2, [10, 20, 30]);
  // Dyeing, 3, is missing because product 2, being even, has coloured yarn.
  expect(activeIds(form.getState())).toEqual([7, 2, 6, 5]);
  const knitter = { id: '72', value: 'Knitter 2' };
  expect(sendOutsOf(form.getState(), 7)[0]).toMatchObject({ company: knitter, price: '1.20' });

  // The next product is undyed: dyeing comes back, and all colours are knitted as one.
  askServer.mockResolvedValue(productInfo(3));
  await form.chooseProduct({ id: '3', value: 'P3' });
  expect(activeIds(form.getState())).toEqual([7, 2, 3, 6, 5]);
  // Undyed goods have a single entry for all their colours, under a fixed key. Factory 73 belongs
  // to product 3, so the knitter of product 2 hasn't stayed behind.
  const [knitting] = sendOutsOf(form.getState(), 7);
  expect(knitting).toMatchObject({ company: { id: '73' }, outingData: [{ key: 'COLORED_YARN_MERGED' }] });

  // A yarn chosen by hand is another matter.
  const key = form.getState().columns[0]?.key ?? '';
  // Changing the yarn by hand splits the merged entry into one for each of the three colours and
  // drops knitter 73, who came with the product.
  form.change(state => withColumn(state, key, { type: '2' }));
  expect(sendOutsOf(form.getState(), 7)[0]?.company.id).toBe('');
  expect(sendOutsOf(form.getState(), 7)[0]?.outingData).toHaveLength(3);
});

test('a knitter whose name was only typed keeps a new order from being stored, not an edited one', () => {
  // The calls on one form build on each other: when process 2 is tried, knitting still has factory
  // 71 and can't be the cause of an issue.
  const issueOf = (form: ReturnType<typeof createYarnForm>, processId: number, id: string, value: string) => {
    form.sendOutsOf(processId)(sendOuts => sendOuts.map(sendOut => ({ ...sendOut, company: { id, value } })));
    return typedKnitterIssue(form.getState());
  };
  const form = createYarnForm(settings);
  expect(issueOf(form, 7, '', 'Filati')).toBe('工序公司必填');
  expect(issueOf(form, 7, '', ' ')).toBeUndefined();
  expect(issueOf(form, 7, '71', 'Filati')).toBeUndefined();
  // Those of other processes aren't stored with the order.
  expect(issueOf(form, 2, '', 'Filati')).toBeUndefined();
  expect(issueOf(createYarnForm(settings, true), 7, '', 'Filati')).toBeUndefined();
});

test('a confirmed send-out leaves the rest to a further one, and its goods go to the next process', async () => {
  const form = await chosenProduct(2, [30, 50, 0]);
  const [rowA = '', rowB = ''] = form.getState().rows.map(({ id }) => id);
  const quantities = (id: number) =>
    sendOutsOf(form.getState(), id).map(({ outingData }) => outingData.map(({ quantity }) => quantity));
  // Works on the state of the moment and opens the first send-out, which the edits then reach at
  // index 0. Each confirmation thus builds on the one before.
  const confirm = (edit: (opened: OutsourcingRow[]) => OutsourcingRow[]) => {
    const knitting = sendOutsOf(form.getState(), 7);
    const opened = openedSendOuts(form.getState(), knitting, knitting[0]?.key ?? '');
    form.confirmSendOuts(7, edit(opened));
  };
  confirm(opened => withTypedQuantity(opened, 0, rowA, '20'));
  // Of row A's 30, 20 are sent out and the other 10 go to a second send-out. B's 50 stay whole in
  // the first, and the row with 0 shows as empty. Process 2 receives the goods of the first
  // send-out alone, and 6 behind it nothing yet.
  expect(quantities(7)).toEqual([
    ['20', '50', ''],
    ['10', '', ''],
  ]);
  expect(quantities(2)).toEqual([['20', '50', '']]);
  expect(quantities(6)).toEqual([['', '', '']]);

  // The last process has no entry of a row that was added, one that was switched off has only that, and still they
  // get all quantities.
  for (const id of [2, 6, 6]) form.change(state => withToggledProcess(state, id));
  // By now 2 is off and 6 has been off and on again, so 6 follows knitting directly. Row B then
  // goes, and a new last row gets a quantity of 7.
  form.change(withAddedRow);
  form.change(state => withoutRow(state, rowB));
  const added = form.getState().rows.at(-1)?.id ?? '';
  form.change(state => withRowQuantity(state, added, '7'));
  confirm(opened => withTypedQuantity(opened, 0, added, '7'));
  expect(quantities(6)).toEqual([['20', '', '7']]);
  form.change(state => withToggledProcess(state, 6));
  confirm(opened => opened);
  expect(quantities(5)).toEqual([['20', '', '7']]);
  // Knitting counts both of its send-outs, 20 + 10 + 7 = 37, while the last step gets the goods of
  // the first one, 20 + 7 = 27.
  expect(form.payload('')).toMatchObject({
    yarn_production_process: [{ quantity: '37' }, { process_order_type: '5', quantity: '27' }],
  });
});

test('an answer counts only while what it was asked for is still chosen', async () => {
  // Holds the answers back until the test gives them, in the order of the questions: 0 and 1 for
  // the factories, 2 and 3 for the clients.
  const answers: ((price: string) => void)[] = [];
  const form = await chosenProduct(1, []);
  askServer.mockImplementation(
    () =>
      new Promise(resolve => {
        answers.push(price => resolve({ status: 1, data: { price, edml_price: price, brand_name: price } }));
      }),
  );
  const key = sendOutsOf(form.getState(), 7)[0]?.key ?? '';
  const choices = [
    form.chooseFactory(7, key, { id: '1', value: 'First' }),
    form.chooseFactory(7, key, { id: '2', value: 'Second' }),
    form.chooseClient({ id: '1', value: 'First' }),
    form.chooseClient({ id: '2', value: 'Second' }),
  ];
  // Four questions were asked, yet two count as open: the second choice in a field takes the place
  // of the first.
  expect(form.getState().openLookUps).toBe(2);
  // The reversed list and the falling index give each question its own answer, latest first: Nord
  // to 3, Luna to 2, 2.20 to 1 and 1.10 to 0. The outdated answers come after the wanted ones and
  // would win if arrival alone decided.
  ['1.10', '2.20', 'Luna', 'Nord'].reverse().forEach((answer, at) => {
    answers[3 - at]?.(answer);
  });
  await Promise.all(choices);
  expect(sendOutsOf(form.getState(), 7)[0]).toMatchObject({ company: { id: '2' }, price: '2.2' });
  expect(form.getState()).toMatchObject({ header: { brand: 'Nord' }, openLookUps: 0 });
});

test("what was entered since outlasts a factory's price, and a brand goes to its own customer alone", async () => {
  const form = await chosenProduct(1, []);
  const key = sendOutsOf(form.getState(), 7)[0]?.key ?? '';
  const priceOf = () => sendOutsOf(form.getState(), 7)[0]?.price;
  const typePrice = (text: string) =>
    form.sendOutsOf(7)(sendOuts => withSendOut(sendOuts, key, typedPrice(text)));
  askServer.mockResolvedValue({ status: 1, data: { price: 3, edml_price: 3 } });

  typePrice('9.5');
  const choice = form.chooseFactory(7, key, { id: '1', value: 'First' });
  // Stored now, the order would have the former factory's price.
  expect(isLookingUp(form.getState())).toBe(true);
  // The same text typed again still counts: `typedPrice` clears `isPriceAwaited`, so the order may
  // be stored and the later answer, 3, leaves 9.5 alone.
  typePrice('9.5');
  expect(isLookingUp(form.getState())).toBe(false);
  await choice;
  expect(priceOf()).toBe('9.5');
  await form.chooseFactory(7, key, { id: '2', value: 'Second' });
  expect(priceOf()).toBe('3');

  // Goods that become coloured meanwhile go to the same factory.
  askServer.mockResolvedValue({ status: 1, data: { price: 4, edml_price: 4 } });
  // While the question is open, the send-out changes from one merged entry to single colours; the
  // answer, 4, must still find it.
  const third = form.chooseFactory(7, key, { id: '3', value: 'Third' });
  form.change(state => withColumn(state, state.columns[0]?.key ?? '', { type: '2' }));
  await third;
  expect(priceOf()).toBe('4');

  await form.chooseClient({ id: '2', value: 'Second' });
  // Customer 2 is chosen, so a brand created for customer 1 is passed over.
  form.takeNewBrand('1', 'Luna', []);
  expect(form.getState().header.brand).toBe('');
  form.takeNewBrand('2', 'Nord', []);
  expect(form.getState().header.brand).toBe('Nord');
});

test("a product of which the server tells nothing doesn't keep another's yarns, only those entered by hand", async () => {
  const form = createYarnForm(settings);
  const nameYarn = (name: string) =>
    form.change(state => withColumn(state, state.columns[0]?.key ?? '', { name }));
  const yarn = () => form.getState().columns[0]?.name;
  const choose = (id: string) => {
    askServer.mockResolvedValue(Number(id) === UNREAD ? { status: 0 } : productInfo(Number(id)));
    return form.chooseProduct({ id, value: id });
  };
  nameYarn('Wool');
  await choose('8');
  expect(yarn()).toBe('Wool');
  await choose('1');
  askServer.mockResolvedValue({ status: 0 });
  // An empty id stands for a name that matches no product. Neither it nor the way back to 1 costs
  // product 1 its yarns, even while the server tells nothing.
  for (const id of ['', '1']) await form.chooseProduct({ id, value: 'Pullover' });
  expect(yarn()).toBe('Yarn 1');
  // 8 really is another product, so Yarn 1 goes although nothing replaces it. Silk, entered
  // afterwards by hand, outlasts the same failed answer.
  await choose('8');
  expect(yarn()).toBe('');
  nameYarn('Silk');
  await choose('8');
  expect(yarn()).toBe('Silk');
});

test.each([
  ['that came with the product', productInfo(2)],
  ['that were entered by hand', { status: 1, data: {} }],
])("a slip in the product's name leaves the quantities of yarns %s", async (_, info) => {
  const form = createYarnForm(settings);
  // Sets the number of calls back to zero, on which the count further down relies.
  askServer.mockClear().mockResolvedValue(info);
  const choose = (id: string) => form.chooseProduct({ id, value: 'P' });
  const quantity = () => form.getState().rows[0]?.quantity;
  await choose('2');
  form.change(state => withRowQuantity(state, state.rows[0]?.id ?? '', '30'));
  const before = form.getState();
  // Compares the whole state afterwards and not just the quantity, since a slip may change nothing
  // at all.
  for (const id of ['', '', '2']) await choose(id);
  expect(form.getState()).toEqual(before);

  // The answer about another product is no longer wanted.
  const other = choose('4');
  await choose('');
  await other;
  await choose('2');
  expect(form.getState()).toEqual(before);
  // Chosen from the list before the field was left.
  form.typeOverProduct();
  await choose('2');
  expect(form.getState()).toEqual(before);
  // The questions were about the first 2 and about 4; the returns to 2 after a slip asked nothing.
  expect(askServer).toHaveBeenCalledTimes(2);
  // With no slip in between, choosing the same product once more starts it afresh and empties the
  // quantity.
  await choose('2');
  expect(quantity()).toBe('');
});

test("another customer's order takes their factories and prices, though the product is the same", async () => {
  const form = createYarnForm(settings);
  const knittedFor: Record<string, object> = {
    '1': { 7: { factory_id: 71, factory_name: 'First', fdml_price: '1.20' } },
    '2': { 7: { factory_id: 72, factory_name: 'Second', fdml_price: '2.50' } },
  };
  // The same product has another knitter for each customer. Customer 3 has none on record and gets
  // an empty list in place of the object.
  askServer.mockImplementation(async ({ client_id }) => {
    const { data } = productInfo(2);
    return { status: 1, data: { ...data, last_process: knittedFor[String(client_id)] ?? [] } };
  });
  const chooseClient = (id: string) => form.chooseClient({ id, value: id });
  // Typing over the product first makes the repeated choice a return to it; a bare second choice
  // would empty the quantities, as the test above shows.
  async function retypeProduct() {
    form.typeOverProduct();
    await form.chooseProduct({ id: '2', value: 'P2' });
  }
  const knitter = () => {
    const { company, price } = sendOutsOf(form.getState(), 7)[0] ?? {};
    return [company?.value, price];
  };
  const quantity = () => form.getState().rows[0]?.quantity;

  // What was entered by hand before any product came is nobody else's.
  for (const id of ['1', '3']) await chooseClient(id);
  await form.chooseFactory(7, sendOutsOf(form.getState(), 7)[0]?.key ?? '', { id: '70', value: 'Own' });
  await retypeProduct();
  expect(knitter()[0]).toBe('Own');

  await chooseClient('1');
  await retypeProduct();
  form.change(state => withRowQuantity(state, state.rows[0]?.id ?? '', '30'));
  // A slip in the customer's name, too, is nobody else.
  for (const id of ['', '1']) {
    await chooseClient(id);
    await retypeProduct();
    expect([...knitter(), quantity()]).toEqual(['First', '1.20', '30']);
  }
  await chooseClient('2');
  await retypeProduct();
  // Knitter and price change with the customer, but the 30 stays, because the product and its
  // colours are the same.
  expect([...knitter(), quantity()]).toEqual(['Second', '2.50', '30']);
  // Nobody has worked on it for them yet.
  await chooseClient('3');
  await retypeProduct();
  // No record means no knitter: Second and the 2.50 were customer 2's and mustn't pass to customer
  // 3.
  expect([...knitter(), quantity()]).toEqual(['', '', '30']);
});

test("a slip in the customer's name leaves the order's brand, and another customer has their own", async () => {
  const form = createYarnForm(settings);
  // The brand is named after the customer, so one that was looked up can be told from one that was
  // stored or typed.
  askServer.mockImplementation(async ({ client_id = '' }) => ({
    status: 1,
    data: { brand_name: `Brand ${client_id}`, brand_pics: [] },
  }));
  const choose = (id: string) => form.chooseClient({ id, value: id });
  const brand = () => form.getState().header.brand;
  const record = readYarnProduction({ client_id: 1, brand_name: 'Nord' });
  form.change(state => withRecord(state, record));
  // If the way back to customer 1 took the server's answer, the order's brand would turn from Nord
  // into Brand 1.
  for (const id of ['', '1']) await choose(id);
  expect(brand()).toBe('Nord');

  await form.chooseBrand({ id: '', value: 'Luna' });
  for (const id of ['', '1']) await choose(id);
  expect(brand()).toBe('Luna');
  // Its answer was no longer wanted.
  const second = choose('2');
  await choose('');
  await second;
  expect(brand()).toBe('Luna');
  await choose('2');
  expect(brand()).toBe('Brand 2');
  // Customer 2 has been chosen in between, so this is no slip, and neither Nord nor Luna comes
  // back.
  await choose('1');
  expect(brand()).toBe('Brand 1');
});

test('a product of which the server told nothing is asked for again, also after a slip', async () => {
  const form = await chosenProduct(1, []);
  // One-time answers are used up in order, after which product 1's applies again. If the empty id
  // asked the server, it would use up product 3's answer, and the last choice would end with Yarn
  // 1.
  askServer.mockResolvedValueOnce({ status: 0 }).mockResolvedValueOnce(productInfo(3));
  for (const id of ['3', '', '3']) await form.chooseProduct({ id, value: 'P3' });
  expect(form.getState().columns[0]?.name).toBe('Yarn 3');
});

test("a product without yarns takes the send-outs' quantities away", async () => {
  const form = await chosenProduct(1, [30]);
  const { key = '' } = sendOutsOf(form.getState(), 7)[0] ?? {};
  form.confirmSendOuts(7, openedSendOuts(form.getState(), sendOutsOf(form.getState(), 7), key));
  expect(sendOutsOf(form.getState(), 7)[0]?.outingData).toMatchObject([{ quantity: '30' }]);
  // Status 1 with empty data is a proper answer, of a product that has no yarns. The confirmed 30
  // belonged to the former product and mustn't be sent out for this one.
  askServer.mockResolvedValue({ status: 1, data: {} });
  await form.chooseProduct({ id: '99', value: 'Plain' });
  expect(sendOutsOf(form.getState(), 7)[0]?.outingData).toMatchObject([{ quantity: '' }]);
});

test('only the first process has send-outs in a new order, the others their prices', async () => {
  const sections = (form: YarnForm) => form.processes.map((_, at) => sectionOf(form, at));
  const form = createYarnForm(settings);
  // The sections follow the order of the settings, so the fifth, with nothing, is process 9.
  expect(sections(form.getState())).toEqual(['sendOuts', 'price', 'price', 'price', 'nothing', 'price']);
  expect(hasUnsavedChanges(form.getState())).toBe(false);
  form.change(state => withSettings(state, { ...settings, showsPrices: false }));
  expect(sections(form.getState()).slice(1)).toEqual(Array(5).fill('nothing'));
  // An edited order shows nothing here even for knitting, although the settings show prices.
  expect(sections(createYarnForm(settings, true).getState())).toEqual(Array(6).fill('nothing'));
});

test('a colour of the first yarn stands in one row, and an empty row waits below the last', () => {
  const form = createYarnForm(settings);
  // Picks the same colour, 4, wherever it is called, so the results differ by place alone.
  const pick = (row: number, column = 0) =>
    form.chooseColor(form.getState().rows[row]?.id ?? '', column, {
      colorId: '4',
      colorCode: '004',
      colorName: 'Red',
    });
  form.change(withAddedColumn);
  // In turn: the first row takes the colour, the second is refused it in the same column but gets
  // it in the second yarn's, and the first may take its own colour again.
  expect([pick(0), pick(1), pick(1, 1), pick(0)]).toEqual([true, false, true, true]);
  expect(form.getState().rows).toHaveLength(3);
  // The third row was the last empty one. A colour in it, even in the second column, brings a
  // fourth.
  expect(pick(2, 1)).toBe(true);
  expect(form.getState().rows).toHaveLength(4);
});

/*
 * Takes yarn production orders through entry, storage, editing, knitting, return of goods,
 * completion, sharing and deletion, with real requests to the sample company's server. `orderOf`,
 * `process` and `toFactory` put together what a form would hold, the payload builders turn it into
 * requests, and `view` reads the stored order back for comparison. The tests share one server, one
 * host and one store, so replies arranged with `behave` are limited to a single use, and a toast
 * that was raised is hidden again. The address has to be set in the store and the HTTP client
 * before the first request.
 */
import { refreshBaseURL } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import {
  buildRetrievePayload,
  buildSendOutPayload,
  type ProcessOrderAction,
  readRetrieveToEdit,
  readSendOutProposal,
  sendProcessOrderAction,
} from '../lists/processOrders';
import { lookUpFactoryPrice, lookUpProduct } from './basicInfo';
import { type ColorRow, colorRowsOf, yarnColumnsOf } from './colorRows';
import { completedProcessFlow } from './processFlow';
import {
  deleteYarnProduction,
  getYarnEdit,
  getYarnProductionDetail,
  insertYarnProduction,
  setFinishDetailState,
  shareYarnProduction,
  updateYarnProduction,
} from './productionApi';
import { newSendOut, type OutsourcingRow, remaindersOf, sendOutIssue } from './sendOuts';
import { shareOnWechat } from './shareProduction';
import { buildInsertPayload, buildUpdatePayload, type SubmittedProcess } from './yarnOrderPayload';
import { readYarnProduction, type SendOutRecord } from './yarnProduction';

const company = withSampleCompany();
/**
 * Undyed goods are knitted as one merged row, which takes its colour from here; the second test
 * expects this `colorId` back.
 */
const greige = { colorId: '2', colorCode: '002', colorName: 'White' };
const today = '2026-12-21';

beforeAll(() => {
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
  const { apiUrl } = company.server;
  useAppStore.getState().actions.updateSettings({ apiUrl, baseQuery: company.baseQuery });
  refreshBaseURL(apiUrl);
});

/** A product with its yarns and colours, ten pieces of the first, twenty of the second and so on. */
async function orderOf(productId: string, processes: (rows: ColorRow[]) => SubmittedProcess[]) {
  const product = await lookUpProduct({ client_id: '1', product_id: productId });
  const columns = yarnColumnsOf(product?.cloth_fit ?? []);
  // Send-outs refer to rows by id, and the ids are known only once the rows are built. That is why
  // `processes` is a function that receives them.
  const rows = colorRowsOf(product?.cloth_fit ?? [], at => String(10 * (at + 1)));
  return {
    header: { client: { id: '1', value: '' }, brand: 'Luna', product: { id: productId, value: '' } },
    tags: { Urgent: true, Stocking: false },
    columns,
    rows,
    processes: processes(rows),
  };
}

const process = (id: number, Outsourcin: OutsourcingRow[], isActive = true): SubmittedProcess => ({
  id,
  isActive,
  processConfig: { Outsourcin },
});
/**
 * An empty `outingData` is meaningful: it makes this the factory that knits whatever the others
 * leave.
 */
const toFactory = (id: string, outingData: OutsourcingRow['outingData'], price = '1.20') => ({
  ...newSendOut(today, outingData),
  company: { id, value: `Factory ${id}` },
  price,
});
const view = async (id: unknown) =>
  readYarnProduction((await getYarnProductionDetail({ id: String(id) })).rs);

// The quantities are handed over in reverse, because they have to find their rows by key and not
// by position. Process 3 is inactive and process 5 has nothing sent out, which covers both ways a
// process can be stored without send-outs, or not at all.
test('an order comes back from the server as it was entered, each quantity with its colour', async () => {
  // In coloured yarn, so that it is knitted colour by colour; the first send-out has no factory yet.
  const order = await orderOf('3', rows => [
    process(7, [
      newSendOut(today, remaindersOf(rows, [], '')),
      toFactory('100001', rows.map(({ id }, at) => ({ key: id, quantity: String(at + 1) })).reverse()),
    ]),
    process(3, [], false),
    process(5, [newSendOut(today, [])]),
  ]);
  const { rows, columns } = order;
  // With a single yarn the comparison of colours below would say nothing about columns getting
  // mixed up.
  expect(columns.length).toBeGreaterThan(1);
  const answer = await insertYarnProduction(buildInsertPayload(order, { greige, today }));
  const stored = await view(answer.id);

  expect(stored).toMatchObject({ client_id: '1', brand_name: 'Luna', is_urgent: true });
  expect(stored.quantity_fit.map(({ quantity }) => quantity)).toEqual(rows.map(({ quantity }) => quantity));
  expect(colorRowsOf(stored.cloth_fit).map(({ products }) => products.map(({ colorId }) => colorId))).toEqual(
    rows.map(({ products }) => products.map(({ colorId }) => colorId)),
  );
  // The inactive process 3 was filtered out of the payload, while 5 is kept although it has no
  // quantities.
  expect(Object.keys(stored.yarn_production_process).sort()).toEqual(['5', '7']);
  // The send-out without a factory was dropped, so the one entered second is the first to come
  // back.
  const [sendOut] = stored.yarn_production_process['7']?.outside ?? [];
  expect(sendOut).toMatchObject({ factory_id: '100001', edml_price: '1.20', process_order_state: 1 });
  // Row order is restored in spite of the reversed input: 1 belongs to the first row, 2 to the
  // second. Each entry bears the colour of the first yarn column.
  expect(sendOut?.quantity_fit.map(({ color_id, quantity }) => [color_id, quantity])).toEqual(
    rows.map(({ products }, at) => [products[0]?.colorId, String(at + 1)]),
  );

  const edited = readYarnProduction((await getYarnEdit({ id: stored.id })).rs);
  expect(edited.product_readonly).toBe(true);
  // Only the brand differs. The processes have no `backendData`, so their prices go out empty, and
  // the send-outs aren't part of an update at all.
  const payload = buildUpdatePayload(
    { ...order, header: { ...order.header, brand: 'Nord' } },
    { stored: edited, today },
  );
  expect(await updateYarnProduction(payload)).toMatchObject({ status: 1 });
  // The same payload goes out twice with the same `lock_version`, and the repetition has to be
  // refused.
  expect(await updateYarnProduction(payload)).toMatchObject({ status: 0 });
  expect(await view(stored.id)).toMatchObject({ brand_name: 'Nord', production_order_date: '' });
});

test('a factory without quantities knits the whole undyed order, or what others leave of it', async () => {
  // The factory has an id but a sum of 0, so `knittingSendOuts` fills in the remainders, which
  // here are the whole order.
  const whole = await orderOf('1', () => [process(7, [toFactory('100001', [])])]);
  const total = whole.rows.reduce((sum, { quantity }) => sum + Number(quantity), 0);
  const parts = async (order: typeof whole) => {
    const answer = await insertYarnProduction(buildInsertPayload(order, { greige, today }));
    const { outside = [] } = (await view(answer.id)).yarn_production_process['7'] ?? {};
    return outside.map(({ quantity_fit }) => quantity_fit);
  };
  // All rows arrive as one entry in the greige colour: with rows of 10 and 20 it would hold 30.
  expect(await parts(whole)).toEqual([[expect.objectContaining({ color_id: '2', quantity: String(total) })]]);
  const other = toFactory('100002', [{ key: 'COLORED_YARN_MERGED', quantity: '4' }]);
  const shared = { ...whole, processes: [process(7, [toFactory('100001', []), other])] };
  // The factory with 4 keeps them, and the one without quantities gets the total less 4.
  expect((await parts(shared)).map(([part]) => part?.quantity)).toEqual([String(total - 4), '4']);
  // Both have lost their quantities with another product: the order is knitted once.
  const emptied = { ...whole, processes: [process(7, [toFactory('100001', []), toFactory('100002', [])])] };
  // Only the first factory without quantities is given the remainders. The second still sums to 0
  // and is left out, otherwise the order would be knitted twice.
  expect((await parts(emptied)).map(([part]) => part?.quantity)).toEqual([String(total)]);
});

test('what the server proposes can be divided and sent out, and nothing more waits', async () => {
  // Knitting is active but has no send-outs yet, so the whole quantity is still there to be
  // proposed.
  const order = await orderOf('3', () => [process(7, [])]);
  const { id } = await insertYarnProduction(buildInsertPayload(order, { greige, today }));
  const proposal = readSendOutProposal((await sendProcessOrderAction(String(id), 'add', 7)).rs);
  const [template] = proposal.outside;
  if (!template) throw new Error('Nothing was proposed.');
  const columns = yarnColumnsOf(template.cloth_fit);
  const rows = colorRowsOf(template.cloth_fit, at => template.quantity_fit[at]?.edml_quantity ?? '');
  const first = toFactory(template.factory_id, [{ key: rows[0]?.id ?? '', quantity: '4' }]);
  // The rest is what `first` leaves: of ten pieces in the first row, six. Its company has a typed
  // name but no id, which doesn't count as a chosen factory.
  const rest = { ...toFactory('', remaindersOf(rows, [first], '0')), company: { id: '', value: 'typed' } };
  expect(sendOutIssue([first, rest])).toBe('工序公司必填');
  expect(sendOutIssue([toFactory('1', [{ key: '', quantity: 'x' }])])).toBe('外发数量必填');

  const chosen = { ...rest, company: first.company };
  const send = (sendOuts: OutsourcingRow[]) =>
    sendProcessOrderAction(String(id), 'insert', 7, {
      outside: buildSendOutPayload(sendOuts, columns, () => rows),
    });
  // Listing `first` twice asks for 4 pieces more than the order has, so the server refuses; the
  // same send-outs without the repetition fit exactly.
  expect(await send([first, first, chosen])).toMatchObject({
    status: 0,
    info: expect.stringMatching(/^Only/),
  });
  expect(await send([first, chosen])).toMatchObject({ status: 1 });
  const knitting = (await view(id)).yarn_production_process['7'];
  expect(knitting?.outside).toHaveLength(2);
  expect(knitting?.stay_outside_quantity).toBe('0');
});

test('what comes back from a factory goes on to the next process, until the order is completed', async () => {
  const order = await orderOf('3', rows => [
    process(7, [
      toFactory(
        '100001',
        rows.map(({ id, quantity }) => ({ key: id, quantity })),
      ),
    ]),
    process(5, []),
  ]);
  const { id } = await insertYarnProduction(buildInsertPayload(order, { greige, today }));
  const orderId = String(id);
  // Read afresh at each call, since every accepted retrieval changes the send-out.
  const knitting = async () => (await view(id)).yarn_production_process['7']?.outside[0] as SendOutRecord;
  const waiting = async () => (await view(id)).yarn_production_process['5']?.stay_outside_quantity;
  const sendOut = await knitting();
  const rows = colorRowsOf(sendOut.cloth_fit);
  const retrieve = (quantity: string, finishes = false) =>
    buildRetrievePayload({
      ...sendOut,
      date: '21/12/26',
      kilogram: '',
      finishes,
      clothFit: sendOut.givenClothFit,
      rows,
      quantities: [{ key: rows[0]?.id ?? '', quantity }],
    });
  const act = (action: ProcessOrderAction, fields: Record<string, unknown>) =>
    sendProcessOrderAction(orderId, action, 7, fields);

  // The first row was sent out with 10 pieces, so 11 can't come back.
  expect(await act('retrieveInsert', { retrieve: retrieve('11') })).toMatchObject({ status: 0 });
  expect(await act('retrieveInsert', { retrieve: retrieve('4') })).toMatchObject({ status: 1 });
  // The 4 pieces that came back from knitting are now what process 5 can send out.
  expect(await waiting()).toBe('4');
  const [first] = (await knitting()).retrieve;
  // The date was entered as 21/12/26 and has to be stored in the form of `today`.
  expect(first).toMatchObject({ fmd_process_order_retrieve_date: today, process_order_state: 1 });
  const ids = {
    process_order_id: sendOut.process_order_id,
    process_order_retrieve_id: first?.process_order_retrieve_id,
  };
  const edited = readRetrieveToEdit((await act('retrieveEdit', ids)).rs);
  expect(edited.quantity_fit[0]).toMatchObject({ color_id: rows[0]?.products[0]?.colorId, quantity: '4' });
  // The ids name the retrieval to be changed. Its 4 pieces are replaced by 10, not added to: 10
  // wait for process 5 afterwards, not 14.
  const update = retrieve('10', true).map(sent => ({ ...sent, ...ids }));
  expect(await act('retrieveUpdate', { retrieve: update })).toMatchObject({ status: 1 });
  expect(await knitting()).toMatchObject({ process_order_state: 3 });
  expect(await waiting()).toBe('10');

  const chips = completedProcessFlow(await setFinishDetailState({ ids: [orderId] }));
  // Completion clears what was still waiting, including the 10 pieces for process 5.
  expect(chips?.map(chip => [chip.process_order_type, chip.stay_outside_quantity])).toEqual([
    ['0', 0],
    ['7', 0],
    ['5', 0],
  ]);
  expect((await view(id)).yarn_production_state).toBe(3);
});

test('a factory that asks for no price leaves the field as it is', async () => {
  const priceOf = (factory_id: string) =>
    lookUpFactoryPrice({ client_id: '1', product_id: '1', factory_id, process_order_type: 7 });
  // `undefined` tells "no price" apart from a price, so the caller can keep what the field holds.
  expect(await priceOf('100004')).toBeUndefined();
  expect(await priceOf('100003')).toMatch(/^\d\.\d$/);
});

test('sharing ends quietly where the app is too old, as the host tells by itself', async () => {
  company.server.behave('/YarnProduction/view', { status: 997, times: 1 });
  await shareOnWechat({ isFocused: () => true }, () => shareYarnProduction({ id: 1 }));
  expect(useAppStore.getState().ui.toast).toBeUndefined();
});

test('who shares an order while the server hangs is told of the network', async () => {
  // The error is the resolved value of the request, not a rejection, so `shareOnWechat` has to
  // recognise it in the answer.
  const timeout = new Error('timeout of 50000ms exceeded') as never;
  await shareOnWechat({ isFocused: () => true }, async () => timeout);
  expect(useAppStore.getState().ui.toast?.message).toBe('网络异常,请检查网络');
  // The store outlives the test, and a toast left here would show up in later ones.
  useAppStore.getState().actions.hideToast();
});

test('who has left the page while its order was asked for is not taken to the host to share it', async () => {
  const opened = () => company.host.calls.filter(({ method }) => method === 'openUrl').length;
  // The host's list of calls may hold earlier ones, so only the difference counts.
  const before = opened();
  for (const isFocused of [false, true]) {
    await shareOnWechat({ isFocused: () => isFocused }, () => shareYarnProduction({ id: 1 }));
    expect(opened() - before).toBe(isFocused ? 1 : 0);
  }
});

test('an order that is gone counts as deleted, whoever did it', async () => {
  // The steps share order 5 and depend on their sequence: it survives the refusal, then is
  // deleted, and from then on is gone.
  const remove = async () => (await deleteYarnProduction({ id: 5 })).status;
  company.server.behave('/YarnProduction/delete', {
    status: 0,
    info: 'Goods are outside already.',
    times: 1,
  });
  expect(await remove()).toBe(0);
  // The connection breaks after the request has reached the server, so the order is deleted
  // although no answer says so.
  company.server.behave('/YarnProduction/delete', { disconnect: 'after', times: 1 });
  expect(await remove()).toBe(1);
  expect(await remove()).toBe(1);
  // A failed look decides nothing.
  company.server.behave('/YarnProduction/view', { disconnect: 'before', times: 1 });
  expect(await remove()).toBe(0);
  // Nor does a refused one while the server refuses everything.
  company.server.behave('/Ajax/getConfigToApp', { status: 0, times: 1 });
  expect(await remove()).toBe(0);
});

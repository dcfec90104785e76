/*
 * Plays the whole way from a mismatched order to the opened stock-in, with the stream, the
 * navigation and the phone's synchronisation mocked. `offer` builds a fresh `PreCreation`, hands
 * it an order and waits for the popup; the test then calls its methods and sends stream messages
 * through `mockStream`. Results are read from the state, the toast, the navigation mocks and
 * `turns`, which tells whether the scanner is still held.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { createScanTurns, type ScanTurn } from '../scanTurns';
import { createPreCreation, type MismatchedOrder } from './createPreCreation';

/**
 * Jest lifts `jest.mock` above this line and lets its factory use outer variables only if their
 * names begin with `mock`. Each subscription overwrites `path`, `send` and `fail`, so they belong
 * to the latest stream.
 */
const mockStream = { path: '', send: (_message: object) => {}, fail: () => {}, close: jest.fn() };
jest.mock('./sseClient', () => ({
  subscribeSse({ path, onMessage, onError }: { path: string; onMessage: () => void; onError: () => void }) {
    Object.assign(mockStream, { path, send: onMessage, fail: onError });
    return { close: mockStream.close };
  },
}));

const company = withSampleCompany();
callServerOf(company);
/**
 * Collects what each `offer` leaves open, so timers and turns of one test don't reach the next.
 */
const leaving: (() => void)[] = [];
beforeEach(() => {
  mockStream.path = '';
  mockStream.close.mockClear();
  useAppStore.getState().actions.hideToast();
});
afterEach(() => {
  for (const leave of leaving.splice(0)) leave();
});

const supplier = { id: '100001', comp_name: 'Conti', currency_id: '' };

/**
 * The defaults make an order with a supplier; a test overrides only the fields it is about.
 */
async function offer(order: Partial<MismatchedOrder> = {}) {
  const replace = jest.fn();
  const push = jest.fn();
  const isFocused = jest.fn(() => true);
  const syncDataWithServer = jest.fn(async () => 'sync_success' as unknown);
  const turns = createScanTurns();
  const preCreation = createPreCreation({
    navigation: { replace, push, isFocused },
    bridge: { syncDataWithServer },
  });
  const leave = preCreation.open();
  leaving.push(leave, turns.free);
  preCreation.offer({
    supplier,
    token: 'SO9006',
    receiptNo: 'XS9006',
    factoryClassId: 1,
    turn: turns.begin() as ScanTurn,
    ...order,
  });
  // Just longer than the 300 ms after which the popup shows.
  await new Promise(resolve => setTimeout(resolve, 310));
  return { ...preCreation, leave, replace, push, isFocused, syncDataWithServer, turns };
}

const toast = () => useAppStore.getState().ui.toast?.message;
/**
 * Lets the steps after the mocked synchronisation run, since nothing returns their promise to the
 * test.
 */
const settled = () => new Promise(resolve => setTimeout(resolve, 5));

test('products are created while the user watches, and the stock-in opens once the phone has them', async () => {
  const { read, start, dismissProgress, replace, syncDataWithServer, turns } = await offer();
  expect(read().isMismatchShown).toBe(true);
  // The second call finds the first still asking and returns without a request.
  await Promise.all([start(), start()]);
  // The slash in the task's id has to arrive encoded, or it would split the path.
  expect(mockStream.path).toMatch(/^\/App\/getCrossInstockPreCreateProgress\/task_id\/pre%2F\d+$/);
  expect(read()).toMatchObject({ isMismatchShown: false, isProgressShown: false });

  const refused = { product_no: 'S1', error: 'Taken' };
  // Without a total there is nothing to show yet.
  mockStream.send({ status: 1, created: 0, total: 0 });
  expect(read().isProgressShown).toBe(false);
  // Numbers sent as text count as numbers, and the entries without number and error are dropped.
  mockStream.send({ status: '1', created: '2', total: '5', failedTask: [refused, null, {}] });
  expect(read()).toMatchObject({ isProgressShown: true, created: 2, total: 5, failedTasks: [refused] });
  dismissProgress();
  // Repeats one failure and adds the same product with another error: three reports make two
  // entries.
  mockStream.send({
    status: 1,
    created: 3,
    total: 5,
    failedTask: [refused, { ...refused, error: 'Too long' }],
  });
  expect(read()).toMatchObject({ isProgressShown: false, created: 3 });
  expect(read().failedTasks).toHaveLength(2);

  // The last step brings the progress back although the user had put it away.
  mockStream.send({ status: 1, created: 4, total: 5, state: 'done' });
  expect(read()).toMatchObject({ isProgressShown: true, isSyncing: true });
  expect(mockStream.close).toHaveBeenCalled();
  await settled();
  expect(syncDataWithServer).toHaveBeenCalledTimes(1);
  expect(replace.mock.calls).toEqual([['StockInOrder', { mode: 'create', receiptNo: 'XS9006' }]]);
  // The turn is still held: on success the screen is replaced and the scanner isn't freed first.
  expect([read().isProgressShown, turns.read()]).toEqual([false, true]);
});

test('products that are there already need no waiting', async () => {
  const { start, replace, syncDataWithServer } = await offer({ token: 'SO9007', receiptNo: '' });
  await start();
  expect(syncDataWithServer).toHaveBeenCalledTimes(1);
  // An empty receipt number is left out of the parameters.
  expect(replace.mock.calls).toEqual([['StockInOrder', { mode: 'create', saleProductAlreadyExists: true }]]);
});

test('the supplier must be known where products belong to one', async () => {
  const { read, start, push, isFocused, chooseSupplier } = await offer({
    token: 'SO9008',
    supplier: undefined,
  });
  await start();
  // The empty path shows that no stream was opened.
  expect([toast(), mockStream.path]).toEqual([t('Please select supplier'), '']);
  chooseSupplier();
  // Stands for the supplier screen being in front, so the second tap must not push again.
  isFocused.mockReturnValue(false);
  chooseSupplier();
  expect(push).toHaveBeenCalledTimes(1);
  // Plays the choice on the supplier screen by calling the callback it was given.
  push.mock.calls[0]?.[1].onSelect(supplier);
  expect(read()).toMatchObject({ isMismatchShown: true, order: { supplier } });
  await start();
  expect(mockStream.path).not.toBe('');
});

test.each([
  ['a refusal', { status: 0, info: 'Too busy' }, 'Too busy'],
  ['a lost answer', new Error('Network Error'), 'instock_scan_create_product_failed'],
  ['no task', { status: 1, data: {} }, 'instock_scan_create_task_not_found'],
])('after %s the user can try again', async (_, answer, message) => {
  const { read, start, turns } = await offer();
  // The lost connection is an `Error` that the client answers with, not one that it throws. Only
  // the first request is replaced, so the second try reaches the sample server.
  const get = jest.spyOn(httpClient, 'get').mockResolvedValueOnce(answer);
  await start();
  // Nothing has started yet, so the popup stays and the turn is kept for another try.
  expect([toast(), read().isMismatchShown, turns.read()]).toEqual([t(message), true, true]);
  get.mockRestore();
  await start();
  expect(mockStream.path).not.toBe('');
});

// Once the stream runs, the first popup is gone and there is nothing to try again from, so a
// failure ends the turn.
test.each([
  ['a failed task', () => mockStream.send({ status: 0, info: 'No room' }), 'No room'],
  ['a broken stream', () => mockStream.fail(), '创建进度连接失败，请重试'],
])('%s frees the scanner', async (_, play, message) => {
  const { read, start, turns } = await offer();
  await start();
  mockStream.send({ status: 1, created: 1, total: 5 });
  play();
  expect([toast(), read().isProgressShown, turns.read()]).toEqual([message, false, false]);
});

test('a failed synchronisation is told', async () => {
  const { start, syncDataWithServer, replace, turns } = await offer();
  syncDataWithServer.mockRejectedValue(new Error('No connection'));
  await start();
  // With no total, only the final step can have shown the progress.
  mockStream.send({ status: 1, state: 'done' });
  await settled();
  expect([toast(), turns.read(), replace.mock.calls]).toEqual([t('Data synchronization failed'), false, []]);
});

// Three ways to be too late: the turn is over, the screen is gone, or another screen covers it. In
// the first and the last, the scanner must be free afterwards.
test('what comes after "cancel", or after the screen has gone, opens nothing', async () => {
  const cancelled = await offer({ token: 'SO9007' });
  // Not awaited, so that the cancellation falls into the running request.
  const work = cancelled.start();
  cancelled.cancel();
  await work;
  expect([cancelled.replace.mock.calls, cancelled.turns.read()]).toEqual([[], false]);

  const left = await offer();
  await left.start();
  // Sent before leaving, so the synchronisation is already under way when the screen goes.
  mockStream.send({ status: 1, state: 'done' });
  left.leave();
  await settled();
  expect([left.replace.mock.calls, toast()]).toEqual([[], undefined]);

  const covered = await offer();
  await covered.start();
  mockStream.send({ status: 1, state: 'done' });
  covered.isFocused.mockReturnValue(false);
  await settled();
  expect([covered.replace.mock.calls, covered.turns.read()]).toEqual([[], false]);
});

/*
 * Tests the scanner, its turns and the scan source against the sample company. openScanner builds
 * a scanner with mocked navigation and bridge and hands out the mocks; a test then scans a code
 * and checks the route, toast, sound and turn. The toast lives in a store that all tests here
 * share, so it is hidden before each one. Turns left open are freed after each.
 */
import { Alert } from 'react-native';
import { AppUpgradeRequiredError, httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { codeOfOrder, supplierOrders } from '#standin/company/supplierOrders';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import type { MismatchedOrder } from '../preCreation/createPreCreation';
import { createScanTurns } from '../scanTurns';
import { type CodeScannerPage, createCodeScanner } from './createCodeScanner';
import { createScanSource } from './createScanSource';
import type { ScanType } from './scanTypes';

/**
 * Jest lifts jest.mock above the imports and lets its factory use outer variables only if their
 * names begin with mock.
 */
const mockFeedback = jest.fn();
jest.mock('#/ui/sound/playScanFeedback', () => ({
  // The wrapper reads mockFeedback when a sound is played. Passing it directly could read it
  // before it is set.
  playScanFeedback: (kind: string) => mockFeedback(kind),
}));

const company = withSampleCompany();
callServerOf(company);
beforeEach(() => {
  mockFeedback.mockClear();
  useAppStore.getState().actions.hideToast();
});

const leaving: (() => void)[] = [];
afterEach(() => {
  // Emptying the list while reading it keeps a later test from freeing the same turns again.
  for (const leave of leaving.splice(0)) leave();
});

/**
 * An undefined scanType falls back to product_instock here. A scanner without any type has to be
 * asked for through changes, which are spread last.
 */
function openScanner(
  scanType: ScanType | undefined = 'product_instock',
  changes: Partial<CodeScannerPage> = {},
) {
  const replace = jest.fn();
  const onMismatch = jest.fn<void, [MismatchedOrder]>();
  // A mock, so that a test can cover the screen while a scan is under way.
  const isFocused = jest.fn(() => true);
  const openNativePage = jest.fn(async (..._page: unknown[]): Promise<unknown> => ({ success: true }));
  const turns = createScanTurns();
  leaving.push(turns.free);
  const scanner = createCodeScanner(
    {
      navigation: { replace, isFocused },
      bridge: {
        openNativePage: openNativePage as never,
        scanQRCodeFromImage: async uri => company.host.album.codeIn(uri),
      },
      scanType,
      resumesAfterProduct: false,
      onMismatch,
      ...changes,
    },
    turns,
  );
  return { scanner, turns, replace, onMismatch, isFocused, openNativePage };
}

/**
 * An unknown id gives an empty text, which the scanner ignores.
 */
const codeOf = (id: string) => {
  const order = supplierOrders.find(order => order.id === id);
  return order ? codeOfOrder(order) : '';
};
const toast = () => useAppStore.getState().ui.toast?.message;
/**
 * Orders are fetched with get; the product lookup goes through post.
 */
const request = () => jest.spyOn(httpClient, 'get');

test.each([
  ['all of it known', 'product_instock', '9001', 'NewInstock'],
  ['products to link', 'product_instock', '9002', 'ProductAssociation'],
  ['a supplier to choose', 'product_instock', '9004', 'SelectSupplier'],
  ['accessories', 'accessory_instock', '9101', 'NewInstock'],
] as const)('an order with %s goes on where it belongs', async (_, type, id, route) => {
  const { scanner, turns, replace } = openScanner(type);
  // The second scan finds the turn taken and does nothing, so one route and one sound are
  // expected. The blanks around the first code must not reach scanTk.
  const scans = [scanner.scan(` ${codeOf(id)} `), scanner.scan(codeOf(id))];
  await Promise.all(scans);
  const factoryClassId = type === 'accessory_instock' ? 3 : 1;
  const choice = { scanTk: codeOf(id), factoryClassId };
  expect(replace.mock.calls).toEqual([
    [
      route,
      route === 'SelectSupplier'
        ? choice
        : expect.objectContaining({
            factoryClassId,
            saleOrder: expect.objectContaining({ saleOrderNo: `XS${id}` }),
            supplier: expect.objectContaining({ id: expect.stringMatching(/^1000/) }),
            backRoute: { screen: 'SelectSupplier', mode: 'replace', params: choice },
          }),
    ],
  ]);
  expect(mockFeedback.mock.calls).toEqual([['success']]);
  // Success leaves the turn taken: the screen is being replaced, and no further code should count.
  expect(turns.read()).toBe(true);
});

test.each([
  ['text of something else', 'https://example.com/', undefined, 'instock_scan_non_qx_sale_order'],
  ['a refusal', codeOf('9001'), { status: 0, info: 'Not yours' }, 'Not yours'],
  ['a refusal without a reason', codeOf('9001'), { status: 0 }, 'instock_scan_failed_retry'],
  [
    'an answer that makes no sense',
    codeOf('9001'),
    { status: 1, rs: { factory_id: 5, mapped_detail: [null] } },
    'instock_scan_failed_retry',
  ],
])('%s is told, and the scanner is soon free again', async (_, code, answer, message) => {
  if (answer) request().mockResolvedValue(answer);
  const { scanner, turns, replace } = openScanner();
  // Faked before the scan, so that the pause after the failure runs on the fake clock.
  jest.useFakeTimers();
  await scanner.scan(code);
  expect([toast(), mockFeedback.mock.calls]).toEqual([t(message), [['error']]]);
  // The pause is 1200 ms long: the scanner is still busy at 1199 and free one later.
  jest.advanceTimersByTime(1199);
  expect(turns.read()).toBe(true);
  jest.advanceTimersByTime(1);
  expect([turns.read(), replace.mock.calls]).toEqual([false, []]);
  jest.useRealTimers();
});

test('of lost connections and upgrades others tell', async () => {
  const { scanner, turns } = openScanner();
  // The first failure comes back as a value, the second is thrown. The scanner has to keep quiet
  // on both paths.
  for (const play of [
    () => request().mockResolvedValue(new Error('Network Error')),
    () => request().mockRejectedValue(new AppUpgradeRequiredError('Too old')),
  ]) {
    play();
    await scanner.scan(codeOf('9001'));
    // Ends the pause by hand, or the second scan would find the turn taken.
    turns.free();
  }
  expect([toast(), mockFeedback.mock.calls]).toEqual([undefined, []]);
});

test('an order of another kind is offered for products, refused for accessories', async () => {
  const products = openScanner();
  await products.scanner.scan(codeOf('9006'));
  expect(products.onMismatch.mock.calls[0]?.[0]).toMatchObject({
    token: 'SO9006',
    receiptNo: 'XS9006',
    factoryClassId: 1,
    supplier: { id: expect.stringMatching(/^1000/), currency_id: '' },
  });
  // The turn went along with the order, so the scanner stays busy while the offer stands.
  expect([products.turns.read(), toast()]).toEqual([true, undefined]);

  // The same status 1001 is an ordinary refusal for accessories, told in the server's words.
  request().mockResolvedValue({ status: 1001, info: 'Another kind' });
  const accessories = openScanner('accessory_instock');
  await accessories.scanner.scan(codeOf('9101'));
  expect([accessories.onMismatch.mock.calls, toast()]).toEqual([[], 'Another kind']);
});

test('an answer counts only for the screen in front, and for the code scanned last', async () => {
  const covered = openScanner();
  const scan = covered.scanner.scan(codeOf('9001'));
  // Covered after the request has gone out, so the answer is dropped on arrival. The scan after it
  // doesn't even begin.
  covered.isFocused.mockReturnValue(false);
  await scan;
  await covered.scanner.scan(codeOf('9001'));
  expect(covered.replace).not.toHaveBeenCalled();

  const { scanner, turns, replace } = openScanner();
  const first = scanner.scan(codeOf('9001'));
  // Lets the second scan begin while the first request is still running. The first answer then
  // finds its turn over and must not navigate.
  turns.free();
  await Promise.all([first, scanner.scan(codeOf('9002'))]);
  expect(replace.mock.calls.map(([route]) => route)).toEqual(['ProductAssociation']);
});

test('a new turn is not ended by the pause of the one before', () => {
  jest.useFakeTimers();
  const turns = createScanTurns();
  turns.begin()?.endSoon();
  turns.free();
  const next = turns.begin();
  // Far beyond the pause of the first turn, whose timer must not touch the second.
  jest.advanceTimersByTime(5000);
  expect([next?.isOver(), turns.read()]).toEqual([false, true]);
  jest.useRealTimers();
});

test('a label opens the page of its product', async () => {
  const { scanner, openNativePage } = openScanner('product');
  await scanner.scan('N26010&#47;A');
  expect(toast()).toBe('No such product');
  expect(openNativePage).not.toHaveBeenCalled();

  // A scanner with turns of its own, as the first one is still in the pause after its failure.
  const next = openScanner('product');
  await next.scanner.scan('N26010');
  expect(next.openNativePage).toHaveBeenCalledWith(
    'NativeSaleOrderDetail',
    'toProductDeAction',
    { productId: '10', productNo: 'N26010' },
    { replace: true },
  );
  // One list for both scanners: the error of the first, then the success of the second.
  expect(mockFeedback.mock.calls).toEqual([['error'], ['success']]);
});

test('of a broken answer nobody says that there is no such product', async () => {
  // A text instead of a record says nothing about the product, so the general message is expected.
  jest.spyOn(httpClient, 'post').mockResolvedValue('<html>Bad gateway</html>');
  const { scanner } = openScanner('product');
  await scanner.scan('N26010');
  expect(toast()).toBe(t('instock_scan_failed_retry'));
});

test('labels are scanned one after another, each when the page of the last has closed', async () => {
  const { scanner, turns, openNativePage } = openScanner('product', { resumesAfterProduct: true });
  // Takes the resolver of the opened page, so that the test decides when the page closes.
  let close = (_result: object) => {};
  openNativePage.mockImplementation(
    () =>
      new Promise(resolve => {
        close = resolve;
      }),
  );
  const first = scanner.scan('N26010');
  // Waits in real time until the lookup has been answered and the page has opened.
  while (openNativePage.mock.calls.length === 0) await new Promise(resolve => setTimeout(resolve, 5));
  // With the turn free, only the open page can hold back the next scan, which is what is tested
  // here.
  turns.free();
  await scanner.scan('N26010');
  close({ success: true });
  await first;
  expect([turns.read(), openNativePage.mock.calls.length]).toEqual([false, 1]);
  expect(openNativePage.mock.calls[0]?.[2]).toMatchObject({ resumeProductScanOnReturn: true });

  const second = scanner.scan('N26010');
  while (openNativePage.mock.calls.length === 1) await new Promise(resolve => setTimeout(resolve, 5));
  // The reason Gone isn't shown; the user gets the general message.
  close({ success: false, message: 'Gone' });
  await second;
  expect(toast()).toBe(t('instock_scan_failed_retry'));
});

test('without a type that the company works with, no code counts', async () => {
  const { scanner, turns } = openScanner(undefined, { scanType: undefined });
  await scanner.scan(codeOf('9001'));
  expect(turns.read()).toBe(false);
});

describe('the album', () => {
  // 20 times 1024 times 1024. A photo of exactly this size is still read, and one byte more is
  // refused.
  const LIMIT = 20_971_520;
  test.each([
    [{ code: codeOf('9004'), size: LIMIT }, 'SelectSupplier', undefined],
    [{ code: codeOf('9004'), size: LIMIT + 1 }, undefined, '图片过大，请重新选择或截图后上传'],
    [{}, undefined, 'instock_scan_qr_not_found'],
  ])('%j leads to %s', async (photo, route, message) => {
    company.host.album.lay(photo);
    const { scanner, replace } = openScanner();
    const scan = scanner.scanFromAlbum();
    // Checked before awaiting: the state has to change within the tap itself, or a second tap
    // could get through.
    expect(scanner.read().isAlbumOpen).toBe(true);
    await scan;
    expect(scanner.read().isAlbumOpen).toBe(false);
    expect(replace.mock.calls[0]?.[0]).toBe(route);
    expect(toast()).toBe(message && t(message));
  });

  // Cancelling is silent, a missing permission brings one dialog, and other errors bring a toast.
  test.each([
    [{ didCancel: true }, undefined, 0],
    [{ errorCode: 'permission' }, undefined, 1],
    [{ errorCode: 'others' }, 'instock_scan_failed_retry', 0],
  ])('%j', async (answer, message, dialogs) => {
    const ask = jest.spyOn(Alert, 'alert').mockImplementation();
    company.host.answer('ImagePicker', 'launchImageLibrary', (_, tell) => tell(answer));
    await openScanner().scanner.scanFromAlbum();
    expect([toast(), ask.mock.calls.length]).toEqual([message && t(message), dialogs]);
  });
});

test('a terminal reads by infrared whenever it can, and the camera serves where it has none', async () => {
  const heard: string[] = [];
  const source = createScanSource(text => heard.push(text));
  const settled = () => new Promise(resolve => setTimeout(resolve, 5));
  const { infrared } = company.host;

  // No infrared scanner is connected yet, so arming fails and the source settles on the camera.
  const disarm = source.arm();
  await settled();
  expect(source.read()).toMatchObject({ source: 'camera', hasInfraredFailed: true, isSettled: true });
  disarm();

  infrared.connect();
  const terminal = createScanSource(text => heard.push(text));
  const stop = terminal.arm();
  await settled();
  expect(terminal.read()).toMatchObject({ source: 'infrared', isInfraredRunning: true });
  infrared.read(' A1 ');
  // After the swap the camera is the source, so A2 is not heard.
  terminal.swap();
  infrared.read('A2');
  stop();
  // Once disarmed, nobody takes the reading.
  expect([infrared.read('A3'), terminal.read().isInfraredRunning]).toEqual([false, false]);

  // The screen is covered before the scanner has started.
  terminal.arm()();
  // Gives the start that was called off time to finish; it must not leave the scanner running.
  await settled();
  expect(terminal.read()).toMatchObject({ source: 'camera', isInfraredRunning: false });
  // Arming anew brings infrared back despite the earlier swap to the camera, so A4 is heard.
  terminal.arm();
  await settled();
  infrared.read('A4');
  expect(heard).toEqual(['A1', 'A4']);
});

/*
 * Runs the product scanner on a sample company's cart and checks which codes are added, ignored or
 * refused, and what the user hears and sees of it. Every scanner started through openScanner
 * leaves its stop call in leaving, to be called after the test. The scanner times a repeated label
 * with performance.now, which some tests replace by fixed times, but unlocks itself with real
 * timers. That is why pause stands between scans that must both be handled.
 */
import { getAppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { httpClient } from '#/network/HttpClient';
import type { OrderType } from '#/order/lines/saleInfo';
import { useAppStore } from '#/store/useAppStore';
import { openCompanyCart } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';
import { setStock } from '#standin/server/cartActions';
import type { CartAddProductOptions, LiveCart } from './OrderProductCart';
import { createProductScanner, type ProductScannerPage } from './productScanner';

const mockFeedback = jest.fn();
// jest.mock is hoisted above the declarations and accepts outside variables only when their names
// begin with mock. The arrow function reads mockFeedback when a sound is played, by which time it
// has been assigned.
jest.mock('#/ui/sound/playScanFeedback', () => ({
  playScanFeedback: (kind: string) => mockFeedback(kind),
}));

const company = withSampleCompany();
const soldOut = 'C26067';
beforeAll(() => {
  setStock(company.server, '67', 0);
  setStock(company.server, '10', 1, { color_id: 1, size_id: 2 });
});
beforeEach(() => {
  httpClient.setBaseURL(company.server.apiUrl);
  mockFeedback.mockClear();
  useAppStore.getState().actions.hideToast();
});

const sale = { color: '1', size: '1', storage_format: '1' };
const rules = (configuration: Record<string, unknown>, version = 1) => ({
  ...getAppFixedConfigSnapshot(),
  version,
  objectForNestedKeyPath: (path: string) => configuration[path],
});
const fixedConfig = rules({ 'config.sale': sale, 'config.instock': sale });

const leaving: (() => void)[] = [];
afterEach(() => {
  // splice(0) empties the list while handing over its calls, so none is kept for the next test.
  // Stopping clears timers that may run for 3500 ms; a test that has already left can do so again
  // without effect.
  for (const leave of leaving.splice(0)) leave();
  jest.restoreAllMocks();
});

function openScanner(cart: LiveCart, changes: Partial<ProductScannerPage> = {}) {
  const page: ProductScannerPage = {
    orderType: 'sales-order',
    cart,
    fixedConfig,
    historyContext: { clientId: '1' },
    warehouseId: '1',
    onProductAddedFocusTarget: jest.fn(),
    ...changes,
  };
  const scanner = createProductScanner(page);
  const leave = scanner.start();
  leaving.push(leave);
  return { scanner, page, leave };
}

async function openSale(changes: Partial<ProductScannerPage> = {}) {
  const { cart, lines } = await openCompanyCart(company, { clientId: '1' });
  return { cart, lines, ...openScanner(cart().live, changes) };
}

const toast = () => useAppStore.getState().ui.toast?.message;
/**
 * A taken code unlocks the scanner in a timeout of 0 ms, so a scan made right after the await
 * would be dropped.
 */
const pause = () => new Promise(resolve => setTimeout(resolve, 5));

test('a label that stays before the camera counts once, and again after a while', async () => {
  const now = jest.spyOn(performance, 'now').mockReturnValue(0);
  const { scanner, page, lines } = await openSale();
  // scan sets its lock before it first waits, so the next code finds the scanner locked and is
  // ignored without a lookup.
  const first = scanner.scan('N26010-017-S4');
  // Read while the first one is looked up.
  await scanner.scan('N26010');
  await first;
  await pause();
  // The label was taken at 0: 3499 is less than the pause of 3500 and is ignored, 3500 is not less
  // and adds a second piece.
  now.mockReturnValue(3499);
  await scanner.scan('N26010-017-S4');
  expect(lines()).toEqual(['Pink L 1 at 151']);
  // Still busy, as a real timer lowers that flag 3500 ms after the label was taken, whatever
  // performance.now answers.
  expect(scanner.read()).toEqual({ isBusy: true, isCartShown: true, notice: '' });
  now.mockReturnValue(3500);
  await scanner.scan('N26010-017-S4');
  expect(lines()).toEqual(['Pink L 2 at 151']);
  expect(mockFeedback.mock.calls).toEqual([['success'], ['success']]);
  const target = { productId: '10', colorId: '17', sizeId: '4', highlight: true };
  expect(page.onProductAddedFocusTarget).toHaveBeenLastCalledWith(target);
});

test('a label that lay there while its quantity was typed is not added to it at once', async () => {
  const now = jest.spyOn(performance, 'now').mockReturnValue(0);
  const { scanner, page, lines } = await openSale();
  const scanAt = async (time: number) => {
    now.mockReturnValue(time);
    await scanner.scan('N26010-017-S4');
    await pause();
    return lines();
  };
  await scanAt(0);
  scanner.update({ ...page, isCartEdited: true });
  expect(await scanAt(9000)).toEqual(['Pink L 1 at 151']);
  // The end of typing moves the label's time from 0 to 9000. At 12,000 only 3000 ms have passed
  // and it is ignored; at 12,500 the full 3500 have, and it is added.
  scanner.update(page);
  expect(await scanAt(12_000)).toEqual(['Pink L 1 at 151']);
  expect(await scanAt(12_500)).toEqual(['Pink L 2 at 151']);
});

test.each<[string, string, string, Partial<ProductScannerPage>]>([
  ['an unknown code', 'X1', 'No such product', {}],
  ['an unreadable code', ' ', 'instock_scan_failed_retry', {}],
  ['a sold-out product', soldOut, 'Out of stock', {}],
  [
    'a product that may not be added',
    'N26010',
    'supplier_product_locked',
    { getProductSelectionBlockedMessage: async () => t('supplier_product_locked') },
  ],
])('%s is refused with its reason', async (_what, code, reason, page) => {
  jest.spyOn(console, 'warn').mockImplementation();
  const { scanner, lines } = await openSale(page);
  await scanner.scan(code);
  expect([toast(), lines(), mockFeedback.mock.calls]).toEqual([t(reason), [], [['error']]]);
  expect(scanner.read()).toMatchObject({ isBusy: true, isCartShown: false });
});

test('after a refusal the user has time to read why, and then the same code may be tried again', async () => {
  const { scanner } = await openSale();
  await scanner.scan('X1');
  await scanner.scan('X1');
  // A refused code isn't remembered as taken; the second scan is dropped because the scanner stays
  // locked for 1200 ms, which the wait of 1250 outlasts.
  expect(mockFeedback).toHaveBeenCalledTimes(1);
  await new Promise(resolve => setTimeout(resolve, 1250));
  expect(scanner.read().isBusy).toBe(false);
  await scanner.scan('X1');
  expect(mockFeedback).toHaveBeenCalledTimes(2);
});

test('a lost connection is not taken for an unknown product', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const { scanner } = await openSale();
  company.server.behave('/App/getInfoByBarcode', { disconnect: 'before', times: 1 });
  await scanner.scan('N26010');
  expect(toast()).toBe(t('data_acquisition_failed_please_check_the_network'));
});

test('what a closed scanner was looking up is forgotten; under new rules the code is read again', async () => {
  const { scanner, page, lines, leave } = await openSale();
  // Not awaited, so that the new version arrives during the lookup. take then finds version 2
  // where it began with 1, adds nothing and unlocks without a sound.
  const outdated = scanner.scan('N26010-017-S4');
  scanner.update({ ...page, fixedConfig: { ...fixedConfig, version: 2 } });
  await outdated;
  await pause();
  expect([lines(), mockFeedback.mock.calls]).toEqual([[], []]);
  await scanner.scan('N26010-017-S4');
  expect(lines()).toEqual(['Pink L 1 at 151']);

  await pause();
  // Another code than the one just taken, which would be ignored anyway. Leaving aborts the
  // signal, and scan swallows the error that this raises after the lookup.
  const late = scanner.scan('N26010');
  leave();
  await late;
  expect([lines(), mockFeedback.mock.calls]).toEqual([['Pink L 1 at 151'], [['success']]]);
});

const piece = { quantity: 1, colorId: '17', sizeId: '4' };
// With format 1 a label counts one piece and barcodeTarget says what it names. With format 2 a
// sale still counts one, as 'single', while returns and purchases take the 6 of scan_quantity and
// no target.
test.each<[OrderType, string, CartAddProductOptions]>([
  ['sales-order', '1', { ...piece, barcodeTarget: 'sku', limitByStock: true, confirmedPrice: 9 }],
  ['sales-order', '2', { ...piece, barcodeTarget: 'single', limitByStock: true, confirmedPrice: 9 }],
  ['return-order', '1', { ...piece, barcodeTarget: 'sku', limitByStock: false, confirmedPrice: 9 }],
  ['return-order', '2', { ...piece, quantity: 6, limitByStock: false, confirmedPrice: 9 }],
  // A purchase without a price costs nothing yet.
  ['stock-in-order', '2', { ...piece, quantity: 6, limitByStock: false, confirmedPrice: 0 }],
])('a %s with storage format %s adds what its label stands for', async (orderType, format, options) => {
  const info = { product_id: 10, color_id: 17, size_id: 4, scan_quantity: 6, sale_price: '9.00' };
  jest.spyOn(httpClient, 'post').mockResolvedValue({ status: '1', rs: info });
  const addProductById = jest.fn(async (id: string) => ({ id }));
  // The scanner calls only latest on its cart, hence the cast. With several warehouses enabled and
  // '1' on the page, the warehouse is passed on.
  const cart = { latest: () => ({ addProductById, multiWarehouseEnabled: true }), subscribe: () => () => {} };
  const counted = { ...sale, storage_format: format };
  const { scanner } = openScanner(cart as unknown as LiveCart, {
    orderType,
    fixedConfig: rules({ 'config.sale': counted, 'config.instock': counted }),
  });
  await scanner.scan('A5');
  expect(addProductById).toHaveBeenCalledWith('10', expect.objectContaining({ id: '10' }), {
    ...options,
    warehouseId: '1',
    incrementExistingSku: true,
    requireExactSkuMatch: true,
    skipNetworkRefresh: true,
    signal: expect.any(AbortSignal),
    onBarcodeQuantityUnavailable: expect.any(Function),
    onBarcodeManualQuantityRequired: expect.any(Function),
  });
});

test('a pre-order says what is sold out, and has a size confirmed that the product lacks', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const { cart } = await openCompanyCart(company, { orderType: 'pre-order' });
  await openScanner(cart().live, { orderType: 'pre-order' }).scanner.scan(soldOut);
  expect(toast()).toBe(t('scanned_barcodes_are_out_of_stock'));
  useAppStore.getState().actions.hideToast();

  const info = { product_id: 10, color_id: 17, size_id: 99, sale_price: 5 };
  jest.spyOn(httpClient, 'post').mockResolvedValue({ status: 1, rs: info });
  // The first scanner is still locked after its refusal, so this code needs one of its own.
  const { scanner } = openScanner(cart().live, { orderType: 'pre-order' });
  await scanner.scan('A5');
  // A size that the product lacks raises a notice in place of a toast, and no timer removes it.
  expect([scanner.read().notice, toast()]).toEqual([t('Data error'), undefined]);
  scanner.dismissNotice();
  expect(scanner.read().notice).toBe('');
});

test('more than there is in stock is not added, and the cart shows what it holds', async () => {
  const now = jest.spyOn(performance, 'now').mockReturnValue(0);
  const { scanner, lines } = await openSale();
  await scanner.scan('N26010-001-S2');
  // Hidden by hand, so that only the second scan can show the cart again. It does so before it
  // refuses for the shortage.
  scanner.hideCart();
  await pause();
  now.mockReturnValue(4000);
  await scanner.scan('N26010-001-S2');
  expect([lines(), toast()]).toEqual([['Black S 1 at 151'], `${t('max.')}1${t('pice')}`]);
  expect(scanner.read().isCartShown).toBe(true);
});

/*
 * Checks what a new stock-in proposes, how its exchange rates follow the date, and which gap stops
 * a save. The tests talk to the server of a sample company, whose next answer `behave` changes.
 * Settings are read when the code under test runs, so each test calls `configure` before it makes
 * or loads a draft.
 */
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { createStockInDraft, loadStockInOrderCreateDraftWithFormDefaults } from './stockInCreateDefaults';
import { stockInOf, withStockIn } from './stockInModule';
import { resolveStockInMoreForm } from './stockInMoreForm';
import { stockInOrderIssue } from './stockInValidation';

const company = withSampleCompany();

function configure(settings: Record<string, unknown> = {}) {
  setTestConfig(fixedConfiguration({ serverUrl: '', sessionId: '', locale: 'en', settings }));
}

beforeAll(() => {
  useAppStore.getState().actions.updateSettings({
    apiUrl: company.server.apiUrl,
    baseQuery: company.baseQuery,
  });
  httpClient.setBaseURL(company.server.apiUrl);
});

/**
 * Starts from a fresh draft each time, so nothing chosen earlier keeps a lookup from running.
 */
const load = (routeParams = {}) =>
  loadStockInOrderCreateDraftWithFormDefaults({ draft: createStockInDraft(), routeParams });

// With a count of 1 the first listed currency is taken. With 2 the company's own wins if it is in
// the list, as 1 is in "3,1"; 5 isn't, so the first one, 3, is taken.
test.each([
  [{ factory_currency: '3,1', factory_currency_count: '1', currency: '1' }, '3'],
  [{ factory_currency: '3,1', factory_currency_count: '2', currency: '1' }, '1'],
  [{ factory_currency: '3,1', factory_currency_count: '2', currency: '5' }, '3'],
])('with %j goods are paid in currency %s', (settings, currencyId) => {
  configure(settings);
  expect(createStockInDraft().currencyId).toBe(currencyId);
});

// Where the company's own currency isn't listed, the lowest id wins, compared as a number: of
// "12,3" that is 3, though as text "12" would come first.
test.each([
  ['4,3,1', '9', 'RMB'],
  ['4,3,1', '3', 'USD'],
  ['12,3', '9', 'USD'],
  // A company that names none pays carriers in its own.
  ['', '2', 'EUR'],
  ['0', '2', 'EUR'],
])('of the freight currencies %s, with %s as the company’s own, %s is proposed', async (list, own, name) => {
  configure({ logistics_currency: list, currency: own });
  // The space before the number is there to show that the receipt number is passed on as it came.
  const defaults = await load({ receiptNo: ' R1' });
  expect(defaults.document?.modules.stockIn).toMatchObject({
    freightCurrencyName: name,
    warehouseId: '1',
    receiptNo: ' R1',
  });
});

test('rates that the server doesn’t tell leave those alone that are there, and the user hears of it', async () => {
  configure({ instock: { edit_instock_rate: '1' } });
  const draft = { ...createStockInDraft(), items: [{}] as never, logisticsId: '1' };
  const { document } = await load();
  const rated = { ...draft, ...(document && { document }) };
  expect(stockInOf(rated).exchangeRates).toMatchObject([{ fromCurrencyNo: 'RMB', toCurrencyNo: 'EUR' }]);

  // A status of 0 refuses the request once. The patch must then carry the very same list of rates,
  // which `toBe` checks by identity.
  company.server.behave('/Ajax/getFlowRate', { status: 0, info: '', times: 1 });
  const again = await loadStockInOrderCreateDraftWithFormDefaults({ draft: rated, routeParams: {} });
  expect(again.document?.modules.stockIn?.exchangeRates).toBe(stockInOf(rated).exchangeRates);
  expect(useAppStore.getState().ui.toast).toMatchObject({ message: t('request_failed') });
});

test.each([
  ['without a status', ({ rs }: Record<string, unknown>) => ({ rs }), 1],
  ['among the data', ({ rs }: Record<string, unknown>) => ({ data: { rs } }), 1],
  ['alone', ({ rs }: Record<string, unknown>) => rs, 1],
  ['as null', () => ({ rs: null }), 0],
])('the day’s rates may come %s', async (_, change, count) => {
  // The null case expects an empty list and not a missing one, as `toHaveLength` fails on
  // undefined.
  configure({ instock: { edit_instock_rate: '1' } });
  company.server.behave('/Ajax/getFlowRate', { change, times: 1 });
  expect((await load()).document?.modules.stockIn?.exchangeRates).toHaveLength(count);
});

test('a new day takes its own rates or none, and what is typed while they are under way stays', async () => {
  configure({ instock: { edit_instock_rate: '1' } });
  const rates = (...values: string[]) => ({
    exchangeRates: values.map((rate, key) => ({
      key: `${key}`,
      fromCurrencyNo: 'RMB',
      toCurrencyNo: 'EUR',
      rate,
    })),
  });
  // The date is set by hand, so that the dates below are surely the same day or another one.
  const order = { ...createStockInDraft(), saleDate: '2024-12-02' };
  const draft = { ...order, ...withStockIn(order, rates('0.1', '0.2')) };
  const ratesIn = (change: Partial<OrderDraft> = {}) =>
    stockInOf({ ...draft, ...change }).exchangeRates?.map(({ rate }) => rate);
  const saleDate = resolveStockInMoreForm(draft)[0]?.fields.find(({ key }) => key === 'saleDate');
  // The same day written day first is no change, so the rates stay.
  expect(ratesIn(saleDate?.setValue?.(draft, '02/12/24'))).toEqual(['0.1', '0.2']);
  // Another day empties the rates at once, before the server has been asked.
  const dated = { ...draft, ...saleDate?.setValue?.(draft, '2024-12-03') };
  expect(ratesIn(dated)).toEqual(['', '']);

  // The answer holds the server's own first row and a second one with a rate of 7, under the keys
  // 0 and 1 that the draft's rows bear.
  const change = ({ rs }: Record<string, unknown>) => ({
    rs: [Object.values(rs as object)[0], { rate: '7' }],
  });
  company.server.behave('/Ajax/getFlowRate', { change, times: 1 });
  const followUp = await saleDate?.onDateConfirm?.({ draft: dated, value: '2024-12-03' });
  // While the request was under way the second rate was typed as 0.3. It outlasts the server's 7,
  // while the blank first one takes 0.123.
  const typed = { ...dated, ...withStockIn(dated, rates('', '0.3')) };
  expect(ratesIn(typeof followUp === 'function' ? followUp(typed) : {})).toEqual(['0.123', '0.3']);

  // A refused request gives no follow-up, so the emptied rates stay empty.
  company.server.behave('/Ajax/getFlowRate', { status: 0, times: 1 });
  expect(await saleDate?.onDateConfirm?.({ draft: dated, value: '2024-12-03' })).toBeUndefined();
});

/**
 * A head that lacks nothing: freight of 0 counts as filled in. Each case below overrides part of
 * it.
 */
const complete = {
  warehouseId: '1',
  freightAmount: '0',
  freightCurrencyId: '2',
  exchangeRates: [{ key: ' 4', fromCurrencyNo: 'RMB', toCurrencyNo: 'EUR', rate: '0.1' }],
};

// Cases with several gaps show the order of the checks: lines come before the warehouse, the
// warehouse before the carrier, and the carrier before the freight. A lone comma or point is no
// number and counts as a gap.
test.each([
  ['nothing', {}, {}],
  ['Add a product first', { items: [] }, { warehouseId: '' }],
  ["Warehouse：This can't be empty", { logisticsId: '' }, { warehouseId: '' }],
  ['logisticsName', { logisticsId: '' }, { freightAmount: '' }],
  ['freightAmount', {}, { freightAmount: ',' }],
  ['freightAmount', {}, { freightAmount: '.' }],
  ['freightAmount', {}, { freightCurrencyId: ' ' }],
  ['exchangeRate-4', {}, { exchangeRates: [{ ...complete.exchangeRates[0], rate: '.' }] }],
])('a save is stopped by %s', (expected, change, head) => {
  configure({ instock: { edit_instock_rate: '1' } });
  const draft = { ...createStockInDraft(), items: [{}], logisticsId: '200001', ...change } as OrderDraft;
  const issue = stockInOrderIssue({ ...draft, ...withStockIn(draft, { ...complete, ...head } as never) });
  // An issue without a field is told by its message, which is why the first two gaps are given as
  // text.
  expect(issue?.fieldKey ?? issue?.message ?? 'nothing').toBe(expected);
});

/*
 * Plays through the payment popup as a user would: open it for an order, type amounts, switch
 * sections, save. The ways of paying come from the sample company's database through the app
 * bridge, and the orders are built in memory with their totals worked out. The helpers pass on a
 * new popup state at each step, and `buildPaymentPatch` turns the last one into either a patch or
 * a failure that names the section and the field.
 */
import { createAppBridgeSql } from '#/bridge/appChannels';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { SqlRunner } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { enableSalesOrderTaxPatch } from '#/order/lines/orderTotals';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { buildSummaryPatch } from './buildSummaryPatch';
import { fetchBankOptionsForPaymentType, loadPaymentMethods, type PaymentMethods } from './paymentOptions';
import {
  activeSection,
  buildPaymentPatch,
  openPaymentPopup,
  type PaymentMode,
  type PaymentPopupState,
  type PaymentSectionState,
  sectionAmounts,
  showSection,
  withChangeInStep,
  withCollectedPayments,
  withZeroWiped,
} from './paymentPopupState';
import { type PaymentOption, paymentFromForm } from './paymentRecords';

withSampleCompany();
const run: SqlRunner = (sql, bindings = null, scene) =>
  createAppBridgeSql().executeSql({ sql, bindings }, scene);

/**
 * Loaded once for all tests and only read by them; it is filled before the first test runs, so it
 * can't be used while the tests are being declared.
 */
let methods: PaymentMethods;
beforeAll(async () => {
  methods = await loadPaymentMethods(run, '2');
});
beforeEach(() => setTestConfig({ config: { give_change: '1' } }));

/**
 * Ids of the sample ways of paying. They are keys of `amountByType` and the end of field keys such
 * as "order-bill-no-2".
 */
const CASH = '1';
const CHEQUE = '2';
const TRANSFER = '3';

/**
 * The totals must be in the draft, because the popup starts from the open amount and does not work
 * it out from the goods alone.
 */
function orderOf(amount: number): OrderDraft {
  const draft = {
    ...createBasicOrderDraft(),
    currencyId: '2',
    items: [{ amount, quantity: 1 } as OrderItem],
  };
  return { ...draft, ...buildSummaryPatch(draft, {}) };
}

/**
 * The rate has to be set before the tax is enabled, since the patch is built from this draft. 100
 * becomes 110 payable.
 */
function taxedOrderOf(amount: number): OrderDraft {
  const draft = { ...orderOf(amount), taxRate: '10' };
  return { ...draft, ...enableSalesOrderTaxPatch(draft) };
}

/**
 * Stands for typing in the section that is open. Bringing the change in step afterwards is part of
 * it; without that, a change detail would keep its old amount.
 */
function enter(draft: OrderDraft, popup: PaymentPopupState, entries: Partial<PaymentSectionState>) {
  const section = { ...activeSection(popup), ...entries };
  return withChangeInStep(draft, { ...popup, sections: { ...popup.sections, [popup.activeMode]: section } });
}

function opened(draft: OrderDraft, mode: PaymentMode, amountByType: Record<string, string> = {}) {
  return enter(draft, openPaymentPopup(draft, mode, methods), { amountByType });
}

function amountsOf(draft: OrderDraft, popup: PaymentPopupState) {
  return sectionAmounts(draft, popup, popup.activeMode, activeSection(popup));
}

/**
 * Throws the failure's message, so a test that expects a saved patch shows why there was none.
 */
function savedBy(draft: OrderDraft, popup: PaymentPopupState): OrderDraftPatch {
  const result = buildPaymentPatch(draft, popup, methods);
  if (!result.ok) throw new Error(result.failure.message);
  return result.patch;
}

const typeOf = (id: string) => methods.paidTypes.find(type => type.id === id) as PaymentOption;

test('the ways of paying in use are offered, each with its only account in the currency', async () => {
  expect(methods.paidTypes.map(({ name }) => name)).toEqual(['Cash', 'Cheque', 'Bank transfer', 'Card']);
  // Only the card has exactly one account in currency 2, so it is the only type with an entry.
  expect(Object.entries(methods.singleBanksByType)).toEqual([['4', { id: '1', name: 'Intesa – 4471' }]]);
  const names = async (currency: string, term?: string) =>
    (await fetchBankOptionsForPaymentType(run, currency, typeOf(TRANSFER), { term })).map(
      ({ value }) => value,
    );
  // The term is trimmed before the search, and the match does not depend on upper or lower case
  // here.
  expect(await names('2', ' icbc ')).toEqual(['ICBC Milano']);
  expect(await names('2,3')).toEqual([]);
  // The failed query must give an empty list and no rejection.
  expect(await loadPaymentMethods(() => Promise.reject(new Error('gone')), '2')).toMatchObject({
    paidTypes: [],
  });
});

test('change follows the overpayment and goes with it', () => {
  const draft = orderOf(100);
  const typed = opened(draft, 'order', { [CASH]: '120' });
  // 120 on an order of 100 is 20 too much, and as no change is given yet the action is offered.
  expect(amountsOf(draft, typed)).toMatchObject({ arrears: -20, changeAmount: 20, showChangeAction: true });

  const changeDetail = paymentFromForm(typeOf(CASH), 20, undefined, '', '', true);
  const changed = enter(draft, typed, { changeDetail });
  expect(amountsOf(draft, changed)).toMatchObject({ arrears: 0, showChangeAction: false });
  // The change was recorded as 20; typing 150 must raise it to 50 without touching it directly.
  const more = enter(draft, changed, { amountByType: { [CASH]: '150' } });
  // The change is entered as a positive sum and saved as a negative payment, so 150 - 50 counts as
  // received.
  expect(savedBy(draft, more)).toMatchObject({
    paymentDetails: [{ amount: 150 }, { amount: -50, isChange: true, remark: '找零' }],
    receivedAmount: 100,
    unreceivedAmount: 0,
  });
  // 90 is less than the order's 100, so no overpayment is left and the change detail has to go.
  const less = enter(draft, more, { amountByType: { [CASH]: '90' } });
  expect(activeSection(less).changeDetail).toBeUndefined();
});

test('wiping moves the fraction of the arrears into the discount, on untaxed orders', () => {
  const draft = orderOf(123.45);
  const popup = opened(draft, 'order');
  const { showWipeZero, arrearsUnits } = amountsOf(draft, popup);
  expect(showWipeZero).toBe(true);
  // The fraction of 123.45 becomes a discount of 0.45, which leaves arrears of 123. With no
  // fraction left the action disappears.
  const wiped = withZeroWiped(popup, arrearsUnits);
  expect(wiped.discountAmount).toBe('0.45');
  expect(amountsOf(draft, wiped)).toMatchObject({ arrears: 123, showWipeZero: false });
  expect(savedBy(draft, wiped)).toMatchObject({ discountAmount: 0.45, unreceivedAmount: 123 });

  const taxed = taxedOrderOf(123.45);
  // The same goods with tax must not offer it, although their total is no whole number either.
  expect(amountsOf(taxed, opened(taxed, 'order')).showWipeZero).toBe(false);
});

describe('an order whose tax is paid by itself', () => {
  // A function, so that each test builds its order after the config has been set; the body of
  // `describe` runs before that.
  const draft = () => taxedOrderOf(100);

  test('an empty amount is filled without the tax; a discount lowers both', () => {
    const order = draft();
    const popup = opened(order, 'order');
    // 110 is owed, but the amount is filled with 10,000 units, which is 100.00 without the tax.
    expect(amountsOf(order, popup)).toMatchObject({ arrears: 110, paymentAutoFillUnits: 10_000 });
    // The discount lowers the net amount to 90 and the tax to 9, together 99.
    expect(amountsOf(order, { ...popup, discountAmount: '10' })).toMatchObject({ arrears: 99 });
  });

  test('both sections are saved at once', () => {
    const order = draft();
    // The 100 typed for the order must survive the switch to the tax section, as both are saved
    // from one state.
    const popup = showSection(order, opened(order, 'order', { [CASH]: '100' }), 'tax', methods);
    expect(savedBy(order, enter(order, popup, { amountByType: { [CASH]: '10' } }))).toMatchObject({
      paymentDetails: [{ amount: 100 }],
      taxPaymentDetails: [{ amount: 10 }],
      unreceivedAmount: 0,
      taxOwedAmount: 0,
    });
  });

  test('the tax needs an amount only in its own section', () => {
    const order = draft();
    const looked = showSection(order, opened(order, 'order'), 'tax', methods);
    // While the tax section is open, saving without any amount in it is refused.
    expect(buildPaymentPatch(order, looked, methods)).toMatchObject({
      mode: 'tax',
      failure: { fieldKey: 'order-methods' },
    });
    // Back in the order section the untouched tax section is no obstacle, and no tax payment is
    // made up for it.
    expect(savedBy(order, showSection(order, looked, 'order', methods)).taxPaymentDetails).toEqual([]);
  });

  test('tax that was paid stays after a look at it, and is asked for once its amount is emptied', () => {
    const order = draft();
    const tax = paymentFromForm(typeOf(CASH), 10, undefined, '', '');
    const paid = { ...order, ...buildSummaryPatch(order, { taxPaymentDetails: [tax] }) };
    const looked = showSection(paid, opened(paid, 'order'), 'tax', methods);
    const emptied = enter(paid, looked, { amountByType: { [CASH]: '' } });
    // Saves from the order section, so a failure in mode "tax" shows that the section not on
    // screen is checked as well.
    const savedFromOrder = (popup: PaymentPopupState) =>
      buildPaymentPatch(paid, showSection(paid, popup, 'order', methods), methods);
    expect(savedFromOrder(looked)).toMatchObject({ patch: { taxPaymentDetails: [tax] } });
    // Here a payment existed and its amount was cleared, which is not the same as a section that
    // never had one.
    expect(savedFromOrder(emptied)).toMatchObject({ mode: 'tax', failure: { fieldKey: 'order-methods' } });
  });

  test('a mistake in the other section leads there', () => {
    const order = draft();
    // The cheque lacks its bill number. The tax section is open and correct, yet the failure must
    // name the order's section and field.
    const popup = showSection(order, opened(order, 'order', { [CHEQUE]: '100' }), 'tax', methods);
    const both = enter(order, popup, { amountByType: { [CASH]: '10' } });
    expect(buildPaymentPatch(order, both, methods)).toMatchObject({
      mode: 'order',
      failure: { fieldKey: 'order-bill-no-2' },
    });
  });

  test('a discount can’t push the tax below what was paid of it', () => {
    const order = draft();
    const tax = paymentFromForm(typeOf(CASH), 10, undefined, '', '');
    const paid = { ...order, ...buildSummaryPatch(order, { taxPaymentDetails: [tax] }) };
    // A discount of 50 lowers the tax from 10 to 5, less than the 10 already paid. The failure
    // points to the amount in the tax section, though the discount was typed elsewhere.
    const popup = { ...opened(paid, 'order'), discountAmount: '50' };
    expect(buildPaymentPatch(paid, popup, methods)).toMatchObject({
      mode: 'tax',
      failure: { fieldKey: 'order-amount-1' },
    });
  });
});

test('an account that was typed and not chosen is refused', () => {
  const draft = orderOf(100);
  const popup = opened(draft, 'order', { [TRANSFER]: '100' });
  const withBank = (bank?: { id: string; name: string }) =>
    buildPaymentPatch(draft, enter(draft, popup, { bankByType: { [TRANSFER]: bank } }), methods);
  expect(withBank()).toMatchObject({
    failure: { fieldKey: 'order-bank-3', message: expect.stringMatching(/：/) },
  });
  // A name without an id is only typed text, so it is refused just like no account at all.
  expect(withBank({ id: '', name: 'Intes' }).ok).toBe(false);
  // With an id the account is accepted, and the title joins the way of paying and the account's
  // name.
  expect(withBank({ id: '1', name: 'Intesa' })).toMatchObject({
    patch: { paymentDetails: [{ bankId: '1', showTitle: 'Bank transfer-Intesa' }] },
  });
});

test('what was collected stands, and is saved with what follows', () => {
  const draft = orderOf(100);
  const popup = opened(draft, 'order', { [CASH]: '40' });
  const saved = savedBy(draft, popup);
  // The saved 40 moves from the typed amounts to the collected ones. It counts once: 60 stays
  // open.
  const collected = withCollectedPayments(popup, saved, methods);
  const order = { ...draft, ...saved };
  expect(amountsOf(order, collected)).toMatchObject({ arrears: 60, collectedText: '40.00' });
  // Saving again without typing anything must not add the collected payment a second time.
  expect(savedBy(order, collected).paymentDetails).toHaveLength(1);
  const second = savedBy(order, enter(order, collected, { amountByType: { [CASH]: '60' } }));
  // New payments come before the collected ones.
  expect(second.paymentDetails?.map(({ amount }) => amount)).toEqual([60, 40]);
});

test('refunds are kept by a return’s own totals, and offer no change', () => {
  const draft = { ...orderOf(100), actualPayableAmount: 100 };
  // The overpayment of 20 would offer change on a sales order; for a refund it stays as an open
  // amount of -20.
  const popup = opened(draft, 'refund', { [CASH]: '120' });
  expect(amountsOf(draft, popup)).toMatchObject({ showChangeAction: false, showWipeZero: false });
  expect(savedBy(draft, popup)).toMatchObject({ receivedAmount: 120, unreceivedAmount: -20 });
});

/*
 * Keeps the state of the payment popup as plain values and turns it into a change of the order.
 * The popup holds one section of form entries per mode, made when that mode is first shown, and
 * one discount that the sections share. Functions that change the popup return a new object, so
 * callers must go on with what they get back. On saving, `buildPaymentPatch` checks the sections,
 * gathers their payments and has the totals worked out from the result.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { fromUnits, toUnits } from '#/order/lines/decimalUnits';
import { hasSalesOrderTax, moneyDecimalPlaces } from '#/order/lines/orderTotals';
import { saleGiveChangeEnabled, saleTaxCreatesFund } from '#/order/lines/salePaymentConfig';
import { trimmedText } from '#/utils/textOf';
import { buildSummaryPatch } from './buildSummaryPatch';
import { formatMoney, numberValue } from './moneyTexts';
import type { PaymentMethods } from './paymentOptions';
import { type PaymentPopupAmounts, paymentPopupAmounts } from './paymentPopupAmounts';
import {
  type BankOption,
  changePayment,
  type PaymentOption,
  regularPayments,
  withShowTitle,
} from './paymentRecords';
import {
  failure,
  type PaymentFailure,
  type PaymentForms,
  type PaymentValidationResult,
  paymentValidationField,
  validateChangePaymentForm,
  validatePaymentMethodForms,
} from './paymentValidation';
import { buildReturnOrderAmountPatch } from './returnOrderAmounts';

/** An order's payments, its one tax payment, or what a return order refunds. */
export type PaymentMode = 'order' | 'tax' | 'refund';

export interface PaymentSectionState extends PaymentForms {
  paymentRecordsExpanded: boolean;
  changeDetail?: PaymentDetail;
  /** Collected already: the order's own records, and those taken since. */
  pendingPayments: readonly PaymentDetail[];
}

export interface PaymentPopupState {
  activeMode: PaymentMode;
  /** Only those that the user has seen. */
  sections: Partial<Record<PaymentMode, PaymentSectionState>>;
  discountAmount: string;
  /** Filled in by itself: the user's next key replaces it. */
  autoSelectedAmountTypeId: string;
  validationError?: PaymentFailure;
}

/** Where a save stopped, and why. */
export interface RefusedPayments {
  ok: false;
  /**
   * The section with the refused entry, which need not be the active one: a save from `order` can
   * stop at `tax`.
   */
  mode: PaymentMode;
  failure: PaymentFailure;
}

/**
 * The sections that a save goes through for each active mode, in this order. The active one comes
 * first, so its own failure is reported before one in the other section.
 */
const savedSections: Record<PaymentMode, readonly PaymentMode[]> = {
  refund: ['refund'],
  tax: ['tax', 'order'],
  order: ['order', 'tax'],
};

export function openPaymentPopup(
  draft: OrderDraft,
  mode: PaymentMode,
  methods: PaymentMethods,
): PaymentPopupState {
  const popup: PaymentPopupState = {
    activeMode: mode,
    sections: {},
    discountAmount: formatMoney(draft.discountAmount),
    autoSelectedAmountTypeId: '',
  };
  return showSection(draft, popup, mode, methods);
}

/** Keeps what was entered in the section that is left. */
export function showSection(
  draft: OrderDraft,
  popup: PaymentPopupState,
  mode: PaymentMode,
  methods: PaymentMethods,
): PaymentPopupState {
  // A section is made only on the first visit; coming back finds the earlier one. It must be in
  // `sections` before `withChangeInStep` runs, as `activeSection` throws without it.
  const sections = { ...popup.sections, [mode]: popup.sections[mode] ?? newSection(draft, mode, methods) };
  const shown = { ...popup, activeMode: mode, sections, autoSelectedAmountTypeId: '' };
  // The discount may have been edited while another section was shown, so the change of this one
  // is worked out again before it appears.
  return withChangeInStep(draft, { ...shown, validationError: undefined });
}

/**
 * `bankByType` is the very object from the payment methods, not a copy. Replace it when an account
 * changes, as `newSection` does with a spread; writing into it would alter the shared defaults.
 */
export function emptyForms(singleBanksByType: PaymentMethods['singleBanksByType']): PaymentForms {
  return { amountByType: {}, bankByType: singleBanksByType, billNoByType: {}, billDateByType: {} };
}

function newSection(draft: OrderDraft, mode: PaymentMode, methods: PaymentMethods): PaymentSectionState {
  const forms = emptyForms(methods.singleBanksByType);
  // Only the first tax payment is taken up. It goes back into the form fields to be edited, so
  // `pendingPayments` stays empty in a tax section.
  const taxPayment = mode === 'tax' ? draft.taxPaymentDetails?.[0] : undefined;
  if (taxPayment) {
    const { paidTypeId: id, amount, accountName, bankId = '', billNo, billDate } = taxPayment;
    return {
      amountByType: { [id]: formatMoney(amount) },
      bankByType: accountName
        ? { ...forms.bankByType, [id]: { id: bankId, name: accountName } }
        : forms.bankByType,
      billNoByType: { [id]: billNo },
      billDateByType: { [id]: billDate },
      paymentRecordsExpanded: false,
      pendingPayments: [],
    };
  }
  const change = mode === 'order' ? changePayment(draft.paymentDetails) : undefined;
  // A stored change without any account gets the sole account of its way of paying, if there is
  // one. An id or a name already present is left as it is.
  const bank =
    change && !change.bankId && !change.accountName && methods.singleBanksByType[change.paidTypeId];
  return {
    ...forms,
    paymentRecordsExpanded: false,
    changeDetail: change && bank ? withAccount(change, bank) : change,
    pendingPayments: mode === 'tax' ? [] : regularPayments(draft.paymentDetails),
  };
}

/**
 * The title can contain the account name, so it is rebuilt here. An empty id, from a name that was
 * only typed, is stored as undefined.
 */
export function withAccount(payment: PaymentDetail, { id, name }: BankOption): PaymentDetail {
  return withShowTitle({ ...payment, bankId: id || undefined, accountName: name });
}

export function activeSection(popup: PaymentPopupState): PaymentSectionState {
  const section = popup.sections[popup.activeMode];
  if (!section) throw new Error(`The section ${popup.activeMode} was never shown.`);
  return section;
}

export function sectionAmounts(
  draft: OrderDraft,
  popup: PaymentPopupState,
  mode: PaymentMode,
  section: PaymentSectionState,
): PaymentPopupAmounts {
  return paymentPopupAmounts({
    draft,
    pendingPayments: section.pendingPayments,
    amountByType: section.amountByType,
    discountAmount: popup.discountAmount,
    isTaxPayment: mode === 'tax',
    isRefund: mode === 'refund',
    hasChangeDetail: section.changeDetail !== undefined,
    giveChangeEnabled: saleGiveChangeEnabled(),
    precision: moneyDecimalPlaces(),
  });
}

/** Change is what was overpaid: it follows every amount, and goes with the last of the overpayment. */
export function withChangeInStep(draft: OrderDraft, popup: PaymentPopupState): PaymentPopupState {
  const section = activeSection(popup);
  const { changeDetail } = section;
  // Change is only adjusted or dropped here, never started: once dropped, it does not come back
  // through this function when the order is overpaid again.
  if (!changeDetail) return popup;
  const amounts = sectionAmounts(draft, popup, popup.activeMode, section);
  // All three must hold. Arrears of exactly 0 are not below 0, so a payment lowered until it just
  // fits takes the change away.
  const isDue = amounts.receivableUnits > 0 && amounts.orderArrearsUnits < 0 && amounts.hasPaymentActivity;
  const change = isDue ? { ...changeDetail, amount: -amounts.changeAmount } : undefined;
  return {
    ...popup,
    sections: { ...popup.sections, [popup.activeMode]: { ...section, changeDetail: change } },
  };
}

/** The way that change is paid back, also one that is no longer offered. */
export function resolveChangePaymentType(
  change: PaymentDetail | undefined,
  paidTypes: readonly PaymentOption[],
): PaymentOption | undefined {
  if (!change) return undefined;
  const arrivalDate = change.arrivalDate === '1';
  // A way of paying still on offer wins, with its current settings. Otherwise one is rebuilt from
  // the payment, whose flags are the texts '1' and '0'. `paymentFromForm` stores no required
  // flags, so a number counts as required if it has a name, and a date if it is asked for at all.
  return (
    paidTypes.find(({ id }) => id === change.paidTypeId) ?? {
      id: change.paidTypeId,
      name: change.paidTypeName,
      multipleAccounts: change.multipleAccounts === '1',
      serialNumber: change.serialNumber === '1',
      serialNumberName: change.billNoName,
      serialNumberRequired: Boolean(change.billNoName),
      arrivalDate,
      arrivalDateName: change.billDateName,
      arrivalDateRequired: arrivalDate,
    }
  );
}

export function canSwitchPaymentMode(draft: OrderDraft, activeMode: PaymentMode): boolean {
  return activeMode !== 'refund' && hasSalesOrderTax(draft) && saleTaxCreatesFund();
}

/** All sections' entries as one change of the order, with its totals. */
export function buildPaymentPatch(
  draft: OrderDraft,
  popup: PaymentPopupState,
  methods: PaymentMethods,
): { ok: true; patch: OrderDraftPatch } | RefusedPayments {
  const { activeMode, discountAmount } = popup;
  const places = moneyDecimalPlaces();
  // Compared in units, so at two places '5' is no new discount against a stored 5.00. An unchanged
  // discount stays out of the patch.
  const hasNewDiscount =
    activeMode !== 'refund' && toUnits(discountAmount, places) !== toUnits(draft.discountAmount, places);
  const patch: OrderDraftPatch = hasNewDiscount ? { discountAmount: numberValue(discountAmount) } : {};

  for (const mode of savedSections[activeMode]) {
    const section = popup.sections[mode];
    if (!section) continue;
    // Skipped only as the side section. When the user saves from the tax section itself, its
    // entries are checked even if nothing changed.
    if (mode === 'tax' && activeMode !== 'tax' && isTaxPaymentUnchanged(draft, section, methods)) continue;
    const amounts = sectionAmounts(draft, popup, mode, section);
    const checked =
      mode === 'tax'
        ? validTaxPayment(section, methods, amounts.receivableTaxUnits > 0)
        : validPayments(section, methods, amounts.changeAmount);
    // The first refusal ends the save, and the partly filled patch is dropped with it.
    if (!checked.ok) return { ok: false, mode, failure: checked };
    patch[mode === 'tax' ? 'taxPaymentDetails' : 'paymentDetails'] = checked.value;
  }

  if (activeMode === 'refund') return { ok: true, patch: buildReturnOrderAmountPatch(draft, patch) };
  const totals = buildSummaryPatch(draft, patch);
  const overpaidTax = hasNewDiscount ? refuseOverpaidTax(draft, popup, totals) : undefined;
  return overpaidTax ?? { ok: true, patch: totals };
}

/**
 * Takes the first offered way whose amount is not zero, so the tax is one payment: with '0' for
 * the first way and '12' for the second, the second is taken and later ones are ignored.
 */
function taxPaidType(section: PaymentSectionState, { paidTypes }: PaymentMethods): PaymentOption | undefined {
  return paidTypes.find(({ id }) => numberValue(section.amountByType[id]) !== 0);
}

function validTaxPayment(
  section: PaymentSectionState,
  methods: PaymentMethods,
  requireAmount: boolean,
): PaymentValidationResult<PaymentDetail[]> {
  const option = taxPaidType(section, methods);
  return validatePaymentMethodForms(option ? [option] : [], section, requireAmount);
}

function validPayments(
  section: PaymentSectionState,
  { paidTypes }: PaymentMethods,
  changeAmount: number,
): PaymentValidationResult<PaymentDetail[]> {
  const payments = validatePaymentMethodForms(paidTypes, section, false);
  if (!payments.ok) return payments;
  const changeType = resolveChangePaymentType(section.changeDetail, paidTypes);
  const change = validateChangePaymentForm(section.changeDetail, changeAmount, changeType);
  if (!change.ok) return change;
  // New payments come first, then those collected before, then the change. This list becomes the
  // whole of `paymentDetails`, so leaving out the pending ones would lose them.
  return {
    ok: true,
    value: [...payments.value, ...section.pendingPayments, ...(change.value ? [change.value] : [])],
  };
}

/** Having looked at the tax is no reason to ask for its payment. */
function isTaxPaymentUnchanged(
  draft: OrderDraft,
  section: PaymentSectionState,
  methods: PaymentMethods,
): boolean {
  const stored = draft.taxPaymentDetails?.[0];
  const option = taxPaidType(section, methods);
  // Nothing is entered for an offered way. That is a change only if the stored payment was
  // cleared: 50 stored and '0' now gives false. No text for its way, or an amount under a way that
  // is no longer offered, leaves the stored payment alone.
  if (!option) {
    if (!stored || numberValue(String(stored.amount)) === 0) return true;
    const text = section.amountByType[stored.paidTypeId];
    return text === undefined || numberValue(text) !== 0;
  }
  if (stored?.paidTypeId !== option.id) return false;
  const { id } = option;
  const bank = section.bankByType[id];
  // `newSection` keeps the sole account filled in when the stored payment names none, so the same
  // account is expected here. Otherwise merely opening the section would count as an edit.
  const storedBank = stored.accountName
    ? { id: stored.bankId, name: stored.accountName }
    : methods.singleBanksByType[id];
  const pairs: [unknown, unknown][] = [
    [bank?.id, storedBank?.id],
    [bank?.name, storedBank?.name],
    [section.billNoByType[id], stored.billNo],
    [section.billDateByType[id], stored.billDate],
  ];
  return (
    numberValue(section.amountByType[id]) === Number(stored.amount) &&
    pairs.every(([entered, before]) => trimmedText(entered) === trimmedText(before))
  );
}

/** A higher discount lowers the tax, maybe below what was paid of it. */
function refuseOverpaidTax(
  draft: OrderDraft,
  popup: PaymentPopupState,
  totals: OrderDraftPatch,
): RefusedPayments | undefined {
  if (!canSwitchPaymentMode(draft, popup.activeMode)) return undefined;
  const places = moneyDecimalPlaces();
  const payment = totals.taxPaymentDetails?.[0];
  // Prefers the tax payment in the totals and falls back on the paid sum. At two places, 10.00
  // paid against 8.00 receivable compares 1000 with 800 and is refused; a negative receivable
  // counts as 0.
  const paid = toUnits(payment ? payment.amount : totals.taxPaidAmount, places);
  const { receivableTaxUnits } = sectionAmounts(draft, popup, popup.activeMode, activeSection(popup));
  if (paid <= Math.max(0, receivableTaxUnits)) return undefined;
  const { orderAmount, orderMethods } = paymentValidationField;
  const fieldKey = payment ? orderAmount(payment.paidTypeId) : orderMethods;
  const message = t('Owing taxes must be greater than or equal to 0');
  return { ok: false, mode: 'tax', failure: failure(fieldKey, message) };
}

/** After a save that leaves the popup open: what was entered is collected now. */
export function withCollectedPayments(
  popup: PaymentPopupState,
  saved: OrderDraftPatch,
  methods: PaymentMethods,
): PaymentPopupState {
  // The forms start empty because the saved records now hold what was typed. `saved` must carry
  // the full list of payments, as it replaces the pending ones rather than adding to them.
  const section: PaymentSectionState = {
    ...emptyForms(methods.singleBanksByType),
    paymentRecordsExpanded: false,
    changeDetail: changePayment(saved.paymentDetails),
    pendingPayments: regularPayments(saved.paymentDetails),
  };
  return {
    ...popup,
    sections: { ...popup.sections, [popup.activeMode]: section },
    autoSelectedAmountTypeId: '',
    validationError: undefined,
  };
}

/** The arrears without their fraction, which the discount takes. */
export function withZeroWiped(popup: PaymentPopupState, arrearsUnits: number): PaymentPopupState {
  const places = moneyDecimalPlaces();
  // At two places, arrears of 12345 units leave 45, so a discount of 1.00 becomes 1.45. The
  // remainder keeps the sign of the arrears: -130 leaves -30 and lowers the discount. Without
  // decimal places it is 0 and the discount keeps its value.
  const discount = toUnits(popup.discountAmount, places) + (arrearsUnits % 10 ** places);
  return { ...popup, discountAmount: formatMoney(fromUnits(discount, places)) };
}

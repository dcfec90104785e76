import { oncePerObject } from '#/utils/oncePerObject';
import { trimmedText } from '#/utils/textOf';
import { firstConfigText, readFixedConfig } from './configReading';
import { fromUnits, moneyUnits, normalizePrecision, toUnits } from './decimalUnits';
import { discountRemainingRate } from './discountPercent';
import type { OrderItem } from './OrderItem';
import { ExactDecimal, roundOrderAmount, sumOrderAmounts } from './orderArithmetic';
import { formatSummaryQuantity } from './orderTexts';

/**
 * The money of an order. Entered and stored amounts are cut to the money decimals; only sums of line amounts,
 * the net amount, tax from a rate and what is payable are rounded.
 */

/** What the totals read of a payment. */
export interface PaymentRecord {
  amount?: number;
  /** Change given back, as a negative amount. */
  isChange?: boolean;
}

/** The totals of a draft, and what of them a patch may change. Each order type's draft holds these and more. */
export interface OrderAmountPatch {
  items?: readonly OrderItem[];
  totalQuantityText?: string;
  productAmount?: number;
  extraFeeAmount?: number;
  discountAmount?: number;
  taxEnabled?: boolean;
  taxableAmount?: number;
  /** In percent, as entered. */
  taxRate?: string;
  taxAmount?: number;
  taxPaidAmount?: number;
  taxOwedAmount?: number;
  taxType?: string;
  /** Only the first record ever counts. */
  taxPaymentDetails?: readonly PaymentRecord[];
  paymentDetails?: readonly PaymentRecord[];
  receivedAmount?: number;
  actualPayableAmount?: number;
  unreceivedAmount?: number;
  customerProfile?: { iva?: unknown } | null;
}

export interface AmountPatchConfig<Draft extends OrderAmountPatch> {
  buildAmountPatch?: (change: { draft: Draft; patch: Partial<Draft> }) => Partial<Draft>;
}

const moneyLengthPaths = ['config.money_length', 'money_length', 'login_user.money_length'];

/** Every change of lines goes through here: the order type's own totals, else plain ones. */
export function buildOrderSummaryPatch<Draft extends OrderAmountPatch>(
  config: AmountPatchConfig<Draft>,
  lines: readonly OrderItem[],
  draft: Draft,
  extra: Partial<Draft> = {},
): Partial<Draft> {
  const patch = {
    ...extra,
    items: lines,
    totalQuantityText: formatSummaryQuantity(lines),
    productAmount: sumLineAmounts(lines),
  };
  return config.buildAmountPatch ? config.buildAmountPatch({ draft, patch }) : plainTotals(draft, patch);
}

export function buildSalesOrderAmountPatch<Draft extends OrderAmountPatch>(
  draft: Draft,
  patch: Partial<Draft>,
): Partial<Draft> {
  const places = salesOrderMoneyDecimalPlaces();
  const { units, money } = moneyUnits(places);

  const products = orderProductAmount(draft, patch);
  const extraFee = units(patch.extraFeeAmount ?? draft.extraFeeAmount);
  const discount = units(patch.discountAmount ?? draft.discountAmount);
  const net = sumOrderAmounts([products, money(extraFee), -money(discount)]);
  const tax = salesTax(draft, patch, units(roundOrderAmount(net, places)), places);

  const payments = patch.paymentDetails ?? draft.paymentDetails;
  const received = regularPaymentUnits(payments, places) + units(tax.taxPaidAmount);
  const payable = units(roundOrderAmount(sumOrderAmounts([net, tax.taxAmount]), places));
  const balance = payable - received;
  const paymentDetails = syncSalesOrderChangePayments(payments, payable, balance, places);
  const change = paymentUnits(
    paymentDetails.filter(payment => payment.isChange),
    places,
  );
  return {
    ...patch,
    productAmount: money(units(roundOrderAmount(products, places))),
    extraFeeAmount: money(extraFee),
    discountAmount: money(discount),
    ...tax,
    paymentDetails,
    receivedAmount: money(received + change),
    actualPayableAmount: money(payable),
    unreceivedAmount: money(balance - change),
  };
}

/** Switches tax on at the order's rate, else the customer's. */
export function enableSalesOrderTaxPatch<Draft extends OrderAmountPatch>(draft: Draft): Partial<Draft> {
  const taxRate = trimmedText(draft.taxRate) || trimmedText(draft.customerProfile?.iva);
  return buildSalesOrderAmountPatch(draft, { taxEnabled: true, taxRate } as Partial<Draft>);
}

export function salesOrderMoneyDecimalPlaces(): number {
  return normalizePrecision(firstConfigText(readFixedConfig, moneyLengthPaths), 2);
}

/** Payments take the first setting that is there, even where it is empty. */
export function moneyDecimalPlaces(): number {
  return normalizePrecision(
    moneyLengthPaths.map(readFixedConfig).find(value => value != null),
    2,
  );
}

export function hasSalesOrderTax(draft: OrderAmountPatch): boolean {
  return Boolean(draft.taxEnabled) && Number(draft.taxAmount) > 0;
}

/** In whole units a rate needs no decimal places; callers pass theirs all the same. */
export function salesOrderTaxAmountUnits(taxableUnits: number, rateText: unknown, _places?: number): number {
  const tax = new ExactDecimal(taxableUnits).times(taxRateOf(rateText)).dividedBy(100);
  // No "-0" where a discount left less than half a unit of tax below zero.
  return tax.toDecimalPlaces(0).toNumber() || 0;
}

/** What was overpaid is the change; without an overpayment there is none. */
export function syncSalesOrderChangePayments<Payment extends PaymentRecord>(
  payments: readonly Payment[] | undefined,
  payableUnits: number,
  balanceUnits: number,
  places: number,
): Payment[] {
  if (!payments) return [];
  if (payableUnits <= 0 || balanceUnits >= 0) return payments.filter(payment => !payment.isChange);
  const amount = fromUnits(balanceUnits, places);
  return payments.map(payment => (payment.isChange ? { ...payment, amount } : payment));
}

/** Whether an amount has something below a whole unit of money that could be let go. */
export function canWipeZeroAmount(
  amount: number | undefined,
  places = salesOrderMoneyDecimalPlaces(),
): boolean {
  return wipeFractionUnits(amount, places) > 0;
}

/** Moves the arrears' fraction into the discount; empty where there is none, or where tax is charged. */
export function wipeZeroPatch<Draft extends OrderAmountPatch>(draft: Draft): Partial<Draft> {
  if (hasSalesOrderTax(draft)) return {};
  const places = salesOrderMoneyDecimalPlaces();
  const fraction = wipeFractionUnits(draft.unreceivedAmount, places);
  if (fraction === 0) return {};
  const discountAmount = fromUnits(toUnits(draft.discountAmount, places) + fraction, places);
  return buildSalesOrderAmountPatch(draft, { discountAmount } as Partial<Draft>);
}

/** The server takes the rate that remains: 10 % off is 0.9. */
export function salesOrderDiscountForApi(discountPercent: unknown): number {
  const percent = Number(discountPercent);
  return discountRemainingRate(Number.isFinite(percent) ? Math.min(100, Math.max(0, percent)) : 0);
}

/** The fraction that the server's rate takes off; some actions send the rate in percent. */
export function salesOrderDiscountReductionFromApi(value: unknown): number {
  if (trimmedText(value) === '') return 0;
  const given = Number.isFinite(Number(value)) ? Number(value) : 0;
  if (given < 0) return 0;
  const rate = new ExactDecimal(given).dividedBy(given > 1 ? 100 : 1);
  return Math.max(0, new ExactDecimal(1).minus(rate).toNumber());
}

/** For an order type without totals of its own. Amounts below zero are none here. */
function plainTotals<Draft extends OrderAmountPatch>(draft: Draft, patch: Partial<Draft>): Partial<Draft> {
  const places = moneyDecimalPlaces();
  const { units, money } = moneyUnits(places);

  const products = patch.productAmount ?? 0;
  const discount = units(patch.discountAmount ?? draft.discountAmount);
  const extraFee = units(patch.extraFeeAmount ?? draft.extraFeeAmount);
  const net = Math.max(0, sumOrderAmounts([products, money(extraFee), -money(discount)]));
  const netUnits = units(roundOrderAmount(net, places));

  const taxPaymentDetails = (patch.taxPaymentDetails ?? draft.taxPaymentDetails ?? []).slice(0, 1);
  const rate = patch.taxRate ?? draft.taxRate ?? draft.customerProfile?.iva ?? '';
  const taxed = Boolean(patch.taxEnabled ?? draft.taxEnabled);
  const fromRate = taxed && patch.taxAmount == null;
  const taxable = fromRate ? netUnits : units(patch.taxableAmount ?? draft.taxableAmount ?? net);
  const tax =
    fromRate && taxRateOf(rate) > 0
      ? salesOrderTaxAmountUnits(taxable, rate, places)
      : units(patch.taxAmount ?? draft.taxAmount);
  const taxPaid = patch.taxPaymentDetails
    ? paymentUnits(taxPaymentDetails, places)
    : units(patch.taxPaidAmount ?? draft.taxPaidAmount);

  const chargedTax = taxed ? tax : 0;
  const collectedTax = taxed ? taxPaid : 0;
  const payable = Math.max(0, units(roundOrderAmount(sumOrderAmounts([net, money(chargedTax)]), places)));
  const received = regularPaymentUnits(patch.paymentDetails ?? draft.paymentDetails, places) + collectedTax;
  return {
    ...patch,
    productAmount: money(units(roundOrderAmount(products, places))),
    discountAmount: money(discount),
    extraFeeAmount: money(extraFee),
    receivedAmount: money(received),
    actualPayableAmount: money(payable),
    unreceivedAmount: money(payable - received),
    taxPaymentDetails,
    taxableAmount: taxed ? money(taxable) : 0,
    taxAmount: money(chargedTax),
    taxPaidAmount: money(collectedTax),
    taxOwedAmount: money(Math.max(0, chargedTax - collectedTax)),
  };
}

/** What the goods cost after a patch, unrounded. */
export function orderProductAmount(draft: OrderAmountPatch, patch: OrderAmountPatch): number {
  if (patch.items) return sumLineAmounts(patch.items);
  if (patch.productAmount != null) return patch.productAmount;
  return draft.items && draft.items.length > 0 ? sumLineAmounts(draft.items) : (draft.productAmount ?? 0);
}

const untaxed = {
  taxEnabled: false,
  taxableAmount: 0,
  taxRate: '',
  taxAmount: 0,
  taxPaidAmount: 0,
  taxOwedAmount: 0,
  taxType: '1',
  taxPaymentDetails: [] as readonly PaymentRecord[],
};

function salesTax(
  draft: OrderAmountPatch,
  patch: OrderAmountPatch,
  netUnits: number,
  places: number,
): typeof untaxed {
  if (!(patch.taxEnabled ?? draft.taxEnabled)) return untaxed;
  const units = (amount: number | undefined) => toUnits(amount, places);
  const carries = (field: keyof OrderAmountPatch) => field in patch;

  const switchedOn = !draft.taxEnabled;
  const followsNet =
    switchedOn ||
    units(draft.taxableAmount) === 0 ||
    carries('items') ||
    carries('productAmount') ||
    carries('extraFeeAmount') ||
    carries('discountAmount');
  let taxable = followsNet ? netUnits : units(draft.taxableAmount);
  if (carries('taxableAmount')) taxable = units(patch.taxableAmount);

  // Later an empty rate is one that the user has cleared.
  const customerRate = switchedOn
    ? trimmedText(patch.customerProfile?.iva) || trimmedText(draft.customerProfile?.iva)
    : '';
  const taxRate = carries('taxRate')
    ? trimmedText(patch.taxRate)
    : trimmedText(draft.taxRate) || customerRate;
  const fromRate =
    !carries('taxAmount') &&
    (carries('taxRate') || carries('taxableAmount') || switchedOn || (followsNet && taxRateOf(taxRate) > 0));
  const tax = fromRate
    ? salesOrderTaxAmountUnits(taxable, taxRate, places)
    : units(patch.taxAmount ?? draft.taxAmount);

  const taxPaymentDetails = (patch.taxPaymentDetails ?? draft.taxPaymentDetails ?? []).slice(0, 1);
  const taxPaid = tax === 0 ? 0 : taxPaidUnits(draft, patch, taxPaymentDetails, places);
  return {
    taxEnabled: true,
    taxableAmount: fromUnits(taxable, places),
    taxRate,
    taxAmount: fromUnits(tax, places),
    taxPaidAmount: fromUnits(taxPaid, places),
    taxOwedAmount: fromUnits(tax - taxPaid, places),
    taxType: trimmedText(patch.taxType ?? draft.taxType) || '1',
    taxPaymentDetails,
  };
}

function taxPaidUnits(
  draft: OrderAmountPatch,
  patch: OrderAmountPatch,
  payments: readonly PaymentRecord[],
  places: number,
): number {
  if (patch.taxPaymentDetails) return paymentUnits(payments, places);
  if ('taxPaidAmount' in patch) return toUnits(patch.taxPaidAmount, places);
  const paidBefore = toUnits(draft.taxPaidAmount, places);
  return paidBefore > 0 ? paidBefore : paymentUnits(payments, places);
}

function regularPaymentUnits(payments: readonly PaymentRecord[] | undefined, places: number): number {
  return paymentUnits(
    (payments ?? []).filter(payment => !payment.isChange),
    places,
  );
}

function paymentUnits(payments: readonly PaymentRecord[], places: number): number {
  return payments.reduce((sum, payment) => sum + toUnits(payment.amount, places), 0);
}

function wipeFractionUnits(amount: number | undefined, places: number): number {
  return Math.max(0, toUnits(amount, places)) % 10 ** places;
}

/** A comma is a decimal point; 0 for whatever is no rate. */
function taxRateOf(text: unknown): number {
  const rate = Number(trimmedText(text).replace(/,/g, '.'));
  return Number.isFinite(rate) ? Math.max(0, rate) : 0;
}

/** A change of lines asks for it several times. */
const sumLineAmounts = oncePerObject((lines: readonly OrderItem[]) =>
  sumOrderAmounts(lines.map(line => line.amount)),
);

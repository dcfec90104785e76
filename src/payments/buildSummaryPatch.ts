/*
 * Recomputes a sales order's money after a partial change. Values in the patch win over those of
 * the draft, and goods plus charges less discount give the net amount. The net leads to the tax in
 * `taxUnits`, and both together to what is payable. Payments are then set against that, which
 * fixes the change given back and the open rest. Amounts are compared and subtracted in units of
 * the smallest decimal place and turned back into money for the result.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { moneyUnits } from '#/order/lines/decimalUnits';
import { roundOrderAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import {
  moneyDecimalPlaces,
  orderProductAmount,
  salesOrderTaxAmountUnits,
  syncSalesOrderChangePayments,
} from '#/order/lines/orderTotals';
import { trimmedText } from '#/utils/textOf';
import { regularPayments } from './paymentRecords';

/**
 * A change of a sales order's payments, tax, discount or extra charges, with all totals that follow from it. The page
 * takes it as it is.
 */
export function buildSummaryPatch(draft: OrderDraft, patch: OrderDraftPatch): OrderDraftPatch {
  const places = moneyDecimalPlaces();
  const { units, money } = moneyUnits(places);
  const rounded = (amounts: number[]) => units(sumOrderAmounts(amounts, places));

  const extraCharges = patch.extraCharges ?? draft.extraCharges ?? [];
  const payments = patch.paymentDetails ?? draft.paymentDetails ?? [];
  // At most one tax payment is kept; further records are dropped from the result too.
  const taxPaymentDetails = (patch.taxPaymentDetails ?? draft.taxPaymentDetails ?? []).slice(0, 1);

  const products = orderProductAmount(draft, patch);
  const extraFee = rounded(extraCharges.map(({ amount }) => amount));
  const discount = units(patch.discountAmount ?? draft.discountAmount);
  const net = sumOrderAmounts([products, money(extraFee), -money(discount)]);

  const isTaxed = Boolean(patch.taxEnabled ?? draft.taxEnabled);
  const { taxable, tax } = taxUnits(draft, patch, units(roundOrderAmount(net, places)), places);
  // With the tax at 0 the paid sum is reset to 0 below while the record stays. When tax comes
  // back, the record therefore has to supply the sum again.
  const paidByRecords =
    patch.taxPaymentDetails != null ||
    (patch.taxPaidAmount == null && units(draft.taxAmount) === 0 && taxPaymentDetails.length > 0);
  const taxPaid = paidByRecords
    ? units(taxPaymentDetails[0]?.amount)
    : units(patch.taxPaidAmount ?? draft.taxPaidAmount);
  const collectedTax = tax === 0 ? 0 : taxPaid;

  // Starts from the collected tax, so the result covers goods and tax alike.
  const received = regularPayments(payments).reduce((sum, { amount }) => sum + units(amount), collectedTax);
  const payable = rounded([net, money(tax)]);
  const balance = payable - received;
  const paymentDetails = syncSalesOrderChangePayments(payments, payable, balance, places);
  // Change entries are negative: with 100 payable and 120 paid the balance is -20 and the change
  // -20, so 100 counts as received and 0 stays open.
  const change = paymentDetails.reduce(
    (sum, { isChange, amount }) => sum + (isChange ? units(amount) : 0),
    0,
  );

  return {
    ...patch,
    extraCharges,
    paymentDetails,
    taxPaymentDetails,
    productAmount: roundOrderAmount(products, places),
    extraFeeAmount: money(extraFee),
    discountAmount: money(discount),
    taxableAmount: isTaxed ? money(taxable) : 0,
    taxAmount: money(tax),
    taxPaidAmount: money(collectedTax),
    taxOwedAmount: isTaxed ? money(tax - collectedTax) : 0,
    receivedAmount: money(received + change),
    actualPayableAmount: money(payable),
    unreceivedAmount: money(balance - change),
  };
}

/** The draft's rate, else the customer's; a comma is a decimal point. */
export function taxRateText(draft: OrderDraft, patch: OrderDraftPatch = {}): string {
  // An empty rate counts as given and hides the customer's; only null or undefined falls through.
  return trimmedText(patch.taxRate ?? draft.taxRate ?? draft.customerProfile?.iva).replace(/,/g, '.');
}

/** An entered tax stands until something that it depends on changes. */
function taxUnits(draft: OrderDraft, patch: OrderDraftPatch, netUnits: number, places: number) {
  const { units, money } = moneyUnits(places);
  const followsNet =
    patch.discountAmount != null || patch.extraCharges != null || patch.productAmount != null;
  const isTaxed = Boolean(patch.taxEnabled ?? draft.taxEnabled);
  // A tax that comes with the patch is never recalculated.
  const isDue =
    isTaxed &&
    patch.taxAmount == null &&
    (followsNet || patch.taxableAmount != null || patch.taxRate != null);

  const taxable =
    isDue && followsNet && patch.taxableAmount == null
      ? netUnits
      : units(patch.taxableAmount ?? draft.taxableAmount ?? money(netUnits));
  if (!isTaxed) return { taxable, tax: 0 };

  const rate = taxRateText(draft, patch);
  const isRate = rate !== '' && Number.isFinite(Number(rate));
  // A changed rate always recalculates, even to an empty one. Otherwise a rate of 0 wipes the tax
  // only when the taxable amount was changed, not after a new discount.
  const isFromRate =
    isDue && (patch.taxRate != null || (isRate && (Number(rate) > 0 || patch.taxableAmount != null)));
  const tax = isFromRate
    ? salesOrderTaxAmountUnits(taxable, rate, places)
    : units(patch.taxAmount ?? draft.taxAmount);
  return { taxable, tax };
}

/*
 * Works out the figures of the payment popup while the user types. What is receivable comes first,
 * by one of three ways: refund, tax alone, or the order with its discount as typed. Payments
 * collected earlier and those being typed are then taken off, which leaves the arrears or an
 * overpayment. The flags for giving change and wiping the fraction follow from these. Nothing is
 * stored; the draft stays as it is.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { moneyUnits } from '#/order/lines/decimalUnits';
import { roundOrderAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import {
  canWipeZeroAmount,
  hasSalesOrderTax,
  orderProductAmount,
  salesOrderTaxAmountUnits,
} from '#/order/lines/orderTotals';
import { saleTaxCreatesFund } from '#/order/lines/salePaymentConfig';
import { taxRateText } from './buildSummaryPatch';
import { formatMoney } from './moneyTexts';

interface Entries {
  draft: OrderDraft;
  /** Collected already. */
  pendingPayments: readonly PaymentDetail[];
  /**
   * Texts as typed, by the id of the way of paying.
   */
  amountByType: Readonly<Record<string, string>>;
  /** As typed in the popup; the draft's own counts until that is saved. */
  discountAmount: string;
  isTaxPayment: boolean;
  isRefund: boolean;
  hasChangeDetail: boolean;
  giveChangeEnabled: boolean;
  /**
   * Number of decimal places; with 2, an amount of 100 is 10000 units.
   */
  precision: number;
}

/** What the popup's entries come to, in units where the name says so. */
export function paymentPopupAmounts({ draft, isTaxPayment, isRefund, precision, ...entries }: Entries) {
  const { units, money } = moneyUnits(precision);
  const sumUnits = (amounts: (number | string)[]) => amounts.reduce<number>((sum, a) => sum + units(a), 0);

  const receivedUnits = sumUnits(entries.pendingPayments.map(({ amount }) => amount));
  const currentPaymentUnits = isTaxPayment ? 0 : sumUnits(Object.values(entries.amountByType));

  const storedDiscount = units(draft.discountAmount);
  const discount = units(entries.discountAmount);
  const gross = sumOrderAmounts([orderProductAmount(draft, {}), money(units(draft.extraFeeAmount))]);
  const netUnits = units(roundOrderAmount(sumOrderAmounts([gross, -money(discount)]), precision));
  // Adds the exact amounts and rounds once at the end, so that the difference of two results below
  // is not distorted by rounding in between.
  const payableUnits = (discountUnits: number, taxUnits: number) =>
    units(sumOrderAmounts([gross, -money(discountUnits), money(taxUnits)], precision));

  const storedTax = draft.taxEnabled ? units(draft.taxAmount) : 0;
  const rate = taxRateText(draft);
  // The stored tax stands until the discount really differs, so an entered tax survives opening
  // the popup. An empty or unreadable rate fails the last condition.
  const isTaxNew = draft.taxEnabled && discount !== storedDiscount && Number(rate) > 0;
  const receivableTaxUnits = isTaxNew ? salesOrderTaxAmountUnits(netUnits, rate, precision) : storedTax;

  let receivableUnits: number;
  if (isRefund) receivableUnits = units(draft.actualPayableAmount);
  else if (isTaxPayment) receivableUnits = receivableTaxUnits;
  else {
    const paid = sumUnits((draft.paymentDetails ?? []).map(({ amount }) => amount));
    const changed = payableUnits(discount, receivableTaxUnits) - payableUnits(storedDiscount, storedTax);
    // The payments are added back because the open amount is already net of them, and collected
    // ones are taken off again below. With 110 open and a new discount of 10 at a rate of 10%,
    // payable falls from 110 to 99, so 99 is receivable.
    receivableUnits = units(draft.unreceivedAmount) + paid + changed;
  }

  const orderArrearsUnits = receivableUnits - receivedUnits - currentPaymentUnits;
  const overpaid = Math.max(0, -orderArrearsUnits);
  const isChangeGiven = !isTaxPayment && entries.hasChangeDetail && receivableUnits > 0;
  // Change that is given settles the overpayment: 120 on 100 leaves arrears of 0, while
  // `orderArrearsUnits` stays at -20.
  const arrearsUnits = isChangeGiven ? orderArrearsUnits + overpaid : orderArrearsUnits;
  const arrears = money(arrearsUnits);
  const isOrder = !isRefund && !isTaxPayment;
  const hasPaymentActivity = currentPaymentUnits !== 0 || entries.pendingPayments.length > 0;
  return {
    receivedUnits,
    currentPaymentUnits,
    receivableTaxUnits,
    receivableUnits,
    orderArrearsUnits,
    arrearsUnits,
    arrears,
    changeAmount: money(overpaid),
    /** What an empty amount is filled with: tax that is paid by itself is left out of the order's. */
    paymentAutoFillUnits:
      isOrder && saleTaxCreatesFund() ? netUnits - receivedUnits - currentPaymentUnits : orderArrearsUnits,
    hasPaymentActivity,
    collectedText: formatMoney(money(receivedUnits)),
    showChangeAction:
      isOrder &&
      entries.giveChangeEnabled &&
      receivableUnits > 0 &&
      orderArrearsUnits < 0 &&
      hasPaymentActivity &&
      !entries.hasChangeDetail,
    showWipeZero: isOrder && !hasSalesOrderTax(draft) && canWipeZeroAmount(arrears, precision),
  };
}

/**
 * Derived from the result, so a new figure above is part of the type at once.
 */
export type PaymentPopupAmounts = ReturnType<typeof paymentPopupAmounts>;

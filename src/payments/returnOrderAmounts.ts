import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { basicOrderMoneyDecimalPlaces, buildBasicOrderAmountPatch } from '#/order/form/basicOrder';
import { moneyUnits } from '#/order/lines/decimalUnits';
import { buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import { regularPayments } from './paymentRecords';

/** A return's totals: payable is what can be refunded, received what was. More may be refunded than that. */

type Totals = Pick<OrderDraft, 'actualPayableAmount' | 'receivedAmount' | 'unreceivedAmount'>;

/** With the tax worked out anew. */
export function buildReturnOrderTaxAmountPatch(draft: OrderDraft, patch: OrderDraftPatch): OrderDraftPatch {
  const taxed = buildSalesOrderAmountPatch(draft, patch);
  return withTax(buildBasicOrderAmountPatch({ ...draft, ...taxed }, taxed), taxed.taxAmount);
}

/** With the tax as it is. */
export function buildReturnOrderAmountPatch(draft: OrderDraft, patch: OrderDraftPatch): OrderDraftPatch {
  const taxAmount = 'taxAmount' in patch ? patch.taxAmount : draft.taxAmount;
  return withTax(buildBasicOrderAmountPatch(draft, patch), taxAmount);
}

export function enableReturnOrderTaxPatch(draft: OrderDraft): OrderDraftPatch {
  return buildReturnOrderTaxAmountPatch(draft, { taxEnabled: true });
}

/** For an order as the server sends it, whose payable amount is without tax. */
export function buildLoadedReturnOrderAmountPatch(
  loaded: Pick<OrderDraft, 'actualPayableAmount' | 'taxAmount' | 'paymentDetails'>,
): Totals {
  const { units, money } = moneyUnits(basicOrderMoneyDecimalPlaces());
  const payable = units(loaded.actualPayableAmount) + units(loaded.taxAmount);
  const refunded = regularPayments(loaded.paymentDetails).reduce((sum, { amount }) => sum + units(amount), 0);
  return {
    actualPayableAmount: money(payable),
    receivedAmount: money(refunded),
    unreceivedAmount: money(payable - refunded),
  };
}

function withTax(totals: OrderDraftPatch, taxAmount: number | undefined): OrderDraftPatch {
  const { units, money } = moneyUnits(basicOrderMoneyDecimalPlaces());
  const payable = units(totals.actualPayableAmount) + units(taxAmount);
  return {
    ...totals,
    actualPayableAmount: money(payable),
    unreceivedAmount: money(payable - units(totals.receivedAmount)),
  };
}

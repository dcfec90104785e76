/*
 * Works out what else changes in a return order's draft when its customer or currency changes.
 * Both functions return a patch and leave the draft as it is, and both empty the linked sales
 * where these no longer fit.
 */
import { isSameAfterSlip } from '#/order/customer/formerCustomer';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { applyCustomerDiscountToOrderItems } from '#/order/form/orderItemEditing';
import { type CustomerSelection, customerSelectionPatch } from '#/order/lines/customerPatches';
import { salesOrderCustomerSalesmanPatch } from '#/order/lines/salesOrderPolicies';
import { buildReturnOrderTaxAmountPatch } from '#/payments/returnOrderAmounts';
import { trimmedText } from '#/utils/textOf';

/**
 * Discount, tax and salesman follow the customer; the note and the currency are the order's own. The linked sales were
 * the former customer's.
 */
export function returnOrderCustomerPatch(
  draft: OrderDraft,
  customer: CustomerSelection | null,
  { bringsDiscount }: { bringsDiscount: boolean },
): OrderDraftPatch {
  // Taken out by name so that the rest can be spread without overwriting the order's own values.
  const { remark, currencyId, currencyName, currencySymbol, ...patch } = customerSelectionPatch(
    draft,
    customer,
  );
  const profile = customer?.profile;
  const isSame = isSameAfterSlip(draft, customer);
  // Later spreads win over the customer's patch. With tax enabled, a draft rate of '10' and a
  // profile rate of '22', another customer gives '22', while the same one keeps '10'; a profile
  // without a rate gives ''.
  return buildReturnOrderTaxAmountPatch(draft, {
    ...patch,
    formerCustomer: undefined,
    ...salesOrderCustomerSalesmanPatch(draft, isSame ? null : customer),
    ...(draft.taxEnabled && profile && !(isSame && draft.taxRate) && { taxRate: profile.iva ?? '' }),
    ...(customer &&
      bringsDiscount && {
        items: applyCustomerDiscountToOrderItems(draft.items, profile?.discount || customer.discount),
      }),
    relatedSalesOrders: [],
  });
}

/** Sales in another currency can't be linked. */
export function returnOrderCurrencyPatch(draft: OrderDraft, patch: OrderDraftPatch): OrderDraftPatch {
  const currencyId = trimmedText(patch.currencyId);
  // A patch without a currency, or with the one that the draft has, keeps the links.
  const isAnother = currencyId !== '' && currencyId !== trimmedText(draft.currencyId);
  return isAnother ? { ...patch, relatedSalesOrders: [] } : patch;
}

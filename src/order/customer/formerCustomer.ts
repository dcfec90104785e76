import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { type CustomerSelection, customerInputTextPatch } from '#/order/lines/customerPatches';
import { trimmedText } from '#/utils/textOf';

/**
 * A letter slips easily into a customer's name. Until a customer is chosen, the order remembers whose name was typed
 * over: goods still take their discount, and chosen again they are no other customer.
 */

type WithCustomer = Pick<OrderDraft, 'customerId' | 'customerProfile' | 'formerCustomer'>;

export function typedCustomerPatch(draft: WithCustomer, name: string): OrderDraftPatch {
  const { customerId: id, customerProfile, formerCustomer } = draft;
  return {
    ...customerInputTextPatch(name),
    formerCustomer: id === '' ? formerCustomer : { id, discount: customerProfile?.discount },
  };
}

export function lastCustomerId({ customerId, formerCustomer }: WithCustomer): string {
  return customerId || (formerCustomer?.id ?? '');
}

/** What a saved order has settled with its customer stays after a slip in the name. */
export function isSameAfterSlip(draft: OrderDraft, customer: CustomerSelection | null): boolean {
  const isSlip =
    draft.customerId === '' && customer?.id !== undefined && customer.id === lastCustomerId(draft);
  return isSlip && trimmedText(draft.document.meta.id) !== '';
}

/** In percent, of new goods. */
export function customerDiscount({ customerProfile, formerCustomer }: WithCustomer): string | undefined {
  return (customerProfile ?? formerCustomer)?.discount;
}

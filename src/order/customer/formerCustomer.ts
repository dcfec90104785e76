import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { customerInputTextPatch } from '#/order/lines/customerPatches';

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

/** In percent, of new goods. */
export function customerDiscount({ customerProfile, formerCustomer }: WithCustomer): string | undefined {
  return (customerProfile ?? formerCustomer)?.discount;
}

/*
 * Works out what changes on a sales order when its customer is chosen. The address comes first and
 * may have to be loaded; the patch is then built from it without waiting. The patch holds no
 * totals, so the caller has to run it through the amount calculation.
 */
import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { isSameAfterSlip } from '#/order/customer/formerCustomer';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { applyCustomerDiscountToOrderItems } from '#/order/form/orderItemEditing';
import type { CustomerSelection } from '#/order/lines/customerPatches';
import { textValue } from '#/order/lines/orderValueHelpers';
import { salesOrderCustomerSalesmanPatch } from '#/order/lines/salesOrderPolicies';
import {
  loadSalesOrderCustomerShippingAddress,
  type ShippingAddress,
  shippingAddressFromCustomerProfile,
} from '#/order/lines/shippingAddress';

interface FormerChoice {
  /** Also while another name is being typed. */
  formerCustomerId: string;
  /**
   * Switches off the shortcut that leaves the address alone for an unchanged customer.
   */
  isCreate: boolean;
  /**
   * Lets the address in the customer's profile stand in when none is loaded.
   */
  isDefault: boolean;
}

/** Where the goods go once this customer is chosen. */
export async function addressOfNewCustomer(
  { shippingAddress }: OrderDraft,
  customer: CustomerSelection | null,
  { formerCustomerId, isCreate, isDefault }: FormerChoice,
): Promise<ShippingAddress> {
  // Returns the same object and not a copy, so that salesOrderCustomerPatch sees no change of
  // address and leaves the carrier's state alone.
  if (!isCreate && textValue(customer?.id) === formerCustomerId) return shippingAddress;
  const empty = createBasicOrderDraft().shippingAddress;
  const own = isDefault ? shippingAddressFromCustomerProfile(customer?.profile, empty) : empty;
  return (customer && (await loadSalesOrderCustomerShippingAddress(customer.id))) ?? own;
}

interface Choice {
  shippingAddress: ShippingAddress;
  /** The lines take the customer's discount. */
  bringsDiscount: boolean;
}

/** What follows from the choice, but for the totals. */
export function salesOrderCustomerPatch(
  draft: OrderDraft,
  customer: CustomerSelection | null,
  { shippingAddress, bringsDiscount }: Choice,
): OrderDraftPatch {
  const profile = customer?.profile;
  // True when the name was only mistyped and the former customer is back; the order then keeps its
  // salesman, and its tax rate if it has one: '22' stays, while '' becomes the profile's rate.
  const isSame = isSameAfterSlip(draft, customer);
  // Without a customer the customer fields are emptied, not skipped. Setting formerCustomer to
  // undefined ends the memory of the slip.
  return {
    customerId: textValue(customer?.id),
    customerName: customer?.name ?? '',
    customerTypeId: textValue(customer?.type),
    customerTypeName: AppFixedConfigAccessor.multiClient() ? (customer?.typeName ?? '') : '',
    customerProfile: profile ?? null,
    formerCustomer: undefined,
    ...salesOrderCustomerSalesmanPatch(draft, isSame ? null : customer),
    shippingAddress,
    // A carrier that is chosen again has yet to bring its data to the new address.
    ...(shippingAddress !== draft.shippingAddress && { formerLogisticsId: '' }),
    ...(draft.taxEnabled && !(isSame && draft.taxRate) && { taxRate: profile?.iva ?? '' }),
    ...(customer &&
      bringsDiscount && {
        items: applyCustomerDiscountToOrderItems(draft.items, profile?.discount || customer.discount),
      }),
  };
}

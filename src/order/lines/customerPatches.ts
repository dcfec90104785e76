import { currencySymbolForIdOrNo, isUsableCurrencyId, resolveSalesOrderDefaultCurrency } from './currencies';
import {
  type CustomerAddressProfile,
  type ShippingAddress,
  shippingAddressFromCustomerProfile,
} from './shippingAddress';

export interface CustomerProfile extends CustomerAddressProfile {
  currencyId?: string;
  employeeId?: string;
  employeeName?: string;
  comments?: string;
}

/** What the customer pickers hand over. */
export interface CustomerSelection {
  id?: string;
  name?: string;
  type?: string;
  typeName?: string;
  currencyId?: string;
  employeeId?: string;
  employeeName?: string;
  profile?: CustomerProfile | null;
}

/** The fields of an order's draft that follow its customer. */
export interface CustomerDraftFields {
  customerId?: string;
  customerName?: string;
  customerTypeId?: string;
  customerTypeName?: string;
  customerProfile?: CustomerProfile | null;
  currencyId?: string;
  currencyName?: string;
  currencySymbol?: string;
  salesmanId?: string;
  salesmanName?: string;
  remark?: string;
  shippingAddress?: ShippingAddress | null;
}

/** Typing a name lets go of the customer chosen before. */
export function customerInputTextPatch(name: string): CustomerDraftFields {
  return {
    customerId: '',
    customerName: name,
    customerTypeId: '',
    customerTypeName: '',
    customerProfile: null,
  };
}

export function customerSelectionPatch(
  draft: CustomerDraftFields,
  customer: CustomerSelection | null | undefined,
): CustomerDraftFields {
  const profile = customer?.profile;
  const customerCurrencyId = (customer?.currencyId || profile?.currencyId || '').trim();
  const currencyId = isUsableCurrencyId(customerCurrencyId)
    ? customerCurrencyId
    : draft.currencyId || resolveSalesOrderDefaultCurrency().id;
  return {
    customerId: customer?.id ?? '',
    customerName: customer?.name ?? '',
    customerTypeId: customer?.type ?? '',
    customerTypeName: customer?.typeName ?? '',
    customerProfile: profile ?? null,
    currencyId,
    // Views show the code where the name equals the id.
    currencyName: currencyId,
    currencySymbol: currencySymbolForIdOrNo(currencyId),
    salesmanId: profile?.employeeId || draft.salesmanId,
    salesmanName: profile?.employeeName || draft.salesmanName,
    remark: profile?.comments || draft.remark,
    shippingAddress: shippingAddressFromCustomerProfile(profile, draft.shippingAddress),
  };
}

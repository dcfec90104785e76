import { trimmedText } from '#/utils/textOf';
import { currencySymbolForIdOrNo, isUsableCurrencyId, resolveSalesOrderDefaultCurrency } from './currencies';
import { textValue } from './orderValueHelpers';
import {
  type CustomerAddressEntry,
  type CustomerAddressProfile,
  type ShippingAddress,
  shippingAddressFromCustomerProfile,
} from './shippingAddress';

/** What an order keeps of its customer. */
export interface CustomerProfile extends CustomerAddressProfile {
  id?: string;
  name?: string;
  typeId?: string;
  typeName?: string;
  currencyId?: string;
  employeeId?: string;
  employeeName?: string;
  /** Percent off. */
  discount?: string;
  /** Tax rate in percent. */
  iva?: string;
  comments?: string;
}

/** What the customer pickers hand over. */
export interface CustomerSelection {
  id?: string;
  /** The name, as the lists of choices show it. */
  value?: string;
  name?: string;
  /** The id of the client type. */
  type?: string;
  typeName?: string;
  currencyId?: string;
  employeeId?: string;
  employeeName?: string;
  /** Percent off. */
  discount?: string;
  /** Tax rate in percent. */
  iva?: string;
  comments?: string;
  countryId?: unknown;
  countryName?: string;
  address?: readonly CustomerAddressEntry[];
  profile?: CustomerProfile | null;
  /** The row of the local database. */
  raw?: Record<string, unknown>;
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
  shippingAddress?: ShippingAddress;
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

/** Ids may arrive as numbers; the draft holds texts. */
export function customerSelectionPatch(
  draft: CustomerDraftFields,
  customer: CustomerSelection | null | undefined,
): CustomerDraftFields {
  const profile = customer?.profile;
  const customerCurrencyId = trimmedText(customer?.currencyId || profile?.currencyId);
  const currencyId = isUsableCurrencyId(customerCurrencyId)
    ? customerCurrencyId
    : draft.currencyId || resolveSalesOrderDefaultCurrency().id;
  return {
    customerId: textValue(customer?.id),
    customerName: customer?.name ?? '',
    customerTypeId: textValue(customer?.type),
    customerTypeName: customer?.typeName ?? '',
    customerProfile: profile ?? null,
    currencyId,
    // Views show the code where the name equals the id.
    currencyName: currencyId,
    currencySymbol: currencySymbolForIdOrNo(currencyId),
    salesmanId: textValue(profile?.employeeId) || draft.salesmanId,
    salesmanName: profile?.employeeName || draft.salesmanName,
    remark: profile?.comments || draft.remark,
    shippingAddress: shippingAddressFromCustomerProfile(profile, draft.shippingAddress),
  };
}

/** One shipping address, as the server, the order pages and the host exchange it; all values are texts. */
export interface AddressDic {
  id?: string;
  contact?: string;
  street1?: string;
  street2?: string;
  post_code?: string;
  provinces?: string;
  city?: string;
  country_id?: string;
  country_name?: string;
  mobile?: string;
  phone?: string;
  email?: string;
  default_courier?: string;
  /** The customer's number at that courier. */
  client_number?: string;
  /** "1" yes, "0" no. */
  is_default?: string;
  /** The server may send more; an edited address goes back with all of it. */
  [further: string]: unknown;
}

export const emptyAddress: AddressDic = {
  is_default: '0',
  contact: '',
  street1: '',
  street2: '',
  post_code: '',
  provinces: '',
  city: '',
  country_name: '',
  country_id: '',
  mobile: '',
  phone: '',
  email: '',
  default_courier: '',
  client_number: '',
};

/** Any one of them makes an address. */
const countingFields = [
  'contact',
  'street1',
  'street2',
  'post_code',
  'provinces',
  'city',
  'country_name',
  'mobile',
  'phone',
  'email',
  'default_courier',
  'client_number',
] as const;

export function isBlankAddress(address: AddressDic): boolean {
  return countingFields.every(field => joinNonEmpty(address[field]) === '');
}

/** Whether two records say the same, whatever else the server or the form has put beside it. */
export function isSameAddress(one: AddressDic, other: AddressDic): boolean {
  // A country's name depends on who tells it.
  const fields = Object.keys(emptyAddress).filter(
    field => field !== 'country_name' && field !== 'is_default',
  );
  return (
    isDefaultAddress(one) === isDefaultAddress(other) &&
    fields.every(field => joinNonEmpty(one[field]) === joinNonEmpty(other[field]))
  );
}

export function isDefaultAddress({ is_default }: AddressDic): boolean {
  return String(is_default) === '1';
}

export function joinNonEmpty(...parts: unknown[]): string {
  return parts
    .map(part => String(part ?? '').trim())
    .filter(part => part !== '')
    .join(' ');
}

/** What the server takes to make a listed address the default one. */
export function defaultAddressChange(address: AddressDic): AddressDic {
  const { id, country_id, provinces, city, street1, street2, post_code } = address;
  const { contact, email, mobile, phone, default_courier, client_number } = address;
  return {
    id,
    country_id,
    provinces,
    city,
    street1,
    street2,
    post_code,
    contact,
    email,
    mobile,
    phone,
    default_courier,
    client_number,
    is_default: '1',
  };
}

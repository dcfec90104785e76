/*
 * Brings a sales order's delivery address into one shape from two sources and renders it as text
 * lines. One path queries the database through the app bridge and maps the row found; the other
 * reads the entries that a customer profile already holds. Both yield text fields that are empty
 * strings when a value is missing, so the renderer can trim and join them without checks.
 */
import { getCurrentAppBridgeContext } from '#/bridge/AppBridgeContext';
import { createAppBridgeSql } from '#/bridge/appChannels';
import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';

export interface ShippingAddress {
  receiverName: string;
  street1: string;
  street2: string;
  cityName: string;
  provinceName: string;
  /** A number from the local database, a text from elsewhere. */
  countryId?: unknown;
  countryName: string;
  postalCode: string;
  phone: string;
  mobile: string;
  email: string;
  defaultCourier: string;
  clientNumber: string;
}

/** What the customer pickers know of a customer's address. */
export interface CustomerAddressProfile {
  countryId?: unknown;
  countryName?: string;
  address: readonly CustomerAddressEntry[];
}

export interface CustomerAddressEntry {
  key: string;
  show?: string;
  /** Only the country has one: its id. */
  value?: unknown;
}

/** The customer's default address, else the newest; nothing when there is none or it can't be read. */
export async function loadSalesOrderCustomerShippingAddress(
  clientID: unknown,
): Promise<ShippingAddress | undefined> {
  // The client id travels as a binding; only the column name, one of two fixed literals, is
  // spliced into the text. With addresses 4 (default) and 9 the query returns 4, without a default
  // 9. The left join keeps an address whose country has no district row.
  const sql = [
    `select cda.*, d.${countryNameColumn()} as country_name`,
    'from client_delivery_address cda left join district d on d.id=cda.country_id',
    'where cda.client_id=:clientID',
    'order by case when cda.is_default=1 then 0 else 1 end, cda.id desc limit 1',
  ].join(' ');
  try {
    const answer = await createAppBridgeSql(getCurrentAppBridgeContext()).executeSql(
      { sql, bindings: { clientID } },
      { scene: 'sales-order-customer-address' },
    );
    const [row] = normalizeSqlRows(answer);
    // An empty result leaves `row` undefined, which passes through as the answer.
    return row && shippingAddressFromAddressItem(row);
  } catch (error) {
    console.warn('[SalesOrderShippingAddress] 收货地址查询失败', error);
    return undefined;
  }
}

/** Of the table `district`, in the user's language. */
export function countryNameColumn(): string {
  // `String` makes 1 and '1' equal; a missing setting becomes 'undefined' and so selects
  // `district_name`.
  const server = AppFixedConfigAccessor.objectForNestedKeyPath('login_data.visit_server_id');
  return String(server) === '1' ? 'district_name_en' : 'district_name';
}

/** Reads a row of `client_delivery_address`. */
export function shippingAddressFromAddressItem(row: Record<string, unknown>): ShippingAddress {
  // Null and absent columns become '', while a numeric 0 stays as '0'.
  const text = (column: string) => String(row[column] ?? '').trim();
  return {
    receiverName: text('contact'),
    street1: text('street1'),
    street2: text('street2'),
    cityName: text('city'),
    provinceName: text('provinces'),
    countryId: row.country_id,
    countryName: text('country_name'),
    postalCode: text('post_code'),
    phone: text('phone'),
    mobile: text('mobile'),
    email: text('email'),
    defaultCourier: text('default_courier'),
    clientNumber: text('client_number'),
  };
}

/**
 * Parts are joined by two spaces and empty ones vanish: '75001', '', 'Paris', 'France' gives
 * '75001  Paris  France'.
 */
export function salesOrderShippingAddressLines(address: ShippingAddress): string[] {
  return [
    addressLine('', address.receiverName),
    addressLine('', address.street1, address.street2),
    addressLine('', address.postalCode, address.provinceName, address.cityName, address.countryName),
    addressLine('E-mail: ', address.email),
    addressLine('TEL: ', address.mobile, address.phone),
    addressLine('Transport: ', address.defaultCourier, address.clientNumber),
  ].filter(line => line !== '');
}

/** The address that a chosen customer brings; `fallback` when the customer has no profile. */
export function shippingAddressFromCustomerProfile<Fallback>(
  profile: CustomerAddressProfile | null | undefined,
  fallback: Fallback,
): ShippingAddress | Fallback {
  if (!profile) return fallback;
  // Tries the keys in order and moves on when the text shown is empty. Of several entries with one
  // key only the first is looked at.
  const shown = (...keys: string[]) => {
    for (const key of keys) {
      const text = profile.address.find(entry => entry.key === key)?.show;
      if (text) return text;
    }
    return '';
  };
  return {
    receiverName: shown('contact'),
    // Older servers misspell the street.
    street1: shown('street1', 'address_street1', 'treet1'),
    street2: shown('street2', 'address_street2'),
    cityName: shown('city', 'address_city'),
    provinceName: shown('provinces', 'address_provinces'),
    countryId: profile.countryId,
    countryName: profile.countryName || shown('country_id'),
    postalCode: shown('post_code'),
    phone: shown('phone'),
    mobile: shown('mobile'),
    email: shown('email'),
    defaultCourier: shown('default_courier'),
    clientNumber: shown('client_number'),
  };
}

function addressLine(prefix: string, ...parts: string[]): string {
  const text = parts
    .map(part => part.trim())
    .filter(part => part !== '')
    .join('  ');
  // The prefix waits for real text, else a lone 'TEL: ' would survive the filter for empty lines.
  return text === '' ? '' : `${prefix}${text}`;
}

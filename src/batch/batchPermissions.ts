/*
 * Turns the loosely typed company configuration into two objects of rights for batch screens. A
 * section that is absent or no record counts as empty, so its rights fall back to their defaults.
 * The price rights take `mantissa` from the general ones, and what the opener of the screen gives
 * goes before the user's role.
 */
import { isOneSwitch } from '#/order/lines/configReading';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/** What the company's settings let a batch screen show and change. */

type Configuration = Record<string, unknown>;

export interface BatchPermission {
  color: boolean;
  size: boolean;
  mantissa: boolean;
  multiStorage: boolean;
  storageFormat: unknown;
  /** Quantities count pieces; else cartons. */
  storageFormatIsQty: boolean;
}

export interface BatchPricePermission {
  price: boolean;
  money: boolean;
  discount: boolean;
  /** Decimal places of a price. */
  length: number;
  mantissa: boolean;
}

/** Set by whoever opens the screen: they hold over the user's own rights. */
export interface GivenPricePermission {
  pricePermission?: boolean;
  discountPermission?: boolean;
}

export function buildBatchPermission(configuration: Configuration = {}): BatchPermission {
  const sale = sectionOf(configuration, 'sale');
  // Without a storage format '1' is assumed, so quantities count pieces by default; 1 and '1' both
  // pass the numeric test below.
  const storageFormat = configuration.storage_format ?? '1';
  return {
    color: isOneSwitch(sale.color),
    size: isOneSwitch(sale.size),
    mantissa: isOneSwitch(sale.mantissa),
    multiStorage: textOf(configuration.multi_storage) === '1',
    storageFormat,
    storageFormatIsQty: Number(storageFormat) === 1,
  };
}

export function buildBatchPricePermission(
  configuration: Configuration,
  given: GivenPricePermission = {},
): BatchPricePermission {
  const { role_price, user_client_type } = sectionOf(configuration, 'login_user');
  // A digit anywhere in the text is enough: '12' gives both `price` and `money`.
  const rights = textOf(role_price);
  // An empty text or list counts as no client type, and then the role alone doesn't open prices.
  const hasClientType =
    (typeof user_client_type === 'string' || Array.isArray(user_client_type)) && user_client_type.length > 0;
  // Only null or undefined falls through to the user's rights; a given false is final.
  const price = given.pricePermission ?? (rights.includes('1') && hasClientType);
  const money = rights.includes('2');
  // Discounts need this setting and one of the two rights, so a given `pricePermission` of false
  // still leaves them to a role with '2'.
  const givesDiscounts = sectionOf(configuration, 'sale').sale_client_count_money === '1';
  // '3' becomes 3; a fraction, a negative or a text that is no number ends as 2.
  const length = Number(configuration.price_length ?? 2);
  return {
    price,
    money,
    discount: given.discountPermission ?? (givesDiscounts && (price || money)),
    length: Number.isInteger(length) && length >= 0 ? length : 2,
    mantissa: buildBatchPermission(configuration).mantissa,
  };
}

function sectionOf(configuration: Configuration, name: string): Configuration {
  const section = configuration[name];
  return isRecord(section) ? section : {};
}

/*
 * Turns the configuration, the user's rights and the order type into flags and decimal places for
 * showing an order's lines. Decimals are worked out first, since both outcomes carry them. Without
 * a configuration the answer is open, and only the lines decide about warehouses. Otherwise
 * stock-in orders and all others take separate routes: each has its own right codes and discount
 * switch, stock-in orders have a further switch over all prices, and the others need a client type
 * for the price.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { isSwitchedOn } from '#/config/configPaths';
import { type ConfigReader, firstSetValue, isOneSwitch } from '#/order/lines/configReading';
import { normalizePrecision } from '#/order/lines/decimalUnits';
import type { OrderItem } from '#/order/lines/OrderItem';
import { resolveSaleProductConfig } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { hasPriceRight } from '#/order/lines/salesOrderPolicies';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** What a user may see of an order's lines, and how it is written. */
export interface OrderSelectedProductsPermission {
  price: boolean;
  /** Every kind of amount, from the line's to the order's. */
  money: boolean;
  discount: boolean;
  /** Marks of opened cartons. */
  mantissa: boolean;
  /** Marks that compare a price with the customer type's. */
  showComparePrice?: boolean;
  /** Warehouses are shown, and part a product's lines. */
  multiStorage: boolean;
  moneyLength: number;
  priceLength?: number;
}

interface Request {
  fixedConfig?: Pick<AppFixedConfigSnapshot, 'rawData' | 'objectForNestedKeyPath'> | null;
  items?: readonly OrderItem[];
  orderType?: OrderType;
}

/**
 * Codes looked for in the user's `role_price`. Stock-in orders have their own pair, so a user with
 * '1,2' sees sales figures but no stock-in figures.
 */
const rights = {
  sale: { price: '1', money: '2' },
  stockIn: { price: '3', money: '4' },
};

/** Everything is shown until the configuration has arrived. */
export function resolveOrderSelectedProductsPermission({
  fixedConfig,
  items = [],
  orderType,
}: Request = {}): OrderSelectedProductsPermission {
  // Without a configuration every path reads as undefined, so the code below needs no check of its
  // own.
  const read: ConfigReader = path => fixedConfig?.objectForNestedKeyPath(path);
  const isStockIn = orderType === 'stock-in-order';
  const decimals = {
    moneyLength: normalizePrecision(firstSetValue(read, ['config.money_length', 'money_length']), 2),
    priceLength: normalizePrecision(firstSetValue(read, ['config.price_length', 'price_length']), 2),
  };
  // Both have to be missing. An empty object as `rawData` already counts as arrived, and the
  // switches and rights then decide.
  if (fixedConfig?.rawData == null && read('.') == null) {
    return {
      price: true,
      money: true,
      discount: true,
      mantissa: true,
      showComparePrice: true,
      multiStorage: !isStockIn && items.some(hasWarehouse),
      ...decimals,
    };
  }

  const sale = sectionOf(read, 'sale');
  const user = sectionOf(read, 'login_user');
  // Compared as text, so 1 and '1' both pass. A missing switch hides the prices of a stock-in
  // order just as 0 does.
  const showsPrices = !isStockIn || trimmedText(stockInPriceSwitch(read)) === '1';
  const codes = isStockIn ? rights.stockIn : rights.sale;
  const money = showsPrices && hasPriceRight(user.role_price, codes.money);
  // Unlike money, the price outside stock-in orders also needs a client type: role '1,2' with an
  // empty type gives money without price.
  const price =
    showsPrices &&
    hasPriceRight(user.role_price, codes.price) &&
    (isStockIn || isFilled(user.user_client_type));
  const discountSwitch = isStockIn
    ? sectionOf(read, 'instock').show_discount_money
    : sale.sale_client_count_money;
  // A discount needs its switch and at least one of price and money, so it can't appear where both
  // are hidden. Warehouses stay off in stock-in orders whatever the settings say.
  return {
    price,
    money,
    discount: isSwitchedOn(discountSwitch) && (price || money),
    mantissa: resolveSaleProductConfig(read).mantissaEnabled || isSwitchedOn(sale.mantissa),
    showComparePrice: isSwitchedOn(
      firstSetValue(read, ['config.book_show_compare_price', 'book_show_compare_price']),
    ),
    multiStorage:
      !isStockIn && ['config.multi_storage', 'multi_storage'].some(path => isOneSwitch(read(path))),
    ...decimals,
  };
}

/**
 * The section's own value wins even when it is 0, because `??` passes over null and undefined
 * alone. Only then are the other places searched.
 */
function stockInPriceSwitch(read: ConfigReader): unknown {
  return (
    sectionOf(read, 'instock').instock_price_show ??
    firstSetValue(read, [
      'fixed_config.config.instock.instock_price_show',
      'config.instock.instock_price_show',
      'instock.instock_price_show',
      'config.instock_price_show',
      'instock_price_show',
    ])
  );
}

/**
 * A list counts by its length, other values by their text, so blanks alone are not filled.
 */
function isFilled(value: unknown): boolean {
  return Array.isArray(value) ? value.length > 0 : trimmedText(value) !== '';
}

/**
 * One of the three is enough: an empty name falls through to the number, then to the id.
 */
function hasWarehouse(line: OrderItem): boolean {
  return trimmedText(line.warehouseName || line.warehouseNo || line.warehouseId) !== '';
}

/**
 * Anything but a record becomes an empty object, so that callers can read settings from it without
 * a check; they then get undefined.
 */
function sectionOf(read: ConfigReader, name: string): Record<string, unknown> {
  const section = firstSetValue(read, [`config.${name}`, name]);
  return isRecord(section) ? section : {};
}

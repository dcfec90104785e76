/*
 * Derives from the fixed configuration what a user may see of a saved stock-in and whether it may
 * be edited or deleted. One resolver reads switches, price rights and purview through a single
 * path reader and returns a plain policy object; the other narrows that policy to the permission
 * that the list of selected products expects. Nothing is kept between calls.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { hasRight } from '#/config/hasRight';
import { recordOf } from '#/data/serverValues';
import { firstSetValue, isOneSwitch } from '#/order/lines/configReading';
import {
  type ProductConfig,
  resolveOrderPriceDecimalPlaces,
  resolveStockInProductConfig,
} from '#/order/lines/productConfig';
import { hasPriceRight } from '#/order/lines/salesOrderPolicies';
import type { OrderSelectedProductsPermission } from '#/order/selected-list/selectedProductsPermission';
import { trimmedText } from '#/utils/textOf';

type FixedConfig = Pick<AppFixedConfigSnapshot, 'objectForNestedKeyPath'>;

/** What a user may see of a saved stock-in, and do with it. */
export interface StockInOrderDetailPolicy {
  displayConfig: ProductConfig;
  showWarehouse: boolean;
  /** Logistics company, freight and its currency. */
  showLogisticsFunds: boolean;
  showExchangeRate: boolean;
  showPrice: boolean;
  /** Amounts of lines and of the order. */
  showMoney: boolean;
  showEdit: boolean;
  showDelete: boolean;
  showDiscount: boolean;
  moneyLength: number;
  priceLength: number;
}

export function resolveStockInOrderDetailPolicy({
  objectForNestedKeyPath: read,
}: FixedConfig): StockInOrderDetailPolicy {
  // The path below `config` goes before the bare name at the root.
  const company = (name: string) => firstSetValue(read, [`config.${name}`, name]);
  const section = recordOf(company('instock'));
  // The `instock` section is asked first, and the places are tried only where it has null or
  // nothing under the name. An empty text or 0 in the section therefore stands and hides the later
  // places.
  const setting = (name: string, ...places: string[]) =>
    section[name] ??
    firstSetValue(
      read,
      places.map(place => place + name),
    );
  const everywhere = ['config.instock.', 'instock.', 'config.', ''];

  const rolePrice = recordOf(company('login_user')).role_price;
  // The setting must read as the text 1; a boolean `true` shows no prices.
  const showsPrices =
    trimmedText(setting('instock_price_show', 'fixed_config.config.instock.', ...everywhere)) === '1';
  // The two rights are independent: a `role_price` of [4] gives amounts without prices. Both need
  // the switch above.
  const showPrice = showsPrices && hasPriceRight(rolePrice, '3');
  const showMoney = showsPrices && hasPriceRight(rolePrice, '4');

  const purview = { Instock: firstSetValue(read, ['purview.Instock', 'config.purview.Instock']) };
  // Compared as texts, so '2' and 2 are one currency. Where neither is set they are equal as well,
  // and the exchange rate stays hidden.
  const isForeignCurrencyUsed = trimmedText(company('factory_currency')) !== trimmedText(company('currency'));
  // A missing length counts as 3, and so does a negative one or one that is no finite number; 0 is
  // kept.
  const moneyLength = Number(company('money_length') ?? 3);
  return {
    displayConfig: resolveStockInProductConfig(read),
    showWarehouse: isOneSwitch(company('multi_storage')),
    showLogisticsFunds: isOneSwitch(setting('instock_logistics_funds', ...everywhere)),
    showExchangeRate: isOneSwitch(setting('edit_instock_rate', ...everywhere)) && isForeignCurrencyUsed,
    showPrice,
    showMoney,
    showEdit: hasRight(purview, 'Instock', 'update'),
    showDelete: hasRight(purview, 'Instock', 'delete'),
    showDiscount:
      isOneSwitch(setting('show_discount_money', 'config.instock.', 'instock.')) && (showPrice || showMoney),
    moneyLength: Number.isFinite(moneyLength) && moneyLength >= 0 ? moneyLength : 3,
    priceLength: resolveOrderPriceDecimalPlaces(read),
  };
}

export function resolveStockInOrderDetailProductPermission(
  fixedConfig: FixedConfig,
): OrderSelectedProductsPermission {
  const policy = resolveStockInOrderDetailPolicy(fixedConfig);
  // `multiStorage` is false here whatever `showWarehouse` says.
  return {
    price: policy.showPrice,
    discount: policy.showDiscount,
    money: policy.showMoney,
    mantissa: policy.displayConfig.mantissaEnabled,
    multiStorage: false,
    moneyLength: policy.moneyLength,
  };
}

/*
 * Turns configuration texts into yes-or-no answers for stock-in orders, and the draft into rules
 * for editing its products. A setting may sit at several depths, so lists of paths, the most
 * deeply nested first, go to `firstConfigText`. The configuration is asked on every call and
 * nothing is kept here. Freight fields and product editing both depend on `isProductionStockIn`,
 * so a change there affects both.
 */
import { trimmedText } from '#/utils/textOf';
import { type ConfigReader, firstConfigText, readFixedConfig } from './configReading';
import { freightCurrencyIds } from './currencies';

/** Which freight, delivery and exchange-rate fields a stock-in order shows, and what of it may be edited. */

export interface StockInProductEditPolicy {
  /** Made from a production order, whose products are settled. */
  isProduction: boolean;
  allowProductAddition: boolean;
  allowProductQuantityEdit: boolean;
  allowProductDelete: boolean;
}

interface StockInDraft {
  document?: { modules?: { stockIn?: { instockType?: unknown; relationId?: unknown } } };
}

export function stockInLogisticsFundsEnabled(): boolean {
  return (
    firstConfigText(readFixedConfig, [
      'fixed_config.config.instock.instock_logistics_funds',
      'fixed_config.config.instock_logistics_funds',
      'config.instock.instock_logistics_funds',
      'instock.instock_logistics_funds',
      'config.instock_logistics_funds',
      'instock_logistics_funds',
    ]) === '1'
  );
}

export function stockInPerCartonFieldsEnabled(): boolean {
  return instockText(readFixedConfig, 'delivery') === '2';
}

/**
 * Needs an empty `delivery` setting, while the per-carton fields need '2', so the two are not on
 * together.
 */
export function stockInDeliveryFeeDetailEnabled(): boolean {
  return (
    stockInLogisticsFundsEnabled() &&
    instockText(readFixedConfig, 'delivery') === '' &&
    instockText(readFixedConfig, 'instock_price_show') === '1'
  );
}

/** Only where goods are paid in another currency than the company's own. */
export function stockInExchangeRateEnabled(read: ConfigReader = readFixedConfig): boolean {
  const factoryCurrency = firstConfigText(read, ['config.factory_currency', 'factory_currency']);
  const ownCurrency = firstConfigText(read, ['config.currency', 'currency']);
  // An unknown currency differs from any known one, so without this check a missing setting would
  // count as a foreign currency.
  const bothKnown = factoryCurrency !== '' && ownCurrency !== '';
  return instockText(read, 'edit_instock_rate') === '1' && bothKnown && factoryCurrency !== ownCurrency;
}

export function stockInFreightFieldsEnabled(draft: StockInDraft): boolean {
  return stockInLogisticsFundsEnabled() && !isProductionStockIn(draft);
}

export function stockInLogisticsCurrencyIds(): string[] {
  const setting = (name: string) => firstConfigText(readFixedConfig, [`config.${name}`, name]);
  return freightCurrencyIds(setting('logistics_currency'), setting('currency'));
}

export function stockInProductEditPolicy(draft: StockInDraft): StockInProductEditPolicy {
  const isProduction = isProductionStockIn(draft);
  return {
    isProduction,
    allowProductAddition: !isProduction,
    allowProductQuantityEdit: !isProduction,
    allowProductDelete: !isProduction,
  };
}

function isProductionStockIn(draft: StockInDraft): boolean {
  const stockIn = draft.document?.modules?.stockIn;
  // Both numbers must be above 0. Empty text becomes 0 and other text `NaN`, and neither passes,
  // so a draft without the module is not a production order.
  return Number(trimmedText(stockIn?.instockType)) > 0 && Number(trimmedText(stockIn?.relationId)) > 0;
}

/**
 * `read` is passed in so that `stockInExchangeRateEnabled` can look at another configuration than
 * the fixed one.
 */
function instockText(read: ConfigReader, name: string): string {
  return firstConfigText(read, [
    `fixed_config.config.instock.${name}`,
    `config.instock.${name}`,
    `instock.${name}`,
    `config.${name}`,
    name,
  ]);
}

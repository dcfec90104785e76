import { recordOf } from '#/data/serverValues';
import { getFixedConfigValue, getInstockConfigValue } from '#/instock-lookups/instockLookups';
import {
  type FactoryClassId,
  getInstockModeConfig,
  isAccessoryInstock,
} from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { freightCurrencyIds, isUsableCurrencyId, splitSalesOrderCurrencyIds } from '#/order/lines/currencies';
import { isFlagSet } from '#/utils/isFlagSet';
import { textOf, trimmedText, trimmedTexts } from '#/utils/textOf';
import type { ScannedSaleOrder } from '../scannedSaleOrder';

type Configuration = Record<string, unknown>;

/** Which rows the head of a stock-in has, and which of them have to be filled in. */
export interface HeaderFlags {
  showCurrency: boolean;
  requireWarehouse: boolean;
  showLogistics: boolean;
  /** With the freight and its currency. */
  requireLogistics: boolean;
  /** Of the freight: there are several to choose from. */
  showCurrencySelect: boolean;
}

/** What the user sees of the supplier's lines. */
export interface SkuDisplayPermissions {
  color: boolean;
  size: boolean;
  /** Opened cartons are marked. */
  mantissa: boolean;
  purchasePrice: boolean;
  purchaseMoney: boolean;
}

export type StorageFormat = ScannedSaleOrder['storageFormat'];

/** Where the user's warehouses are looked up. */
export interface WarehouseAccess {
  userId: string;
  /** Only those that the user may use. */
  multiStorage: boolean;
}

export function headerFlags(
  configuration: Configuration,
  factoryClassId: FactoryClassId | undefined,
  { supplier, saleOrder }: { supplier: SupplierCandidate; saleOrder: ScannedSaleOrder },
): HeaderFlags {
  const mode = getInstockModeConfig(factoryClassId, configuration);
  const flags = {
    multiStorage: warehouseAccess(configuration).multiStorage,
    logisticsFunds: textOf(getInstockConfigValue(configuration, 'instock_logistics_funds')) === '1',
  };
  const hasCurrency = [supplier.currency_id, saleOrder.currencyId].some(isUsableCurrencyId);
  const requireLogistics = mode.showFreight(flags);
  return {
    // Without it nobody could say which of several it is.
    showCurrency:
      Number(getFixedConfigValue(configuration, 'factory_currency_count')) > 1 ||
      (!hasCurrency && currencyIds(configuration, 'factory_currency').length > 1),
    requireWarehouse:
      mode.savePayloadType === 'product'
        ? isFlagSet(getFixedConfigValue(configuration, 'is_show_warehouse'))
        : mode.showWarehouse(flags),
    showLogistics: mode.showLogistics,
    requireLogistics,
    showCurrencySelect: requireLogistics && currencyIds(configuration, 'logistics_currency').length > 1,
  };
}

/** Of the goods, or of the freight. */
export function currencyIds(
  configuration: Configuration,
  key: 'factory_currency' | 'logistics_currency',
): string[] {
  const named = getFixedConfigValue(configuration, key);
  return key === 'logistics_currency'
    ? freightCurrencyIds(named, getFixedConfigValue(configuration, 'currency'))
    : splitSalesOrderCurrencyIds(named);
}

export function warehouseAccess(configuration: Configuration): WarehouseAccess {
  return {
    userId: textOf(recordOf(configuration.login_user).user_id),
    multiStorage: textOf(getFixedConfigValue(configuration, 'multi_storage')) === '1',
  };
}

export function skuDisplayPermissions(
  configuration: Configuration,
  showSize: boolean,
): SkuDisplayPermissions {
  const sale = recordOf(configuration.sale);
  const isOn = (name: string) => textOf(sale[name]) === '1';
  const rights = trimmedTexts(recordOf(configuration.login_user).role_price);
  return {
    color: isOn('color'),
    size: showSize && isOn('size'),
    mantissa: isOn('mantissa'),
    purchasePrice: rights.includes('3'),
    purchaseMoney: rights.includes('4'),
  };
}

/** Whether the supplier's discounts are shown. */
export function isDiscountShown(configuration: Configuration): boolean {
  return textOf(recordOf(configuration.sale).sale_client_count_money) === '1';
}

export function moneyDecimals({ money_length }: Configuration): number {
  return Number(money_length ?? 2);
}

export function defaultWarehouseId(configuration: Configuration): string {
  return textOf(configuration.default_instock_warehouse_id);
}

/** Lines count in cartons or in pieces: as this company says, else as the supplier's order does. */
export function resolveStorageFormat(configured: unknown, ofOrder: StorageFormat): StorageFormat {
  if (!configured) return ofOrder;
  return Number(configured) > 1 || textOf(configured).toLowerCase() === 'box' ? 'box' : 'quantity';
}

/** Materials may cost fractions of a cent; any number when absent. */
export function purchasePriceDecimals(
  configuration: Configuration,
  factoryClassId: FactoryClassId | undefined,
): number | undefined {
  const decimals = trimmedText(getFixedConfigValue(configuration, 'material_price_length'));
  return isAccessoryInstock(factoryClassId) && /^\d+$/.test(decimals) ? Number(decimals) : undefined;
}

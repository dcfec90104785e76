/*
 * Works out, from the order type, the configuration and the order's client, currency and date, how
 * the product selection lists, prices and adds products. Nothing is stored or changed: one call
 * reads the configuration and returns all settings together. Some answers feed several settings,
 * so these agree: whether overselling is allowed decides both what is hidden and who may add, and
 * the product configuration is handed on to the list where it uses storage inventory.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import type { ProductSaleHistoryContext } from '#/order/cart/saleHistory';
import { firstConfigText, firstSetValue } from '#/order/lines/configReading';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import { allowOversellEnabled } from '#/order/lines/orderValueHelpers';
import {
  type ProductConfig,
  resolveOrderPriceDecimalPlaces,
  resolveOrderProductConfigFromAccessor,
  resolveOrderProductConfigFromFixedConfig,
} from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { resolveProductPriceDisplayConfig } from '#/products/productPriceDisplay';
import type { SelectionPriceRules } from '#/products/selectionPrices';
import type { ProductListDataOptions } from '#/products/useProductListData';
import { trimmedText } from '#/utils/textOf';

export interface SelectionSheetSettings {
  productConfig: ProductConfig;
  priceDisplay: ProductPriceDisplayConfig;
  /**
   * Needs the right to insert products and, in a sales order, overselling too; without it that
   * list hides what is out of stock.
   */
  mayAddProducts: boolean;
  /** Sales and returns: customers' prices, and the one product of a typed name opens by itself. */
  isForCustomer: boolean;
  listData: ProductListDataOptions;
  listPrices: SelectionPriceRules;
}

/** What one order type's product selection does unlike the others'. */
export function selectionSheetSettings(
  orderType: OrderType,
  config: AppFixedConfigSnapshot,
  history: ProductSaleHistoryContext,
): SelectionSheetSettings {
  // Taken off the snapshot and called on their own, so neither may depend on `this`.
  const { objectForNestedKeyPath: read, boolValueForNestedKeyPath: isOn } = config;
  const isSalesOrder = orderType === 'sales-order';
  const isForCustomer = isSalesOrder || orderType === 'return-order';
  const mayOversell = allowOversellEnabled(read);
  const useStorageInventory = isSalesOrder || orderType === 'stock-in-order';
  const productConfig = productConfigOf(orderType, config);

  // Used for the list's prices in each order type, but put over the configured display only for
  // stock-in orders.
  const priceLength = resolveOrderPriceDecimalPlaces(read);
  // Without raw data several clients are assumed. The list's price rules read the setting
  // separately and accept nothing but a value equal to 1.
  const isMultiClient = config.rawData == null || isOn('config.multi_client', '1');
  const configured = resolveProductPriceDisplayConfig(read, isMultiClient, orderType);
  // Empty without a client; the client type in the price rules is then empty as well, whatever the
  // history says.
  const clientId = positiveId(history.clientId);
  // An empty text is ruled out below, or an order without a currency would match a configuration
  // without one and pass for standard.
  const standardCurrency = firstConfigText(read, ['config.currency', 'currency']);

  return {
    productConfig,
    priceDisplay: {
      ...configured,
      ...(orderType === 'stock-in-order' && { priceLength }),
      currencySymbol: currencySymbolForIdOrNo(history.currencyId) || configured.currencySymbol,
    },
    mayAddProducts: mayInsertProducts(read('purview.Product')) && (!isSalesOrder || mayOversell),
    isForCustomer,
    listData: {
      orderType,
      clientTypeId: history.clientTypeId,
      countryId: history.countryId,
      ...(orderType !== 'return-order' && { orderDate: history.orderDate }),
      hideOutOfStockProducts: isSalesOrder && !mayOversell,
      inventoryUserId: orderInventoryUserId(orderType, read),
      useStorageInventory,
      ...(useStorageInventory && { inventorySpecifications: productConfig }),
      clearItemsOnDisable: true,
      keepItemsOnRefresh: false,
    },
    listPrices: {
      standardCurrency: standardCurrency !== '' && standardCurrency === trimmedText(history.currencyId),
      multiClient: Number(firstSetValue(read, ['config.multi_client', 'multi_client'])) === 1,
      clientId,
      clientTypeId: clientId && positiveId(history.clientTypeId),
      priceLength,
    },
  };
}

/** The host may know the configuration before it has reached the screens. */
function productConfigOf(orderType: OrderType, config: AppFixedConfigSnapshot): ProductConfig {
  // Kept as soon as there is raw data or the capability is on; otherwise the accessor is asked
  // instead.
  const drawn = resolveOrderProductConfigFromFixedConfig(orderType, config);
  return config.rawData == null && !drawn.capabilityEnabled
    ? resolveOrderProductConfigFromAccessor(orderType)
    : drawn;
}

/**
 * Takes the word 'all' or a list containing 'insert'; anything else, a missing value included, is
 * a no.
 */
function mayInsertProducts(granted: unknown): boolean {
  return granted === 'all' || (Array.isArray(granted) && granted.includes('insert'));
}

/**
 * The id as trimmed text, or empty where it isn't a number above zero: '12' stays '12', while '0'
 * and 'abc' become ''.
 */
function positiveId(id: unknown): string {
  const text = trimmedText(id);
  return Number(text) > 0 ? text : '';
}

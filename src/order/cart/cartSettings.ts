import { shallow } from 'zustand/shallow';
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { firstConfigText } from '#/order/lines/configReading';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import type { OrderItem } from '#/order/lines/OrderItem';
import { allowOversellEnabled, multiWarehouseEnabled } from '#/order/lines/orderValueHelpers';
import { type ProductConfig, resolveOrderProductConfigFromFixedConfig } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ReturnAvailability } from '#/order/lines/salesOrderReturnConfig';

/** What of the order decides about its products' prices and stock. */
export interface OrderProductCartContext {
  /** A sales order when absent. */
  orderType?: OrderType;
  clientId?: string;
  clientTypeId?: string;
  clientDiscount?: number | string;
  currencyId?: string;
  basicId?: string;
  countryId?: string;
  orderDate?: string;
  /** The order that is being edited. */
  excludeSaleOrderIds?: string;
  flow?: string;
  /** Sales orders that are being edited: their lines as the server has them. */
  editableSalesOrderItems?: readonly OrderItem[];
  /** Stock-in orders: whose products are being entered, and in which currency. */
  supplierId?: string;
  supplierName?: string;
  currencyName?: string;
  currencySymbol?: string;
  allowNegativeQuantity?: boolean;
  returnAvailabilityEnabled?: boolean;
  defaultReturnAvailability?: ReturnAvailability;
}

/** The rules of one cart: its order's context together with what the configuration says. */
export interface CartSettings {
  /** The same object until one of its fields changes: who has waited compares it. */
  context: OrderProductCartContext;
  orderType: OrderType;
  /** Sales and return orders: each SKU keeps a price of its own, taken when it gets its first quantity. */
  pricesBySku: boolean;
  /** Saved lines give their stock back while they are edited. */
  includeOriginalQuantityInStockLimit: boolean;
  allowOversell: boolean;
  allowNegativeQuantity: boolean;
  returnAvailabilityEnabled: boolean;
  defaultReturnAvailability: ReturnAvailability;
  editingSalesOrder: boolean;
  multiWarehouseEnabled: boolean;
  /** Of the configuration; the list of warehouses may know a better one. */
  defaultWarehouseId: string;
  /** Undefined for all warehouses, null for a user who has none. */
  inventoryUserId: string | null | undefined;
  /** Whatever was read under another key is void. */
  inventoryScopeKey: string;
  /** Stock-in orders take each product's own supplier. */
  productFactoryEnabled: boolean;
  productConfig: ProductConfig;
  configLoaded: boolean;
}

export function cartSettings(context: OrderProductCartContext, config: AppFixedConfigSnapshot): CartSettings {
  const read = config.objectForNestedKeyPath;
  const orderType = context.orderType ?? 'sales-order';
  const isSalesOrder = orderType === 'sales-order';
  const isStockInOrder = orderType === 'stock-in-order';
  const inventoryUserId = orderInventoryUserId(orderType, read);
  const editingSalesOrder = isSalesOrder && context.editableSalesOrderItems !== undefined;
  return {
    context: { ...context, orderType },
    orderType,
    pricesBySku: isSalesOrder || orderType === 'return-order',
    includeOriginalQuantityInStockLimit: isSalesOrder,
    allowOversell: isStockInOrder || orderType === 'return-order' || allowOversellEnabled(read),
    allowNegativeQuantity: context.allowNegativeQuantity === true,
    returnAvailabilityEnabled: context.returnAvailabilityEnabled === true,
    defaultReturnAvailability: context.defaultReturnAvailability === '2' ? '2' : '1',
    editingSalesOrder,
    multiWarehouseEnabled: !isStockInOrder && multiWarehouseEnabled(read),
    defaultWarehouseId: firstConfigText(read, ['config.default_warehouse_id', 'default_warehouse_id']),
    inventoryUserId,
    inventoryScopeKey: JSON.stringify([
      inventoryUserId !== undefined,
      inventoryUserId ?? null,
      config.version,
      editingSalesOrder,
    ]),
    productFactoryEnabled: config.boolValueForNestedKeyPath('config.product_factory', '1'),
    productConfig: resolveOrderProductConfigFromFixedConfig(orderType, config),
    configLoaded: config.rawData !== undefined,
  };
}

/** The former settings where nothing has changed, and their parts where those are the same. */
export function reuseCartSettings(former: CartSettings, next: CartSettings): CartSettings {
  const merged = {
    ...next,
    context: shallow(former.context, next.context) ? former.context : next.context,
    productConfig: shallow(former.productConfig, next.productConfig)
      ? former.productConfig
      : next.productConfig,
  };
  return shallow(former, merged) ? former : merged;
}

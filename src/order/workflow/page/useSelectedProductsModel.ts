/*
 * Gathers what the page needs to show the order's lines: the list's model, what the user may see,
 * the product settings and the price display. The permission is resolved first, since both the
 * price display and the model are made from it. All of that goes as settings to a modeller that
 * lives as long as the page and hands its former model on while nothing has changed.
 */
import { useState } from 'react';
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import { firstTextValue } from '#/order/lines/orderTexts';
import {
  type ProductConfig,
  resolveOrderPriceDecimalPlaces,
  resolveOrderProductConfigFromFixedConfig,
} from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import type { OrderSelectedProductsModel } from '#/order/selected-list/selectedProductsModel';
import {
  type OrderSelectedProductsPermission,
  resolveOrderSelectedProductsPermission,
} from '#/order/selected-list/selectedProductsPermission';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { resolveProductPriceDisplayConfig } from '#/products/productPriceDisplay';
import type { OrderPageProps } from '../OrderPageSettings';
import type { OrderPageRules } from './orderPageRules';
import { createSelectedProductsModeller } from './selectedProductsModeller';
import { useSame } from './useSame';

export interface SelectedProducts {
  /**
   * Its permission can differ from the one below: warehouses may be hidden here only.
   */
  model: OrderSelectedProductsModel;
  permission: OrderSelectedProductsPermission;
  productConfig: ProductConfig;
  priceDisplay: ProductPriceDisplayConfig;
}

/** The order's lines as the page shows them, and by which settings. */
export function useSelectedProductsModel(
  { config: { orderType }, mode, draft, itemChanges }: OrderPageProps,
  { returnAvailabilityEnabled, defaultReturnAvailability }: OrderPageRules,
  hasWarehouseSelector: boolean,
): SelectedProducts {
  const fixedConfig = useAppFixedConfig();
  // Given as a function, so that React makes the modeller once. A new one with every drawing would
  // have no former model to hand on.
  const [modelOf] = useState(createSelectedProductsModeller);
  const permission = useSame(
    resolveOrderSelectedProductsPermission({ fixedConfig, items: draft.items, orderType }),
  );
  // The symbol in the draft goes before the one found by the currency's id.
  const currencySymbol = firstTextValue(draft.currencySymbol, currencySymbolForIdOrNo(draft.currencyId));
  const priceDisplay = useSame(priceDisplayOf(orderType, fixedConfig, permission.price, currencySymbol));
  // After the last hook: what stands before one is made anew with every drawing.
  const productConfig = resolveOrderProductConfigFromFixedConfig(orderType, fixedConfig);
  // The modeller compares items by identity and the settings by their JSON text, so a settings
  // object made anew with each drawing does no harm.
  const model = modelOf(
    draft.items,
    {
      displayConfig: productConfig,
      permission,
      currencySymbol,
      returnAvailabilityEnabled,
      defaultReturnAvailability,
      orderType,
      preserveSourceOrder: orderType === 'sales-order' && mode === 'view',
      showDraftImages: orderType !== 'sales-order',
    },
    itemChanges,
  );
  // Where nobody can choose a warehouse, its name tells nothing.
  const hidesWarehouses =
    !hasWarehouseSelector && (orderType === 'sales-order' || orderType === 'return-order');
  // Changed on a copy, because the modeller keeps its model and builds the next one from it.
  return {
    model: hidesWarehouses ? { ...model, permission: { ...permission, multiStorage: false } } : model,
    permission,
    productConfig,
    priceDisplay,
  };
}

/**
 * The draft's currency symbol wins over the configured one, which only fills in for an empty text.
 * Stock-in orders take their decimal places from a setting of their own.
 */
function priceDisplayOf(
  orderType: OrderType,
  { rawData, objectForNestedKeyPath: read, boolValueForNestedKeyPath: isOn }: AppFixedConfigSnapshot,
  visible: boolean,
  currencySymbol: string,
): ProductPriceDisplayConfig {
  // As long as no configuration is loaded, several clients are assumed.
  const isMultiClient = rawData == null || isOn('config.multi_client', '1');
  const configured = resolveProductPriceDisplayConfig(read, isMultiClient, orderType);
  return {
    visible,
    currencySymbol: currencySymbol || configured.currencySymbol,
    priceLength:
      orderType === 'stock-in-order' ? resolveOrderPriceDecimalPlaces(read) : configured.priceLength,
  };
}

/*
 * Answers what may be done with an order's products, from the order type's settings, the mode, the
 * draft and the configuration. Settings are resolved against the draft that is passed in, so the
 * record has to be made anew when the draft changes. Two helpers over plain lines tell whether the
 * supplier's funds lock one of them and how many products they make up.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { DraftDependent } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { type ConfigReader, resolveOrderConfigValue } from '#/order/lines/configReading';
import { isLockedByFunds, type OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import { allowOversellEnabled } from '#/order/lines/orderValueHelpers';
import type { OrderType } from '#/order/lines/saleInfo';
import { stockInProductEditPolicy } from '#/order/lines/stockInOrderSwitches';
import type { ReturnAvailability } from '#/order/selected-list/selectedProductsModel';

/** What may be done with the order's products just now. Plain values, so that an unchanged record is easily told. */
export interface OrderPageRules {
  /**
   * Follows from the mode alone; the other flags don't look at the mode, so a viewed order can
   * still have `canAddProducts` set.
   */
  isEditable: boolean;
  canAddProducts: boolean;
  canEditQuantity: boolean;
  /** A whole product at once. */
  canDeleteProducts: boolean;
  /** Single lines and colours. */
  canDeleteLines: boolean;
  allowNegativeQuantity: boolean;
  returnAvailabilityEnabled: boolean;
  defaultReturnAvailability: ReturnAvailability;
  isBadgeLowered: boolean;
  /** Made from a production order, whose products are settled. */
  isProductionStockIn: boolean;
  /** Some line is locked by the supplier's funds. */
  isSupplierLocked: boolean;
  isStockUnlimited: boolean;
}

/**
 * Where the order type sets nothing, products may be added, quantities changed and single lines
 * deleted, but whole products can't be deleted nor quantities be negative.
 */
export function resolveOrderPageRules(
  { orderType, productEntry = {} }: OrderWorkflowConfig,
  mode: OrderMode,
  draft: OrderDraft,
  read: ConfigReader,
): OrderPageRules {
  const allowed = <Value>(setting: DraftDependent<Value> | undefined, fallback: Value): Value =>
    resolveOrderConfigValue(setting, draft, fallback, read);
  const { returnAvailability } = productEntry;
  // Both the type and the stock-in part of the document are needed; otherwise the edit policy
  // isn't asked and both stock-in flags are false.
  const isStockIn = orderType === 'stock-in-order' && draft.document.modules.stockIn !== undefined;
  return {
    isEditable: mode !== 'view',
    canAddProducts: allowed(productEntry.allowProductAddition, true),
    canEditQuantity: allowed(productEntry.allowProductQuantityEdit, true),
    canDeleteProducts: allowed(productEntry.allowProductHeaderDelete, false),
    canDeleteLines: allowed(productEntry.allowProductLineDelete, true),
    allowNegativeQuantity: allowed(productEntry.allowNegativeQuantity, false),
    returnAvailabilityEnabled: allowed(returnAvailability?.enabled, false),
    defaultReturnAvailability: allowed(returnAvailability?.defaultValue, '1') === '2' ? '2' : '1',
    isBadgeLowered: allowed(productEntry.selectedTabBadgeLowered, false),
    isProductionStockIn: isStockIn && stockInProductEditPolicy(draft).isProduction,
    isSupplierLocked: isStockIn && areSupplierLocked(orderType, draft.items),
    isStockUnlimited:
      orderType === 'stock-in-order' || orderType === 'return-order' || allowOversellEnabled(read),
  };
}

/**
 * Without lines there is no lock, as `some` is false for an empty list.
 */
export function areSupplierLocked(orderType: OrderType, lines: readonly OrderItem[]): boolean {
  return orderType === 'stock-in-order' && lines.some(isLockedByFunds);
}

/** Two colours of a product count once. */
export function productCountOf(lines: readonly OrderItem[]): number {
  // A line counts by the first of these texts it has, so goods without product data count by their
  // own line id. Product ids 7, 7 and 8 make 2.
  const products = lines.map(line =>
    firstTextValue(line.productId, line.productNo, line.productName, line.id),
  );
  return new Set(products).size;
}

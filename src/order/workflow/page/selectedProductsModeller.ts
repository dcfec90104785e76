import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import {
  buildOrderSelectedProducts,
  type OrderSelectedProductsBuildOptions,
} from '#/order/selected-list/buildOrderSelectedProducts';
import type { OrderSelectedProductsModel } from '#/order/selected-list/selectedProductsModel';

type Settings = Omit<OrderSelectedProductsBuildOptions, 'items' | 'itemChanges' | 'previousModel'>;

/**
 * Builds the list's model anew only where lines changed: the former one is handed on for as long as nothing but the
 * lines differs.
 */
export function createSelectedProductsModeller() {
  let last: { settings: string; items: readonly OrderItem[]; model: OrderSelectedProductsModel } | undefined;
  return (items: readonly OrderItem[], given: Settings, itemChanges?: OrderItemChangeSet) => {
    const settings = JSON.stringify(given);
    const former = last?.settings === settings ? last : undefined;
    if (former?.items === items) return former.model;
    const model = buildOrderSelectedProducts({
      ...given,
      items,
      itemChanges,
      previousModel: former?.model,
    });
    last = { settings, items, model };
    return model;
  };
}

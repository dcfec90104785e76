/*
 * Chooses the page for an earlier sale or return and builds its parameters, without navigating
 * itself. A record without an order id ends the search at once; after that returns and sales part
 * ways, and a sale goes to the older or the newer page. The caller has to handle the two words and
 * `undefined` as well as a route.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { hasRight } from '#/config/hasRight';
import { firstTextValue } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import type { SaleHistoryRecord } from './saleHistory';

type Route =
  | [name: 'ReturnOrder', params: { mode: 'view'; id: string; productId: string }]
  | [name: 'SaleDetail', params: { id: string; productID: string; printLang: unknown }]
  | [
      name: 'SalesOrder',
      params: {
        mode: 'view';
        id: string;
        sale_order_id: string;
        saleOrderId: string;
        productID: string;
        product_id: string;
        fromSaleHistory: true;
      },
    ];

/** Where a press on an earlier sale leads: "notice" where returns can't be shown, nothing where there is no order. */
export function saleHistoryTarget(
  record: SaleHistoryRecord,
  shownProductId: string | undefined,
  page: {
    orderType: OrderType;
    fixedConfig: Pick<AppFixedConfigSnapshot, 'objectForNestedKeyPath' | 'boolValueForNestedKeyPath'>;
    isLegacySaleDetail(): boolean;
  },
): Route | 'notice' | 'no-right' | undefined {
  // The first name with a text wins, so the order of the arguments matters: a record with both
  // `id` and `order_id` is opened by `id`.
  const id = firstTextValue(
    record.id,
    record.sale_order_id,
    record.saleOrderId,
    record.orderId,
    record.return_sale_order_id,
    record.order_id,
  );
  if (id === '') return undefined;
  // Both functions are called detached from their object, so an implementation must not depend on
  // `this`.
  const { objectForNestedKeyPath: read, boolValueForNestedKeyPath: isOn } = page.fixedConfig;
  const productId = firstTextValue(shownProductId, record.locateProductId, record.product_id);

  if (firstTextValue(record.order_type) === '2') {
    // This comes before the check of the right: outside a sales order the answer is "notice" even
    // for a user who may not view returns.
    if (page.orderType !== 'sales-order') return 'notice';
    if (!hasRight(read('purview'), 'ReturnSaleOrder', 'view')) return 'no-right';
    // One switch that is off is enough to leave returns without a page.
    const hasReturnPage = ['color', 'size', 'storage_format'].every(name => isOn(`config.sale.${name}`, '1'));
    return hasReturnPage ? ['ReturnOrder', { mode: 'view', id, productId }] : undefined;
  }
  if (page.isLegacySaleDetail()) {
    return ['SaleDetail', { id, productID: productId, printLang: read('config.sale_print_lang') }];
  }
  const params = { id, sale_order_id: id, saleOrderId: id, productID: productId, product_id: productId };
  return ['SalesOrder', { mode: 'view', ...params, fromSaleHistory: true }];
}

/*
 * Asks the server for one product's stock rows, prices and earlier sales in a single POST and
 * turns whatever comes back into a result of fixed shape. The trimmed product id and the context
 * become a form body and a query from which blank fields are dropped, and onRequest sees both
 * before they go out. The answer is then read part by part, so a part of the wrong type becomes an
 * empty list, an empty record or null. A blank id, a refusal and a missing answer all come back
 * with ok false.
 */
import { Network } from '#/network/Network';
import { normalizeDateForPromotionCompare } from '#/products/promotionDate';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { OrderProductCartContext } from './cartSettings';
import { filled, normalizeSaleRecord } from './orderSaleHistoryApi';
import type { OrderSaleHistoryResult } from './saleHistory';

/** What the server knows of a product for an order: stock, prices, and what the customer bought of it before. */
export interface OrderProductStorageResult {
  /**
   * False also for a blank product id, where nothing was sent and info stays empty.
   */
  ok: boolean;
  /** No answer came. */
  isLost?: boolean;
  info: string;
  rows: readonly Record<string, unknown>[];
  product: Record<string, unknown> | null;
  priceInfo: Record<string, unknown>;
  saleHistory?: OrderSaleHistoryResult;
}

export interface OrderProductStorageContext
  extends Pick<
    OrderProductCartContext,
    | 'orderType'
    | 'clientId'
    | 'currencyId'
    | 'basicId'
    | 'countryId'
    | 'orderDate'
    | 'excludeSaleOrderIds'
    | 'flow'
  > {
  /**
   * Unless this is set, warehouseId is ignored and the stock query names no warehouse.
   */
  multiWarehouseEnabled?: boolean;
  warehouseId?: string;
}

export interface OrderProductStorageOptions {
  /** Told what is about to be sent. */
  onRequest?(request: { body: object; query: object }): void;
  showLoading?: boolean;
  loadingMessage?: string;
}

export const emptyOrderProductStorageResult: OrderProductStorageResult = {
  ok: false,
  info: '',
  rows: [],
  product: null,
  priceInfo: {},
};

/** Never fails; callers decide what the user sees. */
export async function fetchOrderProductStorage(
  product: string,
  context: OrderProductStorageContext,
  { onRequest, showLoading, loadingMessage }: OrderProductStorageOptions = {},
): Promise<OrderProductStorageResult> {
  const productId = trimmedText(product);
  if (productId === '') return emptyOrderProductStorageResult;
  const query = filled({ client_id: context.clientId, currency_id: context.currencyId });
  const body = storageBody(productId, context);
  // The listener gets the very objects that are sent below, so it must only read them.
  onRequest?.({ body, query });
  const answer = await Network.session.post('/App/saleStorage', {
    query,
    body,
    bodyFormat: 'formUrlEncoded',
    acceptStatus: [1],
    logError: false,
    showToast: false,
    showLoading,
    loadingMessage,
  });
  // An accepted answer without a body has nothing to read and takes the failure path too.
  if (!answer.ok || !answer.body) {
    const info = answer.info || t('data_acquisition_failed_please_check_the_network');
    // Any HTTP status means that the server did answer, if only to refuse, so isLost is set only
    // when there is none.
    const isLost = answer.httpStatus === undefined;
    return { ...emptyOrderProductStorageResult, info, ...(isLost && { isLost }) };
  }
  // The stock rows stand one level deeper, at body.list.list, beside product, price_info and
  // sale_record.
  const list = isRecord(answer.body.list) ? answer.body.list : {};
  return {
    ok: true,
    info: answer.info,
    rows: Array.isArray(list.list) ? list.list.filter(isRecord) : [],
    product: isRecord(list.product) ? list.product : null,
    priceInfo: isRecord(list.price_info) ? list.price_info : {},
    ...(list.sale_record != null && { saleHistory: normalizeSaleRecord(list.sale_record) }),
  };
}

function storageBody(productId: string, context: OrderProductStorageContext): object {
  const { orderType, orderDate, multiWarehouseEnabled } = context;
  // For a return, country_id and order_date become empty texts, which filled drops, and flow is
  // fixed whatever the context says.
  const isReturn = orderType === 'return-order';
  const isSale = orderType === 'sales-order';
  return {
    ...filled({
      basic_id: context.basicId,
      // Returns are taken at the price of their sale, whatever is on offer today.
      country_id: isReturn ? '' : context.countryId,
      order_date: isReturn ? '' : isSale ? normalizeDateForPromotionCompare(orderDate) : orderDate,
      exclude_sale_order_ids: context.excludeSaleOrderIds,
      flow: isReturn ? 'returnSaleOrder' : context.flow,
    }),
    query: {
      'a.product_id': productId,
      ...(multiWarehouseEnabled && filled({ 'a.warehouse_id': context.warehouseId })),
    },
  };
}

/*
 * Logs how a sale price was found, as one line for the request and one for the response, joined by
 * a running number. A log object serves one query: `start` gives it its number, and `finish` then
 * writes the server's prices beside the price that was chosen and the reason for it. The counter
 * is shared by the module, so lines of queries that overlap can still be paired.
 */
import { appLogger } from '#/bridge/platform';
import { resolveNetworkSalePrice } from '#/order/lines/saleInfo';
import type { OrderProductStorageResult } from './orderProductStorage';
import type { ProductEntryPrice } from './productCartEntryPrices';

/** Why a sale got its price, for the company's support: the request and its answer, a line each. */
export interface SaleStoragePriceLog {
  start(request: { body: object; query: object }): void;
  /** "discarded": nobody wanted the answer any more. */
  finish(
    result: OrderProductStorageResult | undefined,
    selection: ProductEntryPrice | undefined,
    outcome: 'completed' | 'failed' | 'discarded',
  ): void;
}

const TAG = 'SaleCartPrice';

// The support reads Chinese.
const reasons: Record<ProductEntryPrice['source'], string> = {
  'cart-lines': '沿用当前仓库已加入明细中出现次数最多的单价，次数相同取较高价',
  'confirmed-cart-price': '沿用购物车已确认的单价',
  'carton-split': '沿用拆箱明细单价',
  'confirmed-input': '采用加购时已确认的单价',
  'product-list': '采用商品列表单价',
  api: '采用本次接口单价',
};
/**
 * Used when no price was selected. For "failed" the reason is `undefined`, which `JSON.stringify`
 * leaves out of the line.
 */
const reasonsWithoutPrice = {
  discarded: '本次查询已失效，回包未用于取价',
  completed: '接口未返回可用的开单价',
  failed: undefined,
};

let lastRequestId = 0;

export function createSaleStoragePriceLog(
  productId: string,
  warehouseId: string,
  purpose: string,
): SaleStoragePriceLog {
  let requestId: number | undefined;
  // `fields` that are `undefined` vanish from the written line, while `null` stays: without a
  // product the line has `apiPrices: null` and no `apiPrice`.
  const write = (event: string, fields: object) =>
    appLogger.info(
      TAG,
      `POST /App/saleStorage ${event} ${JSON.stringify({ requestId, productId, warehouseId, purpose, ...fields })}`,
    );
  return {
    start({ body, query }) {
      lastRequestId += 1;
      // Kept per log, because another query may raise the counter before this one is answered.
      requestId = lastRequestId;
      write('request', { body, query });
    },
    finish(result, selection, outcome) {
      // Without a request line there is nothing to answer, so nothing is written.
      if (requestId === undefined) return;
      const product = result?.product;
      // Worked out from the answer even where the selected price came from elsewhere, so that the
      // line shows both.
      const apiPrice = product ? resolveNetworkSalePrice(product) : undefined;
      write('response', {
        outcome,
        ok: result?.ok,
        apiPrices: product
          ? { edml_sale_price: product.edml_sale_price, sale_price: product.sale_price, price: product.price }
          : null,
        apiPrice: apiPrice?.price,
        apiPriceField: apiPrice?.field,
        selectedPrice: selection?.price,
        priceSource: selection?.source,
        reason: selection ? reasons[selection.source] : reasonsWithoutPrice[outcome],
        info: result?.info,
      });
    },
  };
}

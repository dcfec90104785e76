import type { OrderSaleHistoryResult, SaleHistoryRecord } from '#/order/cart/saleHistory';
import { firstTextValue } from '#/order/lines/orderTexts';
import { textOf, trimmedText } from '#/utils/textOf';

const idFields = ['id', 'sale_order_id', 'return_sale_order_id', 'order_id'] as const;
const shownFields = [
  'order_type',
  'fmd_order_date_format',
  'fdml_price',
  'currency_symbol',
  'dml_sum_quantity',
  'corporate_name',
  'post_code',
  'city',
] as const;

/** Pages shift when something is sold meanwhile: what is there already isn't listed twice. */
export function withFurtherPage(
  shown: OrderSaleHistoryResult,
  page: OrderSaleHistoryResult,
): OrderSaleHistoryResult {
  // A refused page: it can be asked for again.
  if (page.items.length === 0 && page.pageInfo.nowPage === 0) return shown;
  const known = new Set(shown.items.map(saleHistoryRecordId));
  const added = page.items.filter(record => {
    const id = saleHistoryRecordId(record);
    if (id === undefined) return true;
    const isNew = !known.has(id);
    known.add(id);
    return isNew;
  });
  return {
    items: [...shown.items, ...added],
    pageInfo: {
      nowPage: page.pageInfo.nowPage || shown.pageInfo.nowPage + 1,
      totalPages: page.pageInfo.totalPages || shown.pageInfo.totalPages,
    },
  };
}

/** Unlike the record's id it also tells apart the lines of one order. Undefined for a record without any. */
function saleHistoryRecordId(record: SaleHistoryRecord): string | undefined {
  const id = firstTextValue(...idFields.map(field => record[field]));
  return id === ''
    ? undefined
    : JSON.stringify([id, ...shownFields.map(field => trimmedText(record[field]))]);
}

/** The key of a row; records may be equal in all that is shown. */
export function saleHistoryItemKey(record: SaleHistoryRecord, index: number): string {
  const id = idFields.map(field => record[field]).find(value => value != null);
  const shown = shownFields.filter(field => field !== 'currency_symbol').map(field => record[field]);
  return ['history', id || 'unknown', ...shown, index]
    .map(value => textOf(value).replace(/[:|]/g, '_'))
    .join('|');
}

/*
 * Reads the server's answer about one return order into the draft that the order form works on.
 * The answer is unwrapped once; its return names are then copied onto the names that the sales
 * mapper reads, and that mapper builds the base draft. Amounts, linked sales, the tax switch, the
 * document and the lines are laid over that base. The remarks and tags of the lines come from the
 * unwrapped order again and are matched to the base draft's lines by server line id.
 */
import { recordOf, type ServerFields, serverNumber } from '#/data/serverValues';
import type { OrderDraft, RelatedSalesOrder } from '#/order/draft/OrderDraft';
import type { OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import { buildLoadedReturnOrderAmountPatch } from '#/payments/returnOrderAmounts';
import { epcSet } from '#/rfid/orderEpcs';
import {
  mapSalesOrderEditResponseToDraft,
  normalizeSaleOrderPayload,
} from '#/sales-order/salesOrderResponseMapping';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** The server's return order as a draft. What returns have in common with sales is read as there. */
export function mapReturnOrderResponseToDraft(answer: unknown): OrderDraft {
  const order = normalizeSaleOrderPayload(answer);
  const text = (...names: string[]) => firstTextValue(...names.map(name => order[name]));
  // The order is spread first, so the four fields after it win over its own: a
  // return_sale_order_no of TH8 reaches the sales mapper as sale_order_no TH8.
  const draft = mapSalesOrderEditResponseToDraft({
    rs: {
      ...order,
      sale_order_id: text('order_id', 'return_sale_order_id', 'id'),
      sale_order_no: text('return_sale_order_no', 'order_no'),
      fmd_order_date: text('fmd_return_order_date', 'fmd_order_date'),
      order_date: text('return_order_date', 'order_date'),
    },
  });
  const { meta } = draft.document;
  const createdAt = text('fmd_create_time', 'create_time') || draft.createdAt;
  const createdByName = text('add_real_name', 'add_user_name') || draft.createdByName;
  // Later entries win: first the base draft, then the amounts, then the fields named here. The
  // amounts are worked out from edml_real_money in place of the draft's own payable amount; 100
  // with a tax of 22 ends as 122 payable.
  return {
    ...draft,
    ...buildLoadedReturnOrderAmountPatch({
      ...draft,
      actualPayableAmount: serverNumber(order.edml_real_money),
    }),
    relatedSalesOrders: returnOrderRelatedSalesOrders(order.sale_order),
    taxEnabled: serverNumber(order.edml_tax_money) !== 0,
    document: {
      kind: 'return-order',
      meta: {
        ...meta,
        id: text('order_id', 'return_sale_order_id', 'id') || meta.id,
        createdAt,
        createdByName,
      },
      modules: { returnOrder: {} },
      extensions: {},
    },
    orderNo: text('return_sale_order_no', 'order_no') || draft.orderNo,
    saleDate: text('fmd_return_order_date', 'return_order_date') || draft.saleDate,
    createdAt,
    createdByName,
    items: withRemarksAndTags(draft.items, order),
  };
}

/** One order, a list, or a record of them under any keys. */
export function returnOrderRelatedSalesOrders(value: unknown): RelatedSalesOrder[] {
  const idOf = (row: ServerFields) => firstTextValue(row.id, row.sale_order_id, row.order_id);
  const record = recordOf(value);
  // The mere presence of an id field decides. Without this test a single order would be split into
  // its values, none of which is a record, and it would be lost.
  const isOneOrder = ['id', 'sale_order_id', 'order_id'].some(name => name in record);
  const rows = Array.isArray(value) ? value : isOneOrder ? [record] : Object.values(record);
  const orders = rows
    .filter(isRecord)
    .map(row => ({ id: idOf(row), orderNo: firstTextValue(row.sale_order_no, row.order_no) }))
    .filter(({ id, orderNo }) => id !== '' && orderNo !== '');
  // Keeps the first order of each id, in the order they came.
  return orders.filter(({ id }, at) => orders.findIndex(order => order.id === id) === at);
}

interface LineExtras {
  /** An empty one counts: it takes the place of the product's. */
  remark?: string;
  tags?: string[];
}

function withRemarksAndTags(items: readonly OrderItem[], order: ServerFields): OrderItem[] {
  // Keyed by server line id. An undefined remark or tag list means that the row had none in the
  // expected form, while an empty text or list is kept as a real value.
  const extras = new Map<string, LineExtras>();
  for (const row of Object.values(order.detail ?? {}).filter(isRecord)) {
    extras.set(firstTextValue(row.id, row.detail_id), {
      remark: typeof row.detail_comments === 'string' ? row.detail_comments : undefined,
      tags: Array.isArray(row.epc_list) ? [...epcSet(row.epc_list)] : undefined,
    });
  }
  const comments = recordOf(order.product_comments);
  const remarkOfProduct = (productId: string) => {
    const { edit_comments, comments: plain } = recordOf(comments[productId]);
    // An empty product remark becomes undefined, so it adds no productRemark to the line.
    return firstTextValue(edit_comments, plain) || undefined;
  };
  return items.map(item => {
    const own = extras.get(trimmedText(item.serverLineId));
    // Only undefined falls through to the product. A line with an empty detail_comments keeps the
    // empty remark even when its product says "torn"; a line without that field gets "torn".
    const productRemark = own?.remark ?? remarkOfProduct(trimmedText(item.productId));
    return {
      ...item,
      isReturn: true,
      isPromotion: false,
      is_promotion: '0',
      ...(productRemark !== undefined && { productRemark }),
      ...(own?.tags && { epcTags: own.tags }),
    };
  });
}

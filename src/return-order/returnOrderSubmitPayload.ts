/*
 * Builds the body of the request that saves a return order. Lines without a product are dropped
 * first; the remaining ones feed both the numbered details and the remarks by product, while the
 * tags are taken from the draft as a whole. Payments and tax are added by their own helpers. The
 * mode matters in three places: the id field, the tags and the tax, because an update has to name
 * what was emptied where a new order can leave it out.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import type { OrderItem } from '#/order/lines/OrderItem';
import { distinctTexts, firstTextValue } from '#/order/lines/orderTexts';
import { salesOrderDiscountForApi } from '#/order/lines/orderTotals';
import { numberValue, whenSet } from '#/order/lines/orderValueHelpers';
import { regularPayments } from '#/payments/paymentRecords';
import { epcSet, lineEpcs } from '#/rfid/orderEpcs';
import { salesOrderTaxSwitchedOn } from '#/sales-order/salesOrderSettings';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';

/** The server tells the lines of a form by their names alone, and takes these for new ones. */
const FIRST_LINE = 10_000;

/** A return order as the server takes it. Fails when nothing comes back. */
export function buildReturnOrderSubmitPayload(
  draft: OrderDraft,
  submission: OrderSubmissionContext,
  mode: OrderMode = 'create',
): Record<string, unknown> {
  const { meta } = draft.document;
  const lines = draft.items.filter(({ productId }) => trimmedText(productId) !== '');
  // Counted after the filter, so a draft that holds only lines without a product fails here too.
  if (lines.length === 0) throw new Error(t('Please add product first'));
  const refunds = regularPayments(draft.paymentDetails);
  const productComments = indexedReturnOrderProductComments(lines);
  const epc = returnOrderTags(draft);
  // An absent field and an empty one differ here: product_comments appears only when some product
  // has a shared remark, and an order being edited is named by id where a new one sends
  // return_sale_order_id "0".
  return {
    lock_version: trimmedText(meta.lockVersion) || '0',
    client_id: trimmedText(draft.customerId),
    basic_id: trimmedText(draft.basicId),
    currency_id: trimmedText(draft.currencyId),
    employee_id: trimmedText(draft.salesmanId),
    return_order_date: trimmedText(draft.saleDate),
    detail: numbered(lines.map(submittedLine), FIRST_LINE),
    pay: numbered(refunds.map(submittedRefund), 1),
    sale_order_ids: distinctTexts((draft.relatedSalesOrders ?? []).map(({ id }) => id)),
    comments: trimmedText(draft.remark),
    return_sale_order_type: '1',
    api_token: submission.apiToken,
    ...(Object.keys(productComments).length > 0 && { product_comments: productComments }),
    ...submittedTax(draft, mode),
    ...(mode === 'edit' ? { id: trimmedText(meta.id) } : { return_sale_order_id: '0' }),
    // Without the field an update would leave the order its former tags.
    ...((mode === 'edit' || epc.length > 0) && { epc }),
  };
}

/** The tags that belong to the order. An order that has a list of its own doesn't ask its lines. */
export function returnOrderTags({ rfidCurrentEpcs, items }: OrderDraft): string[] {
  // Only a missing list falls back to the lines. An empty one counts as the order's own and gives
  // no tags, even when lines still carry some. The set makes each tag appear once.
  return [...epcSet(rfidCurrentEpcs ?? lineEpcs(items))];
}

/** By product. One whose lines say different things has only its lines' own remarks. */
export function indexedReturnOrderProductComments(
  items: readonly OrderItem[],
): Record<string, { comments: string; comments_result: 'true' }> {
  // An empty remark takes part in the comparison, but a line whose remark is undefined has no say
  // and can't break the agreement of the others.
  const commented = items.filter(
    ({ productId, productRemark }) => trimmedText(productId) !== '' && productRemark !== undefined,
  );
  const products = groupedBy(commented, ({ productId }) => trimmedText(productId));
  return Object.fromEntries(
    [...products].flatMap(([productId, [first, ...others]]) => {
      const comments = first?.productRemark ?? '';
      // Compared letter by letter, without trimming. "torn" and "torn" give one shared remark;
      // "wet" and an empty text give none.
      const isShared = others.every(({ productRemark }) => productRemark === comments);
      return isShared ? [[productId, { comments, comments_result: 'true' as const }]] : [];
    }),
  );
}

function submittedLine(item: OrderItem): object {
  const tags = [...epcSet(item.epcTags ?? [])];
  // A capability or dozen of 0 goes out as 1, and is_use falls back to "2" when both spellings of
  // the field are empty. The optional fields are left out when empty, so a line that the server
  // doesn't know yet has no id. The remark is tested against undefined instead, because an empty
  // one must be sent.
  return {
    product_id: trimmedText(item.productId),
    price: numberValue(item.price),
    quantity: numberValue(item.quantity),
    discount: salesOrderDiscountForApi(item.discount),
    capability: numberValue(item.capability) || 1,
    dozen: numberValue(item.dozen) || 1,
    is_use: firstTextValue(item.isUse, item.is_use) || '2',
    ...whenSet({
      id: trimmedText(item.serverLineId),
      color_id: item.colorId,
      size_id: item.sizeId,
      mantissa: item.mantissa,
      warehouse_id: item.warehouseId,
    }),
    ...(item.productRemark !== undefined && { detail_comments: item.productRemark }),
    ...(tags.length > 0 && { epc_list: tags }),
  };
}

function submittedRefund({ paidTypeId, amount, bankId, billNo, billDate }: PaymentDetail): object {
  return {
    paid_type: trimmedText(paidTypeId),
    money: numberValue(amount),
    ...whenSet({ bank_id: bankId, bill_no: billNo, bill_date: billDate }),
  };
}

/**
 * Three outcomes: nothing when the setting is off, whatever the mode; rate and amounts when the
 * draft is taxed; and zeros for an update of an untaxed draft.
 */
function submittedTax(draft: OrderDraft, mode: OrderMode): object {
  if (!salesOrderTaxSwitchedOn()) return {};
  if (draft.taxEnabled) {
    return {
      iva: trimmedText(draft.taxRate),
      tax_money: numberValue(draft.taxAmount),
      tax_arrears_money: numberValue(draft.taxableAmount),
    };
  }
  // An update without these would leave the order's tax as it was.
  return mode === 'edit' ? { iva: '0', tax_money: 0 } : {};
}

/**
 * The names run on from first without gaps: four rows from 10000 become 10000 to 10003. Rows must
 * be filtered beforehand, as the number comes from the place in the list.
 */
function numbered<Row>(rows: readonly Row[], first: number): Record<string, Row> {
  return Object.fromEntries(rows.map((row, at) => [String(first + at), row]));
}

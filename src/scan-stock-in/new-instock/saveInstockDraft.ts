/*
 * Sends a finished stock-in draft to the server and reduces the answer to a small result. The mode
 * of the draft's factory class chooses the address, the payload builder and the keys under which
 * the answer names the stored stock-in. The builders share one function for the head, which adds a
 * detail entry for each SKU line together with its prices. Callers have to check the status before
 * they rely on the id and number.
 */
import { recordOf } from '#/data/serverValues';
import {
  type AssociationDataSource,
  getInstockModeConfig,
  type InstockModeConfig,
} from '#/instock-lookups/instockModes';
import { isAnswered, messageText } from '#/network/answers';
import type { Submission } from '#/network/createSubmission';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { hasDigit } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import type { InstockDetailRow, InstockDraft, InstockSkuLine } from './instockDraft';

export interface InstockSaveResult {
  /** Absent without an answer of the server. */
  status?: number;
  /** What the server says of it. */
  info: string;
  /**
   * Empty without an answer; openInstockPage then opens no page but the list.
   */
  instockId: string;
  instockNo: string;
}

const TIMEOUT = 200_000;

/** Stores the stock-in and, with it, what the supplier's goods are here. Tells nothing by itself. */
export async function saveInstockDraft(
  draft: InstockDraft,
  submission: Submission,
): Promise<InstockSaveResult> {
  const mode = getInstockModeConfig(draft.factoryClassId, useAppStore.getState().fixConfiguration);
  // The toasts are off because the caller shows `info` itself; otherwise the user could be told
  // twice.
  const answer = await submission.send(buildInstockPayload(draft), body =>
    httpClient.post<unknown>(mode.saveApi, body, {
      useJson: true,
      timeout: TIMEOUT,
      showLoading: true,
      showToast: false,
      networkToast: false,
    }),
  );
  return saveResult(answer, mode);
}

const payloadBuilders = {
  product: buildSaveInstockBySaleOrderPayload,
  accessory: buildSaveAccessoryInstockBySaleOrderPayload,
  cloth: buildSaveClothInstockBySaleOrderPayload,
};

export function buildInstockPayload(draft: InstockDraft): object {
  // Read from the store again, in the same synchronous run as in saveInstockDraft, so the body and
  // the address belong to the same mode.
  const mode = getInstockModeConfig(draft.factoryClassId, useAppStore.getState().fixConfiguration);
  return payloadBuilders[mode.savePayloadType](draft);
}

export function buildSaveInstockBySaleOrderPayload(draft: InstockDraft) {
  return payload(draft, 'product', {
    logistics_id: draft.logisticsId,
    delivery_fee: draft.freightAmount,
    // Of the freight: the goods have their own, line by line.
    currency_id: draft.freightCurrencyId,
    warehouse_id: draft.warehouseId,
  });
}

export function buildSaveAccessoryInstockBySaleOrderPayload(draft: InstockDraft) {
  return payload(draft, 'accessory');
}

export function buildSaveClothInstockBySaleOrderPayload(draft: InstockDraft) {
  return payload(draft, 'cloth');
}

function payload(
  { saleOrder, supplier, instockDate, receiptNo, currencyId, detailRows }: InstockDraft,
  kind: AssociationDataSource,
  delivery = {},
) {
  // The products themselves disappear from the payload: two products with 3 and 1 lines give 4
  // detail entries, and a product without lines gives none.
  return {
    sys_id: saleOrder.upstreamSystemId,
    sale_order_id: saleOrder.id,
    lock_version: saleOrder.lock_version,
    factory_id: supplier.id,
    ...delivery,
    real_arrive_date: instockDate,
    comments: '',
    container_no: receiptNo,
    detail: detailRows.flatMap(row => row.skuLines.map(line => detailLine(row, line, kind, currencyId))),
  };
}

function detailLine(
  row: InstockDetailRow,
  line: InstockSkuLine,
  kind: AssociationDataSource,
  currencyId: string,
) {
  // Two field names depend on the kind: "product" gives product_no and product_id, "cloth" gives
  // cloth_name and cloth_id. The value of the first is localProductNo in either case.
  return {
    order_product_id: line.orderProductId,
    order_color_id: line.orderColorId,
    order_size_id: line.orderSizeId,
    order_size_name: line.supplierSizeName,
    [kind === 'product' ? 'product_no' : `${kind}_name`]: line.localProductNo,
    currency_id: currencyId,
    color_name: line.localColorName,
    size_name: line.localSizeName,
    [`${kind}_id`]: line.localProductId,
    color_id: line.localColorId,
    size_id: line.localSizeId,
    quantity: line.quantity,
    capability: line.capability,
    dozen: line.dozen,
    discount: line.discount,
    mantissa: line.mantissa,
    price: line.unitPrice,
    price_list: priceList(row, line, currencyId),
  };
}

/** What this company's item costs from now on. */
function priceList({ priceFields }: InstockDetailRow, { unitPrice }: InstockSkuLine, currencyId: string) {
  // Without price fields, the line's own unit price is sent as the only purchase price, in the
  // currency of the stock-in.
  if (priceFields.length === 0) {
    return [{ type: 1, client_type: 0, currency_id: currencyId, price: unitPrice }];
  }
  // The fields belong to the product, so each of its lines repeats the same list, with each
  // field's own currency. A value without a digit, such as ".", goes out as an empty price.
  return priceFields.map(field => ({
    type: field.kind === 'purchase' ? 1 : 2,
    client_type: field.clientType,
    currency_id: field.currencyId,
    price: hasDigit(field.value) ? field.value : '',
  }));
}

function saveResult(answer: unknown, mode: InstockModeConfig): InstockSaveResult {
  // The status stays absent, so a comparison with 1 fails and the caller treats this as not saved.
  if (!isAnswered(answer)) return { info: '', instockId: '', instockNo: '' };
  // The record is taken from `rs`, and from `data` only where `rs` is null or absent.
  const saved = recordOf(answer.rs ?? answer.data);
  // Keys are tried in their order, each in the record first and then in the answer itself. The
  // first value that isn't null or undefined wins, so a 0 or an empty text also ends the search.
  const told = (keys: readonly string[]) =>
    textOf(keys.map(key => saved[key] ?? answer[key]).find(value => value != null));
  return {
    status: Number(answer.status),
    info: messageText(answer.info),
    instockId: told(mode.saveResultIdKeys),
    instockNo: told(mode.saveResultNoKeys),
  };
}

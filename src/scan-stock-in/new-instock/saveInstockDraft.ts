import { recordOf } from '#/data/serverValues';
import {
  type AssociationDataSource,
  getInstockModeConfig,
  type InstockModeConfig,
} from '#/import-association/instockModes';
import { isAnswered, isOrderSubmissionRepeat, messageText } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';
import type { InstockDetailRow, InstockDraft, InstockSkuLine } from './instockDraft';

export interface InstockSaveResult {
  /** Absent without an answer of the server. */
  status?: number;
  /** What the server says of it. */
  info: string;
  instockId: string;
  instockNo: string;
  /** An earlier request with the same token was stored, and this one wasn't. */
  isRepeat: boolean;
}

const TIMEOUT = 200_000;

/** Stores the stock-in and, with it, what the supplier's goods are here. Tells nothing by itself. */
export async function saveInstockDraft(draft: InstockDraft, apiToken: string): Promise<InstockSaveResult> {
  const mode = getInstockModeConfig(draft.factoryClassId, useAppStore.getState().fixConfiguration);
  const answer = await httpClient.post<unknown>(mode.saveApi, buildInstockPayload(draft, apiToken), {
    useJson: true,
    timeout: TIMEOUT,
    showLoading: true,
    showToast: false,
    networkToast: false,
  });
  return saveResult(answer, mode);
}

const payloadBuilders = {
  product: buildSaveInstockBySaleOrderPayload,
  accessory: buildSaveAccessoryInstockBySaleOrderPayload,
  cloth: buildSaveClothInstockBySaleOrderPayload,
};

/** Without a token it tells what the server would store. */
export function buildInstockPayload(draft: InstockDraft, apiToken?: string): object {
  const mode = getInstockModeConfig(draft.factoryClassId, useAppStore.getState().fixConfiguration);
  return payloadBuilders[mode.savePayloadType](draft, apiToken);
}

export function buildSaveInstockBySaleOrderPayload(draft: InstockDraft, apiToken?: string) {
  return payload(draft, 'product', apiToken, {
    logistics_id: draft.logisticsId,
    delivery_fee: draft.freightAmount,
    // Of the freight: the goods have their own, line by line.
    currency_id: draft.freightCurrencyId,
    warehouse_id: draft.warehouseId,
  });
}

export function buildSaveAccessoryInstockBySaleOrderPayload(draft: InstockDraft, apiToken?: string) {
  return payload(draft, 'accessory', apiToken);
}

export function buildSaveClothInstockBySaleOrderPayload(draft: InstockDraft, apiToken?: string) {
  return payload(draft, 'cloth', apiToken);
}

function payload(
  { saleOrder, supplier, instockDate, receiptNo, currencyId, detailRows }: InstockDraft,
  kind: AssociationDataSource,
  api_token: string | undefined,
  delivery = {},
) {
  return {
    sys_id: saleOrder.upstreamSystemId,
    sale_order_id: saleOrder.id,
    lock_version: saleOrder.lock_version,
    api_token,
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
  if (priceFields.length === 0) {
    return [{ type: 1, client_type: 0, currency_id: currencyId, price: unitPrice }];
  }
  return priceFields.map(field => ({
    type: field.kind === 'purchase' ? 1 : 2,
    client_type: field.clientType,
    currency_id: field.currencyId,
    price: field.value,
  }));
}

function saveResult(answer: unknown, mode: InstockModeConfig): InstockSaveResult {
  if (!isAnswered(answer)) return { info: '', instockId: '', instockNo: '', isRepeat: false };
  const saved = recordOf(answer.rs ?? answer.data);
  const told = (keys: readonly string[]) =>
    textOf(keys.map(key => saved[key] ?? answer[key]).find(value => value != null));
  return {
    status: Number(answer.status),
    info: messageText(answer.info),
    instockId: told(mode.saveResultIdKeys),
    instockNo: told(mode.saveResultNoKeys),
    isRepeat: isOrderSubmissionRepeat(answer),
  };
}

/*
 * Looks up the sale order behind one scanned text for one supplier: the text becomes request
 * parameters, the server is asked with the supplier's id, and its answer is reshaped into an
 * order. Callers have to tell three results apart: a supplier with its order, a message with the
 * time to show it, or undefined.
 */
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { messageText } from '#/network/answers';
import { isNetworkRequestError } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';
import { getSaleOrderByScanParams, getSaleOrderScanParams } from '../scanInstock';
import {
  buildSaleOrderFromScanPayload,
  buildScanPayloadFromResponse,
  type ScannedSaleOrder,
} from '../scannedSaleOrder';

type Refusal = { message: string; duration: number };

/** The scanned order with what is known of this supplier's goods. Undefined: the request has told why not. */
export async function readOrderOfSupplier(
  scanTk: string,
  supplier: SupplierCandidate,
  factoryClassId: FactoryClassId,
): Promise<{ supplier: SupplierCandidate; saleOrder: ScannedSaleOrder } | Refusal | undefined> {
  const params = getSaleOrderScanParams(scanTk, factoryClassId);
  if (!params) {
    const mode = getInstockModeConfig(factoryClassId, useAppStore.getState().fixConfiguration);
    return { message: t(mode.invalidSaleOrderScanMessageKey), duration: 1400 };
  }
  const answer = await getSaleOrderByScanParams(params, supplier.id, factoryClassId);
  if (isNetworkRequestError(answer)) return undefined;
  // The status is compared as a number, so the text '1' passes like 1, while a missing status
  // gives NaN and is refused.
  if (Number(answer.status) !== 1) {
    return { message: messageText(answer.info) || t('instock_scan_failed_retry'), duration: 1200 };
  }
  const payload = buildScanPayloadFromResponse(answer);
  // A currency the candidate already has wins over the answer's. The candidate is copied, so the
  // caller's object stays as it was.
  return {
    supplier: { ...supplier, currency_id: supplier.currency_id || textOf(payload.factory_currency_id) },
    saleOrder: buildSaleOrderFromScanPayload(payload, factoryClassId),
  };
}

/*
 * Builds the requests that lock, unlock and adjust stock, and reads their answers into plain
 * shapes. Both posts pass throwUnlessAnswered first, so a network failure or an expired session
 * leaves as an exception. After that they differ: a refused lock or unlock throws too, while a
 * refused adjustment is returned for the caller to judge. Lock records from an answer and from the
 * screen's parameters go through the same reader.
 */
import { failureText, isAccepted } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import { type ApiEnvelope, httpClient, isNetworkRequestError } from '#/network/HttpClient';
import { DateFormatter } from '#/utils/DateFormatter';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/** A product is locked for whoever counts it. Others see the name, and leave the product out of their counts. */
export interface ProductLockRecord {
  product_id: string;
  user_id: string;
  /** Empty when the server doesn't tell. */
  add_real_name: string;
}

export interface LockAnswer {
  /** Those of the asked products that the user now holds. */
  granted: ReadonlySet<string>;
  lockedByOthers: readonly ProductLockRecord[];
}

/** What is counted of one colour and size of a product. */
export interface AdjustmentRow {
  productId: string;
  colorId: string;
  sizeId: string;
  afterQuantity: number;
  epcs: readonly string[];
}

interface Count {
  skuRows: readonly AdjustmentRow[];
  setUnscannedSkuToZero: boolean;
  warehouseId?: string;
}

/** Nobody has to be told: the client logs the user out. */
export class StocktakingSessionExpiredError extends Error {
  override name = 'StocktakingSessionExpiredError';

  constructor() {
    super('Stocktaking session expired');
  }
}

export function isStocktakingSessionExpiredError(value: unknown): value is StocktakingSessionExpiredError {
  return value instanceof StocktakingSessionExpiredError;
}

/** An unlock holds for all warehouses. */
export async function setStocktakingProductLock(
  operation: 'lock' | 'unlock',
  productIds: readonly string[],
  warehouseId = '',
): Promise<ApiEnvelope> {
  // Nothing to ask, so no request goes out. This answer has no data, which
  // confirmStocktakingProductLocks reads as nothing granted and nobody else's locks.
  if (productIds.length === 0) return { status: 1 };
  const isLock = operation === 'lock';
  const answer = await httpClient.post(
    '/App/appProductLock',
    {
      oper_type: operation,
      product_id: productIds.join(','),
      ...(isLock && warehouseId !== '' && { warehouse_id: warehouseId }),
    },
    { usePostHeader: true, ...(isLock ? { showToast: false } : { showLoading: true }) },
  );
  console.log('lock response', operation, answer, productIds);
  // Has to stand before the check for acceptance: an expired session could otherwise end as the
  // plain Error below, which isStocktakingSessionExpiredError doesn't recognise.
  throwUnlessAnswered(answer);
  if (isAccepted(answer)) return answer;
  const { info } = isRecord(answer) ? answer : {};
  throw new Error(failureText({ info }, `Failed to ${operation} stocktaking products`));
}

export async function confirmStocktakingProductLocks(
  productIds: readonly string[],
  warehouseId?: string,
): Promise<LockAnswer> {
  // A refusal throws here. Data that is missing or of another shape doesn't: it ends as an empty
  // set and an empty list.
  const { data } = await setStocktakingProductLock('lock', productIds, warehouseId);
  const { lock, locked_by_others } = isRecord(data) ? data : {};
  const others = isRecord(locked_by_others) ? locked_by_others.list : undefined;
  return {
    granted: new Set(Array.isArray(lock) ? lock.map(textOf) : []),
    lockedByOthers: readLockRecords(others),
  };
}

export function readLockRecords(list: unknown): ProductLockRecord[] {
  const records = Array.isArray(list) ? list.filter(isRecord) : [];
  // Each record is rebuilt with its three fields as texts. One without a product number is
  // dropped, as it can't be matched to a product.
  return records
    .map(({ product_id, user_id, add_real_name }) => ({
      product_id: textOf(product_id),
      user_id: textOf(user_id),
      add_real_name: textOf(add_real_name),
    }))
    .filter(({ product_id }) => product_id !== '');
}

/** What was counted becomes the stock. */
export function stocktakingAdjustment({ skuRows, setUnscannedSkuToZero, warehouseId = '' }: Count) {
  const tagsOfProducts: Record<string, string[]> = {};
  for (const { productId, epcs } of skuRows) {
    // A product has a row for each colour and size, so its tags are gathered across rows: rows of
    // product 5 with the tags [a, b] and [c] give { 5: [a, b, c] }. A row without tags still gives
    // its product a list.
    tagsOfProducts[productId] = [...(tagsOfProducts[productId] ?? []), ...epcs];
  }
  return {
    adjust_date: DateFormatter.toISO(new Date()),
    detail: skuRows.map(row => ({
      product_id: row.productId,
      color_id: row.colorId,
      size_id: row.sizeId,
      quantity: row.afterQuantity,
      ...(warehouseId !== '' && { warehouse_id: warehouseId }),
    })),
    epc: skuRows.flatMap(({ epcs }) => epcs),
    // The server knows it by this spelling.
    product_epc_raletion: tagsOfProducts,
    adjust_replenish_product: setUnscannedSkuToZero ? '1' : '0',
  };
}

/** The answer may be a refusal. */
export async function saveStocktakingAdjustment(adjustment: object): Promise<ApiEnvelope> {
  const answer = await httpClient.post('/Adjust/insert', adjustment, {
    usePostHeader: true,
    showLoading: true,
    showToast: false,
  });
  throwUnlessAnswered(answer);
  return answer;
}

/**
 * The client can hand back a network error as its answer instead of rejecting, so awaiting the
 * post isn't enough to notice one.
 */
function throwUnlessAnswered(answer: unknown): void {
  if (isNetworkRequestError(answer)) throw answer;
  if (isRecord(answer) && answer.status === SESSION_EXPIRED) throw new StocktakingSessionExpiredError();
}

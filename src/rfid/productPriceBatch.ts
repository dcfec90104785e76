/*
 * Asks for prices and tag states in one form-encoded post and turns the loosely shaped answer into
 * typed maps and lists. Ids and tags are cleaned first; currency and customer go into the path,
 * the rest into the body. The flow decides twice: which extra fields are sent, and which list of
 * the answer counts as the sold tags. A request with nothing to ask and one that failed both give
 * an empty result, told apart by requestSucceeded.
 */
import { Network } from '#/network/Network';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { isRecord } from '#/utils/isRecord';
import { percentEncoded } from '#/utils/percentEncoded';
import { trimmedText } from '#/utils/textOf';
import {
  EPC_FIELDS,
  epcOfEntry,
  firstPresent,
  listOf,
  returnedTagRecords,
  type ServerRow,
  soldTags,
} from './soldTagRecords';

/** What the prices are asked for. */
export interface ProductPriceContext {
  currencyId?: string;
  clientId?: string;
  countryId?: string;
  /** As the order holds it. */
  orderDate?: string;
  /** "returnSaleOrder" for returns; else goods are sold. */
  flow?: string;
  /** Returns: only tags that were sold are of interest. */
  onlySold?: boolean;
  /** The return order that is being edited. */
  returnSaleOrderId?: string;
}

export interface ProductPriceRow {
  productId: string;
  colorId?: string;
  sizeId?: string;
  /** In the case that the server wrote. */
  epc?: string;
  /**
   * Zero where the server's value isn't a finite number, so a zero doesn't prove that the goods
   * are free.
   */
  salePrice: number;
  isPromotion: boolean;
  raw: Record<string, unknown>;
}

export interface ProductPriceBatchResult {
  requestSucceeded: boolean;
  /** The server's text, also of a success. */
  info: string;
  /** By product id, and by tag in the case that the server wrote. */
  prices: Map<string, ProductPriceRow>;
  soldEpcs: SoldEpcException[];
  /** Absent unless the server answered. */
  returnedEpcs?: string[];
  returnedEpcItems?: SoldEpcException[];
}

interface ProductPriceRequest {
  productIds: readonly string[];
  epcs?: readonly string[];
  context: ProductPriceContext;
}

/** Today's prices and what the server knows of tags, in one request. Never rejects. */
export async function fetchProductPriceBatch(request: ProductPriceRequest): Promise<ProductPriceBatchResult> {
  const { context } = request;
  const productIds = [...new Set(filledTexts(request.productIds))];
  const epcs = filledTexts(request.epcs ?? []);
  // With nothing to ask, no request goes out and the result counts as a success, so callers that
  // throw on failure stay quiet.
  if (productIds.length === 0 && epcs.length === 0) return withoutAnswer(true, '');
  const { ok, info, body } = await Network.session.post(pricePath(context), {
    body: {
      product_ids: productIds,
      epc: epcs,
      ...requestContext(context),
      app_request_time: String(Date.now()),
    },
    bodyFormat: 'formUrlEncoded',
    acceptStatus: [1],
    showLoading: false,
    showToast: false,
    logError: false,
  });
  // An answer without a body counts as a failure too, even if its status was accepted.
  if (!ok || !body) return withoutAnswer(false, info);
  return { requestSucceeded: true, info, ...readAnswer(body, isReturnFlow(context)) };
}

/**
 * A failed request gives an empty map here, the same as an answer without prices; callers that
 * must tell them apart need fetchProductPriceBatch.
 */
export async function fetchProductPricesByIds(
  request: ProductPriceRequest,
): Promise<Map<string, ProductPriceRow>> {
  const { prices } = await fetchProductPriceBatch(request);
  return prices;
}

/**
 * Leaves returnedEpcs undefined rather than empty, which keeps "not asked or not answered"
 * distinct from "none came back".
 */
function withoutAnswer(requestSucceeded: boolean, info: string): ProductPriceBatchResult {
  return { requestSucceeded, info, prices: new Map(), soldEpcs: [] };
}

function filledTexts(values: readonly string[]): string[] {
  return values.map(trimmedText).filter(text => text !== '');
}

function isReturnFlow({ flow }: ProductPriceContext): boolean {
  return flow === 'returnSaleOrder';
}

/**
 * Builds the path from the parts that have a value: currency '2' with client '0' ends in
 * /currency_id/2, since a client of '0' is treated like none.
 */
function pricePath({ currencyId, clientId }: ProductPriceContext): string {
  const currency = trimmedText(currencyId);
  const client = trimmedText(clientId);
  return [
    '/App/getPriceByProductIds',
    currency !== '' && `/currency_id/${percentEncoded(currency)}`,
    client !== '' && client !== '0' && `/client_id/${percentEncoded(client)}`,
  ]
    .filter(Boolean)
    .join('');
}

/**
 * Country and date are left out when blank, but a return sends its three fields in any case: a
 * return order without an id goes out as '0'.
 */
function requestContext(context: ProductPriceContext): Record<string, string> {
  const countryId = trimmedText(context.countryId);
  const orderDate = trimmedText(context.orderDate);
  return {
    ...(countryId !== '' && { country_id: countryId }),
    ...(orderDate !== '' && { order_date: orderDate }),
    ...(isReturnFlow(context) && {
      flow: 'returnSaleOrder',
      only_sold: context.onlySold ? '1' : '0',
      return_sale_order_id: trimmedText(context.returnSaleOrderId) || '0',
    }),
  };
}

function readAnswer(body: ServerRow, isReturn: boolean) {
  const rs = isRecord(body.rs) ? body.rs : {};
  // The top level of the body wins over rs. Only null or undefined falls through, so an empty list
  // at the top still hides one in rs.
  const find = (name: string) => body[name] ?? rs[name];
  const returned = find('return_epc');
  const returnedEpcItems = returnedTagRecords(returned);
  // Joins the tags named directly with those found inside whole return orders. The set keeps the
  // first place of each, and an entry without a tag of its own leaves '', which is removed below.
  const returnedEpcs = new Set([
    ...listOf(returned).map(epcOfEntry),
    ...returnedEpcItems.map(({ epc }) => epc),
  ]);
  returnedEpcs.delete('');
  // A return falls back to sold_epc only if epc_list is absent; prices are read from rs alone.
  return {
    prices: priceMap(rs.list),
    soldEpcs: soldTags((isReturn ? find('epc_list') : undefined) ?? find('sold_epc')),
    returnedEpcs: [...returnedEpcs],
    returnedEpcItems,
  };
}

/**
 * Product ids and tags share one map. Later rows overwrite earlier ones, so a product listed at
 * 1.5 and then at 2 ends at 2, while a tag from the first row still leads to 1.5.
 */
function priceMap(list: unknown): Map<string, ProductPriceRow> {
  const prices = new Map<string, ProductPriceRow>();
  for (const row of Array.isArray(list) ? list.filter(isRecord).map(priceRow) : []) {
    // A row without a product id is dropped whole, along with its tag.
    if (row.productId === '') continue;
    prices.set(row.productId, row);
    if (row.epc) prices.set(row.epc, row);
  }
  return prices;
}

function priceRow(raw: ServerRow): ProductPriceRow {
  // A missing price gives NaN and an empty text gives 0; both end as 0 below.
  const price = Number(raw.sale_price);
  return {
    productId: trimmedText(raw.product_id),
    colorId: trimmedText(raw.color_id) || undefined,
    sizeId: trimmedText(raw.size_id) || undefined,
    epc: firstPresent(raw, EPC_FIELDS) || undefined,
    salePrice: Number.isFinite(price) ? price : 0,
    isPromotion: trimmedText(raw.is_promotion) === '1',
    raw,
  };
}

/*
 * Asks the server about a batch of tags and sorts each row of the answer into one of three places:
 * goods that came in on another order, goods not linked to the company's own, or prices for goods
 * that can be used. Rows that name no supplier, when the request doesn't either, first get one
 * from the product's own suppliers, fetched together before the sorting starts. The usable rows
 * land in one map under several kinds of key, so that a caller can look them up by tag, by product
 * or by product with colour, size and supplier.
 */
import { Network } from '#/network/Network';
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import { firstTextValue } from '#/order/lines/orderTexts';
import { salesOrderDiscountReductionFromApi } from '#/order/lines/orderTotals';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { epcSet } from './orderEpcs';
import { fetchProductSuppliers } from './rfidGoodsFacts';
import type { RfidPriceInfo, Supplier } from './rfidPriceMap';
import { rfidSkuKey } from './rfidSkuKeys';
import { isSameTag } from './stockInRfidExceptions';

type ServerRow = Record<string, unknown>;

export interface SupplierTagRequest {
  epcs: readonly string[];
  /** Of the order that is being edited; empty for a new one. */
  currentInstockId?: string;
  /**
   * Stands in for the supplier of rows that name none, whether or not it is sent to the server.
   */
  supplierId?: string;
  supplierName?: string;
  /**
   * Only when true does the request carry `supplierId` as `factory_id`.
   */
  includeSupplierId?: boolean;
}

export interface SupplierTags {
  /** What is known of tags of the company's own goods. */
  prices: Map<string, RfidPriceInfo>;
  /**
   * Rows that the server doesn't mark as related. One that is also on another order goes to
   * `instocked` instead.
   */
  unlinked: StockInRfidException[];
  instocked: StockInRfidException[];
}

/**
 * What the server knows of tags that suppliers wrote; nothing when it doesn't answer. `removable` tags may be taken off
 * the order wherever else they came in.
 */
export async function fetchSupplierTags(
  request: SupplierTagRequest,
  removable: readonly string[],
): Promise<SupplierTags | undefined> {
  const epcs = [...epcSet(request.epcs)];
  const tags: SupplierTags = { prices: new Map(), unlinked: [], instocked: [] };
  // Without codes there is no request, and the result is empty rather than undefined, which stands
  // for a failed call.
  if (epcs.length === 0) return tags;
  const supplierId = trimmedText(request.supplierId);
  const { ok, body } = await Network.session.post('/App/getCrossInstockByEpc', {
    body: {
      epc: epcs,
      ...(request.includeSupplierId === true && supplierId !== '' && { factory_id: supplierId }),
      app_request_time: String(Date.now()),
    },
    bodyFormat: 'formUrlEncoded',
    acceptStatus: [1],
    logError: false,
    showLoading: false,
    showToast: false,
  });
  if (!ok || !body) return undefined;

  const rows = mappedRows(body);
  // Known only later, the supplier would make each batch a line of its own.
  const isOpen = ({ factory_id, factory_name }: ServerRow) =>
    firstTextValue(factory_id, factory_name, supplierId, request.supplierName) === '';
  // When the request names a supplier, no row is open and this list is empty.
  const ownSuppliers = await fetchProductSuppliers(
    rows.filter(isOpen).map(row => trimmedText(row.product_id)),
  );
  for (const row of rows) {
    const rowEpcs = epcsOfRow(row);
    const instockId = trimmedText(row.instock_id);
    // With order 12 being edited, a row with `instock_id` 12 is not elsewhere, while one with 15
    // is, unless one of its tags is removable. A row marked as instocked without an id can't be
    // matched to the current order and counts as elsewhere.
    const isElsewhere =
      (isOn(row.is_instocked) || Number(instockId) > 0) &&
      (instockId === '' || instockId !== trimmedText(request.currentInstockId)) &&
      !rowEpcs.some(epc => removable.some(own => isSameTag(own, epc)));
    if (isElsewhere || !isOn(row.is_related)) {
      // A row without codes can't be shown as an exception and is dropped.
      if (rowEpcs.length > 0) (isElsewhere ? tags.instocked : tags.unlinked).push(exceptionOf(row, rowEpcs));
      continue;
    }
    const ownSupplier = isOpen(row) ? ownSuppliers.get(trimmedText(row.product_id)) : undefined;
    const known = priceInfoOf(row, ownSupplier ?? request);
    if (!known.productId) continue;
    // Several rows of one product share this key, and the last one stays. The next key keeps
    // colours, sizes and suppliers apart.
    tags.prices.set(known.productId, known);
    tags.prices.set(rfidSkuKey(known.productId, known.colorId, known.sizeId, known.supplierId), known);
    for (const epc of rowEpcs) {
      // The code asked for may differ from the server's and still be the same tag, so the entry
      // stands under both. Its `epc` is the server's code in either case.
      for (const asked of [...epcs.filter(own => isSameTag(own, epc)), epc]) {
        tags.prices.set(asked, { ...known, epc });
      }
    }
  }
  return tags;
}

/**
 * The first place that holds an array wins, even an empty one; entries that aren't records are
 * left out.
 */
function mappedRows(body: ServerRow): ServerRow[] {
  const lists = [body, body.rs, body.data].map(place => isRecord(place) && place.mapped_detail);
  const list = lists.find(Array.isArray);
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

/**
 * The single code joins the list, with `epc_code` used only when `epc` is blank.
 */
function epcsOfRow({ epc_list, epc, epc_code }: ServerRow): string[] {
  const list = Array.isArray(epc_list) ? epc_list : [];
  return [...epcSet([...list, trimmedText(epc) || epc_code])];
}

/**
 * Anything but "1" or "true", in whatever case, counts as off, a missing value included.
 */
function isOn(value: unknown): boolean {
  return ['1', 'true'].includes(trimmedText(value).toLowerCase());
}

function priceInfoOf(row: ServerRow, { supplierId, supplierName }: Partial<Supplier>): RfidPriceInfo {
  // A reduction of 0.07 times 100 is 7.000000000000001 in floating point; rounding to 15 digits
  // gives 7.
  const reduction = salesOrderDiscountReductionFromApi(row.discount);
  return {
    ...goodsOf(row),
    supplierId: firstTextValue(row.factory_id, supplierId) || undefined,
    supplierName: firstTextValue(row.factory_name, supplierName) || undefined,
    salePrice: Number(row.price) || 0,
    // In percent, without the last digits that only the calculation brings in.
    discount: Number((reduction * 100).toPrecision(15)),
    productImageUrl: pictureOf(row.order_product_pic) || pictureOf(row.product_pic),
  };
}

/**
 * Needs at least one code, as the first becomes `epc`. A blank price stays undefined, while one
 * that isn't a number becomes 0.
 */
function exceptionOf(row: ServerRow, epcList: readonly string[]): StockInRfidException {
  const text = (value: unknown) => trimmedText(value) || undefined;
  return {
    ...goodsOf(row),
    epc: epcList[0],
    epcList,
    quantity: Number(row.quantity) || 0,
    supplierId: text(row.factory_id),
    supplierName: text(row.factory_name),
    productNo: text(row.product_no),
    colorName: text(row.color_name),
    sizeName: text(row.size_name),
    orderProductPic: pictureOf(row.order_product_pic),
    productPic: pictureOf(row.product_pic),
    factoryPic: pictureOf(row.factory_pic),
    instockId: text(row.instock_id),
    instockNo: text(row.instock_no),
    operatorName: text(row.add_real_name),
    price: text(row.price) === undefined ? undefined : Number(row.price) || 0,
  };
}

/** The goods here, and in the supplier's terms. */
function goodsOf(row: ServerRow) {
  const text = (value: unknown) => trimmedText(value) || undefined;
  return {
    productId: text(row.product_id),
    colorId: text(row.color_id),
    sizeId: text(row.size_id),
    orderProductId: text(row.order_product_id),
    orderProductNo: text(row.order_product_no),
    orderColorId: text(row.order_color_id),
    orderColorName: text(row.order_color_name),
    orderSizeId: text(row.order_size_id),
    orderSizeName: text(row.order_size_name),
  };
}

/**
 * Takes a plain text or a record with `file_url`. An array or a blank gives undefined, so that
 * `priceInfoOf` can go on to the next picture.
 */
function pictureOf(picture: unknown): string | undefined {
  if (Array.isArray(picture)) return undefined;
  return trimmedText(isRecord(picture) ? picture.file_url : picture) || undefined;
}

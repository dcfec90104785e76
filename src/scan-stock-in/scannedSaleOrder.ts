/*
 * Turns the answer to a scan into one sale order that the app can work with. The payload is first
 * flattened from the parts of the answer; the order and the supplier are then built from that
 * payload, independently of each other. Products come from the joined detail rows, grouped by
 * product, or from a plain product list when there are no such rows, and both ways share the
 * reading of SKU lines, prices and pictures. Values go through lenient converters, so an
 * unreadable price length, for instance, ends as 0.
 */
import type { AssociationPicture, AssociationPriceField } from '#/import-association/AssociationRow';
import { type FactoryClassId, isAccessoryInstock, isClothInstock } from '#/instock-lookups/instockModes';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { presentNumberValue } from '#/order/lines/orderValueHelpers';
import { groupedBy } from '#/utils/groupedBy';
import { isRecord } from '#/utils/isRecord';
import { highestPriceFields } from './highestPriceFields';
import {
  asRecord,
  isOne,
  optionalNumber,
  optionalText,
  type ServerRecord,
  toNumberValue,
  toStringValue,
  uncheckedRecords,
} from './serverValues';

/** A supplier's sale order, with what this company already knows of its products. */
export interface ScannedSaleOrder {
  /**
   * The sale order number stands in where the answer has no id.
   */
  id: string;
  saleOrderNo: string;
  /** Goes back as it came. */
  lock_version?: unknown;
  /** The supplier's system. */
  upstreamSystemId: string;
  upstreamSystemName: string;
  storageFormat: 'box' | 'quantity';
  /** Decimals of its prices. */
  priceLength?: number;
  currencyId: string;
  currencyNo: string;
  currencySymbol: string;
  /** Where the goods go unless the user says otherwise; cloth goes to the other one. */
  warehouseId: string;
  warehouseName: string;
  materialWarehouseId: string;
  materialWarehouseName: string;
  mapped_total?: ScannedTotals;
  permissions: { color: boolean; size: boolean; mantissa: boolean };
  products: ScannedSaleOrderProduct[];
}

export interface ScannedTotals {
  /** SKU lines. */
  sku_qn: number;
  product_qn: number;
  sum_quantity: number;
  /** What the order costs after its discount. */
  discount_money: number;
  dml_sum_quantity?: string;
  dml_discount_money?: string;
  fdml_sum_quantity?: string;
  /**
   * Unlike the three texts above, an empty text is kept here and just null or a missing value
   * becomes undefined.
   */
  fdml_sum_capability?: string;
}

/** What is optional is missing where the server told nothing of this company's own items. */
export interface ScannedSaleOrderProduct {
  /**
   * `order_product_id` for products built from details, `product_key` for those from the product
   * list.
   */
  key: string;
  orderProductId: string;
  /** Its place in the order, from 1. */
  lineIndex: number;
  supplierProductNo: string;
  order_product_pic: AssociationPicture | null;
  product_pic: AssociationPicture | null;
  factory_pic: string | null;
  imageUrl: string | null;
  /**
   * Empty when details were read but no usable item was found; missing when the products came from
   * the product list.
   */
  localProductId?: string;
  localProductNo?: string;
  localImageUrl: string | null;
  priceFields?: AssociationPriceField[];
  /**
   * True when all the product's details are related; a single one that is not makes it false.
   */
  isRelated?: boolean;
  skus: ScannedSaleOrderSku[];
}

/** One colour and size of a product. */
export interface ScannedSaleOrderSku {
  id: string;
  orderColorId: string;
  orderSizeId: string;
  order_product_pic: AssociationPicture | null;
  colorName: string;
  sizeName: string;
  /** Cartons, where the supplier stores by the carton. */
  quantity: number;
  quantityText: string;
  rolls?: string;
  /** Pieces in a carton. */
  capability?: number;
  capabilityText: string;
  /** All its pieces. */
  sumQuantity: number;
  dozen?: number;
  mantissa?: string;
  deliveryFeeDetail: string;
  perSize: string;
  perCapability: string;
  unitPrice: number;
  unitPriceText: string;
  discount?: string;
  discountShow?: string;
  priceFields: AssociationPriceField[];
  /**
   * Empty unless the server's id is above 0, while the name beside it is kept either way.
   */
  localColorId?: string;
  localColorName?: string;
  localSizeId?: string;
  localSizeName?: string;
  isRelated?: boolean;
  detailId?: string;
}

/** All fields of a scan's answer, in one record. */
export type ScanPayload = ServerRecord;

/** For answers with `status` 1. */
export function buildScanPayloadFromResponse(answer: object): ScanPayload {
  // Fields of `rs` lie over those of `data`, and what `rs` lacks is still taken from `data`. With
  // `data` { a: 1, b: 2 } and `rs` { b: 3 } the payload holds a 1 and b 3. The lock version has to
  // come last, or the spread before it would win.
  const { rs, data } = answer as ServerRecord;
  return {
    ...asRecord(data),
    ...asRecord(rs ?? data ?? answer),
    // That of `rs` belongs to another record.
    lock_version: asRecord(data).lock_version,
  };
}

/**
 * A single mapped detail is enough for the product list to be ignored. The common prices and the
 * class matter just for details; the product list is read without them.
 */
export function buildSaleOrderFromScanPayload(
  payload: ScanPayload,
  factoryClassId?: FactoryClassId,
): ScannedSaleOrder {
  const saleOrderNo = toStringValue(payload.sale_order_no);
  const details = uncheckedRecords(payload.mapped_detail);
  // Settings agreed for this supplier's system; a missing level gives an empty record, so each
  // setting falls back by itself.
  const source = asRecord(asRecord(payload.config_match).source);
  return {
    id: toStringValue(payload.sale_order_id) || saleOrderNo,
    saleOrderNo,
    lock_version: payload.lock_version,
    upstreamSystemId: toStringValue(payload.sys_id),
    upstreamSystemName: toStringValue(payload.sys_name),
    storageFormat: storageFormatOf(source.storage_format ?? payload.storage_format),
    priceLength: payload.price_length == null ? undefined : toNumberValue(payload.price_length),
    currencyId: toStringValue(payload.factory_currency_id),
    currencyNo: toStringValue(payload.currency_no),
    currencySymbol: toStringValue(payload.currency_symbol),
    warehouseId: toStringValue(payload.warehouse_id),
    warehouseName: toStringValue(payload.w_name),
    materialWarehouseId: toStringValue(payload.material_warehouse_id),
    materialWarehouseName: toStringValue(payload.material_warehouse_name),
    mapped_total: totalsOf(asRecord(payload.mapped_total)),
    permissions: {
      color: isAllowed(source.color, true),
      size: isAllowed(source.size, true),
      mantissa: isAllowed(source.mantissa, false),
    },
    products:
      details.length > 0
        ? productsOfDetails(details, uncheckedRecords(payload.price_fields), factoryClassId)
        : uncheckedRecords(payload.product_list).map(productOfEntry),
  };
}

/** The supplier that the answer names; none is bound to the order's system yet where that is 0. */
export function buildAutoSupplierFromScanPayload(payload: ScanPayload): SupplierCandidate | null {
  // Also covers a factory id that is missing, empty or unreadable, since these count as 0.
  if (toNumberValue(payload.factory_id) <= 0) return null;
  return {
    id: toStringValue(payload.factory_id),
    comp_name: toStringValue(payload.factory_name),
    currency_id: toStringValue(payload.factory_currency_id),
  };
}

function storageFormatOf(value: unknown): 'box' | 'quantity' {
  // Accepts the word in any case or a number above 1: 'BOX' and '2' give 'box', while '1', '' and
  // 'carton' give 'quantity'.
  const format = toStringValue(value).toLowerCase();
  return format === 'box' || toNumberValue(format) > 1 ? 'box' : 'quantity';
}

/** Old systems send a number 0 for what was never set; "0" is a no. */
function isAllowed(value: unknown, unset: boolean): boolean {
  // The strict comparisons keep the text "0" apart from the number 0. With `==` they would be
  // equal, and a colour refused by "0" would be allowed again.
  return value == null || value === '' || value === 0 || value === false ? unset : isOne(value);
}

function totalsOf(total: ServerRecord): ScannedTotals | undefined {
  // An empty record means that no totals were sent; returning zeros would look like an order that
  // is worth nothing.
  if (Object.keys(total).length === 0) return undefined;
  return {
    sku_qn: toNumberValue(total.sku_qn),
    product_qn: toNumberValue(total.product_qn),
    sum_quantity: toNumberValue(total.sum_quantity),
    discount_money: toNumberValue(total.discount_money),
    dml_sum_quantity: optionalText(total.dml_sum_quantity),
    dml_discount_money: optionalText(total.dml_discount_money),
    fdml_sum_quantity: optionalText(total.fdml_sum_quantity),
    fdml_sum_capability:
      total.fdml_sum_capability == null ? undefined : toStringValue(total.fdml_sum_capability),
  };
}

/** The details of a product need not stand together. */
function productsOfDetails(
  details: readonly ServerRecord[],
  commonPrices: readonly ServerRecord[],
  factoryClassId: FactoryClassId | undefined,
): ScannedSaleOrderProduct[] {
  // Keys are compared as text, so ids 1 and '1' meet in one group. The order of the groups gives
  // `lineIndex`, which counts products and not details.
  const groups = groupedBy(details, row => toStringValue(row.order_product_id));
  return [...groups].map(([key, rows], index) => {
    const [first = {}] = rows;
    const orderPicture = pictureOf(first.order_product_pic);
    // Two passes, so that a later row with an id beats an earlier one that has just a name. The
    // id, the name and the picture are then all taken from this one row and never mixed from
    // several.
    const localRow =
      rows.find(row => toNumberValue(getLocalItemId(row, factoryClassId)) > 0) ??
      rows.find(row => getLocalItemName(row, factoryClassId) !== '');
    const localProductNo = localRow ? getLocalItemName(localRow, factoryClassId) : '';
    const localPicture = pictureOf(localRow?.product_pic);
    // Has to stand before the prices and keep the order of the rows: `skus[at]` is read as the
    // line of the row at the same place.
    const skus = rows.map(skuOfDetail);
    // All rows' prices are pooled, and of those of one kind the highest remains. The common prices
    // of the answer step in when the details bring none.
    const prices = highestPriceFields(rows.flatMap((row, at) => priceOffersOf(row, skus[at]?.priceFields)));
    return {
      key,
      orderProductId: key,
      lineIndex: index + 1,
      supplierProductNo: toStringValue(first.order_product_no),
      order_product_pic: orderPicture,
      product_pic: localPicture,
      factory_pic: factoryPictureOf(first.factory_pic),
      imageUrl: orderPicture?.file_url ?? null,
      localProductId: localRow && localProductNo !== '' ? getLocalItemId(localRow, factoryClassId) : '',
      localProductNo,
      localImageUrl: localPicture?.file_url ?? null,
      priceFields: prices.length > 0 ? prices : commonPrices.map(priceFieldOf),
      isRelated: rows.every(row => isOne(row.is_related)),
      skus,
    };
  });
}

/**
 * Just null or a missing value leads on to `product_id`. An `accessory_id` of 0 is therefore
 * returned as '0', and the caller's test for an id above 0 passes over it.
 */
function getLocalItemId(row: ServerRecord, factoryClassId: FactoryClassId | undefined): string {
  if (isAccessoryInstock(factoryClassId)) return toStringValue(row.accessory_id ?? row.product_id);
  if (isClothInstock(factoryClassId)) return toStringValue(row.cloth_id ?? row.product_id);
  return toStringValue(row.product_id);
}

/**
 * Has to follow the same choice of class as the id above, otherwise the id of one item would be
 * joined to the name of another.
 */
function getLocalItemName(row: ServerRecord, factoryClassId: FactoryClassId | undefined): string {
  if (isAccessoryInstock(factoryClassId)) return toStringValue(row.accessory_name ?? row.product_no);
  if (isClothInstock(factoryClassId)) return toStringValue(row.cloth_name ?? row.product_no);
  return toStringValue(row.product_no);
}

/** An entry may be shown with another price than the one that it is compared by. */
function priceOffersOf(row: ServerRecord, fields: readonly AssociationPriceField[] = []) {
  // `fields` was mapped from this same list by `skuOf`, so equal places mean the same entry;
  // filtering either side would pair prices wrongly. An entry with `dml_price` '12' and `price`
  // '9' is shown as 12 but compared as 9.
  const entries = uncheckedRecords(row.price_list);
  return fields.map((field, at) => ({
    field,
    price: presentNumberValue(entries[at]?.price) ?? presentNumberValue(field.value),
  }));
}

/**
 * Reads a joined detail: the supplier's colour and size have names of their own here, while
 * `color_id` and `size_id` are those of this company. The line is changed after `skuOf` has built
 * it, which is fine as nobody else holds it yet.
 */
function skuOfDetail(row: ServerRecord): ScannedSaleOrderSku {
  const detailId = toStringValue(row.detail_id);
  const { order_color_name, order_size_name, price } = row;
  // Filled in place: copied together, the thousands of lines of a large order take twice as long.
  const sku = skuOf(row, detailId, order_color_name, order_size_name, price);
  sku.rolls = optionalText(row.rolls);
  // An id of '0' becomes empty, so that it is not taken for a chosen colour.
  sku.localColorId = toNumberValue(row.color_id) > 0 ? toStringValue(row.color_id) : '';
  sku.localColorName = toStringValue(row.color_name);
  sku.localSizeId = toNumberValue(row.size_id) > 0 ? toStringValue(row.size_id) : '';
  sku.localSizeName = toStringValue(row.size_name);
  sku.isRelated = isOne(row.is_related);
  sku.detailId = detailId;
  return sku;
}

/** From a server that joined nothing: all is still to be mapped. */
function productOfEntry(entry: ServerRecord, index: number): ScannedSaleOrderProduct {
  // Here `product_pic` can serve as the product's image when the order has no picture. For details
  // it is just the local item's picture.
  const orderPicture = pictureOf(entry.order_product_pic);
  const picture = pictureOf(entry.product_pic);
  return {
    key: toStringValue(entry.product_key),
    orderProductId: toStringValue(entry.order_product_id),
    lineIndex: toNumberValue(entry.line_index, index + 1),
    supplierProductNo: toStringValue(entry.product_no),
    order_product_pic: orderPicture,
    product_pic: picture,
    factory_pic: factoryPictureOf(entry.factory_pic),
    imageUrl: (orderPicture ?? picture)?.file_url ?? null,
    localImageUrl: picture?.file_url ?? null,
    skus: uncheckedRecords(entry.sku_lines).map((line, place) => {
      // Built from the places of product and line, so lines without an id stay distinct: the
      // second line of the first product is `sku_0_1`.
      const id = toStringValue(line.id, `sku_${index}_${place}`);
      return skuOf(line, id, line.color_name, line.size_name, line.unit_price);
    }),
  };
}

/** What both kinds of lines tell alike, and what they tell under names of their own. */
function skuOf(
  line: ServerRecord,
  id: string,
  colorName: unknown,
  sizeName: unknown,
  price: unknown,
): ScannedSaleOrderSku {
  // Also the fallback for an unreadable sum: quantity '4' with sum 'abc' gives 4 for both.
  const quantity = toNumberValue(line.quantity);
  // Tells a capability that was not sent, undefined, from one that is unreadable: 'abc' gives 0
  // and keeps its text.
  const capabilityText = toStringValue(line.capability);
  return {
    id,
    orderColorId: toStringValue(line.order_color_id),
    orderSizeId: toStringValue(line.order_size_id),
    order_product_pic: pictureOf(line.order_product_pic),
    colorName: toStringValue(colorName),
    sizeName: toStringValue(sizeName),
    quantity,
    quantityText: toStringValue(line.quantity),
    capability: capabilityText === '' ? undefined : toNumberValue(line.capability),
    capabilityText,
    sumQuantity: toNumberValue(line.sum_quantity, quantity),
    dozen: optionalNumber(line.dozen),
    mantissa: optionalText(line.mantissa),
    deliveryFeeDetail: toStringValue(line.delivery_fee_detail),
    perSize: toStringValue(line.dml_per_size ?? line.per_size),
    perCapability: toStringValue(line.dml_per_capability ?? line.per_capability),
    unitPrice: toNumberValue(price),
    unitPriceText: toStringValue(price),
    discount: optionalText(line.discount),
    discountShow: optionalText(line.discountShow ?? line.discount_show ?? line.discount),
    priceFields: uncheckedRecords(line.price_list).map(priceFieldOf),
  };
}

function priceFieldOf(entry: ServerRecord, index: number): AssociationPriceField {
  const { type, client_type, currency_id } = entry;
  // Without a currency the place in the list ends the key, so a third entry of type 2 and client
  // type 5 gets `2_5_2`. Prices with equal keys count as one kind when the highest is sought, so
  // changing the key changes which prices are merged.
  const ownKey = `${toStringValue(type)}_${toStringValue(client_type)}_${toStringValue(currency_id, String(index))}`;
  // A missing `field_key` gives the composed key; an empty one gets past that fallback and is
  // caught by `||`.
  const key = toStringValue(entry.field_key, ownKey) || `price_${index}`;
  return {
    key,
    label: toStringValue(entry.client_type_name, key),
    value: toStringValue(entry.dml_price) || toStringValue(entry.price),
    kind: isOne(entry.is_instock_price) || isOne(type) ? 'purchase' : 'sale',
    clientType: toStringValue(client_type),
    currencyId: toStringValue(currency_id),
  };
}

/**
 * Takes a bare file name as well as a record with `file_url`. A blank string or a list gives null,
 * and a bare name gets cover 0.
 */
function pictureOf(value: unknown): AssociationPicture | null {
  const file_url = typeof value === 'string' ? value.trim() : pictureFile(value);
  if (file_url === '') return null;
  return { file_url, pics_path: '', cover: toNumberValue(asRecord(value).cover) };
}

function factoryPictureOf(value: unknown): string | null {
  // A string is kept untrimmed here, unlike in `pictureOf`; an empty one becomes null.
  return (typeof value === 'string' ? value : pictureFile(value)) || null;
}

function pictureFile(value: unknown): string {
  return isRecord(value) ? toStringValue(value.file_url) : '';
}

import { pickColorPicUrl } from '#/config/productImageUrls';
import { recordOf, type ServerFields } from '#/data/serverValues';
import type { PicPath } from '#/store/useAppStore';
import { groupedBy } from '#/utils/groupedBy';
import { textOf } from '#/utils/textOf';
import type { SaleDetailDisplayFlags } from './saleDetailDisplayFlags';
import {
  inSizeOrder,
  moneyText,
  quantityText,
  type SaleDetailLine,
  saleDetailLines,
} from './saleDetailLines';
import { type SaleDetailTotals, saleDetailTotals } from './saleDetailTotals';

/** A saved order as one flat list: what it is about, its products with what lies under them, what it comes to. */
export type SaleDetailRow =
  | SaleDetailInfo
  | SaleDetailProduct
  | SaleDetailColorGroup
  | SaleDetailLineGroup
  | { type: 'total_box_row'; key: 'total_box_row'; quantity: string }
  | SaleDetailTotals;

export interface SaleDetailInfo {
  type: 'sale_info';
  key: 'sale_info';
  sale_order_no: string;
  client_id: string;
  client_name: string;
  client_type_name: string;
  employee_name: string;
  fmd_order_date: string;
  expect_shipping_date: string;
  logistics_name: string;
  currency_name: string;
  product_quality_name: string;
  basic_name: string;
}

export interface SaleDetailProduct {
  type: 'product_header';
  /** Stays the same when the order is loaded again. */
  key: string;
  /** Empty over all products of a warehouse. */
  product_no: string;
  w_name: string;
  is_promotion: boolean;
  totalQuantity: string;
  totalMoney: string;
  /** Stays at the top while its rows scroll. */
  isPinned: boolean;
}

interface GoodsRow {
  key: string;
  /** The key of the heading. */
  productGroupKey: string;
  product_id: string;
  product_no: string;
  picUrl: string | null;
  isReturn: boolean;
  /** The last under its heading. */
  isLastIndex: boolean;
}

/** A colour with its sizes. */
export interface SaleDetailColorGroup extends GoodsRow {
  type: 'color_group';
  color_name: string;
  /** Those of the whole colour. */
  figures: SaleDetailFigures;
  sizes: SaleDetailSize[];
}

/** Lines beside one picture: those of a colour without sizes, or all of a product without colours. */
export interface SaleDetailLineGroup extends GoodsRow {
  type: 'no_size_color_group' | 'box_color_group' | 'box_group' | 'product_group';
  /** The colour or the product, where the heading doesn't name it. */
  title: string;
  lines: SaleDetailFigures[];
}

interface Amounts {
  key: string;
  quantity: string;
  /** Pieces in a carton, where quantities count cartons. */
  capability?: string;
  money: string;
  /** "2": of an opened carton. */
  mantissa: string;
}

export interface SaleDetailSize extends Amounts {
  size_name: string;
}

export interface SaleDetailFigures extends Amounts {
  price: string;
  /** In percent; empty without any. */
  discount: string;
  /** "1" and "2": above and below the price that it is compared with. */
  compare_result: string;
  /** Only the first of each price within its product is marked. */
  needComparePrice: boolean;
}

export interface SaleDetailSettings {
  flags: SaleDetailDisplayFlags;
  /** The server's root, under which its pictures stand. */
  baseUrl: string;
  picPath: PicPath;
  /** The user's, for the names of charges. */
  language: string;
}

/** Nothing for an order without lines. */
export function buildSaleDetailRows(order: ServerFields, settings: SaleDetailSettings): SaleDetailRow[] {
  const lines = [...saleDetailLines(order.return_detail, true), ...saleDetailLines(order.detail, false)];
  if (lines.length === 0) return [];
  return [saleInfo(order), ...goodsRows(order, lines, settings), saleDetailTotals(order, settings)];
}

/** Whether a price is the first of its kind; later ones carry no mark of comparison. */
export function priceSequenceRowNeedCompareVersusPrevious(
  earlierPrices: ReadonlySet<string>,
  price: string,
): boolean {
  return !earlierPrices.has(price);
}

function saleInfo(order: ServerFields): SaleDetailInfo {
  return {
    type: 'sale_info',
    key: 'sale_info',
    sale_order_no: textOf(order.sale_order_no),
    client_id: textOf(order.client_id),
    client_name: textOf(order.client_name),
    client_type_name: textOf(order.client_type_name),
    employee_name: textOf(order.employee_name),
    fmd_order_date: textOf(order.fmd_order_date),
    expect_shipping_date: textOf(order.fmd_expect_shipping_date),
    logistics_name: textOf(order.logistics_name),
    currency_name: textOf(order.currency_no),
    product_quality_name: textOf(order.product_quality_name),
    basic_name: textOf(order.basic_name),
  };
}

function goodsRows(
  order: ServerFields,
  lines: readonly SaleDetailLine[],
  settings: SaleDetailSettings,
): SaleDetailRow[] {
  const { color, storageFormat, storage_format } = settings.flags;
  if (storageFormat) return color ? colorLayout(lines, settings) : warehouseLayout(lines, settings);
  if (!(Number(storage_format) > 1)) return [];
  const quantity = textOf(recordOf(order.detail_total).fdml_sum_quantity);
  return [...cartonLayout(lines, settings), { type: 'total_box_row', key: 'total_box_row', quantity }];
}

/** In pieces: what came back and what was sold of a product stand apart. */
function colorLayout(lines: readonly SaleDetailLine[], settings: SaleDetailSettings): SaleDetailRow[] {
  const products = groupedBy(lines, ({ product_no, quantity, w_name }) =>
    keyOf('ph', product_no, Number(quantity) > 0 ? 'positive' : 'negative', w_name),
  );
  return [...products].flatMap(([key, product]) => [
    productHeader(key, product, settings),
    ...(settings.flags.size
      ? colorGroups(key, product, settings)
      : colorLines('no_size_color_group', key, product, settings)),
  ]);
}

/** In pieces without colours: products stand under their warehouse. */
function warehouseLayout(lines: readonly SaleDetailLine[], settings: SaleDetailSettings): SaleDetailRow[] {
  const warehouses = groupedBy(lines, line => keyOf('ph_none', directionOf(line), line.w_name));
  return [...warehouses].flatMap(([key, warehouse]) => {
    const products = [...groupedBy(warehouse, line => line.product_no)];
    return [
      { ...productHeader(key, warehouse, settings), product_no: '', isPinned: false },
      ...products.map(([product_no, product], at) =>
        productLines('product_group', key, product, settings, {
          title: product_no,
          isLastIndex: at === products.length - 1,
        }),
      ),
    ];
  });
}

function cartonLayout(lines: readonly SaleDetailLine[], settings: SaleDetailSettings): SaleDetailRow[] {
  const { color, size } = settings.flags;
  const products = groupedBy(lines, line => keyOf('ph', line.product_no, directionOf(line), line.w_name));
  return [...products].flatMap(([key, product]) => [
    productHeader(key, product, settings),
    ...(!color
      ? [productLines('box_group', key, product, settings, { title: '', isLastIndex: true })]
      : size
        ? colorGroups(key, product, settings)
        : colorLines('box_color_group', key, product, settings)),
  ]);
}

function productHeader(
  key: string,
  lines: readonly SaleDetailLine[],
  { flags }: SaleDetailSettings,
): SaleDetailProduct {
  const [first] = lines as [SaleDetailLine];
  return {
    type: 'product_header',
    key,
    product_no: first.product_no,
    w_name: first.w_name,
    is_promotion: lines.every(line => line.is_promotion === '1'),
    totalQuantity: quantityText(lines),
    totalMoney: moneyText(lines, flags.length),
    isPinned: true,
  };
}

/** Colours with their sizes; one that was sold at two prices stands there twice. */
function colorGroups(
  productGroupKey: string,
  product: readonly SaleDetailLine[],
  settings: SaleDetailSettings,
): SaleDetailColorGroup[] {
  const earlierPrices = new Set<string>();
  const colors = [
    ...groupedBy(product, line => keyOf('ch', productGroupKey, line.color_id, line.price, line.discount)),
  ];
  return colors.map(([key, lines], at) => {
    const sorted = inSizeOrder(lines);
    const [lead] = sorted as [SaleDetailLine];
    const needComparePrice = priceSequenceRowNeedCompareVersusPrevious(earlierPrices, lead.dml_price);
    for (const line of lines) earlierPrices.add(line.dml_price);
    return {
      type: 'color_group',
      ...goodsRow(key, productGroupKey, lead, product, settings),
      isLastIndex: at === colors.length - 1,
      color_name: lead.color_name,
      figures: {
        ...figuresOf(lead, settings, needComparePrice),
        quantity: quantityText(lines),
        capability: undefined,
        money: moneyText(lines, settings.flags.length),
      },
      sizes: sorted.map(line => ({ ...amountsOf(line, settings), size_name: line.size_name })),
    };
  });
}

/** Colours without sizes, each with all its prices. */
function colorLines(
  type: 'no_size_color_group' | 'box_color_group',
  productGroupKey: string,
  product: readonly SaleDetailLine[],
  settings: SaleDetailSettings,
): SaleDetailLineGroup[] {
  const earlierPrices = new Set<string>();
  const colors = [...groupedBy(product, line => keyOf('ch', productGroupKey, line.color_id))];
  return colors.map(([key, lines], at) => {
    const sorted = inSizeOrder(lines);
    const [lead] = (type === 'box_color_group' ? sorted : lines) as [SaleDetailLine];
    return {
      type,
      ...goodsRow(key, productGroupKey, lead, product, settings),
      isLastIndex: at === colors.length - 1,
      title: lead.color_name,
      lines: sorted.map(line => comparedFigures(line, settings, earlierPrices)),
    };
  });
}

/** All lines of a product, those of one price and discount together. */
function productLines(
  type: 'product_group' | 'box_group',
  productGroupKey: string,
  product: readonly SaleDetailLine[],
  settings: SaleDetailSettings,
  own: Pick<SaleDetailLineGroup, 'title' | 'isLastIndex'>,
): SaleDetailLineGroup {
  const earlierPrices = new Set<string>();
  const prices = groupedBy(product, line => keyOf(line.price, line.discount));
  const [first] = product as [SaleDetailLine];
  return {
    type,
    ...goodsRow(keyOf(type, productGroupKey, first.product_no), productGroupKey, first, product, settings),
    ...own,
    lines: [...prices.values()].flat().map(line => comparedFigures(line, settings, earlierPrices)),
  };
}

function goodsRow(
  key: string,
  productGroupKey: string,
  lead: SaleDetailLine,
  [first]: readonly SaleDetailLine[],
  { baseUrl, picPath }: SaleDetailSettings,
) {
  return {
    key,
    productGroupKey,
    product_id: lead.product_id,
    product_no: lead.product_no,
    picUrl: pickColorPicUrl(lead, baseUrl, picPath),
    isReturn: Number(first?.quantity) < 0,
  };
}

/** Remembers the line's price. */
function comparedFigures(
  line: SaleDetailLine,
  settings: SaleDetailSettings,
  earlierPrices: Set<string>,
): SaleDetailFigures {
  const needComparePrice = priceSequenceRowNeedCompareVersusPrevious(earlierPrices, line.dml_price);
  earlierPrices.add(line.dml_price);
  return figuresOf(line, settings, needComparePrice);
}

function figuresOf(
  line: SaleDetailLine,
  settings: SaleDetailSettings,
  needComparePrice: boolean,
): SaleDetailFigures {
  return {
    ...amountsOf(line, settings),
    price: line.fdml_price,
    // `discount` is the rate that remains.
    discount: Number(line.dml_discount) > 0 ? line.fdml_discount : '',
    compare_result: line.compare_result,
    needComparePrice,
  };
}

function amountsOf(line: SaleDetailLine, { flags }: SaleDetailSettings): Amounts {
  const { id, fdml_quantity, fdml_capability, capability, mantissa } = line;
  const isOfColor = flags.color && (flags.storageFormat || flags.size);
  const money = isOfColor ? line.dml_discount_money : line.dml_money;
  return {
    key: `sr_${id}`,
    quantity: fdml_quantity || '0',
    ...(!flags.storageFormat && { capability: fdml_capability || capability }),
    money: money || '0',
    mantissa,
  };
}

function directionOf({ isReturned }: SaleDetailLine): string {
  return isReturned ? 'returned' : 'sold';
}

/** Names may hold any other sign. */
function keyOf(...parts: string[]): string {
  return parts.join('\u001F');
}

/*
 * Turns cart lines into one flat list of rows: a heading for each product group, then colours over
 * their sizes, single colour lines or one carton block, as the permission flags decide.
 * skuFlatRows picks pieces or cartons. Both builders group the lines by product, derive the
 * heading's key and hand it down as productGroupKey, which ties the lower rows to their heading.
 * The first line of a group supplies its names, so the code counts on groups that are not empty.
 * No state is kept, and lines are copied before they are sorted.
 */
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { groupedBy } from '#/utils/groupedBy';
import type { BatchCartLine } from './BatchCartLine';
import type { BatchPermission } from './batchPermissions';

/** The rows of the tab "by SKU": products with what lies under them, in one flat list. */

interface RowBase {
  key: string;
  /** The key of the product's heading. */
  productGroupKey: string;
}

export interface BatchProductHeader extends RowBase {
  type: 'product_header';
  product_no: string;
  w_name: string;
  /**
   * Net where sold and returned lines share a heading, as they do in cartons.
   */
  quantity: number;
  isPromotion: boolean;
  cartKeys: string[];
}

export interface BatchColorGroup extends RowBase {
  type: 'color_group';
  color_name: string;
  price: string;
  discount: string;
  quantity: number;
  picUrl: string | null;
  isReturn: boolean;
  isPromotion: boolean;
  cartKeys: string[];
  /**
   * Marks the last colour of the product, although its size rows still follow in the list.
   */
  isLastIndex: boolean;
}

interface LineRow extends RowBase {
  /**
   * For a size row this is the key of the colour row above it. Without sizes no colour row is
   * emitted, so it merely labels the line's colour and price.
   */
  colorGroupKey: string;
  cartKey: string;
  quantity: number;
  displayQuantity: string;
  mantissa: string;
  isCartonSplit: boolean;
  /**
   * True for the last row of the whole product, not for the last of each colour.
   */
  isLastIndex: boolean;
}

export interface BatchSize extends LineRow {
  type: 'size_row';
  size_name: string;
  isFirstIndex: boolean;
}

export interface BatchColorLine extends LineRow {
  /** Pieces of a colour, or cartons of it. */
  type: 'no_size_price_row' | 'box_spec_row';
  color_name: string;
  price: string;
  discount: string;
  capability: string;
  picUrl: string | null;
  isReturn: boolean;
  isPromotion: boolean;
  isFirstInColor: boolean;
}

/**
 * Has no numeric quantity, unlike the other line rows; displayQuantity carries the amount as text.
 */
export interface BatchBoxLine {
  cartKey: string;
  price: string;
  discount: string;
  displayQuantity: string;
  mantissa: string;
  isReturn: boolean;
  isCartonSplit: boolean;
}

/** The cartons of one price. */
export interface BatchBoxHeader {
  key: string;
  isLastIndex: boolean;
  lines: BatchBoxLine[];
}

export interface BatchBoxGroup extends RowBase {
  type: 'box_group';
  product_no: string;
  picUrl: string | null;
  isReturn: boolean;
  isPromotion: boolean;
  cartKeys: string[];
  boxHeaders: BatchBoxHeader[];
}

/**
 * A row has either cartKeys or cartKey, never both. The two readers below tell rows apart by that,
 * so a new row type must keep to it.
 */
export type BatchSkuRow = BatchProductHeader | BatchColorGroup | BatchSize | BatchColorLine | BatchBoxGroup;

/** How a screen chooses its pictures. The group holds the line itself. */
export interface SkuPictures<Line extends BatchCartLine> {
  ofProduct(line: Line, group: readonly Line[]): string | null;
  ofColor(line: Line, group: readonly Line[]): string | null;
}

export function skuFlatRows<Line extends BatchCartLine>(
  lines: readonly Line[],
  permission: BatchPermission,
  pictures: SkuPictures<Line>,
): BatchSkuRow[] {
  return permission.storageFormatIsQty
    ? buildSkuFlatQtyMode(lines, permission, pictures)
    : buildSkuFlatBoxMode(lines, permission, pictures);
}

/** Quantities of pieces: what is sold and what comes back stand apart, and so do warehouses. */
export function buildSkuFlatQtyMode<Line extends BatchCartLine>(
  lines: readonly Line[],
  permission: BatchPermission,
  pictures: SkuPictures<Line>,
): BatchSkuRow[] {
  const { color, size } = permission;
  // All three parts split the products, so a sale and a return of A1 in one warehouse give two
  // headings.
  const products = groupedBy(lines, line => groupKey(line.product_no, line.isReturnLine, line.w_name));
  return [...products.values()].flatMap(group => {
    const [{ product_no, isReturnLine, w_name }] = group as [Line];
    // For example ph_A1_positive_Main. Sign and warehouse belong in it, as several groups may
    // share a product number.
    const key = `ph_${product_no}_${isReturnLine ? 'negative' : 'positive'}_${w_name}`;
    // With sizes the heading carries the promotion, since colour rows in pieces leave it false.
    // Without sizes the first line of each colour shows it instead.
    const header = {
      ...productHeader(key, group, permission),
      isPromotion: color && size && promotes(group),
    };
    if (!color) return header;
    // Starts from the heading's key, so the same colour under a sale and under a return gets two
    // different keys.
    const colorKeyOf = (line: Line) => `ch_${key}_${line.color_id}_${line.price}_${line.discount}`;
    if (size) {
      return [header, ...colorGroups(key, group, permission, pictures, colorKeyOf)];
    }
    return [
      header,
      ...colorLines(key, group, permission, (line, colorLinesOf) => ({
        type: 'no_size_price_row',
        key: `ns_${line.cartKey}`,
        colorGroupKey: colorKeyOf(line),
        picUrl: pictures.ofColor(line, colorLinesOf.sorted),
      })),
    ];
  });
}

/** Cartons: what is sold and what comes back stand together. */
export function buildSkuFlatBoxMode<Line extends BatchCartLine>(
  lines: readonly Line[],
  permission: BatchPermission,
  pictures: SkuPictures<Line>,
): BatchSkuRow[] {
  const { color, size, multiStorage } = permission;
  // Without multiStorage the second part is false for every line, so the warehouses fall together.
  const products = groupedBy(lines, line => groupKey(line.product_no, multiStorage && line.w_name));
  return [...products.values()].flatMap(group => {
    const [{ product_no, w_name }] = group as [Line];
    const key = `ph_${product_no}${multiStorage ? `_${w_name}` : ''}`;
    const header = productHeader(key, group, permission);
    // Without colours the cartons are gathered by price in a single row, whereas in pieces the
    // heading stands alone.
    if (!color) return [header, boxGroup(key, group, permission, pictures)];
    // The end is the warehouse when sizes follow and the carton content when each line is a row,
    // for example ch_A1_7_9.50_0_Main.
    const colorKeyOf = (line: Line, end: string) =>
      `ch_${product_no}_${line.color_id}_${line.price}_${line.discount}_${end}`;
    if (size) {
      return [
        header,
        ...colorGroups(key, group, permission, pictures, line => colorKeyOf(line, line.w_name)),
      ];
    }
    return [
      header,
      ...colorLines(key, group, permission, (line, colorLinesOf) => ({
        type: 'box_spec_row',
        key: `box_${line.cartKey}`,
        colorGroupKey: colorKeyOf(line, line.capability),
        picUrl: pictures.ofColor(line, colorLinesOf.given),
      })),
    ];
  });
}

/** In cartons with what is in one: "3 × 12". */
export function formatDisplayQty(quantity: number, capability: string, permission: BatchPermission): string {
  // In cartons an empty capability counts as 1, so a quantity of 3 gives "3 × 1"; in pieces it
  // gives "3".
  return permission.storageFormatIsQty ? String(quantity) : `${quantity} × ${capability || '1'}`;
}

/** The lines that a row stands for. */
export function collectCartKeysFromSkuRow(row: BatchSkuRow): string[] {
  // A group row hands out its own array, not a copy, so a caller that changes it changes the row.
  return 'cartKeys' in row ? row.cartKeys : [row.cartKey];
}

export function getLeafCartKey(row: BatchSkuRow): string | null {
  return 'cartKey' in row ? row.cartKey : null;
}

/**
 * The sum and the keys cover the entire group. w_name stays blank without multiStorage, though in
 * pieces the group is still split by warehouse. The builder for pieces overrides isPromotion.
 */
function productHeader(
  key: string,
  group: readonly BatchCartLine[],
  { multiStorage }: BatchPermission,
): BatchProductHeader {
  return {
    type: 'product_header',
    key,
    productGroupKey: key,
    product_no: group[0]?.product_no ?? '',
    w_name: multiStorage ? (group[0]?.w_name ?? '') : '',
    quantity: totalOf(group),
    isPromotion: false,
    cartKeys: keysOf(group),
  };
}

/** Colours at their price, each over its sizes. */
function colorGroups<Line extends BatchCartLine>(
  productGroupKey: string,
  product: readonly Line[],
  permission: BatchPermission,
  pictures: SkuPictures<Line>,
  keyOf: (line: Line) => string,
): BatchSkuRow[] {
  const inCartons = !permission.storageFormatIsQty;
  // One colour at two prices gives two groups here, each with its own colour row.
  const colors = [...groupedBy(product, line => groupKey(line.color_id, line.price, line.discount)).values()];
  return colors.flatMap((group, at): BatchSkuRow[] => {
    // The first line in size order names the colour and yields its key; the picture chooser still
    // gets the group in its given order.
    const lines = inSizeOrder(group);
    const [first] = lines as [Line];
    const key = keyOf(first);
    // The sign of this sum decides isReturn: lines of 5 and -2 make 3, which is no return, and
    // neither is a sum of 0.
    const quantity = totalOf(group);
    const isLastColor = at === colors.length - 1;
    return [
      {
        type: 'color_group',
        key,
        productGroupKey,
        color_name: first.color_name,
        price: first.price,
        discount: first.discount,
        quantity,
        picUrl: pictures.ofColor(first, group),
        isReturn: quantity < 0,
        isPromotion: inCartons && promotes(group),
        cartKeys: keysOf(lines),
        isLastIndex: isLastColor,
      },
      ...lines.map(
        (line, index): BatchSize => ({
          type: 'size_row',
          key: `sr_${line.cartKey}`,
          productGroupKey,
          colorGroupKey: key,
          size_name: inCartons ? line.size_name || line.capability : line.size_name,
          ...figuresOf(line, permission),
          isFirstIndex: index === 0,
          isLastIndex: isLastColor && index === lines.length - 1,
        }),
      ),
    ];
  });
}

/**
 * The part that differs between pieces and cartons; colorLines fills in the rest.
 */
type ColorLineSource = Pick<BatchColorLine, 'type' | 'key' | 'colorGroupKey' | 'picUrl'>;

/** One row for each line; the first of a colour shows it. */
function colorLines<Line extends BatchCartLine>(
  productGroupKey: string,
  product: readonly Line[],
  permission: BatchPermission,
  ownFields: (
    line: Line,
    colorLinesOf: { given: readonly Line[]; sorted: readonly Line[] },
  ) => ColorLineSource,
): BatchColorLine[] {
  // Grouped by colour alone, unlike colorGroups: lines of one colour at two prices stay together
  // and share one picture, while their colorGroupKey differs.
  const colors = [...groupedBy(product, line => line.color_id).values()];
  return colors.flatMap((given, at) => {
    const sorted = inSizeOrder(given);
    return sorted.map((line, index) => {
      const own = ownFields(line, { given, sorted });
      const isFirst = index === 0;
      // The spread comes first, so that picUrl can blank the picture on every line but the first.
      return {
        ...own,
        picUrl: isFirst ? own.picUrl : null,
        productGroupKey,
        color_name: line.color_name,
        price: line.price,
        discount: line.discount,
        capability: line.capability,
        ...figuresOf(line, permission),
        isReturn: line.isReturnLine,
        isPromotion: isFirst && promotes(given),
        isFirstInColor: isFirst,
        isLastIndex: at === colors.length - 1 && index === sorted.length - 1,
      };
    });
  });
}

function boxGroup<Line extends BatchCartLine>(
  productGroupKey: string,
  product: readonly Line[],
  permission: BatchPermission,
  pictures: SkuPictures<Line>,
): BatchBoxGroup {
  const [first] = product as [Line];
  // Pairs of price key and lines, as the key also goes into the header's key. Colours and sizes no
  // longer separate the lines here.
  const boxes = [...groupedBy(product, line => `box_${line.price}_${line.discount}`)];
  const boxHeaders = boxes.map(([box, lines], at) => ({
    key: `box_header_${box}_${first.product_no}`,
    isLastIndex: at === boxes.length - 1,
    lines: inSizeOrder(lines).map(line => {
      // Takes quantity out, as BatchBoxLine has no such field.
      const { quantity, ...figures } = figuresOf(line, permission);
      return { ...figures, price: line.price, discount: line.discount, isReturn: line.isReturnLine };
    }),
  }));
  // One returned line is enough to mark the block as a return, where a colour row goes by its sum.
  // cartKeys follow the order of the boxes, not that of the cart.
  return {
    type: 'box_group',
    key: `box_group_${productGroupKey}`,
    productGroupKey,
    product_no: first.product_no,
    picUrl: pictures.ofProduct(first, product),
    isReturn: product.some(line => line.isReturnLine),
    isPromotion: promotes(product),
    cartKeys: boxHeaders.flatMap(header => keysOf(header.lines)),
    boxHeaders,
  };
}

function figuresOf(
  { cartKey, quantity, capability, mantissa, isCartonSplit }: BatchCartLine,
  permission: BatchPermission,
) {
  // An absent isCartonSplit becomes false, and in pieces it is false for any line.
  return {
    cartKey,
    quantity,
    displayQuantity: formatDisplayQty(quantity, capability, permission),
    mantissa,
    isCartonSplit: isCartonSplit === true && !permission.storageFormatIsQty,
  };
}

/** Lines without a place keep theirs. */
function inSizeOrder<Line extends BatchCartLine>(lines: readonly Line[]): Line[] {
  // Sorts a copy by number, so "9" comes before "10". A text without a number gives NaN, which ||
  // 0 turns into a tie, and ties keep their order.
  return [...lines].sort(
    (one, other) => Number.parseInt(one.sort, 10) - Number.parseInt(other.sort, 10) || 0,
  );
}

function keysOf(lines: readonly { cartKey: string }[]): string[] {
  return lines.map(line => line.cartKey);
}

function totalOf(lines: readonly BatchCartLine[]): number {
  return sumOrderQuantities(lines.map(line => line.quantity));
}

function promotes(lines: readonly BatchCartLine[]): boolean {
  return lines.some(line => line.isPromotion);
}

/**
 * The separator keeps the parts from running together: "A1" with "2" and "A" with "12" would
 * otherwise both read A12.
 */
function groupKey(...values: (string | boolean)[]): string {
  return values.join('\u001F');
}

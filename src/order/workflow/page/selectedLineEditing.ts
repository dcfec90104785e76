/*
 * Turns a pressed line or colour group into the target that the price editor works on, and a
 * confirmed edit back into order lines. colorGroupTarget and lineTarget build the target;
 * editedLines later takes it, finds its lines again by key and answers with new lines or with a
 * refusal. Whether partialEditValues is present on the target decides if the edit counts as
 * partial. A stock from readFreshStock can be handed to lineTarget, which keeps it on the target,
 * so that editedLines limits the quantity by the same number the editor used.
 */
import type { PriceEditorConfirmation } from '#/order/cart-views/priceEditing';
import {
  orderItemEditorDiscountPercent,
  updateOrderItemPriceAndDiscount,
} from '#/order/form/orderItemEditing';
import {
  selectedCapabilityText,
  selectedEditorContextRows,
  selectedItemMaxQuantity,
} from '#/order/form/selectedItemEditor';
import { cartonSplitStockDeduction, cartonSplitStockDeductions } from '#/order/lines/cartonSplitDeductions';
import { orderItemToProduct } from '#/order/lines/cartProduct';
import type { SqlRunner } from '#/order/lines/currencies';
import { frequentValue } from '#/order/lines/frequentValue';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import {
  type QuantityValidationMode,
  saleQuantityError,
  sumOrderQuantities,
} from '#/order/lines/orderArithmetic';
import { formatQuantity } from '#/order/lines/orderTexts';
import { type ProductConfig, saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import { buildProductSkuRowsSql, type InventoryUserId } from '#/order/lines/productSql';
import type { OrderType, SaleInfo } from '#/order/lines/saleInfo';
import {
  fallbackSkuRowsForOrderItem,
  normalizeSkuRows,
  orderItemCartRowIdentity,
  skuRowsHaveSameSpecification,
} from '#/order/lines/skuRows';
import type { ColorGroupPressPayload } from '#/order/selected-list/pressPayloads';

/** Price, discount and quantity of lines that are in the order already. */

export interface LineEditingScope {
  /**
   * Several rules hang on it: shared values, carton checks and the cap on quantities are for sales
   * orders, the frequent discount is for return orders.
   */
  orderType: OrderType;
  productConfig: ProductConfig;
  canEditPrice: boolean;
  canEditDiscount: boolean;
  /**
   * Counts for single lines only; a colour group's quantity is fixed whatever this says.
   */
  canEditQuantity: boolean;
  /**
   * When false, a single line gets 0 as its minimum; when true it has no minimum at all.
   */
  allowNegativeQuantity: boolean;
  isStockUnlimited: boolean;
  multiWarehouse: boolean;
  /** Made from a production order, whose quantities can only be looked at. */
  isProductionStockIn: boolean;
  /** As loaded: what was deleted since has given its stock back. */
  originalItems?: readonly OrderItem[];
}

/** What the editor edits. */
export interface SelectedEditorTarget {
  /**
   * Found again by orderItemKey and not by identity, so a line that was replaced by a copy with
   * the same key is still edited.
   */
  items: readonly OrderItem[];
  contextRows: { label: string; value: string }[];
  /** Of several lines: what all of them share. */
  partialEditValues?: { price?: number; discountPercent?: number };
  /**
   * When false, editedLines ignores the quantity of the edit and the lines keep their own.
   */
  quantityEditable: boolean;
  quantityValue: number;
  allowNegativeQuantity: boolean;
  minQuantity?: number;
  /**
   * For the editor alone: editedLines works the maximum out again from stock and the lines it is
   * given.
   */
  maxQuantity?: number;
  /** What is wrong with a quantity, if anything. */
  validateQuantity?: (quantity: number, source: QuantityValidationMode) => string | undefined;
  /** That the maximum came from. */
  stock?: number;
}

/** What the editor begins with. */
export function editorSaleInfo(lines: readonly OrderItem[], orderType: OrderType): SaleInfo {
  // Without lines the editor begins with price 0 and discount 0.
  const [first] = lines;
  const discounts = lines.map(orderItemEditorDiscountPercent);
  // A return order begins with the discount that frequentValue picks from all lines; the others
  // take that of the first line.
  const discountPercent = orderType === 'return-order' ? frequentValue(discounts, Math.max) : discounts[0];
  return {
    price: Number(first?.price) || 0,
    discountPercent: discountPercent ?? 0,
    clientTypePrice: first?.clientTypePrice,
    isPromotion: false,
    recentPriceOptions: [],
    priceOptions: [],
  };
}

/**
 * For a sales order partialEditValues is an object even if the lines share neither value, and so
 * the edit is partial: price and discount stay unless the edit says otherwise. For other orders it
 * is undefined, and the confirmed values go to every line of the group.
 */
export function colorGroupTarget(
  { items, productNo, colorName }: ColorGroupPressPayload,
  scope: LineEditingScope,
): SelectedEditorTarget {
  return {
    items,
    contextRows: selectedEditorContextRows([
      { label: t('Product No.'), value: productNo },
      { label: t('Colour'), value: colorName, visible: scope.productConfig.colorEnabled },
      { label: t('Quantity per box'), value: selectedCapabilityText(items, scope.productConfig) },
    ]),
    partialEditValues: scope.orderType === 'sales-order' ? sharedValues(items) : undefined,
    quantityEditable: false,
    quantityValue: items[0]?.quantity ?? 0,
    allowNegativeQuantity: scope.allowNegativeQuantity,
  };
}

/**
 * A set with one member means that all lines agree. Prices 10 and 10 with discounts 5 and 8 give
 * price 10 and no discount. No lines give neither. The price must also be finite, because a set
 * holds several NaN as one.
 */
function sharedValues(lines: readonly OrderItem[]): SelectedEditorTarget['partialEditValues'] {
  const prices = new Set(lines.map(line => line.price));
  const discounts = new Set(lines.map(orderItemEditorDiscountPercent));
  const [price] = prices;
  const [discountPercent] = discounts;
  return {
    price: prices.size === 1 && Number.isFinite(price) ? price : undefined,
    discountPercent: discounts.size === 1 ? discountPercent : undefined,
  };
}

/**
 * An undefined stock, such as readFreshStock may give, falls back to the line's own through the
 * default value.
 */
export function lineTarget(
  line: OrderItem,
  scope: LineEditingScope,
  lines: readonly OrderItem[],
  stock = line.stock,
): SelectedEditorTarget {
  const { productConfig, allowNegativeQuantity } = scope;
  const checksCartons = scope.orderType === 'sales-order' && productConfig.capabilityEnabled;
  return {
    items: [line],
    contextRows: selectedEditorContextRows([
      { label: t('Product No.'), value: line.productNo },
      { label: t('Colour'), value: line.colorName, visible: productConfig.colorEnabled },
      { label: t('Size'), value: line.sizeName || line.sizeId, visible: productConfig.sizeEnabled },
      { label: t('Quantity per box'), value: selectedCapabilityText([line], productConfig) },
      { label: t('Quantity'), value: formatQuantity(line.quantity), visible: scope.isProductionStockIn },
    ]),
    quantityEditable: scope.canEditQuantity,
    quantityValue: line.quantity,
    allowNegativeQuantity,
    minQuantity: allowNegativeQuantity ? undefined : 0,
    maxQuantity: mostOf({ ...line, stock }, scope, lines),
    validateQuantity: checksCartons
      ? (quantity, source) => quantityMessage(quantity, line, productConfig, source)
      : undefined,
    stock,
  };
}

/**
 * Used both for the editor's maximum and for the cap in editedLines, so that the two follow one
 * rule. Callers first put the stock that should count into the line.
 */
function mostOf(line: OrderItem, scope: LineEditingScope, lines: readonly OrderItem[]): number | undefined {
  const { isStockUnlimited, multiWarehouse, originalItems, productConfig } = scope;
  return selectedItemMaxQuantity(line, isStockUnlimited, lines, multiWarehouse, originalItems, productConfig);
}

/**
 * Undefined when the quantity may stand; otherwise the translated error. The source tells
 * saleQuantityError in which mode to judge.
 */
function quantityMessage(
  quantity: number,
  line: OrderItem,
  config: ProductConfig,
  source: QuantityValidationMode,
): string | undefined {
  const capability = saleProductQuantityMultiplier(line.capability);
  const error = saleQuantityError(quantity, capability, config, source);
  return error && t(error);
}

/** Sales orders: a line's stock is old as soon as somebody else sells. */
export function needsFreshStock(line: OrderItem, scope: LineEditingScope): boolean {
  // Only lines whose quantity is both limited and editable are worth a query. Lines with a
  // cartonSplit are left out.
  const isLimited = scope.orderType === 'sales-order' && !scope.isStockUnlimited;
  return isLimited && scope.canEditQuantity && !line.cartonSplit;
}

/** What the local database has of a line's specification; undefined when it knows no such product. */
export async function readFreshStock(
  line: OrderItem,
  { multiWarehouse, productConfig }: LineEditingScope,
  inventoryUserId: InventoryUserId,
  executeSql: SqlRunner,
  latestLines: () => readonly OrderItem[],
): Promise<number | undefined> {
  // With several warehouses, a line without a warehouse cannot be matched to one stock, so nothing
  // is asked.
  if (!line.productId || (multiWarehouse && !line.warehouseId)) return undefined;
  const { sql, params } = buildProductSkuRowsSql(
    line.productId,
    multiWarehouse,
    line.warehouseId,
    productConfig,
    inventoryUserId,
  );
  const answer = await executeSql(sql, params, { scene: 'order-selected-sku-stock' });
  const product = orderItemToProduct(line);
  // The row that the line itself would make. Its specification picks the matching row from the
  // database, and its key finds the lines split from it.
  const [base] = fallbackSkuRowsForOrderItem(product, line);
  const fresh =
    base &&
    normalizeSkuRows(product, answer).find(row =>
      skuRowsHaveSameSpecification(base, row, multiWarehouse, productConfig),
    );
  if (!fresh) return undefined;
  // Read only after the query has come back, so that cartons split in the meantime count as well.
  const opened = latestLines()
    .filter(other => other.cartonSplit?.parentSkuKey === base.key)
    .flatMap(other => fallbackSkuRowsForOrderItem(orderItemToProduct(other), other).slice(0, 1));
  const parent = { ...base, orderItemKey: orderItemCartRowIdentity(line) };
  // What the split lines take is subtracted: a fresh stock of 100 with a deduction of 24 gives 76.
  return sumOrderQuantities([
    fresh.stock,
    -cartonSplitStockDeduction(parent, cartonSplitStockDeductions(opened)),
  ]);
}

export interface ConfirmedEdit extends PriceEditorConfirmation {
  /**
   * Undefined leaves each line its own price, even where prices may be edited.
   */
  price: number | undefined;
  discountPercent: number;
}

/** The order's lines after an edit, or why it is refused. */
export function editedLines(
  lines: readonly OrderItem[],
  target: SelectedEditorTarget,
  edit: ConfirmedEdit,
  scope: LineEditingScope,
): { lines: readonly OrderItem[] } | { refusal: string } {
  const isPartial = target.partialEditValues !== undefined;
  // In a partial edit only an explicit false gives up the old price; a missing flag preserves it.
  // The discount below follows the same rule.
  const appliesPrice = scope.canEditPrice && !(isPartial && edit.preservePrice !== false);
  const appliesDiscount = scope.canEditDiscount && !(isPartial && edit.preserveDiscount !== false);
  // The same array is handed back, as nothing would change.
  if (isPartial && !appliesPrice && !appliesDiscount) return { lines };
  // The discount then reaches lines outside the target too, while their price and quantity stay.
  const isWhole = appliesDiscount && edit.wholeDiscount;
  const quantity = target.quantityEditable ? edit.quantity : undefined;

  const keys = new Set(target.items.map(orderItemKey));
  const isTarget = (line: OrderItem) => keys.has(orderItemKey(line));
  const isLimited = scope.orderType === 'sales-order' && !scope.isStockUnlimited;
  // The quantity a line ends up with: 12 entered with a maximum of 10 gives 10. Without a maximum
  // the entered one stands, and lines outside the target keep theirs.
  const quantityOf = (line: OrderItem) => {
    if (quantity === undefined || !isTarget(line)) return line.quantity;
    const most = isLimited ? mostOf({ ...line, stock: target.stock }, scope, lines) : undefined;
    return Math.min(quantity, most ?? quantity);
  };

  // Checked before anything is built, so that one refusal leaves all lines as they were.
  for (const line of quantity === undefined ? [] : lines.filter(isTarget)) {
    // The entered quantity and the capped one are both checked: 36 may be allowed, yet the 30 that
    // stock leaves of it may not. A quantity equal to the line's present one is passed over, so an
    // old line can still get a new price.
    for (const next of [quantity ?? 0, quantityOf(line)]) {
      const refusal =
        next === line.quantity ? undefined : quantityMessage(next, line, scope.productConfig, 'calculated');
      if (refusal) return { refusal };
    }
  }

  // One cache for the whole edit, shared by all the lines it goes through.
  const priceTextCache = new Map<string, string>();
  return {
    lines: lines.map(line => {
      const isEdited = isTarget(line);
      // Untouched lines stay the same objects.
      if (!isEdited && !isWhole) return line;
      // Price needs the line to be a target. The discount does not, because only a whole discount
      // lets other lines get this far.
      const takesPrice = isEdited && appliesPrice && edit.price !== undefined;
      const takesDiscount = appliesDiscount;
      return updateOrderItemPriceAndDiscount(
        line,
        (takesPrice ? edit.price : Number(line.price)) || 0,
        takesDiscount ? edit.discountPercent : orderItemEditorDiscountPercent(line),
        quantityOf(line),
        {
          preservePrice: isPartial && !takesPrice,
          preserveDiscount: isPartial && !takesDiscount,
          priceTextCache,
        },
      );
    }),
  };
}

/*
 * Works out the highest quantity that stock leaves for an order line, and the texts shown around
 * it. For the limit, the lines of the same product become stock rows and a table of current
 * quantities, which `createSkuStockLimits` weighs against the line being edited. The text
 * functions don't depend on that calculation; they drop blank or unusable values so that no empty
 * labels or quotes appear.
 */
import { orderItemsHaveSameProduct, orderItemToProduct } from '#/order/lines/cartProduct';
import type { OrderItem } from '#/order/lines/OrderItem';
import { formatQuantity, formatQuantityDisplay, formatQuestionTitle } from '#/order/lines/orderTexts';
import type { ProductConfig, ProductConfigType } from '#/order/lines/productConfig';
import { orderItemStockOriginalQuantity, type SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import { cartSkuRowsForOrderItem } from '#/order/lines/skuRows';
import { createSkuStockLimits, type StockGroupConfig } from '#/order/lines/skuStockLimits';
import { trimmedText } from '#/utils/textOf';

/** What the editor of selected lines shows and allows. */

/**
 * The most that stock allows for a line; undefined for no limit. Lines of the same stock count, and so do
 * `loadedLines` that the user has deleted since: they have given their stock back.
 */
export function selectedItemMaxQuantity(
  line: OrderItem | null | undefined,
  isStockUnlimited: boolean,
  lines: readonly OrderItem[] = line ? [line] : [],
  multiWarehouse = true,
  loadedLines: readonly OrderItem[] = [],
  config?: StockGroupConfig,
): number | undefined {
  // Missing stock becomes NaN and so means no limit, whereas a stock of 0 is finite and goes on to
  // the calculation.
  const stock = Number(line?.stock ?? Number.NaN);
  if (!line || isStockUnlimited || !Number.isFinite(stock)) return undefined;

  const product = orderItemToProduct(line);
  // Without separate warehouses the warehouse fields are blanked on a copy, so that a line doesn't
  // bring its warehouse into its row.
  const rowOf = (item: OrderItem): SkuRow | undefined => {
    const located = multiWarehouse ? item : { ...item, warehouseId: '', warehouseNo: '', warehouseName: '' };
    return cartSkuRowsForOrderItem(product, located)[0];
  };

  const rows: SkuRow[] = [];
  const quantities: SkuQuantities = {};
  // Server ids of this product's lines that are still in the order; a loaded line whose id isn't
  // among them counts as deleted.
  const savedIds = new Set<string>();
  for (const item of lines) {
    if (!orderItemsHaveSameProduct(item, line)) continue;
    // Noted before the row is looked up, so that a line without a row still counts as present. A
    // blank id has no effect, since the next loop skips those.
    savedIds.add(trimmedText(item.serverLineId));
    const row = rowOf(item);
    if (!row) continue;
    rows.push(row);
    quantities[row.key] = item.quantity;
  }
  for (const item of loadedLines) {
    const savedId = trimmedText(item.serverLineId);
    if (savedId === '' || savedIds.has(savedId) || !orderItemsHaveSameProduct(item, line)) continue;
    // The deleted line orders nothing any more, hence quantity 0, but keeps what it originally
    // held so that the limits can take that into account.
    const row = rowOf({ ...item, originalQuantity: orderItemStockOriginalQuantity(item), quantity: 0 });
    if (row) rows.push(row);
  }

  const target = rowOf({ ...line, stock });
  if (!target) return undefined;
  // The edited line may be missing from `lines`, and its row must still be among those the limits
  // are made from. A row with the same key isn't added twice.
  if (!rows.some(row => row.key === target.key)) rows.push(target);
  // A negative remainder is raised to 0: -3 gives a maximum of 0.
  return Math.max(0, createSkuStockLimits(rows, true, config)(target, quantities, stock));
}

/**
 * `inCartons` only chooses the unit's text; `maximum` must already be in that unit.
 */
export function maxPurchaseMessage(maximum: number, inCartons: boolean): string {
  return `${t('max.')}${formatQuantityDisplay(maximum)}${t(inCartons ? 'boxs' : 'pice')}`;
}

/** The pieces per carton that occur, such as "12 / 6". */
export function selectedCapabilityText(
  lines: readonly Pick<OrderItem, 'capability'>[],
  config: Pick<ProductConfig, 'capabilityEnabled'>,
): string {
  if (!config.capabilityEnabled) return '';
  // Lines with 12, 0, 6 and 12 give "12 / 6": zero is left out, and the order is that of first
  // occurrence. Duplicates are removed after formatting, so numbers that look alike appear once.
  const capabilities = lines
    .map(line => Number(line.capability ?? 0))
    .filter(capability => Number.isFinite(capability) && capability > 0);
  return [...new Set(capabilities.map(formatQuantity))].join(' / ');
}

/**
 * A row is hidden only by `visible: false`; leaving it out shows the row. Values are judged after
 * trimming, so one of spaces alone drops its row.
 */
export function selectedEditorContextRows(
  rows: readonly { label: string; value?: unknown; visible?: boolean }[],
): { label: string; value: string }[] {
  return rows
    .filter(row => row.visible !== false)
    .map(({ label, value }) => ({ label, value: trimmedText(value) }))
    .filter(({ label, value }) => label !== '' && value !== '');
}

/** Asks before the last specification of what a line stands for goes. */
export function selectedSkuDeleteMessage(line: OrderItem, configType: ProductConfigType): string {
  // Without a name the plain question is asked, which avoids a pair of empty quotes.
  const [question, name, plainQuestion] = deleteQuestion(line, configType);
  const named = trimmedText(name);
  return named === '' ? t(plainQuestion) : formatQuestionTitle(`${t(question)} "${named}"`);
}

/**
 * With both colour and size the question is about the size. The default case has no name, so its
 * empty question key is never translated.
 */
function deleteQuestion(
  line: OrderItem,
  configType: ProductConfigType,
): [question: string, name: string | undefined, plainQuestion: string] {
  switch (configType) {
    case 'QUANTITY':
      return ['delete_product', line.productNo, 'Delete this specification?'];
    case 'QUANTITY_COLOR':
      return ['remove_color', line.colorName, 'Delete the entire colour?'];
    case 'QUANTITY_SIZE':
    case 'QUANTITY_COLOR_SIZE':
      return ['remove_size', line.sizeName, 'Delete this size?'];
    default:
      return ['', '', 'Delete this specification?'];
  }
}

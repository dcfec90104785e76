import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { distinctTexts } from '#/order/lines/orderTexts';
import { salesOrderDiscountForApi } from '#/order/lines/orderTotals';
import { numberValue } from '#/order/lines/orderValueHelpers';
import { salesOrderReturnAvailabilityForItem } from '#/order/lines/salesOrderReturnConfig';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import { RETURN_MARK } from './salesOrderResponseLines';

/** A line in the server's names, in the order in which they are sent. */
export interface SubmittedLine {
  product_id: string;
  price: number;
  quantity: number;
  /** The rate that remains: 0.9 with 10 % off. */
  discount: number;
  /** Of a saved line. */
  id?: string;
  capability?: number;
  dozen?: number;
  color_id?: string;
  size_id?: string;
  mantissa?: string;
  epc_list?: string[];
  is_use?: string;
  warehouse_id?: string;
  is_devanning?: '1';
  /** One record of rows for each kind of carton that was opened. */
  devanning_detail?: Record<string, Record<string, OpenedCartons>>;
}

/** Cartons that an opening put into stock, or took out of it. */
interface OpenedCartons {
  quantity: number;
  capability: number;
  mantissa?: string;
}

/** Lines that differ in nothing but their quantity go out as one. */
export function submittedLines(items: readonly OrderItem[]): SubmittedLine[] {
  const openings = cartonOpenings(items);
  const lines: SubmittedLine[] = [];
  const registered = new Map<string, SubmittedLine>();
  for (const item of items) {
    if (trimmedText(item.productId) === '') continue;
    const line = submittedLine(item, openings.get(item));
    const key = mergeKey(line);
    const equal = registered.get(key);
    if (equal && !(equal.id && line.id && equal.id !== line.id)) {
      merge(equal, line);
      continue;
    }
    // Two saved lines stay two; what else is equal joins the first.
    if (!equal) registered.set(key, line);
    lines.push(line);
  }
  for (const line of lines) {
    if (!line.id?.startsWith(RETURN_MARK)) continue;
    // Goods that are sold now would have the id of another line.
    if (line.quantity < 0) line.id = line.id.slice(RETURN_MARK.length);
    else delete line.id;
  }
  return lines;
}

function submittedLine(item: OrderItem, opening?: Record<string, OpenedCartons>): SubmittedLine {
  // One by one, since a large order has thousands of them.
  const line: SubmittedLine = {
    product_id: trimmedText(item.productId),
    price: numberValue(item.price),
    quantity: numberValue(item.quantity),
    discount: item.discount ? salesOrderDiscountForApi(item.discount) : 1,
  };
  const id = trimmedText(item.serverLineId);
  const epcs = item.epcTags ? distinctTexts(item.epcTags) : [];
  const is_use = salesOrderReturnAvailabilityForItem(item);
  if (id !== '') line.id = id;
  if (item.capability != null) line.capability = numberValue(item.capability);
  if (item.dozen != null) line.dozen = numberValue(item.dozen);
  if (item.colorId) line.color_id = item.colorId;
  if (item.sizeId) line.size_id = item.sizeId;
  if (item.mantissa) line.mantissa = item.mantissa;
  if (epcs.length > 0) line.epc_list = epcs;
  if (is_use) line.is_use = is_use;
  if (item.warehouseId) line.warehouse_id = item.warehouseId;
  if (opening) {
    line.is_devanning = '1';
    line.devanning_detail = { '0': opening };
  }
  return line;
}

function mergeKey(line: SubmittedLine): string {
  const { product_id, warehouse_id, color_id, size_id, price, discount, capability, dozen } = line;
  return [
    product_id,
    warehouse_id,
    color_id,
    size_id,
    price,
    discount,
    capability,
    dozen,
    line.mantissa,
    line.is_use,
  ].join('\n');
}

function merge(into: SubmittedLine, line: SubmittedLine): void {
  into.quantity = sumOrderQuantities([into.quantity, line.quantity]);
  into.id ??= line.id;
  if (line.epc_list) into.epc_list = distinctTexts([...(into.epc_list ?? []), ...line.epc_list]);
  const openings = [into, line].flatMap(({ devanning_detail }) => Object.values(devanning_detail ?? {}));
  if (openings.length === 0) return;
  into.is_devanning = '1';
  into.devanning_detail = Object.fromEntries(openings.entries());
}

/** What the opening of cartons did to the stock, under the first line that was sold out of them. */
function cartonOpenings(items: readonly OrderItem[]): Map<OrderItem, Record<string, OpenedCartons>> {
  const fromOpened = items.filter(({ cartonSplit, quantity }) => cartonSplit && Number(quantity) > 0);
  const openings = new Map<OrderItem, Record<string, OpenedCartons>>();
  for (const lines of groupedBy(fromOpened, line => line.cartonSplit?.groupKey).values()) {
    const [first] = lines;
    const rows = first && openingRows(first, lines);
    if (rows) openings.set(first, Object.fromEntries(rows.entries()));
  }
  return openings;
}

function openingRows(first: OrderItem, lines: readonly OrderItem[]): OpenedCartons[] | undefined {
  const parent = numberValue(first.cartonSplit?.parentCapability);
  const sold = new Map<number, number>();
  for (const { capability, quantity, cartonSplit } of lines) {
    const own = numberValue(capability);
    const sibling = numberValue(cartonSplit?.siblingCapability);
    sold.set(own, sumOrderQuantities([sold.get(own) ?? 0, quantity]));
    sold.set(sibling, sold.get(sibling) ?? 0);
  }
  const children = [...sold.keys()].filter(capability => capability > 0).sort((a, b) => a - b);
  const most = Math.max(...sold.values());
  const isHalved = children.length === 1 && (children[0] ?? 0) * 2 === parent;
  const opened = Math.ceil(isHalved ? most / 2 : most);
  if (children.length === 0 || parent <= 0 || opened <= 0) return undefined;

  const mantissa = trimmedText(first.mantissa);
  const row = (quantity: number, capability: number) => ({
    quantity,
    capability,
    ...(mantissa !== '' && { mantissa }),
  });
  return [
    ...children.map(capability => row(isHalved ? opened * 2 : opened, capability)),
    row(-opened, parent),
  ];
}

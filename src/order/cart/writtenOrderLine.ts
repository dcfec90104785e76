import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import { trimmedText } from '#/utils/textOf';
import type { CartCommit } from './cartCommit';

/** What the cart doesn't know of a line stays as the order has it. */
const keptFields = [
  'epcTags',
  'fundState',
  'orderProductId',
  'orderProductNo',
  'orderColorId',
  'orderColorName',
  'orderSizeId',
  'orderSizeName',
  'upstreamOrderImageUrl',
  'isReturn',
] as const satisfies (keyof OrderItem)[];

/** A line of the cart as the order gets it, in the place of its `former` one if there was any. */
export function writtenOrderLine(
  commit: CartCommit,
  line: OrderItem,
  former: OrderItem | undefined,
): OrderItem {
  const written: OrderItem = {
    ...line,
    ...warehouseOf(commit, line, former),
    ...currencyOf(commit, line, former),
    ...supplierOf(commit, line, former),
    ...Object.fromEntries(keptFields.map(field => [field, former?.[field]])),
  };
  return Object.fromEntries(
    Object.entries(written).filter(([, value]) => value !== undefined),
  ) as unknown as OrderItem;
}

/** Where the company runs one warehouse, the cart knows none; the order's lines may come from several all the same. */
function warehouseOf(
  { orderType, mode, cart, draft, originalItems }: CartCommit,
  { serverLineId }: OrderItem,
  former: OrderItem | undefined,
): Partial<OrderItem> {
  if (orderType !== 'sales-order' || cart.multiWarehouseEnabled) return {};
  const original =
    mode === 'edit' && serverLineId
      ? originalItems.find(line => trimmedText(line.serverLineId) === trimmedText(serverLineId))
      : undefined;
  const source = draft.document.extensions['sales.sourceWarehouseAssigned'] === true ? former : original;
  if (!source) return {};
  const { warehouseId, warehouseNo, warehouseName } = source;
  return { warehouseId, warehouseNo, warehouseName };
}

function currencyOf(
  { orderType, draft }: CartCommit,
  line: OrderItem,
  former: OrderItem | undefined,
): Partial<OrderItem> {
  const ofOrder = {
    currencyId: draft.currencyId,
    currencyName: draft.currencyName,
    currencySymbol: firstTextValue(draft.currencySymbol, currencySymbolForIdOrNo(draft.currencyId)),
  };
  const sources: Partial<OrderItem>[] = [line, former ?? {}, ofOrder];
  if (orderType === 'stock-in-order') {
    // Of one source alone: the name of one currency must not stand by the symbol of another.
    const { currencyId, currencyName, currencySymbol } =
      sources.find(source => trimmedText(source.currencyId)) ?? {};
    return { currencyId, currencyName, currencySymbol };
  }
  return {
    currencyId: firstText(sources.map(source => source.currencyId)),
    currencyName: firstText(sources.map(source => source.currencyName)),
    currencySymbol: firstText(sources.map(source => source.currencySymbol)),
  };
}

function supplierOf(
  { orderType, supplier = {} }: CartCommit,
  line: OrderItem,
  former: OrderItem | undefined,
): Partial<OrderItem> {
  const sources =
    orderType === 'stock-in-order' && former ? [former, line, supplier] : [supplier, line, former ?? {}];
  return {
    supplierId: firstText(sources.map(source => source.supplierId)),
    supplierName: firstText(sources.map(source => source.supplierName)),
  };
}

function firstText(values: readonly unknown[]): string | undefined {
  return firstTextValue(...values) || undefined;
}

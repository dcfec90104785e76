import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import { trimmedText } from '#/utils/textOf';
import { fetchSupplierTags, type SupplierTagRequest, type SupplierTags } from './fetchSupplierTags';
import type { RfidMergeTag } from './ResolvedRfidTag';
import { mergeRfidTagsToOrderItems } from './rfidDraftMerge';
import { type RfidPriceInfo, type RfidPriceMap, resolvedTagsFromPriceMap } from './rfidPriceMap';
import { StockInRfidMergeIndex } from './StockInRfidMergeIndex';
import { epcsOfException, isSameTag, withoutTags } from './stockInRfidExceptions';
import { hydrateStockInRfidItemCurrencies } from './stockInRfidPurchasePrices';

interface MergeArgs extends Omit<SupplierTagRequest, 'epcs'> {
  items: readonly OrderItem[];
  tags: readonly RfidMergeTag[];
  /** The page's own, so that only what tags change is looked at. */
  mergeIndex?: StockInRfidMergeIndex;
  /** The lines as they are by now: what the user changes meanwhile is kept. */
  getItems?: () => readonly OrderItem[];
}

export interface StockInRfidMerge {
  /** The very lines that were given when nothing changed. */
  items: readonly OrderItem[];
  itemChanges: OrderItemChangeSet;
  /** Tags of goods that the company doesn't have yet. */
  unlinkedEpcs: readonly StockInRfidException[];
  /** Tags that came in with another stock-in order. */
  instockedEpcs: readonly StockInRfidException[];
  /** Tags of which the server said nothing that could be booked. */
  unknownEpcs: readonly string[];
}

/** A tag whose piece is to be taken off, as the order's line holds it. */
interface Deduction {
  epc: string;
  heldEpc: string;
  item: OrderItem;
}

/** Counts tags that suppliers wrote, or takes their pieces off. Fails with the text to show. */
export async function mergeStockInRfidTagsToItems({
  items,
  tags: read,
  mergeIndex: index = new StockInRfidMergeIndex(),
  getItems = () => items,
  ...request
}: MergeArgs): Promise<StockInRfidMerge> {
  const { supplierId, supplierName } = request;
  index.sync(items, supplierId);
  const tags = read.filter(tag => isDeduction(tag) || !index.findEpc(tag.epc));
  if (tags.length === 0) {
    const itemChanges = index.apply([], []);
    return { items, itemChanges, unlinkedEpcs: [], instockedEpcs: [], unknownEpcs: [] };
  }

  const asked = { ...request, epcs: tags.map(({ epc }) => epc) };
  const answer = await fetchSupplierTags(
    asked,
    deductionsOf(tags, index).map(({ heldEpc }) => heldEpc),
  );
  // Without this the tags would be lost: the reader tells each only once.
  if (!answer && !tags.every(isDeduction)) throw new Error(t('rfid_inbound_detail_process_failed'));

  for (;;) {
    const current = getItems();
    index.sync(current, supplierId);
    const deductions = deductionsOf(tags, index);
    const prices = withPricesOfLines(answer?.prices, deductions);
    const resolved = resolvedTagsFromPriceMap(tags, prices).filter(
      tag => isDeduction(tag) === (index.findEpc(tag.epc, isDeduction(tag)) !== undefined),
    );
    const affected = index.affectedPositions(resolved, prices);
    const merged = await mergeRfidTagsToOrderItems({
      items: affected.flatMap(position => current[position] ?? []),
      tags: resolved,
      supplierId,
      supplierName,
      preserveUpstreamOrderSku: true,
      mergeByLocalSkuPriceAndDiscount: true,
      preserveUnchangedItemReferences: true,
      fetchPriceMap: () => prices,
    });
    const pending = index.pendingCurrencies(affected);
    const filled = await withCurrencies([...pending.values(), ...merged], index);
    if (getItems() !== current) continue;

    const replacements = new Map<number, OrderItem>();
    [...pending].forEach(([position, line], at) => {
      const next = filled[at];
      if (next && next !== line) replacements.set(position, next);
    });
    const itemChanges = index.apply(affected, filled.slice(pending.size), replacements);
    const heldEpcs = deductions.map(({ heldEpc }) => heldEpc);
    return {
      items: itemChanges.after,
      itemChanges,
      unlinkedEpcs: withoutTags(answer?.unlinked ?? [], heldEpcs),
      instockedEpcs: withoutTags(answer?.instocked ?? [], heldEpcs),
      unknownEpcs: answer ? unknownEpcs(tags, answer) : [],
    };
  }
}

function unknownEpcs(
  tags: readonly RfidMergeTag[],
  { prices, unlinked, instocked }: SupplierTags,
): readonly string[] {
  const reported = [...unlinked, ...instocked].flatMap(epcsOfException);
  return tags
    .filter(tag => !isDeduction(tag) && resolvedTagsFromPriceMap([tag], prices).length === 0)
    .map(({ epc }) => normalizedEpc(epc))
    .filter(epc => !reported.some(other => isSameTag(other, epc)));
}

function isDeduction({ quantityDelta }: RfidMergeTag): boolean {
  return quantityDelta === -1;
}

function deductionsOf(tags: readonly RfidMergeTag[], index: StockInRfidMergeIndex): Deduction[] {
  return tags.filter(isDeduction).flatMap(tag => {
    const holder = index.findEpc(tag.epc, true);
    return holder ? { epc: normalizedEpc(tag.epc), heldEpc: holder.epc, item: holder.item } : [];
  });
}

/** A piece leaves the line that holds it, whatever the server says of its goods. */
function withPricesOfLines(
  known: RfidPriceMap | undefined,
  deductions: readonly Deduction[],
): Map<string, RfidPriceInfo> {
  const prices = new Map(known);
  for (const { epc, heldEpc, item } of deductions) {
    const own: RfidPriceInfo = {
      productId: item.productId,
      colorId: item.colorId,
      sizeId: item.sizeId,
      epc: heldEpc,
      salePrice: Number(item.price) || 0,
      discount: item.discount,
      supplierId: trimmedText(item.supplierId) || undefined,
      supplierName: trimmedText(item.supplierName) || undefined,
      productImageUrl: item.imageFileUrl || item.imageUrl,
    };
    prices.set(epc, own);
    prices.set(heldEpc, own);
  }
  return prices;
}

/** The order's other lines tell the currency of suppliers that have none of their own. */
async function withCurrencies(
  lines: readonly OrderItem[],
  index: StockInRfidMergeIndex,
): Promise<readonly OrderItem[]> {
  if (lines.length === 0) return lines;
  const sources = index.knownCurrencies(lines);
  const filled = await hydrateStockInRfidItemCurrencies([...sources, ...lines]);
  return filled.slice(sources.length);
}

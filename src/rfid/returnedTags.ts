/*
 * Turns what the server tells of returned tags, together with the goods read from them, into
 * exceptions, and joins these with the ones already waiting. Records are matched by normalized tag
 * throughout. Inputs are left unchanged, and each call gives a new array.
 */
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { firstTextValue } from '#/order/lines/orderTexts';
import { collators } from '#/utils/collators';
import type { ResolvedRfidTag } from './ResolvedRfidTag';

/** Tags that came back on an earlier return order, to be let into this one only by the user. */

interface ReturnedTags {
  /** The tags that the server was asked about. */
  epcs: readonly string[];
  /**
   * Must be normalized, like epcs: both are compared with normalized keys as they are.
   */
  returned: ReadonlySet<string>;
  /** What the server tells of them. */
  items: readonly SoldEpcException[];
  tags: readonly ResolvedRfidTag[];
}

export function buildReturnedEpcExceptions({
  epcs,
  returned,
  items,
  tags,
}: ReturnedTags): SoldEpcException[] {
  const asked = new Set(epcs);
  const itemsByEpc = new Map(items.map(item => [normalizedEpc(item.epc), item]));
  const tagsByEpc = new Map(tags.map(tag => [normalizedEpc(tag.epc), tag]));
  // Tags that the server described come first, in its order, then the others asked about; the set
  // keeps the first place of each. Described tags that nobody asked about are left out.
  const candidates = new Set([...[...itemsByEpc.keys()].filter(epc => asked.has(epc)), ...epcs]);
  return [...candidates].flatMap(epc => {
    const item = itemsByEpc.get(epc);
    const tag = tagsByEpc.get(epc);
    // A returned tag with neither a server record nor known goods is skipped, since nothing could
    // be shown for it.
    return returned.has(epc) && (item || tag) ? returnedTag(epc, item, tag) : [];
  });
}

function returnedTag(
  epc: string,
  item: SoldEpcException | undefined,
  tag: ResolvedRfidTag | undefined,
): SoldEpcException {
  // The server's record goes before the goods read from the tag, field by field, so a partial
  // record is filled up.
  const productId = firstTextValue(item?.productId, tag?.skuIds.product_id);
  const colorId = firstTextValue(item?.colorId, tag?.skuIds.color_id);
  const sizeId = firstTextValue(item?.sizeId, tag?.skuIds.size_id);
  // The texts to show fall back step by step. Without a server record, the product's number and
  // name are both its id, the colour and size names are their ids, and the price is 0.
  return {
    epc,
    productId,
    productNo: firstTextValue(item?.productNo, productId, epc),
    productName: firstTextValue(item?.productName, item?.productNo, productId, epc),
    colorId,
    colorName: firstTextValue(item?.colorName, colorId, '-'),
    sizeId,
    sizeName: firstTextValue(item?.sizeName, sizeId, epc),
    imageUrl: item?.imageUrl,
    saleOrderId: firstTextValue(item?.saleOrderId),
    saleOrderNo: firstTextValue(item?.saleOrderNo, t('refunded')),
    operatorName: firstTextValue(item?.operatorName),
    createdAt: firstTextValue(item?.createdAt),
    salePrice: Number.isFinite(item?.salePrice) ? Number(item?.salePrice) : 0,
    isPromotion: item?.isPromotion ?? false,
  };
}

/** The newer record of a tag counts. Oldest return first. */
export function mergeReturnedRfidExceptions(
  former: readonly SoldEpcException[],
  added: readonly SoldEpcException[],
): SoldEpcException[] {
  const tags = new Map(added.map(tag => [normalizedEpc(tag.epc), tag]));
  for (const tag of former) {
    const epc = normalizedEpc(tag.epc);
    // A former record is added only where no newer one exists, so it can't overwrite fresh data.
    if (!tags.has(epc)) tags.set(epc, tag);
  }
  return [...tags.values()].sort(
    (a, b) =>
      compareTexts(a.createdAt, b.createdAt) || collators.numeric.compare(a.saleOrderNo, b.saleOrderNo),
  );
}

/**
 * Compares by code units, so the order is that of time only while the texts share one sortable
 * format. An empty date comes first.
 */
function compareTexts(a: string, b: string): number {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}

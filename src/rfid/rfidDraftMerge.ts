/*
 * Works scanned tags into the lines of an order. The tags are resolved with a price map, the
 * present lines are grouped, and the tags are counted into those groups; each group that keeps a
 * quantity then yields one line, either the old object or one built anew. Counting changes the
 * groups in place, so quantities and tags may be read from them only afterwards.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { ExactDecimal } from '#/order/lines/orderArithmetic';
import { trimmedText } from '#/utils/textOf';
import { epcSet } from './orderEpcs';
import type { RfidMergeTag } from './ResolvedRfidTag';
import { fetchProductInfoMap, fetchSkuInfoMap } from './rfidGoodsFacts';
import { countTags, groupLines, type RfidGroupingRules, type RfidMergeGroup } from './rfidMergeGroups';
import { type RfidPriceMap, resolvedTagsFromPriceMap } from './rfidPriceMap';
import { freeLineName, rfidSkuKey } from './rfidSkuKeys';

export interface RfidMergeOptions extends RfidGroupingRules {
  items: readonly OrderItem[];
  tags: readonly RfidMergeTag[];
  /** The tags that the order holds; those of its lines unless told. */
  currentEpcs?: Iterable<string>;
  /** What doesn't change stays the same object, the list too. */
  preserveUnchangedItemReferences?: boolean;
  /**
   * Makes a `discount` of 20 mean 20 percent off in the amount of a built line;
   * `mergeByLocalSkuPriceAndDiscount` has the same effect.
   */
  discountInPercent?: boolean;
  /** Asked once. */
  fetchPriceMap: (request: {
    productIds: string[];
    epcs: string[];
    groups: readonly never[];
  }) => Promise<RfidPriceMap> | RfidPriceMap;
}

/** Adds a piece for each tag that the order doesn't hold yet, or takes off one that it holds. Never rejects. */
export async function mergeRfidTagsToOrderItems(options: RfidMergeOptions): Promise<readonly OrderItem[]> {
  const { items, currentEpcs, allowNegativeQuantity, preserveUnchangedItemReferences } = options;
  if (options.tags.length === 0) return items;
  const prices = await readPrices(options);
  const tags = resolvedTagsFromPriceMap(options.tags, prices);
  // The given list itself goes back, whatever `preserveUnchangedItemReferences` says: no line is
  // regrouped, or dropped for its quantity.
  if (tags.length === 0) return items;

  const groups = groupLines(items, options);
  // A given `currentEpcs` replaces the tags of the lines rather than adding to them, so an empty
  // one means that no tag counts as held.
  countTags(groups, tags, epcSet(currentEpcs ?? groups.holders.keys()), prices, options);
  // A group at 0 vanishes in either mode; one at -2 stays only where negative quantities are
  // allowed.
  const kept = [...groups.groups.values()].filter(({ quantity }) =>
    allowNegativeQuantity ? quantity !== 0 : quantity > 0,
  );
  const linesOfGroups = kept.map(group => ({
    group,
    line: preserveUnchangedItemReferences ? unchangedLine(group) : undefined,
  }));
  // Product and SKU facts are fetched for these groups alone, and not at all when each line can
  // stay.
  const changed = linesOfGroups.filter(({ line }) => !line).map(({ group }) => group);
  const build = changed.length > 0 ? await lineBuilder(changed, prices, options) : undefined;
  const merged = linesOfGroups.flatMap(({ group, line }) => line ?? build?.(group) ?? []);
  // Compares objects by place, so a dropped or moved line gives a new list even if the others
  // stayed.
  const isSame = merged.length === items.length && merged.every((line, at) => line === items[at]);
  return preserveUnchangedItemReferences && isSame ? items : merged;
}

async function readPrices({ tags, fetchPriceMap }: RfidMergeOptions): Promise<RfidPriceMap> {
  const productIds = new Set(tags.map(tag => trimmedText(tag.skuIds.product_id)));
  productIds.delete('');
  const epcs = tags.map(tag => trimmedText(tag.epc)).filter(epc => epc !== '');
  try {
    // The `await` has to stand inside the `try`, or a rejected fetch would get past the `catch`.
    return await fetchPriceMap({ productIds: [...productIds], epcs, groups: [] });
  } catch (error) {
    console.warn('[rfidDraftMerge] fetch product price failed:', error);
    // The merge goes on without prices: a built line then uses what its group or old line carries,
    // at last 0.
    return new Map();
  }
}

/**
 * A line stays only if it is alone in its group and has the same quantity and the same tags in the
 * same order. Tags A, B against B, A count as a change, and two lines that fell into one group are
 * always replaced by a new one.
 */
function unchangedLine({ lines, quantity, epcTags }: RfidMergeGroup): OrderItem | undefined {
  const [line, ...others] = lines;
  if (!line || others.length > 0 || line.quantity !== quantity) return undefined;
  const held = (line.epcTags ?? []).map(trimmedText).filter(epc => epc !== '');
  const epcs = [...epcTags];
  return held.length === epcs.length && held.every((epc, at) => epc === epcs[at]) ? line : undefined;
}

/**
 * Fetches the facts for all groups up front, so that the function it returns can build each line
 * without waiting.
 */
async function lineBuilder(
  groups: readonly RfidMergeGroup[],
  prices: RfidPriceMap,
  rules: RfidMergeOptions,
): Promise<(group: RfidMergeGroup) => OrderItem> {
  const [products, skus] = await Promise.all([
    fetchProductInfoMap(groups.map(({ productId }) => productId)),
    fetchSkuInfoMap(
      groups.map(({ colorId }) => colorId),
      groups.map(({ sizeId }) => sizeId),
    ),
  ]);
  const isInPercent = rules.mergeByLocalSkuPriceAndDiscount || rules.discountInPercent;

  return group => {
    const { productId, colorId, sizeId, supplierId, quantity } = group;
    // Where several lines are joined, the last one lends its id and whatever the group and the
    // facts don't supply.
    const base = group.lines[group.lines.length - 1];
    // From the narrowest to the widest: the group's own price record, then that of the exact SKU
    // and supplier, then that of the product.
    const known =
      group.priceInfo ??
      prices.get(rfidSkuKey(productId, colorId, sizeId, supplierId)) ??
      prices.get(productId);
    const product = products.get(productId);
    const sku = skus(colorId, sizeId);

    const id = base?.id ?? freeLineName(group.key, rules.items);
    const productNo = product?.productNo || base?.productNo || productId;
    const isPromotion = known?.isPromotion;
    // A group price counts even at 0. An old line's price of 0 gives way: with no group price and
    // a sale price of 59, the line costs 59.
    const price = group.price ?? (Number(base?.price) || Number(known?.salePrice) || 0);
    // Here an old discount of 0 does stand, and the price map's is used only if the line has none.
    const discount = Number(base?.discount ?? known?.discount) || 0;
    const capability = base?.capability ?? 1;
    // The old line is spread first, so members that aren't named below survive the rebuilding.
    return {
      ...base,
      id,
      lineKey: base ? base.lineKey : id,
      productId,
      productNo,
      productName: product?.productName || base?.productName || productNo,
      imageFileUrl: known?.productImageUrl || product?.imageFileUrl || base?.imageFileUrl,
      isPromotion: base?.isPromotion ?? isPromotion,
      is_promotion: base?.is_promotion ?? isPromotion,
      colorId,
      colorName: sku?.colorName || base?.colorName || colorId,
      sizeId,
      sizeName: sku?.sizeName || base?.sizeName || sizeId,
      orderProductId: group.orderProductId || base?.orderProductId,
      orderProductNo: group.orderProductNo || base?.orderProductNo,
      orderColorId: group.orderColorId || base?.orderColorId,
      orderColorName: group.orderColorName || base?.orderColorName,
      orderSizeId: group.orderSizeId || base?.orderSizeId,
      orderSizeName: group.orderSizeName || base?.orderSizeName,
      supplierId: supplierId || undefined,
      supplierName: group.supplierName || undefined,
      capability,
      dozen: base?.dozen ?? 1,
      mantissa: base?.mantissa ?? '1',
      price,
      discount,
      quantity,
      amount: new ExactDecimal(quantity)
        .times(capability)
        .times(price)
        .times(discountFactor(discount, isInPercent))
        .toNumber(),
      priceText: `${price}×${quantity}`,
      epcTags: [...group.epcTags],
    };
  };
}

/**
 * The share of the price that is left. In percent, 20 gives 1 - 20/100 = 0.8, so 3 pieces at 50
 * with capability 1 come to 120. Otherwise 0.2 gives 0.8, and a value not strictly between 0 and
 * 1, such as 20, takes nothing off.
 */
function discountFactor(
  discount: number,
  isInPercent: boolean | undefined,
): InstanceType<typeof ExactDecimal> {
  if (isInPercent) return new ExactDecimal(1).minus(new ExactDecimal(discount).dividedBy(100));
  return new ExactDecimal(1).minus(discount > 0 && discount < 1 ? discount : 0);
}

import { groupedBy } from '#/utils/groupedBy';
import type { ResolvedStocktakingEpc, StocktakingSku } from './resolveStocktakingEpcs';

/** What was counted of one colour and size. */
export interface StocktakingSkuRow extends StocktakingSku {
  /** One piece for each tag. */
  afterQuantity: number;
  epcs: readonly string[];
}

/** A counted product. */
export interface StocktakingProductGroup {
  productId: string;
  productNo: string;
  /** Shown, but neither summed up nor saved. */
  isLockedByOther: boolean;
  stocktakingOwnerName?: string;
  /** In the order in which they were found. */
  skus: readonly StocktakingSkuRow[];
}

export interface StocktakingTotals {
  skus: number;
  before: number;
  after: number;
}

type OwnerOf = (productId: string) => string | undefined;

export function skuKey({ colorId, sizeId }: Pick<StocktakingSku, 'colorId' | 'sizeId'>): string {
  return `${colorId}:${sizeId}`;
}

/**
 * New products come on top, the last one first. Those that the tags don't touch stay the same objects, so that they
 * aren't drawn again. `ownerOf` names the colleague who counts a product.
 */
export function withCountedTags(
  groups: readonly StocktakingProductGroup[],
  tags: readonly ResolvedStocktakingEpc[],
  ownerOf: OwnerOf,
): StocktakingProductGroup[] {
  const counted = groupedBy(tags, ({ productId }) => productId);
  const listed = groups.map(group => {
    const own = counted.get(group.productId);
    counted.delete(group.productId);
    return own ? { ...group, skus: withTagsOfProduct(group.skus, own) } : group;
  });
  const added = [...counted].map(([productId, own]) => ({
    productId,
    productNo: own[0]?.productNo ?? '',
    skus: withTagsOfProduct([], own),
    ...lockedBy(ownerOf(productId)),
  }));
  return [...added.reverse(), ...listed];
}

function withTagsOfProduct(
  skus: readonly StocktakingSkuRow[],
  tags: readonly ResolvedStocktakingEpc[],
): StocktakingSkuRow[] {
  const rows = new Map(skus.map(sku => [skuKey(sku), sku]));
  for (const [key, own] of groupedBy(tags, skuKey)) {
    const [{ epc: _, ...sku }] = own as [ResolvedStocktakingEpc];
    const { epcs: before = [], ...listed } = rows.get(key) ?? {};
    const epcs = [...before, ...own.map(({ epc }) => epc)];
    rows.set(key, { ...sku, ...listed, epcs, afterQuantity: epcs.length });
  }
  return [...rows.values()];
}

/** Colleagues hold these products, as only the server knew. */
export function withOwners(
  groups: readonly StocktakingProductGroup[],
  ownerOf: OwnerOf,
): StocktakingProductGroup[] {
  return groups.map(group => {
    const owner = ownerOf(group.productId);
    if (owner === undefined) return group;
    const { stocktakingOwnerName: _, ...rest } = group;
    return { ...rest, ...lockedBy(owner) };
  });
}

function lockedBy(owner: string | undefined) {
  return {
    isLockedByOther: owner !== undefined,
    ...(owner && { stocktakingOwnerName: owner }),
  };
}

export function stocktakingTotals(groups: readonly StocktakingProductGroup[]): StocktakingTotals {
  return totalsOf(groups.filter(group => !group.isLockedByOther).flatMap(({ skus }) => skus));
}

export function totalsOf(skus: readonly StocktakingSkuRow[]): StocktakingTotals {
  return {
    skus: skus.length,
    before: skus.reduce((sum, { beforeQuantity }) => sum + beforeQuantity, 0),
    after: skus.reduce((sum, { afterQuantity }) => sum + afterQuantity, 0),
  };
}

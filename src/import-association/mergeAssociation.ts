/*
 * Folds goods that are named more than once into single entries, level by level: products fold
 * their colours and colours their sizes, each by its own key. The first entry gives the place and,
 * where filled, the name; later ones fill gaps. Counts are built from below, so the own count of a
 * product or colour matters only where the sum beneath it is zero. Merging returns new objects and
 * leaves its input unchanged.
 */
import { oncePerObject } from '#/utils/oncePerObject';
import { trimmedText } from '#/utils/textOf';
import { associationColorKey, associationProductKey, associationSizeKey } from './associationKeys';
import type { AssociationColor, AssociationProduct, AssociationSize } from './associationRecords';

/** One product for each key. The same product always gives the same object, so that its rows needn't redraw. */
export function mergeAssociationProducts(products: readonly AssociationProduct[]): AssociationProduct[] {
  // A key of nothing but # names no product; left in, such goods would become one entry.
  return foldedByKey(
    products.filter(product => associationProductKey(product).replaceAll('#', '') !== ''),
    associationProductKey,
    (existing, product) => (existing ? mergeAssociationProduct(existing, product) : mergedAlone(product)),
  );
}

/**
 * Remembers the result by product object, so goods named once keep their identity from call to
 * call.
 */
const mergedAlone = oncePerObject((product: AssociationProduct) =>
  mergeAssociationProduct(undefined, product),
);

export function mergeAssociationProduct(
  existing: AssociationProduct | undefined,
  incoming: AssociationProduct,
): AssociationProduct {
  // Colours merged before pass through again with their counts unchanged, as there is nothing to
  // add to them.
  const colors = foldedByKey(
    [...(existing?.colors ?? []), ...incoming.colors],
    associationColorKey,
    mergeAssociationColor,
  );
  // Fields not listed here come from the later entry. With `??` only null and undefined give way,
  // whereas `filled` also passes over blank text. Without counted colours the own counts add up: 4
  // and 3 give 7.
  return {
    ...existing,
    ...incoming,
    productNo: filled(existing?.productNo ?? '', trimmedText(incoming.productNo)),
    linkedProductId: filled(existing?.linkedProductId, incoming.linkedProductId),
    linkedProductNo: filled(existing?.linkedProductNo, incoming.linkedProductNo),
    linkedImageUrl: existing?.linkedImageUrl ?? incoming.linkedImageUrl,
    supplierId: filled(existing?.supplierId, incoming.supplierId),
    supplierName: filled(existing?.supplierName, incoming.supplierName),
    purchaseUnitPrice: existing?.purchaseUnitPrice ?? incoming.purchaseUnitPrice,
    quantity: sumOf(colors) || sumOf([existing, incoming]),
    colors,
  };
}

export function mergeAssociationColor(
  existing: AssociationColor | undefined,
  incoming: AssociationColor,
): AssociationColor {
  const sizes = foldedByKey(
    [...(existing?.sizes ?? []), ...incoming.sizes],
    associationSizeKey,
    mergeAssociationSize,
  );
  return {
    ...existing,
    ...incoming,
    colorName: filled(existing?.colorName, trimmedText(incoming.colorName)) || '-',
    linkedColorId: filled(existing?.linkedColorId, incoming.linkedColorId),
    linkedColorName: filled(existing?.linkedColorName, incoming.linkedColorName),
    linkedImageUrl: existing?.linkedImageUrl ?? incoming.linkedImageUrl,
    imageUrl: existing?.imageUrl ?? incoming.imageUrl,
    quantity: sumOf(sizes) || sumOf([existing, incoming]),
    sizes,
  };
}

/** The later count replaces the former: both count the same pieces. */
export function mergeAssociationSize(
  existing: AssociationSize | undefined,
  incoming: AssociationSize,
): AssociationSize {
  const sizeName = trimmedText(incoming.sizeName);
  const quantity = positive(incoming.quantity);
  if (!existing) return { ...incoming, sizeName, quantity };
  // Trimming comes before the Set, so that " E1" and "E1" are one tag.
  const epcs = [...(existing.epcList ?? []), ...(incoming.epcList ?? [])].map(trimmedText);
  // A count of 3 followed by 5 gives 5, but followed by 0 it stays 3.
  return {
    ...existing,
    ...incoming,
    sizeName: filled(existing.sizeName, sizeName),
    linkedSizeId: filled(existing.linkedSizeId, incoming.linkedSizeId),
    linkedSizeName: filled(existing.linkedSizeName, incoming.linkedSizeName),
    quantity: quantity || positive(existing.quantity),
    epcList: [...new Set(epcs.filter(Boolean))],
  };
}

function foldedByKey<Entry>(
  entries: readonly Entry[],
  keyOf: (entry: Entry) => string,
  merge: (existing: Entry | undefined, incoming: Entry) => Entry,
): Entry[] {
  const merged = new Map<string, Entry>();
  for (const entry of entries) {
    const key = keyOf(entry);
    // Setting a key again keeps its place in the Map, so the result follows the first appearance.
    merged.set(key, merge(merged.get(key), entry));
  }
  return [...merged.values()];
}

function filled<Value, Fallback>(existing: Value, incoming: Fallback): Value | Fallback {
  return trimmedText(existing) === '' ? incoming : existing;
}

function sumOf(entries: readonly ({ quantity: number } | undefined)[]): number {
  return entries.reduce((sum, entry) => sum + positive(entry?.quantity), 0);
}

/**
 * Text such as "3" counts as 3; what is negative, infinite or not a number counts as 0.
 */
function positive(quantity: unknown): number {
  const number = Number(quantity);
  return Number.isFinite(number) && number > 0 ? number : 0;
}

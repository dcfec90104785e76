import type { AssociationPriceField } from '#/import-association/AssociationRow';

interface PriceOffer {
  field: AssociationPriceField;
  /** What it is compared by; a field without a price gives way to any that has one. */
  price: number | undefined;
}

/** One field for each key, in order of appearance: that of the highest price, the first among equals. */
export function highestPriceFields(offers: Iterable<PriceOffer>): AssociationPriceField[] {
  const kept = new Map<string, PriceOffer>();
  for (const offer of offers) {
    const { key } = offer.field;
    const known = kept.get(key);
    if (!known || isHigher(offer.price, known.price)) kept.set(key, offer);
  }
  return [...kept.values()].map(({ field }) => field);
}

function isHigher(price: number | undefined, known: number | undefined): boolean {
  return price !== undefined && (known === undefined || price > known);
}

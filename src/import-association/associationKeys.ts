/*
 * Derives the texts by which goods, colours, sizes and imported groups are recognised as the same.
 * A key already given to a record wins; otherwise its names are joined with '#'. Names are trimmed
 * and capitalised, except in group keys, where case counts.
 */
import { trimmedText } from '#/utils/textOf';
import type {
  AssociationColor,
  AssociationProduct,
  AssociationSize,
  ImportedGroup,
} from './associationRecords';

/** Two goods with the same key are one. */
export function associationProductKey(product: AssociationProduct): string {
  // A product with only the number 'a' gets 'A###'. Linking it or changing its supplier would
  // alter this key, unless it has an associationKey.
  const { productNo, linkedProductNo, supplierId, supplierName } = product;
  return chosenKey(product) || joinedKey(productNo, linkedProductNo, supplierId, supplierName);
}

export function associationColorKey(color: AssociationColor): string {
  return chosenKey(color) || joinedKey(trimmedText(color.colorName) || '-', color.linkedColorName);
}

export function associationSizeKey(size: AssociationSize): string {
  return chosenKey(size) || joinedKey(size.sizeName, size.linkedSizeName);
}

export function importedGroupKey({ orderNo, operatorName }: ImportedGroup): string {
  return [orderNo, operatorName].map(trimmedText).join('#');
}

/** Two documents may show the same number and operator: then the later ones are numbered. */
export function importedGroupKeys(groups: readonly ImportedGroup[]): string[] {
  const counts = new Map<string, number>();
  // Three groups with key K become K, ["K",2] and ["K",3], so the result depends on their order.
  return groups.map(group => {
    const key = importedGroupKey(group);
    const count = (counts.get(key) ?? 0) + 1;
    counts.set(key, count);
    return count === 1 ? key : JSON.stringify([key, count]);
  });
}

/**
 * A blank key gives an empty text, which lets the callers fall back to the names.
 */
function chosenKey({ associationKey }: { associationKey?: string }): string {
  return trimmedText(associationKey).toUpperCase();
}

function joinedKey(...parts: unknown[]): string {
  return parts.map(part => trimmedText(part).toUpperCase()).join('#');
}

import type { UpstreamSku } from './AssociationRow';

/** Keys of a supplier's colours and sizes. Their names count as they are written, with case and blanks. */

/** Under which a row keeps what a supplier's SKU is here. */
export function skuMappingKey(colorName: string, sizeName: string): string {
  return joined(colorName, sizeName);
}

/** Identifies a colour's field in the list. */
export function productColorMappingKey(supplierProductNo: string, colorName: string): string {
  return joined(supplierProductNo, colorName);
}

export function productSizeMappingKey(supplierProductNo: string, sizeName: string): string {
  return joined(supplierProductNo, sizeName);
}

/** The first SKU of each colour; one without a name is a colour too. */
export function getUniqueColorSkus(skus: readonly UpstreamSku[]): UpstreamSku[] {
  return firstOfEach(skus, sku => sku.colorName);
}

/** The first SKU of each size that has a name. */
export function getUniqueSizeSkus(skus: readonly UpstreamSku[]): UpstreamSku[] {
  return firstOfEach(
    skus.filter(({ sizeName }) => sizeName.trim() !== ''),
    sku => sku.sizeName.trim(),
  );
}

function joined(first: string, second: string): string {
  return `${first}\u001f${second}`;
}

function firstOfEach(skus: readonly UpstreamSku[], nameOf: (sku: UpstreamSku) => string): UpstreamSku[] {
  const seen = new Set<string>();
  return skus.filter(sku => {
    const name = nameOf(sku);
    const isFirst = !seen.has(name);
    seen.add(name);
    return isFirst;
  });
}

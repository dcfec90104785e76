/*
 * Picks the one mapping that speaks for a whole colour or size of a row: the first among its SKUs
 * that has a local id or name.
 */
import type { AssociationRow, SkuMapping, UpstreamSku } from './AssociationRow';
import { skuMappingKey } from './skuMapping';

/** What a colour of the supplier is here: that of the first of its SKUs for which it was said. */
export function findColorMapping(row: AssociationRow, colorName: string): SkuMapping | undefined {
  const isColor = (sku: UpstreamSku) => sku.colorName === colorName;
  return find(row, isColor, ({ localColorId, localColorName }) => localColorId || localColorName);
}

export function findSizeMapping(row: AssociationRow, sizeName: string): SkuMapping | undefined {
  const isSize = (sku: UpstreamSku) => sku.sizeName.trim() === sizeName.trim();
  return find(row, isSize, ({ localSizeId, localSizeName }) => localSizeId || localSizeName);
}

function find(
  { upstream, local }: AssociationRow,
  isMeant: (sku: UpstreamSku) => boolean,
  said: (mapping: SkuMapping) => string,
): SkuMapping | undefined {
  const mappings = upstream.skus
    .filter(isMeant)
    .flatMap(({ colorName, sizeName }) => local.skuMappings[skuMappingKey(colorName, sizeName)] ?? []);
  // If nothing was said anywhere, the first mapping still comes back, with its marks; undefined
  // means that no matching SKU has one.
  return mappings.find(said) ?? mappings[0];
}

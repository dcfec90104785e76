import type { AssociationRow, SkuMapping, UpstreamSku } from './AssociationRow';
import { skuMappingKey } from './skuMapping';

/**
 * How one chosen colour or size spreads: to all rows of the same supplier's product, and from there to the other
 * products, as long as nobody chose theirs. Rows in which nothing changes stay the same objects.
 */

/** What was chosen or typed; a typed name has no id, and both are empty where the field was cleared. */
export interface MappingChoice {
  id: string;
  name: string;
}

type Rows = readonly AssociationRow[];
/** `name` is the supplier's for the colour or size that the choice is about. */
type Spread = (rows: Rows, rowKey: string, name: string, choice: MappingChoice) => Rows;

/** An unfilled mapping for a SKU that has none yet. */
const unmapped: SkuMapping = { localColorId: '', localColorName: '', localSizeId: '', localSizeName: '' };

const colors = spreading({
  isNamed: ({ colorName }, name) => colorName === name,
  isTouched: ({ colorTouched }) => colorTouched === true,
  chosen: ({ id, name }) => ({ localColorId: id, localColorName: name }),
  touched: colorTouched => ({ colorTouched }),
});
const sizes = spreading({
  // "M" and "M " share one field.
  isNamed: ({ sizeName }, name) => sizeName.trim() === name.trim(),
  isTouched: ({ sizeTouched }) => sizeTouched === true,
  chosen: ({ id, name }) => ({ localSizeId: id, localSizeName: name }),
  touched: sizeTouched => ({ sizeTouched }),
});

export const applyColorMappingToSameProductColor = colors.toSameProduct;
export const applySizeMappingToSameProductSize = sizes.toSameProduct;
export const applyColorMappingToOthers = colors.toOthers;
export const applySizeMappingToOthers = sizes.toOthers;
/** Both, for a list of products: only what was chosen reaches the others, typed or cleared text doesn't. */
export const spreadColorChoice = colors.toAll;
export const spreadSizeChoice = sizes.toAll;

function spreading(part: {
  isNamed: (sku: UpstreamSku, name: string) => boolean;
  isTouched: (mapping: SkuMapping) => boolean;
  chosen: (choice: MappingChoice) => Partial<SkuMapping>;
  touched: (isTouched: boolean) => Partial<SkuMapping>;
}): Record<'toSameProduct' | 'toOthers' | 'toAll', Spread> {
  const toSameProduct: Spread = (rows, rowKey, name, choice) => {
    const own = rows.find(({ upstream }) => upstream.key === rowKey)?.upstream;
    const change = { ...part.chosen(choice), ...part.touched(choice.id !== '' || choice.name !== '') };
    return withMappings(
      rows,
      // A product may stand in several lines of the document.
      ({ upstream }) => upstream.supplierProductNo === own?.supplierProductNo,
      sku => part.isNamed(sku, name),
      mapping => ({ ...mapping, ...change }),
    );
  };
  const toOthers: Spread = (rows, rowKey, name, choice) =>
    withMappings(
      rows,
      ({ upstream }) => upstream.key !== rowKey,
      sku => part.isNamed(sku, name),
      mapping => (part.isTouched(mapping) ? mapping : { ...mapping, ...part.chosen(choice) }),
    );
  const toAll: Spread = (rows, rowKey, name, choice) => {
    const changed = toSameProduct(rows, rowKey, name, choice);
    return choice.id !== '' && choice.name !== '' ? toOthers(changed, rowKey, name, choice) : changed;
  };
  return { toSameProduct, toOthers, toAll };
}

function withMappings(
  rows: Rows,
  isWanted: (row: AssociationRow) => boolean,
  isMeant: (sku: UpstreamSku) => boolean,
  change: (mapping: SkuMapping) => SkuMapping,
): Rows {
  return rows.map(row => {
    const changed = isWanted(row) ? changedMappings(row, isMeant, change) : [];
    if (changed.length === 0) return row;
    const skuMappings = { ...row.local.skuMappings, ...Object.fromEntries(changed) };
    return { ...row, local: { ...row.local, skuMappings } };
  });
}

function changedMappings(
  { upstream, local }: AssociationRow,
  isMeant: (sku: UpstreamSku) => boolean,
  change: (mapping: SkuMapping) => SkuMapping,
): [string, SkuMapping][] {
  return upstream.skus.filter(isMeant).flatMap(({ colorName, sizeName }) => {
    const key = skuMappingKey(colorName, sizeName);
    const mapping = local.skuMappings[key] ?? unmapped;
    const next = change(mapping);
    return next === mapping ? [] : [[key, next]];
  });
}

import type { AssociationColor, AssociationProduct, AssociationSize } from './associationRecords';

/** What a press on plus takes over: the product, cut down to one colour or size, with counts to match. */
export function importedSelection(
  product: AssociationProduct,
  color?: AssociationColor,
  size?: AssociationSize,
): AssociationProduct {
  const colors = (color ? [color] : product.colors).map(own => {
    const sizes = size ? [size] : own.sizes;
    return { ...own, sizes, quantity: sumOf(sizes) };
  });
  return { ...product, colors, quantity: sumOf(colors) };
}

function sumOf(entries: readonly { quantity: number }[]): number {
  return entries.reduce((sum, { quantity }) => sum + (quantity || 0), 0);
}

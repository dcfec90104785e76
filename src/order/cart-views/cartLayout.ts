/*
 * Turns the rows of a product into what the cart lists, and answers questions about those rows.
 * Rows are grouped by colour in the order they arrive, then flattened into headings and sizes for
 * one list. `isOptionId` decides throughout what counts as a real colour or size, so filter,
 * headings, focus and options agree. The functions keep no state and leave the rows they get
 * unchanged.
 */
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { textValue } from '#/order/lines/orderValueHelpers';
import { type ProductConfig, saleProductUsesGroupedSkuRows } from '#/order/lines/productConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import { type SkuRow, skuOptionDisplayName } from '#/order/lines/skuRow';
import { groupedBy } from '#/utils/groupedBy';

/** The rows under one heading of the cart. */
export interface CartSkuSection {
  colorId: string;
  colorName: string;
  rows: SkuRow[];
}

export type CartGridItem = CartColorItem | { type: 'size'; key: string; row: SkuRow };

interface CartColorItem {
  type: 'color';
  key: string;
  section: CartSkuSection;
  /** Its heading has nothing to add to the one row below. */
  isTitleOnly: boolean;
}

type Specifications = Pick<ProductConfig, 'colorEnabled' | 'sizeEnabled'>;

/** The cart's list: sizes under their colours where both count, else bare rows. */
export function cartGridItems(rows: SkuRow[], config: ProductConfig, hasFit: boolean): CartGridItem[] {
  const sizes = (listed: readonly SkuRow[]) =>
    listed.map((row): CartGridItem => ({ type: 'size', key: row.key, row }));
  if (!saleProductUsesGroupedSkuRows(config)) return sizes(rows);
  const sections = groupSkuRows(rows);
  // Decided for the list as a whole, so headings look alike. Red S and Blue S give two bare
  // titles; add Red M and both headings count. A fit keeps them counting even with one size each.
  const isSingleSize = !hasFit && sections.every(section => section.rows.length === 1);
  return sections.flatMap(section => {
    // Where no row of a colour has a size, the heading stands for them and no size items follow.
    // The rows are still reached through its `section`.
    const hasSizes = section.rows.some(({ sizeId }) => isOptionId(sizeId));
    // The prefix keeps a heading's key apart from the row keys in the same list.
    const heading: CartGridItem = {
      type: 'color',
      key: `color ${sectionKey(section)}`,
      section,
      isTitleOnly: isSingleSize || !hasSizes,
    };
    return hasSizes ? [heading, ...sizes(section.rows)] : [heading];
  });
}

/** Two colours may have one name. */
export function sectionKey({ colorId, colorName }: Pick<CartSkuSection, 'colorId' | 'colorName'>): string {
  // The id comes first and the name steps in where it is empty; rows with neither share 'default'.
  // The id '0' is text and not empty, so it makes a section of its own.
  return colorId || colorName || 'default';
}

/** By colour, as the colours first come. */
export function groupSkuRows(rows: readonly SkuRow[]): CartSkuSection[] {
  return [...groupedBy(rows, sectionKey).values()].map(ofColor => ({
    colorId: ofColor[0]?.colorId ?? '',
    colorName: ofColor[0]?.colorName ?? '',
    rows: ofColor,
  }));
}

/** Rows without a colour or size can't be ordered where those count; what the order has stays. */
export function quantityInputSkuRows(
  rows: SkuRow[],
  { colorEnabled, sizeEnabled }: Specifications,
): SkuRow[] {
  // Gives back the same array, not a copy.
  if (!colorEnabled && !sizeEnabled) return rows;
  // Where colours count, the colour alone decides: a row with a colour but no size stays. A saved
  // quantity of 0 still marks a row that the order has.
  return rows.filter(
    row =>
      (row.orderItemKey && row.originalQuantity !== undefined) ||
      isOptionId(colorEnabled ? row.colorId : row.sizeId),
  );
}

export function nextSkuRow(rows: readonly SkuRow[], skuKey: SkuKey): SkuRow | undefined {
  const index = rows.findIndex(({ key }) => key === skuKey);
  // Without the check an unknown key would give -1 + 1 = 0, the first row. Past the last row the
  // result is undefined.
  return index < 0 ? undefined : rows[index + 1];
}

/** The first row that the target names, by its key or by colour and size. */
export function focusedSkuRow(
  rows: readonly SkuRow[],
  { skuKey, colorId, sizeId }: Pick<CartFocusTarget, 'skuKey' | 'colorId' | 'sizeId'>,
): SkuRow | undefined {
  const hasColor = isOptionId(colorId);
  const hasSize = isOptionId(sizeId);
  // An id that is no option sets no condition. With neither colour nor size only the key may
  // match, as otherwise the two open conditions would let the first row through.
  return rows.find(
    row =>
      (skuKey && row.key === skuKey) ||
      ((hasColor || hasSize) &&
        (!hasColor || row.colorId === colorId) &&
        (!hasSize || row.sizeId === sizeId)),
  );
}

export function rowsQuantity(rows: readonly SkuRow[], quantities: SkuQuantities): number {
  // A row without an entry counts as 0.
  return sumOrderQuantities(rows.map(({ key }) => quantities[key] ?? 0));
}

export function skuRowLabel(row: SkuRow, { colorEnabled, sizeEnabled }: Specifications): string {
  const color = skuOptionDisplayName(row.colorName);
  const size = skuOptionDisplayName(row.sizeName);
  if (colorEnabled && sizeEnabled) return [color, size].filter(Boolean).join(' / ');
  // With one specification on, the other name fills in when its own is empty: a sizeless Green
  // reads "Green" even where sizes count.
  return sizeEnabled ? size || color : color || size;
}

export function cartOptionLabel({ colorEnabled, sizeEnabled }: Specifications, translate: typeof t): string {
  // Also true when neither counts, so the label then names both as well.
  const isBoth = colorEnabled === sizeEnabled;
  return [(isBoth || colorEnabled) && translate('Colour'), (isBoth || sizeEnabled) && translate('Size')]
    .filter(Boolean)
    .join('/');
}

export function resolvePriceCompareDirection(
  price: number,
  reference: number | undefined,
): 'up' | 'down' | '' {
  // NaN has to stop here: it is neither equal nor greater, so the lines below would call it
  // 'down'.
  if (!Number.isFinite(price) || reference === undefined || !Number.isFinite(reference)) return '';
  if (price === reference) return '';
  return price > reference ? 'up' : 'down';
}

/** A switch stands under "config." or by itself. */
export function fixedConfigFlag(isOn: (path: string, expected: string) => boolean, key: string): boolean {
  return isOn(`config.${key}`, '1') || isOn(key, '1');
}

/** The colours or sizes that the rows have, each once. */
export function skuOptions(rows: readonly SkuRow[], kind: 'color' | 'size'): { id: string; name: string }[] {
  const names = new Map<string, string>();
  for (const row of rows) {
    const id = row[`${kind}Id`];
    // The first name seen for an id stays, and the map keeps the order of the rows.
    if (isOptionId(id) && !names.has(id)) names.set(id, row[`${kind}Name`]);
  }
  return [...names].map(([id, name]) => ({ id, name }));
}

export function isOptionId(id: unknown): boolean {
  const text = textValue(id);
  return text !== '' && text !== '0';
}

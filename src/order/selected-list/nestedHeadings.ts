import type { SelectedListItem } from './selectedListItems';

/** A heading that stays at the top while what it heads is read, by places in the list. */
export interface NestedHeading {
  index: number;
  isSupplier: boolean;
  /** The supplier's heading above a product's. */
  under?: number;
  /** The heading that pushes this one out at the top. */
  next?: number;
  /** The last product's heading of a supplier, which leaves together with the supplier's. */
  last?: number;
}

/** Suppliers and their products, each in order. */
export interface NestedHeadings {
  suppliers: readonly NestedHeading[];
  products: readonly NestedHeading[];
}

/** Where a row of the list stands. */
export interface RowFrame {
  top: number;
  height: number;
}

export type RowFrames = Readonly<Record<number, RowFrame | undefined>>;

export function nestedHeadings(items: readonly SelectedListItem[]): NestedHeadings {
  const suppliers: NestedHeading[] = [];
  const products: NestedHeading[] = [];
  let supplier: NestedHeading | undefined;
  let product: NestedHeading | undefined;
  for (const [index, item] of items.entries()) {
    if (item.type !== 'sectionHeader' && item.type !== 'productHeader') continue;
    if (product && product.next === undefined) product.next = index;
    // A product without a supplier ends what the last supplier heads.
    const endsSupplier = item.type === 'sectionHeader' || item.group.sectionSummaryKey === undefined;
    if (endsSupplier && supplier) {
      supplier.next = index;
      supplier = undefined;
    }
    if (item.type === 'sectionHeader') {
      supplier = { index, isSupplier: true };
      suppliers.push(supplier);
    } else {
      product = { index, isSupplier: false, under: supplier?.index };
      if (supplier) supplier.last = index;
      products.push(product);
    }
  }
  return { suppliers, products };
}

/**
 * How far below the top of the list the heading is drawn at this scroll position; undefined while it isn't
 * held there. Runs on the UI thread with every frame.
 */
export function heldTop(heading: NestedHeading, frames: RowFrames, scrolled: number): number | undefined {
  'worklet';
  const own = frames[heading.index];
  if (!own) return undefined;
  const rest = heading.under === undefined ? 0 : (frames[heading.under]?.height ?? 0);
  if (own.top - scrolled > rest) return undefined;
  const next = heading.next === undefined ? undefined : frames[heading.next];
  if (!next) return rest;
  const block = own.height + (heading.last === undefined ? 0 : (frames[heading.last]?.height ?? 0));
  const top = Math.min(rest, next.top - scrolled - block);
  return top > -block ? top : undefined;
}

/** The last heading that has come to its place; -1 above the first. */
export function headingInEffect(
  headings: readonly NestedHeading[],
  frameOf: (index: number) => RowFrame | undefined,
  scrolled: number,
): number {
  let low = -1;
  let high = headings.length - 1;
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    const heading = headings[middle];
    const rest = heading?.under === undefined ? 0 : (frameOf(heading.under)?.height ?? 0);
    const top = heading && frameOf(heading.index)?.top;
    if (top !== undefined && top - scrolled <= rest) low = middle;
    else high = middle - 1;
  }
  return low;
}

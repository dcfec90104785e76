import { collators } from '#/utils/collators';
import type { ProductSortDirection, ProductSortKey } from './productListPreferences';
import type { ProductListItem } from './productTypes';

interface Choice {
  /** The items come filtered and sorted. */
  remoteData: boolean;
  hideOutOfStockProducts: boolean;
  keyword: string;
  sortKey: ProductSortKey;
  sortDirection: ProductSortDirection;
}

/** The products that a list shows, in its order. */
export function shownProducts(
  items: readonly ProductListItem[],
  { remoteData, hideOutOfStockProducts, keyword, sortKey, sortDirection }: Choice,
): readonly ProductListItem[] {
  const offered = hideOutOfStockProducts ? items.filter(({ inventory }) => inventory > 0) : items;
  if (remoteData) return offered;
  const wanted = comparedText(keyword);
  const compare = comparisons[sortKey];
  return offered
    .filter(({ productNo, productName }) =>
      [productNo, productName].some(text => comparedText(text).includes(wanted)),
    )
    .sort((a, b) => compare(a, b, sortDirection) || collators.plain.compare(a.productNo, b.productNo));
}

/** The only product shown, if it has the whole keyword as its number or name. */
export function exactMatch(
  shown: readonly ProductListItem[],
  keyword: string,
  fields: readonly ('productNo' | 'productName')[],
): ProductListItem | undefined {
  const [only, ...others] = shown;
  const wanted = comparedText(keyword);
  if (!only || others.length > 0 || wanted === '') return undefined;
  return fields.some(field => comparedText(only[field]) === wanted) ? only : undefined;
}

/** Dates as the database has them. Without one a product stands at the end, whichever way the list runs. */
export function compareDateByDirection(a: string, b: string, direction: ProductSortDirection): number {
  const [first, second] = [a, b].map(timeOf);
  if (first === undefined || second === undefined) {
    return Number(first === undefined) - Number(second === undefined);
  }
  return inDirection(first - second, direction);
}

type Comparison = (a: ProductListItem, b: ProductListItem, direction: ProductSortDirection) => number;

const comparisons: Record<ProductSortKey, Comparison> = {
  productNo: (a, b, direction) => inDirection(collators.plain.compare(a.productNo, b.productNo), direction),
  sales: (a, b, direction) => inDirection(a.sales - b.sales, direction),
  inventory: (a, b, direction) => inDirection(a.inventory - b.inventory, direction),
  lastInstockDate: (a, b, direction) =>
    compareDateByDirection(a.lastInstockDate, b.lastInstockDate, direction),
  createTime: (a, b, direction) => compareDateByDirection(a.createTime, b.createTime, direction),
};

function inDirection(difference: number, direction: ProductSortDirection): number {
  return direction === 'asc' ? difference : -difference;
}

/** None for an empty date and for "0000-00-00". */
function timeOf(date: string): number | undefined {
  // The phone's engine reads it as a day before all others.
  if (date.startsWith('0000-00-00')) return undefined;
  const time = Date.parse(date.replace(' ', 'T'));
  return Number.isNaN(time) ? undefined : time;
}

function comparedText(text: string): string {
  return text.trim().toLowerCase();
}

import { oncePerObject } from '#/utils/oncePerObject';
import type { ProductionListItem } from './productionListItem';
import { type DateHeaderRow, isDateHeader, type ProductionListRow, rowKey } from './productionListPage';

/** A card is two rows of the list, so that a frame of a quick scroll seldom has to draw a whole one. */
export interface CardPart {
  type: 'order' | 'processes';
  order: ProductionListItem;
}

export type DrawnRow = DateHeaderRow | CardPart;

const PARTS = ['order', 'processes'] as const;

/** The list draws a row anew when it gets another object for it. */
const partsOf = oncePerObject((order: ProductionListItem): CardPart[] =>
  PARTS.map(type => ({ type, order })),
);

export function drawnRows(rows: readonly ProductionListRow[]): DrawnRow[] {
  return rows.flatMap((row): DrawnRow[] => (isDateHeader(row) ? [row] : partsOf(row)));
}

/** Where the date or the card begins among the rows that are drawn. */
export function drawnIndex(rows: readonly ProductionListRow[], index: number): number {
  const cardsAbove = rows.slice(0, index).filter(row => !isDateHeader(row)).length;
  return index + cardsAbove * (PARTS.length - 1);
}

export function drawnKey(row: DrawnRow): string {
  return row.type === 'dateHeader' ? rowKey(row) : `${row.type} ${rowKey(row.order)}`;
}

/** Rows take over the views of others of their kind: of as many processes, so that scrolling makes hardly any new ones. */
export function drawnKind(row: DrawnRow): string {
  return row.type === 'processes' ? `${row.order.process_list.length} processes` : row.type;
}

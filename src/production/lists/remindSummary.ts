import { firstText, recordOf, recordsOf } from '#/data/serverValues';
import { texts } from '../yarn/yarnProduction';
import type { ProductionListFilters } from './productionListFilters';

/** Work that waits somewhere. */
export interface RemindSummaryItem {
  /** "stay_sale" is what can be sold. */
  class: string;
  process_type: string;
  process_order_type: string;
  title: string;
  quantity: string;
  /** Of the host's page for it. */
  flow: string;
}

/** These have a page of the host; the others filter the list. */
export const REMIND_JUMP_PROCESS_TYPES: readonly string[] = ['11', '12', '13', '14', '15', '16', '19'];

/** What can be sold comes first. */
export function readRemindSummary(value: unknown): RemindSummaryItem[] {
  const items = recordsOf(recordOf(value).list).map(item => ({
    ...texts(item, ['class', 'process_type', 'process_order_type', 'title', 'flow']),
    quantity: firstText(item.fdml_sum_quantity, item.sum_quantity),
  }));
  return [...items.filter(isStaySaleRemind), ...items.filter(item => !isStaySaleRemind(item))];
}

export function isStaySaleRemind(item: Pick<RemindSummaryItem, 'class' | 'process_type'>): boolean {
  return item.class === 'stay_sale' || item.process_type === '0';
}

export function opensStayProcess(item: RemindSummaryItem): boolean {
  return !isStaySaleRemind(item) && REMIND_JUMP_PROCESS_TYPES.includes(item.process_type);
}

/** Whether the list shows only what this entry counts. */
export function isRemindActive(item: RemindSummaryItem, filters: ProductionListFilters): boolean {
  if (isStaySaleRemind(item)) return filters.isStaySale === '1';
  if (opensStayProcess(item) || item.process_order_type === '') return false;
  return filters.stayRetrieveProcess === item.process_order_type;
}

/** One entry at a time filters the list; a second tap takes it back. */
export function withToggledRemind(
  filters: ProductionListFilters,
  item: RemindSummaryItem,
): ProductionListFilters {
  const isOn = !isRemindActive(item, filters);
  const isStaySale = isStaySaleRemind(item);
  return {
    ...filters,
    isStaySale: isOn && isStaySale ? '1' : '',
    stayRetrieveProcess: isOn && !isStaySale ? item.process_order_type : '',
  };
}

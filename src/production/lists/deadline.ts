/*
 * Words an order's delivery date and the warning about its days left.
 */
import type { t } from '#/bridge/platform';
import type { ProductionListItem } from './productionListItem';

const UNFINISHED = 1;
const NO_DATE = ['', '0000-00-00'];

export function deliveryText(order: ProductionListItem, translate: typeof t): string {
  // The raw date is tested, the formatted one shown.
  if (NO_DATE.includes(order.expect_shipping_date)) return '';
  return `${order.fmd_expect_shipping_date} ${translate('delivery')}`;
}

/** What an unfinished order's date calls for, from `remindDay` days before it on. */
export function deadlineOf(
  { production_order_state, surplus_day }: ProductionListItem,
  remindDay: number,
  translate: typeof t,
): { text: string; isOverdue: boolean } | undefined {
  if (production_order_state !== UNFINISHED || surplus_day === undefined) return undefined;
  const isOverdue = surplus_day < 0;
  // With a `remindDay` of 3, a surplus of 4 gives nothing, 3 and 0 give the days remaining, and -2
  // gives 2 days overdue, however small `remindDay` is.
  if (!isOverdue && surplus_day > remindDay) return undefined;
  const prefix = translate(isOverdue ? 'overdue_prefix' : 'remaining_prefix');
  return { text: prefix + Math.abs(surplus_day) + translate('day_unit_suffix'), isOverdue };
}

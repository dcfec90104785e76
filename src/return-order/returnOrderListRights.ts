import { hasRight } from '#/config/hasRight';
import type { ConfigReader } from '#/order/lines/configReading';
import { trimmedText, trimmedTexts } from '#/utils/textOf';

/** Codes among the prices of a role. */
const MONEY = '2';
const LIST_TOTALS = '7';

/** What the user may do with the listed returns, and see of them. */
export function returnOrderListRights(read: ConfigReader) {
  const may = (verb: string) => hasRight(read('purview'), 'ReturnSaleOrder', verb);
  const rolePrice = read('config.login_user.role_price') ?? read('login_user.role_price');
  const codes = trimmedTexts(rolePrice);
  const isOn = (setting: unknown) => ['1', 'true'].includes(trimmedText(setting).toLowerCase());
  const money = read('role_product_sale_money');
  const totals = read('role_list_total');
  return {
    canCreate: may('insert'),
    canEdit: may('edit'),
    canDelete: may('delete'),
    // Roles without any prices see the amounts, but no totals.
    showsMoney: money == null ? rolePrice == null || codes.includes(MONEY) : isOn(money),
    showsTotals: totals == null ? codes.includes(LIST_TOTALS) : isOn(totals),
    hasSalesmen: trimmedText(read('config.salesman_config')) !== '0',
  };
}

export type ReturnOrderListRights = ReturnType<typeof returnOrderListRights>;

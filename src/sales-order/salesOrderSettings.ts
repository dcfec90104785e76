import {
  type ConfigReader,
  firstConfigList,
  firstConfigText,
  readFixedConfig,
} from '#/order/lines/configReading';
import { salesOrderSupportsMultipleBasics, salesOrderUserBasicIds } from '#/order/lines/salesOrderPolicies';

/** What the company's and the user's settings allow in a sales order. */

/** Others have one company, which needs no choice. */
export function showCompanyField(read: ConfigReader = readFixedConfig): boolean {
  return salesOrderSupportsMultipleBasics(read) && salesOrderUserBasicIds(read).length > 1;
}

/** "0" without salesmen, "1" the signed-in user, "2" and "3" a free choice; empty where nothing is set. */
export function salesmanMode(read: ConfigReader = readFixedConfig): string {
  return firstConfigText(read, ['config.salesman_config', 'salesman_config']);
}

export function salesmanRequired(read: ConfigReader = readFixedConfig): boolean {
  const setting = firstConfigText(read, ['config.salesman_config_required', 'salesman_config_required']);
  return ['2', '3'].includes(salesmanMode(read)) && setting === '1';
}

export function canViewSalesOrderProductAmount(read: ConfigReader = readFixedConfig): boolean {
  return firstConfigList(read, ['login_user.role_price', 'config.login_user.role_price']).includes('2');
}

export function salesOrderTaxSwitchedOn(read: ConfigReader = readFixedConfig): boolean {
  const paths = ['config.sale.show_sale_tax', 'sale.show_sale_tax', 'config.show_sale_tax', 'show_sale_tax'];
  return firstConfigText(read, paths) === '1';
}

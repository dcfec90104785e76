import { hasVerb } from '#/config/hasVerb';
import { recordOf } from '#/data/serverValues';
import { textOf } from '#/utils/textOf';

/** What the company and the user's rights let the older view of a sales order show. */
export interface SaleDetailDisplayFlags {
  basic: boolean;
  employee: boolean;
  currency_id: boolean;
  logistics_id: boolean;
  tax: boolean;
  discount: boolean;
  money: boolean;
  price: boolean;
  size: boolean;
  color: boolean;
  /** Quantities count pieces. */
  storageFormat: boolean;
  /** As configured: above 1 they count cartons. */
  storage_format: string;
  /** Marks of opened cartons. */
  mantissa: boolean;
  showComparePrice: boolean;
  mark_name: boolean;
  /** Decimals of a sum of money. */
  length: number | string;
  taxfunds: boolean;
  return: boolean;
  showAdvance: boolean;
  give_change: boolean;
  return_deduction: boolean;
  multi_storage: boolean;
  /** The customer's page may be opened. */
  client: boolean;
}

export function saleDetailDisplayFlags(configuration: Record<string, unknown>): SaleDetailDisplayFlags {
  const sale = recordOf(configuration.sale);
  const user = recordOf(configuration.login_user);
  const isOn = (value: unknown) => textOf(value) === '1';
  const priceRights = textOf(user.role_price);
  return {
    basic: isOn(configuration.show_many_basic),
    employee: Number(configuration.salesman_config) > 0,
    currency_id: Number(configuration.client_currency_count) > 1,
    logistics_id: isOn(sale.show_logistics),
    tax: isOn(sale.show_sale_tax),
    discount: isOn(sale.sale_client_count_money),
    money: priceRights.includes('2'),
    price: priceRights.includes('1') && textOf(user.user_client_type) !== '',
    size: isOn(sale.size),
    color: isOn(sale.color),
    storageFormat: isOn(configuration.storage_format),
    storage_format: textOf(configuration.storage_format),
    mantissa: isOn(sale.mantissa),
    showComparePrice: isOn(configuration.book_show_compare_price),
    mark_name: isOn(recordOf(configuration.saleordershowcolumn).mark_name),
    length: textOf(configuration.money_length) || 2,
    taxfunds: isOn(sale.sale_tax_funds),
    return: isOn(sale.sale_with_return),
    showAdvance: isOn(sale.show_sale_advance),
    give_change: isOn(sale.give_change),
    return_deduction: isOn(sale.return_deduction),
    multi_storage: isOn(configuration.multi_storage),
    client: hasVerb(recordOf(configuration.purview).Client, 'view'),
  };
}

/** Products can be folded, but for those that stand under their warehouse. */
export function foldsProducts({ color, storage_format }: SaleDetailDisplayFlags): boolean {
  return color || Number(storage_format) > 1;
}

/*
 * Derives from the company's settings and an order's draft what a sales order shows, what a new
 * one starts with and what may still be edited. Settings are looked up under "config." first and
 * then under the bare key. Functions with a `read` parameter can work on any configuration, while
 * the rest use the fixed one. The functions for company and salesman return patches, where an
 * empty object means that there is nothing to fill in. Only the salesman of a new order needs the
 * database; everything else is computed at once.
 */
import { executeSql } from '#/bridge/nativeHelpers';
import { recordOf } from '#/data/serverValues';
import { escapeSqlString } from '#/data/sqlBuilders';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import {
  type ConfigReader,
  firstConfigList,
  firstConfigText,
  firstSetValue,
  isOneSwitch,
  readFixedConfig,
} from './configReading';
import { splitSalesOrderCurrencyIds } from './currencies';
import { normalizePrecision } from './decimalUnits';

/** What the company's settings show of a sales order. */
export interface SalesOrderDetailPolicy {
  /**
   * Hidden as well when the user belongs to exactly one company, since there is nothing to choose.
   */
  showCompany: boolean;
  showCurrency: boolean;
  showSalesman: boolean;
  showLogistics: boolean;
  showTax: boolean;
  /** Tax paid counts as received. */
  showTaxFunds: boolean;
  showAdvance: boolean;
  showReturn: boolean;
  /**
   * The reverse of its setting: shown unless `is_open_rfid` is switched on.
   */
  showReturnAvailability: boolean;
  showReturnDeduction: boolean;
  /** This user may see amounts. */
  showMoney: boolean;
  multiStorage: boolean;
  storageFormat: string;
  moneyLength: number;
}

type OrderMode = 'create' | 'edit' | 'view';

/** What these rules read of an order's draft. */
export interface SalesPolicyDraft {
  salesmanId?: string;
  salesmanName?: string;
  document?: {
    modules?: { sales?: { relationId?: unknown; invoiceId?: unknown } };
    extensions?: Record<string, unknown>;
  };
  paymentDetails?: readonly Payment[];
  taxPaymentDetails?: readonly Payment[];
}

interface Payment {
  bankId?: string;
}

export interface SalesmanPatch {
  salesmanId?: string;
  salesmanName?: string;
}

/**
 * The employee may stand on the customer or in its profile; the profile goes first.
 */
interface CustomerSalesman {
  employeeId?: unknown;
  employeeName?: unknown;
  profile?: { employeeId?: unknown; employeeName?: unknown } | null;
}

export function resolveSalesOrderDetailPolicy(config: {
  objectForNestedKeyPath: ConfigReader;
}): SalesOrderDetailPolicy {
  // Calling through the object keeps its `this`, which would be lost if the method were passed on
  // by itself.
  const read: ConfigReader = path => config.objectForNestedKeyPath(path);
  const sale = recordOf(firstSet(read, 'sale'));
  const loginUser = recordOf(firstSet(read, 'login_user'));
  // The number comparisons also cover unset values: `Number(undefined)` is NaN, and NaN is not
  // greater than anything, so the field stays hidden.
  return {
    showCompany: isOneSwitch(firstSet(read, 'show_many_basic')) && salesOrderUserBasicIds(read).length !== 1,
    showCurrency: Number(firstSet(read, 'client_currency_count')) > 1,
    showSalesman: Number(firstSet(read, 'salesman_config')) > 0,
    showLogistics: isOneSwitch(sale.show_logistics),
    showTax: isOneSwitch(sale.show_sale_tax),
    showTaxFunds: isOneSwitch(sale.sale_tax_funds),
    showAdvance: isOneSwitch(sale.show_sale_advance),
    showReturn: isOneSwitch(sale.sale_with_return),
    showReturnAvailability: !isOneSwitch(sale.is_open_rfid),
    showReturnDeduction: isOneSwitch(sale.return_deduction),
    showMoney: hasPriceRight(loginUser.role_price, '2'),
    multiStorage: isOneSwitch(firstSet(read, 'multi_storage')),
    storageFormat: trimmedText(firstSet(read, 'storage_format')),
    moneyLength: normalizePrecision(firstSet(read, 'money_length'), 2),
  };
}

export function salesOrderUserBasicIds(read: ConfigReader = readFixedConfig): string[] {
  return firstConfigList(read, ['login_user.user_basic', 'config.user_basic', 'user_basic']);
}

export function salesOrderSupportsMultipleBasics(read: ConfigReader = readFixedConfig): boolean {
  return firstText(read, 'show_many_basic') === '1';
}

/** The company of a new order; nothing where the user has to choose. */
export function resolveSalesOrderCreateBasicPatch(
  read: ConfigReader = readFixedConfig,
  orderKind = 'sales-order',
): { basicId?: string } {
  if (salesOrderSupportsMultipleBasics(read)) {
    const ids = salesOrderUserBasicIds(read);
    // A single company is preset for every kind of order. With several the user chooses, even if a
    // default is configured.
    if (ids.length === 1) return { basicId: ids[0] };
    // Without any company of the user's own, only a sales order goes on to the default; other
    // kinds start empty.
    if (ids.length > 1 || orderKind !== 'sales-order') return {};
  }
  const basicId = firstText(read, 'default_basic_id');
  return basicId === '' ? {} : { basicId };
}

/** Modes "1" and "2" name the signed-in user, "3" names the configured employee. */
export function salesOrderCreateSalesmanConfig(read: ConfigReader = readFixedConfig): {
  mode: string;
  value: string;
} {
  const mode = firstText(read, 'salesman_config');
  if (mode === '1' || mode === '2') return { mode, value: signedInName(read) };
  // Any mode other than "1", "2" and "3" gives an empty value, and the caller then skips the
  // query.
  return { mode, value: mode === '3' ? firstText(read, 'salesman_config_default_salesman') : '' };
}

export async function resolveSalesOrderCreateSalesmanPatch(
  read: ConfigReader = readFixedConfig,
  run: (sql: string, options: { scene: string }) => Promise<unknown> = executeSql,
): Promise<SalesmanPatch> {
  const { mode, value } = salesOrderCreateSalesmanConfig(read);
  // Returns before the query, which would otherwise search for an employee with an empty name or
  // id.
  if (value === '') return {};
  const byId = mode === '3';
  // The value stands between quotes, so its own quotes are escaped: A'B becomes 'A''B'. Mode "3"
  // searches by id, the other two by name.
  const sql = `select id, employee_name from employee where ${byId ? 'id' : 'employee_name'} = '${escapeSqlString(value)}' limit 1`;
  let answer: unknown;
  try {
    answer = await run(sql, { scene: 'sales-order-default-salesman' });
  } catch {
    // The order can be written without a salesman's name; a configured id stands by itself.
    return byId ? { salesmanId: value } : {};
  }
  // A row without an id can't name a salesman and is passed over.
  const employee = rowsOf(answer).find(row => trimmedText(row.id) !== '');
  const name = trimmedText(employee?.employee_name) || trimmedText(employee?.name);
  // A configured id is kept even if no row was found, with an empty name. A signed-in name needs a
  // row, because only the row supplies the id.
  if (byId) return { salesmanId: value, salesmanName: name };
  return employee ? { salesmanId: trimmedText(employee.id), salesmanName: name || signedInName(read) } : {};
}

/** In mode "3" a customer brings their own salesman. */
export function salesOrderCustomerSalesmanPatch(
  draft: SalesPolicyDraft,
  customer: CustomerSalesman | null | undefined,
): SalesmanPatch {
  // Outside mode "3" the draft's salesman is handed back, so applying the patch changes nothing.
  if (!customer || firstText(readFixedConfig, 'salesman_config') !== '3') {
    return { salesmanId: draft.salesmanId, salesmanName: draft.salesmanName };
  }
  const salesmanId = trimmedText(customer.profile?.employeeId) || trimmedText(customer.employeeId);
  // A customer without an employee clears the salesman: "0" and the empty name replace whoever an
  // earlier customer brought.
  if (salesmanId === '' || salesmanId === '0') return { salesmanId: '0', salesmanName: '' };
  const salesmanName = trimmedText(customer.profile?.employeeName) || trimmedText(customer.employeeName);
  return { salesmanId, salesmanName };
}

/**
 * An id of "0" counts as none, but a name without an id is enough.
 */
export function hasDefaultReference(id: unknown, name: unknown): boolean {
  return !['', '0'].includes(trimmedText(id)) || trimmedText(name) !== '';
}

export function canEditSalesOrderCurrency(draft: SalesPolicyDraft, mode: OrderMode): boolean {
  // Only a real `true` marks a conversion; a text such as "1" doesn't lock the currency.
  const isConverted = draft.document?.extensions?.['sales.isAppOrderTransform'] === true;
  return mode === 'create' && !isConverted && !isPaidThroughAccount(draft);
}

/** An account has a currency of its own, and so does what was paid into it: the order keeps that one. */
export function isPaidThroughAccount({
  paymentDetails = [],
  taxPaymentDetails = [],
}: SalesPolicyDraft): boolean {
  // One payment with a bank id in either list is enough. Payments without one, such as cash, leave
  // the currency open, and a missing list counts as empty.
  return [...paymentDetails, ...taxPaymentDetails].some(({ bankId }) => Boolean(bankId));
}

/** An order that is linked to another document or invoiced keeps its customer. */
export function canEditSalesOrderCustomer(draft: SalesPolicyDraft, mode: OrderMode): boolean {
  if (mode !== 'edit') return true;
  const sales = draft.document?.modules?.sales;
  // A missing id becomes an empty text and then 0, which means no link. A text that is no number
  // becomes NaN, fails the comparison and so locks the customer.
  return Number(trimmedText(sales?.relationId)) <= 0 && Number(trimmedText(sales?.invoiceId)) <= 0;
}

/** On unless the company has switched advances off. */
export function saleAdvanceEnabled(): boolean {
  // An empty value under `sale` falls through to the bare setting; only when both are empty does
  // the default apply.
  const setting =
    firstText(readFixedConfig, 'sale.show_sale_advance') || firstText(readFixedConfig, 'show_sale_advance');
  return setting === '' || setting === '1';
}

export function salesOrderUsesMultipleCurrencies(): boolean {
  // An unreadable count such as "x" is ignored and the list of at least two currencies decides. An
  // empty count becomes 0, which is a finite number, so the answer is then no.
  const count = Number(firstText(readFixedConfig, 'client_currency_count'));
  return (
    splitSalesOrderCurrencyIds(firstText(readFixedConfig, 'client_currency')).length >= 2 &&
    (!Number.isFinite(count) || count > 1)
  );
}

/**
 * A blank name under the first path doesn't count, and the second one is tried.
 */
function signedInName(read: ConfigReader): string {
  return trimmedText(read('login_user.real_name')) || trimmedText(read('config.login_user.real_name'));
}

/** Prices of sales are "1", their amounts "2", those of stock-in "3" and "4". A text merely holds the character. */
export function hasPriceRight(rolePrice: unknown, code: string): boolean {
  // The list [12] doesn't grant "2", because each entry is compared as a whole, whereas the text
  // "12" grants both "1" and "2".
  return Array.isArray(rolePrice)
    ? rolePrice.some(price => trimmedText(price) === code)
    : trimmedText(rolePrice).includes(code);
}

/** Unlike for `normalizeSqlRows` they may also stand under `data` or `result`. */
function rowsOf(answer: unknown): Record<string, unknown>[] {
  const lists = isRecord(answer) ? [answer.rows, answer.data, answer.result] : [answer];
  // The first of the three that is a list wins, even when it is empty; the later ones are then not
  // looked at. Entries that aren't records are dropped, and an answer without a list gives no
  // rows.
  return (lists.find(Array.isArray) ?? []).filter(isRecord);
}

/** The value under "config." or, where that is not set, under the bare key. */
function firstSet(read: ConfigReader, key: string): unknown {
  // Returns the raw value, so lists and records such as `sale` keep their form; `firstText` is for
  // settings that are compared as text.
  return firstSetValue(read, [`config.${key}`, key]);
}

function firstText(read: ConfigReader, key: string): string {
  return firstConfigText(read, [`config.${key}`, key]);
}

/*
 * Reads the ways of paying and their accounts from the SQL database. `loadPaymentMethods` first
 * loads the types, then asks at once for the accounts of those that use several. Where just one
 * account fits the order's currency, it is kept by type id, so that it can be used without asking.
 * A failed query turns into an empty list there, while `loadPaymentTypeOptions` called by itself
 * passes the failure on.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { SqlRunner } from '#/order/lines/currencies';
import { trimmedText } from '#/utils/textOf';
import { singleCurrencyId } from './moneyTexts';
import {
  type BankOption,
  bankOptionFromRow,
  type PaymentOption,
  paymentOptionFromRow,
} from './paymentRecords';

/** The ways of paying, with the account of each that has but one. */
export interface PaymentMethods {
  paidTypes: readonly PaymentOption[];
  /**
   * Keyed by the type's id. A type with no account or with several has no entry, so a lookup can
   * give undefined.
   */
  singleBanksByType: Readonly<Record<string, BankOption>>;
}

/** Never fails: without any ways of paying the popup still tells what is owed. */
export async function loadPaymentMethods(run: SqlRunner, currencyText: unknown): Promise<PaymentMethods> {
  const paidTypes = await loadPaymentTypeOptions(run).catch(() => []);
  const banks = await Promise.all(
    paidTypes
      .filter(({ multipleAccounts }) => multipleAccounts)
      .map(async type => [type.id, await fetchBankOptionsForPaymentType(run, currencyText, type)] as const),
  );
  // Takes an account only if nothing follows it in the list, and keeps just its id and name.
  const single = banks.flatMap(([id, [bank, ...more]]) =>
    bank && more.length === 0 ? [[id, { id: bank.id, name: bank.name }] as const] : [],
  );
  return { paidTypes, singleBanksByType: Object.fromEntries(single) };
}

export async function loadPaymentTypeOptions(run: SqlRunner): Promise<PaymentOption[]> {
  // The region condition stands in the where clause, so a type without a region row drops out
  // despite the left join.
  const sql = [
    'select pt.id, pt.paid_type_name, pt.multiple_accounts, pt.serial_number, pt.serial_number_lang,',
    'pt.serial_number_require, pt.arrival_date, pt.arrival_date_lang, pt.arrival_date_require',
    'from paid_type as pt left join paid_type_region as ptr on pt.id = ptr.paid_type_id',
    'where ptr.region_id = 1 and pt.to_hide = 1',
    'order by pt.id',
  ].join(' ');
  const rows = normalizeSqlRows(await run(sql, null, { scene: 'payment-collection-types' }));
  return rows.flatMap(row => paymentOptionFromRow(row) ?? []);
}

/** The accounts that take this way of paying in the order's currency. */
export async function fetchBankOptionsForPaymentType(
  run: SqlRunner,
  currencyText: unknown,
  option: PaymentOption | undefined,
  query: { term?: unknown } = {},
): Promise<(BankOption & { value: string })[]> {
  const currencyId = singleCurrencyId(currencyText);
  // An order in two currencies gets no accounts, and no query is run.
  if (!option || currencyId === '') return [];
  const term = trimmedText(query.term);
  const sql = [
    'select bk.id, bk.account_name, bk.currency_id',
    'from bank as bk left join bank_detail as bdk on bk.id = bdk.bank_id',
    'where 1=1 and bk.currency_id = :currencyId and bdk.paid_type = :paymentTypeId and bk.to_hide = 1',
    ...(term === '' ? [] : ['and bk.account_name like :keywordLike']),
    'order by bk.id',
  ].join(' ');
  // The binding for the search term exists only together with its placeholder in the statement.
  const params = {
    currencyId,
    paymentTypeId: option.id,
    ...(term !== '' && { keywordLike: `%${term}%` }),
  };
  // Without accounts the field finds nothing, and saving asks for one.
  const answer = await run(sql, params, { scene: 'payment-collection-banks' }).catch(() => []);
  // `value` repeats the name beside the account's own fields.
  return normalizeSqlRows(answer)
    .flatMap(row => bankOptionFromRow(row) ?? [])
    .map(bank => ({ ...bank, value: bank.name }));
}

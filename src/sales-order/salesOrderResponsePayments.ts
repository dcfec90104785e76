/*
 * Reads the extra charges and the payments out of a server's order. The details of a payment may
 * stand in its row or in the bank_center record within it, so both are searched, the row first.
 * Ordinary payments, the change and the payment of the tax end in the same shape and get their
 * titles from one function, which works on the server's field names and so has to be given raw
 * rows.
 */
import { firstNumber, firstText, named, recordOf, recordsOf, type ServerFields } from '#/data/serverValues';
import type { ExtraCharge, PaymentDetail } from '#/order/draft/orderPayments';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/**
 * The name without a language goes first. The same endings serve for charges, behind the prefix
 * extra_charge_.
 */
const names = ['name', 'name_cn', 'name_en', 'name_it', 'name_de', 'name_es'];

export function mapExtraCharges(order: ServerFields): ExtraCharge[] {
  const listed = recordsOf(recordOf(order.extra_charge).list);
  const rows = listed.length > 0 ? listed : recordsOf(order.arrayExtraCharge);
  // A row without an id gets its position in the list instead.
  return rows.map((row, index) => ({
    id: firstText(row.extra_charge_id, row.id, index),
    name: firstText(...names.map(name => row[`extra_charge_${name}`]), row.name),
    amount: firstNumber(row.extra_charge_money, row.money, row.edml_money),
  }));
}

/** What the customer has paid, and at the end the change. */
export function mapPayments(order: ServerFields): PaymentDetail[] {
  const fund = recordOf(order.fund);
  const advances = recordsOf(fund.advance);
  const rows = advances.length > 0 ? advances : recordsOf(order.arrayAdvanceDetail);
  // Either a type or an amount is enough to keep a row; one with neither is dropped.
  const payments = rows
    .map(row => mapPayment(row, firstNumber(...amountsOf(row), row.money)))
    .filter(({ paidTypeId, amount }) => paidTypeId !== '' || amount !== 0);
  const { change } = fund;
  // Change arrives as a positive figure and is turned round, so 20 becomes -20. A figure of 0 or
  // below adds no row.
  const handedBack = isRecord(change) ? firstNumber(...amountsOf(change), change.money) : 0;
  if (!isRecord(change) || handedBack <= 0) return payments;
  return [...payments, { ...mapPayment(change, -handedBack), isChange: true, remark: '找零' }];
}

/** The one payment of the tax, which the server keeps apart from the others. */
export function mapTaxPayments(tax: ServerFields, taxType: string, amount: number): PaymentDetail[] {
  if (amount === 0) return [];
  // The tax record has its own names for these three. They are put under the names that
  // paymentShowTitle looks for, and spread after the record so that they win over fields of the
  // same name.
  const account = {
    account_name: tax.tax_transfer_account_name,
    bill_no: tax.tax_bill_bill_no,
    bill_date: tax.fmd_tax_bill_bill_date,
  };
  return [
    {
      paidTypeId: taxType,
      paidTypeName: textOf(tax.paid_type_name),
      amount,
      bankId: textOf(tax.tax_transfer_bank_id),
      accountName: textOf(account.account_name),
      billNo: textOf(account.bill_no),
      billNoName: textOf(tax.serial_number_lang),
      billDate: textOf(account.bill_date),
      billDateName: textOf(tax.arrival_date_lang),
      multipleAccounts: textOf(tax.multiple_accounts),
      serialNumber: textOf(tax.serial_number),
      arrivalDate: textOf(tax.arrival_date),
      showTitle: paymentShowTitle({ ...tax, ...account }),
    },
  ];
}

/** Such as "Bank transfer-ING" with the due date below. */
export function paymentShowTitle(row: ServerFields): string {
  const bank = recordOf(row.bank_center);
  const either = (name: string) => firstText(row[name], bank[name]);
  const account = either('account_name');
  const billNo = either('bill_no');
  const billDate = dueDateOf(row, bank);
  const dateLabel = firstText(row.arrival_date_lang, row.bill_date_name, bank.arrival_date_lang);
  // A part shows only if it has a text and its switch is 1: multiple_accounts for the account,
  // serial_number for the bill number, arrival_date for the due date. The parts that fail are
  // false or empty and are filtered out before joining.
  return [
    firstText(row.name, row.show_title, row.paid_type_name, bank.paid_type_name),
    account !== '' && either('multiple_accounts') === '1' && `-${account}`,
    billNo !== '' && either('serial_number') === '1' && `-${billNo}`,
    billDate !== '' && either('arrival_date') === '1' && `\n${dateLabel}:${billDate}`,
  ]
    .filter(Boolean)
    .join('');
}

function mapPayment(row: ServerFields, amount: number): PaymentDetail {
  // Without a bank_center the row stands in for it, so the second look finds nothing new and the
  // title is made the same way.
  const bank = isRecord(row.bank_center) ? row.bank_center : row;
  const either = (name: string) => firstText(row[name], bank[name]);
  return {
    id: firstText(row.detail_id, row.id),
    paidTypeId: either('paid_type'),
    paidTypeName: either('paid_type_name') || textOf(row.name),
    amount,
    bankId: either('bank_id'),
    accountName: either('account_name'),
    billNo: either('bill_no'),
    billNoName: firstText(row.bill_no_name, row.serial_number_lang, bank.serial_number_lang),
    billDate: dueDateOf(row, bank),
    billDateName: firstText(row.bill_date_name, row.arrival_date_lang, bank.arrival_date_lang),
    multipleAccounts: either('multiple_accounts'),
    serialNumber: either('serial_number'),
    arrivalDate: either('arrival_date'),
    showTitle: paymentShowTitle({ ...row, bank_center: bank }),
  };
}

/**
 * Gives the raw values in order of preference, and the caller's firstNumber chooses among them.
 */
function amountsOf(row: ServerFields): unknown[] {
  return [row.edml_money, recordOf(row.bank_center).edml_money];
}

/**
 * Both names are tried in the row before either is tried in the bank record.
 */
function dueDateOf(row: ServerFields, bank: ServerFields): string {
  return firstText(...named(row, 'bill_date', 'fmd_due_date'), ...named(bank, 'bill_date', 'fmd_due_date'));
}

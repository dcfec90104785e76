/*
 * Gathers the closing figures of an order into one row: goods, charges, tax, payments, what is
 * owed, the address, remarks and pictures. `saleDetailTotals` reads the server's record and leaves
 * the choices to small helpers, such as which tax base applies and how a payment is named. The sum
 * of the goods is worked out and formatted here, while charges and payments keep the server's
 * texts. An optional part that doesn't apply has no key at all, so readers test for its presence.
 */
import { pictureUrl } from '#/config/productImageUrls';
import { firstText, recordOf, recordsOf, type ServerFields, serverNumber } from '#/data/serverValues';
import { sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { htmlToDisplayText } from '#/utils/htmlText';
import { isRecord } from '#/utils/isRecord';
import { formatNumberToEn } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import type { SaleDetailSettings } from './buildSaleDetailRows';

/** What an order comes to, what was paid of it, and where it goes. */
export interface SaleDetailTotals {
  type: 'total_row';
  key: 'total_row';
  /** Of the goods. */
  dml_discount_money: string;
  /**
   * The place in the list is part of the `id`, as in '7-0', so that charges with the same id or
   * none stay apart. The name is that of the current language, else the general one.
   */
  extra_charge: { id: string; name: string; money: string }[];
  /** Credit of an earlier return; absent without any. */
  offset?: { sale_order_no: string; money: string };
  /** Taken off the whole order. */
  dml_pr_money: string;
  /** Absent for an order without tax; `iva` is empty where there is no rate. */
  tax?: { base: string; iva: string; money: string };
  /** The tax that was collected by itself. */
  taxFund?: SaleDetailPayment;
  advance: SaleDetailPayment[];
  change?: SaleDetailPayment;
  /** Still owed; absent before any payment, and once change was given. */
  sale_order_funds?: string;
  addition: string[];
  edit_comments: string;
  create_time: string;
  add_real_name: string;
  /** The attached pictures. */
  pics: string[];
}

export interface SaleDetailPayment {
  /** The way of paying, with the check's number or the account. */
  name: string;
  /**
   * Empty unless the payment's `arrival_date` mark is '1'.
   */
  dueDate: string;
  money: string;
}

export function saleDetailTotals(order: ServerFields, settings: SaleDetailSettings): SaleDetailTotals {
  const { flags, baseUrl, picPath, language } = settings;
  const fund = recordOf(order.fund);
  const change = recordOf(fund.change);
  const taxFund = recordOf(fund.tax);
  // An empty list of payments counts as paid; a missing or null one doesn't, unless tax was paid.
  const isPaid = fund.advance != null || Boolean(taxFund.tax_paid_money);
  // Spreading `false` adds nothing, which is how a part that doesn't apply stays absent.
  return {
    type: 'total_row',
    key: 'total_row',
    dml_discount_money: formatNumberToEn(productMoney(order, flags.return), flags.length),
    extra_charge: recordsOf(recordOf(order.extra_charge).list).map((charge, at) => ({
      id: `${textOf(charge.id)}-${at}`,
      name: firstText(charge[`extra_charge_name_${language}`], charge.extra_charge_name),
      money: textOf(charge.dml_extra_charge_money),
    })),
    ...(serverNumber(order.offset_return_money) > 0 && {
      offset: {
        sale_order_no: textOf(order.offset_return_sale_order_no),
        money: textOf(order.dml_offset_return_money),
      },
    }),
    dml_pr_money: textOf(order.dml_pr_money),
    ...(serverNumber(order.dml_tax_money) !== 0 && {
      tax: {
        base: taxBase(order, flags.taxfunds),
        iva: serverNumber(order.dml_iva) > 0 ? textOf(order.iva) : '',
        money: textOf(order.dml_tax_money),
      },
    }),
    ...(textOf(taxFund.dml_tax_paid_money) !== '' && { taxFund: taxPayment(taxFund) }),
    advance: recordsOf(fund.advance).map(payment => {
      const center = recordOf(payment.bank_center);
      return paymentOf(payment, center.serial_number, center);
    }),
    ...(isRecord(fund.change) && {
      change: paymentOf(change, change.serial_number, recordOf(change.bank_center)),
    }),
    ...(isPaid && !(serverNumber(change.money) > 0) && { sale_order_funds: textOf(order.dml_need_paid) }),
    addition: addressLines(recordOf(order.addition)),
    edit_comments: htmlToDisplayText(textOf(order.edit_comments)),
    create_time: textOf(order.fmd_create_time),
    add_real_name: textOf(order.add_real_name),
    pics: recordsOf(order.pics).flatMap(picture => pictureUrl(picture, baseUrl, picPath) ?? []),
  };
}

/**
 * Returned money is a negative sum and is therefore added: 12405 and -20 give 12385.
 */
function productMoney(order: ServerFields, withReturns: boolean): number {
  const sold = serverNumber(recordOf(order.detail_total).discount_money);
  const returned = serverNumber(recordOf(order.return_detail_total).discount_money);
  return withReturns ? sumOrderAmounts([sold, returned]) : sold;
}

/**
 * The first rule that fits wins. Tax collected by itself is based on the real money; else arrears,
 * if there are any, are the base; else it is the real money again, or '0' where no tax was
 * charged.
 */
function taxBase(order: ServerFields, isCollected: boolean): string {
  if (isCollected) return textOf(order.dml_real_money);
  if (serverNumber(order.tax_arrears_money) !== 0) return textOf(order.dml_tax_arrears_money);
  return serverNumber(order.tax_money) !== 0 ? textOf(order.dml_real_money) : '0';
}

/**
 * `isNumbered` is passed by itself because its mark sits in the bank record for an advance, but on
 * the payment itself for change.
 */
function paymentOf(payment: ServerFields, isNumbered: unknown, center: ServerFields): SaleDetailPayment {
  return {
    name: paymentName(payment.paid_type_name, [
      [isNumbered, center.bill_no],
      [center.multiple_accounts, center.account_name],
    ]),
    dueDate: textOf(center.arrival_date) === '1' ? textOf(center.fmd_due_date) : '',
    money: textOf(payment.dml_money),
  };
}

/**
 * Like `paymentOf`, but the tax record carries the check and the account itself, under names of
 * its own.
 */
function taxPayment(tax: ServerFields): SaleDetailPayment {
  return {
    name: paymentName(tax.paid_type_name, [
      [tax.serial_number, tax.tax_bill_bill_no],
      [tax.multiple_accounts, tax.tax_transfer_account_name],
    ]),
    dueDate: textOf(tax.arrival_date) === '1' ? textOf(tax.fmd_tax_bill_bill_date) : '',
    money: textOf(tax.dml_tax_paid_money),
  };
}

/** With the first detail that its way of paying has. */
function paymentName(type: unknown, details: [isKept: unknown, detail: unknown][]): string {
  // The check comes before the account, so a payment marked for both shows its number: 'Paid' with
  // 77 becomes 'Paid-77'.
  const kept = details.find(([isKept]) => textOf(isKept) === '1');
  return kept ? `${textOf(type)}-${textOf(kept[1])}` : textOf(type);
}

function addressLines(address: ServerFields): string[] {
  const lines = [
    ['contact'],
    ['street1', 'street2'],
    ['post_code', 'provinces', 'city', 'country_name'],
    ['email'],
    ['mobile', 'phone'],
    ['default_courier', 'client_number'],
  ];
  // Parts are trimmed before the empty ones go, so a lone space leaves neither a gap nor an empty
  // line.
  return lines
    .map(names => names.map(name => textOf(address[name]).trim()).filter(text => text !== ''))
    .filter(parts => parts.length > 0)
    .map(parts => parts.join('  '));
}

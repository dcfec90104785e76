/*
 * Turns a stored order into the flat record that the sales screens read: ids get their names from
 * the database, lines get their storage and pictures, and sums come as text. Control runs one way.
 * saleOrderAnswer answers the lines first, amountsOf adds them up with charges, tax and payments,
 * and fundOf then splits what amountsOf found to be received. This code only reads, so an order
 * that was put together for the moment and never stored can be answered as well.
 */
import Decimal from 'decimal.js';
import { attachmentsOf } from './attachmentActions';
import type { ServerState } from './businessServer';
import type { StoredOrder } from './orderStore';
import { formattedMoney } from './records';
import type { Fields } from './requestBody';
import { rowsOf } from './saleOrderStock';

/** To be edited, an order has its totals over all goods; else returned ones are counted apart. */
type Purpose = 'edit' | 'view' | 'copy';

/** An order with all names and sums that the app shows of it. */
export function saleOrderAnswer(server: ServerState, order: StoredOrder, purpose: Purpose): Fields {
  const { document } = order;
  // An id that matches nothing gives an empty record, so names read from it are undefined instead
  // of stopping the whole answer. The table name goes into the SQL as it stands, so it must stay a
  // name written in the code, as in the calls below, while the id is bound.
  const find = (table: string, id: unknown) =>
    server.rows(`SELECT * FROM ${table} WHERE id = :id`, { id: String(id ?? '') })[0] ?? {};
  const client = find('company', document.client_id);
  const currency = find('currency', document.currency_id);
  // The lines come before the sums because totalsOf and amountsOf add up the discount_money that
  // lineAnswer works out.
  const lines = rowsOf(document.detail).map(line => lineAnswer(server, line));
  // The sign of the quantity tells sold goods from returned ones: '-2' goes to return_detail,
  // while '0' stays in detail.
  const sold = lines.filter(line => Number(line.quantity) >= 0);
  const returned = lines.filter(line => Number(line.quantity) < 0);
  // These sums take sold and returned lines together whatever the purpose: goods for 100 and
  // returned ones for -20 leave 80.
  const sums = amountsOf(document, lines);
  const addition = (document.addition ?? {}) as Fields;
  // A copy is totalled like a view, since only 'edit' is asked for. return_detail_total is left
  // out altogether when nothing was returned.
  return {
    sale_order_id: order.id,
    sale_order_no: order.order_no,
    lock_version: order.lock_version,
    client_id: document.client_id,
    client_name: client.comp_name,
    client_type: client.detail_type,
    client_type_name: find('client_type', client.detail_type).client_type_name,
    client_currency_id: client.currency_id,
    client_discount: client.discount,
    client_default_iva: client.iva,
    currency_id: document.currency_id,
    currency_no: currency.currency_no,
    currency_symbol: currency.currency_symbol,
    basic_id: document.basic_id,
    basic_name: find('basic', document.basic_id).basic_name,
    logistics_id: document.logistics_id,
    logistics_name: find('company', document.logistics_id).comp_name,
    employee_id: document.employee_id,
    employee_name: find('employee', document.employee_id).employee_name,
    fmd_order_date: document.order_date,
    fmd_expect_shipping_date: document.expect_shipping_date,
    product_quality_id: document.product_quality_id,
    product_quality_name: orderTypeName(document.product_quality_id),
    fmd_create_time: document.order_date,
    add_real_name: 'Anna Conti',
    edit_comments: document.comments,
    return_sale_order_id: document.return_sale_order_id,
    relation_id: document.relation_id,
    relation_no: document.relation_no,
    order_type: document.order_type,
    file_tocken: document.tocken,
    invoice_id: '0',
    epc: document.epc ?? [],
    addition: { ...addition, country_name: find('district', addition.country_id).district_name_en },
    pics: attachmentsOf(server, '3', order.id),
    detail: sold,
    return_detail: returned,
    detail_total: totalsOf(purpose === 'edit' ? lines : sold),
    ...(returned.length > 0 && { return_detail_total: totalsOf(returned) }),
    extra_charge: { list: rowsOf(document.extra_charge).map(extraChargeAnswer) },
    ...offsetOf(document),
    ...sums,
    fund: fundOf(server, document, sums),
  };
}

/**
 * An order stores the place in this list, counted from 1, so a new type belongs at the end: one
 * put in front would rename the types of stored orders.
 */
const orderTypes = ['Wholesale', 'Market', 'Online'];

export const saleOrderTypes = orderTypes.map((product_quality_name, at) => ({
  id: String(at + 1),
  product_quality_name,
}));

/**
 * '1' gives 'Wholesale'. An absent or unknown id falls outside the list and gives undefined.
 */
function orderTypeName(id: unknown): string | undefined {
  return orderTypes[Number(id) - 1];
}

/**
 * The left joins keep the row when warehouse, colour or size is unknown, with null for their
 * names; an unknown product gives no row, and the line goes out without names. sale_storage is
 * what the line's warehouse holds in the same colour, size and capability. It is null when storage
 * has no such row, which answerOrder reads as nothing in stock.
 */
function lineAnswer(server: ServerState, line: Fields): Fields {
  const [names] = server.rows(
    `SELECT p.product_no, p.product_name, w.w_no, w.w_name, c.color_name, z.size_name, z.sort,
       (SELECT SUM(s.quantity) FROM storage s WHERE s.product_id = p.id AND s.warehouse_id = w.id
          AND s.color_id = c.id AND s.size_id = z.id AND s.capability = :capability) AS sale_storage
     FROM product p LEFT JOIN warehouse w ON w.id = :warehouse_id LEFT JOIN color c ON c.id = :color_id
     LEFT JOIN size z ON z.id = :size_id WHERE p.id = :product_id`,
    Object.fromEntries(
      ['product_id', 'warehouse_id', 'color_id', 'size_id', 'capability'].map(column => [
        column,
        String(line[column] ?? ''),
      ]),
    ),
  );
  // devanning_detail and is_devanning are picked out so that rest doesn't send them back. Since
  // names is spread after rest, the database's present names win over those posted with the line.
  const { price, quantity, discount, devanning_detail, is_devanning, ...rest } = line;
  // Quantity times capability times price: 3 of capability 12 at 2.50 make 90, of which a discount
  // of 0.9 leaves 81. An empty or zero capability counts as 1. Nothing is rounded yet, as
  // discount_money is summed later.
  const full = new Decimal(Number(quantity)).times(Number(line.capability) || 1).times(Number(price));
  const pics = server.rows(
    'SELECT target_id, relation_type, file_url FROM gallery WHERE relation_type = 1 AND relation_id = :id ORDER BY id',
    { id: String(line.product_id ?? '') },
  );
  // The stored discount is the share still to be paid, the answer wants the part taken off: 0.9
  // becomes '10'. Plain numbers would give 9.999999999999998 here.
  const percentOff = new Decimal(1).minus(Number(discount)).times(100).toString();
  return {
    ...rest,
    ...names,
    pics,
    fdml_capability: String(line.capability ?? '1'),
    price,
    dml_price: Number(price).toFixed(2),
    fdml_price: formattedMoney(Number(price)),
    quantity,
    fdml_quantity: Number(quantity).toLocaleString('en-US'),
    discount,
    dml_discount: percentOff,
    fdml_discount: percentOff,
    dml_money: moneyText(full),
    discount_money: full.times(Number(discount)).toString(),
    dml_discount_money: moneyText(full.times(Number(discount))),
  };
}

/**
 * Products are counted once however many lines they have. dml_quantity adds the quantities as they
 * are, fdml_sum_quantity multiplies by capability first: one line of 3 with capability 12 gives
 * '3' and '36'.
 */
function totalsOf(lines: readonly Fields[]): Fields {
  const quantity = (pieces: boolean) =>
    sum(lines.map(line => Number(line.quantity) * (pieces ? Number(line.capability) || 1 : 1))).toString();
  // Rounding comes after adding: three lines of 0.335 make 1.005 and so '1.01', where rounded
  // lines would make 1.02.
  const money = moneyText(sum(lines.map(line => line.discount_money)));
  return {
    total_product: String(new Set(lines.map(line => line.product_id)).size),
    dml_quantity: quantity(false),
    fdml_quantity: quantity(false),
    fdml_sum_quantity: quantity(true),
    discount_money: money,
    edml_discount_money: money,
  };
}

/**
 * For goods of 100, fees of 15 and pr_money of 5, net is 110. Tax of 24.20 makes 134.20 payable.
 * Payments of 100 and 50, less 40 of change, plus 24.20 of tax paid come to 134.20, so '0.00' is
 * still needed. Overpaying makes that sum negative.
 */
function amountsOf(document: Fields, lines: readonly Fields[]) {
  const products = sum(lines.map(line => line.discount_money));
  const fees = sum(rowsOf(document.extra_charge).map(charge => charge.extra_charge_money));
  const net = products.plus(fees).minus(Number(document.pr_money ?? 0));
  const tax = sum([document.tax_money]);
  const paid = sum([
    ...rowsOf(document.pay).map(({ money }) => money),
    -Number(document.change_money ?? 0),
    document.tax_paid_money,
  ]);
  // Rounded before paid is taken off, so that the open amount starts from the very total that is
  // shown.
  const payable = new Decimal(moneyText(net.plus(tax)));
  return {
    edml_pr_money: moneyText(sum([document.pr_money])),
    dml_pr_money: moneyText(sum([document.pr_money])),
    edml_extra_excharge: moneyText(fees),
    real_money: document.tax_arrears_money ?? moneyText(net),
    dml_real_money: moneyText(net),
    edml_tax_money: moneyText(tax),
    dml_tax_money: moneyText(tax),
    tax_money: moneyText(tax),
    dml_tax_arrears_money: document.tax_arrears_money ?? '0',
    tax_arrears_money: document.tax_arrears_money ?? '0',
    iva: document.iva ?? '',
    dml_iva: document.iva ?? '',
    edml_total_money: moneyText(payable),
    dml_total_money: moneyText(payable),
    edml_need_paid: moneyText(payable.minus(paid)),
    dml_need_paid: moneyText(payable.minus(paid)),
    edml_have_receive: moneyText(paid),
  };
}

/**
 * Needs the result of amountsOf, whose edml_have_receive includes the tax paid. The change and the
 * tax are stored as loose fields of the document and are given the shape of a payment first, so
 * that paymentAnswer can serve all three kinds.
 */
function fundOf(server: ServerState, document: Fields, sums: ReturnType<typeof amountsOf>): Fields {
  const change = {
    paid_type: document.change_paid_type,
    money: document.change_money,
    bank_id: document.change_transfer_bank_id,
    bill_no: document.change_bill_bill_no,
    bill_date: document.change_bill_bill_date,
  };
  const tax = {
    paid_type: document.tax_type,
    bank_id: document.tax_transfer_bank_id,
    bill_no: document.tax_bill_bill_no,
    bill_date: document.tax_bill_bill_date,
  };
  // The tax block sends the account's name as tax_transfer_account_name, so it is taken out of the
  // fields that are spread there.
  const { account_name, ...taxPayment } = paymentAnswer(server, tax);
  // The tax paid is taken off again, which leaves the payments less the change: 134.20 less 24.20
  // is 110.00 in advance_have_paid.
  const paid = moneyText(sum([sums.edml_have_receive, -Number(document.tax_paid_money ?? 0)]));
  return {
    advance: rowsOf(document.pay).map((payment, at) => ({
      ...paymentAnswer(server, payment),
      detail_id: String(at + 1),
    })),
    advance_have_paid: { money: paid, dml_money: paid },
    edml_have_receive: sums.edml_have_receive,
    ...(Number(document.change_money) > 0 && { change: paymentAnswer(server, change) }),
    ...(Number(document.tax_money) !== 0 && {
      tax: {
        ...taxPayment,
        tax_type: document.tax_type,
        tax_paid_money: document.tax_paid_money,
        dml_tax_paid_money: document.tax_paid_money,
        edml_tax_paid_money: document.tax_paid_money,
        edml_tax_owed_money: document.tax_owed_money,
        tax_transfer_bank_id: document.tax_transfer_bank_id,
        tax_transfer_account_name: account_name,
        tax_bill_bill_no: document.tax_bill_bill_no,
        fmd_tax_bill_bill_date: document.tax_bill_bill_date,
      },
    }),
  };
}

function paymentAnswer(server: ServerState, payment: Fields): Fields {
  const [type] = server.rows('SELECT * FROM paid_type WHERE id = :id', {
    id: String(payment.paid_type ?? ''),
  });
  const [bank] = server.rows('SELECT account_name FROM bank WHERE id = :id', {
    id: String(payment.bank_id ?? ''),
  });
  // The type's own id and to_hide must not pass for fields of the payment. Of the others, the
  // payment's values win over the type's, and the bank's account_name wins over both; without a
  // bank, nothing is added.
  const { id, to_hide, ...rules } = type ?? {};
  const answer = { ...rules, ...payment, ...bank, edml_money: payment.money, dml_money: payment.money };
  // The same fields are sent twice, flat and under bank_center, where the bill's date is also
  // called fmd_due_date.
  return { ...answer, bank_center: { ...answer, fmd_due_date: payment.bill_date } };
}

/** Older pages of the app choose the name by the user's language. */
function extraChargeAnswer(charge: Fields): Fields {
  // There is one stored name, which goes out under both languages' keys.
  const { extra_charge_name, extra_charge_money } = charge;
  return {
    ...charge,
    ...Object.fromEntries(['cn', 'en'].map(language => [`extra_charge_name_${language}`, extra_charge_name])),
    dml_extra_charge_money: moneyText(sum([extra_charge_money])),
  };
}

/** What the customer had to their credit from an earlier return. */
function offsetOf({ offset_return_sale_order_no, offset_return_money }: Fields): Fields {
  return {
    offset_return_sale_order_no,
    offset_return_money,
    dml_offset_return_money: moneyText(sum([offset_return_money])),
  };
}

/**
 * Null, undefined and empty text count as 0, but a text that is no number turns the whole sum into
 * NaN. Decimal keeps 0.1 + 0.2 at 0.3.
 */
function sum(values: readonly unknown[]): Decimal {
  return values.reduce<Decimal>((total, value) => total.plus(Number(value ?? 0)), new Decimal(0));
}

/**
 * Halves are rounded away from zero, so 2.345 gives '2.35' and -2.345 gives '-2.35'.
 */
function moneyText(amount: Decimal): string {
  return amount.toFixed(2, Decimal.ROUND_HALF_UP);
}

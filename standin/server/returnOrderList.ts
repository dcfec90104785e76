/*
 * Builds the list of return orders and works out their money. Orders are filtered, sorted and cut
 * to a page, while the sums by day and currency are taken from all matching orders, also those on
 * other pages. All amounts go through one function that reduces an order to pieces, products, tax
 * and refunds in decimals, so rows and totals rest on the same figures.
 */
import Decimal from 'decimal.js';
import type { ActionCall, Answer, ServerState } from './businessServer';
import type { StoredOrder } from './orderStore';
import { pageOf } from './records';
import type { Fields } from './requestBody';
import { rowsOf } from './saleOrderStock';

/** The newest day first, with the sums of each day and of all that match. */
export function returnOrderListAnswer(call: ActionCall, orders: readonly StoredOrder[]): Answer {
  const { body, server } = call;
  // The filter returns a new array, so sorting does not reorder the stored orders.
  const matching = orders
    .filter(order => matches(order, body, server))
    .sort((a, b) => dayOf(b).localeCompare(dayOf(a)) || Number(b.id) - Number(a.id));
  const page = pageOf(call, matching, order => listRow(order, server));
  // Only days on this page get a sum, though each sum covers the whole day.
  const shownDays = new Set(page.list.list.map(row => (row as Fields).fmd_return_order_date_format));
  const ofDay = (day: unknown) => matching.filter(order => dayOf(order) === day);
  return {
    ...page,
    date_detail: Object.fromEntries([...shownDays].map(day => [day, currencySums(ofDay(day), server)])),
    all_total: {
      dml_sum_quantity: sum(matching.map(order => sumsOf(order).quantity)).toString(),
      currency_id_sum: Object.fromEntries(currencySums(matching, server).map(row => [row.currency_id, row])),
    },
  };
}

function matches({ id, order_no, document }: StoredOrder, body: Fields, server: ServerState): boolean {
  const { like = {}, query = {}, date = {}, sale_order_id, show_tax_no } = body as Record<string, Fields>;
  const day = dayOf({ document });
  const lines = rowsOf(document.detail);
  // The customer is queried just when a tax number is searched for, which spares a query per order
  // otherwise.
  const [client] = show_tax_no
    ? server.rows('SELECT tax_no FROM company WHERE id = :id', { id: String(document.client_id) })
    : [];
  // A filter that is not set counts as met. Days are compared as text, year first, and both limits
  // are included.
  return [
    !query.id || id === query.id,
    order_no.includes(String(like.return_sale_order_no ?? '')),
    !show_tax_no || String(client?.tax_no ?? '').includes(String(show_tax_no)),
    !sale_order_id || rowsOf(document.sale_order_ids).map(String).includes(String(sale_order_id)),
    !query.is_use || lines.some(line => line.is_use === query.is_use),
    !query.product_id || lines.some(line => line.product_id === query.product_id),
    !query['a.client_id'] || document.client_id === query['a.client_id'],
    !query['a.employee_id'] || document.employee_id === query['a.employee_id'],
    !date.from_return_order_date || day >= String(date.from_return_order_date),
    !date.to_return_order_date || day <= String(date.to_return_order_date),
  ].every(Boolean);
}

function listRow(order: StoredOrder, server: ServerState): Fields {
  const { id, order_no, document } = order;
  const { quantity, products, tax, refunded } = sumsOf(order);
  const [client] = server.rows('SELECT comp_name FROM company WHERE id = :id', {
    id: String(document.client_id),
  });
  return {
    return_sale_order_id: id,
    return_sale_order_no: order_no,
    client_name: client?.comp_name,
    // For a web page, unlike that of the order itself.
    comments: String(document.comments ?? '').replaceAll('\n', '<br/>'),
    fmd_return_order_date_format: dayOf(order),
    dml_sum_quantity: quantity.toString(),
    dml_total_money: products.plus(tax).toFixed(2),
    dml_discount_money: products.toFixed(2),
    dml_tax_money: tax.toFixed(2),
    tax_money: tax.toFixed(2),
    dml_have_paid: refunded.toFixed(2),
    relation_sale_order: rowsOf(document.sale_order_ids).some(sale => String(sale) !== '') ? '1' : '0',
    sys_id: '88',
    currency_id: document.currency_id,
    currency_symbol: symbolOf(document.currency_id, server),
  };
}

/**
 * One row per currency, since amounts in different currencies cannot be added. The ids are made
 * text here but compared strictly with the document's, so an order counts only if its currency_id
 * is stored as text.
 */
function currencySums(orders: readonly StoredOrder[], server: ServerState): Fields[] {
  const ids = [...new Set(orders.map(({ document }) => String(document.currency_id)))];
  return ids.map(currency_id => {
    const sums = orders.filter(({ document }) => document.currency_id === currency_id).map(sumsOf);
    // Adds products that were already rounded per order, so the total agrees with the rows shown.
    const products = sum(sums.map(order => order.products));
    const tax = sum(sums.map(order => order.tax));
    return {
      currency_id,
      currency_symbol: symbolOf(currency_id, server),
      edml_sum_quantity: sum(sums.map(order => order.quantity)).toString(),
      edml_total_money: products.plus(tax).toFixed(2),
      dml_discount_money: products.toFixed(2),
      dml_tax_money: tax.toFixed(2),
      dml_have_paid: sum(sums.map(order => order.refunded)).toFixed(2),
    };
  });
}

export function sumsOf({ document }: Pick<StoredOrder, 'document'>) {
  const lines = rowsOf(document.detail).map(line => {
    // A capability that is missing or zero counts as 1. Quantity 3 with capability 12 makes 36
    // pieces; at price 2.50 and discount 0.9 that is 81.00, so the discount is the share still to
    // be paid. Quantity, price and discount must be numeric, or NaN spreads into the sums.
    const pieces = new Decimal(Number(line.quantity)).times(Number(line.capability) || 1);
    return { pieces, money: pieces.times(Number(line.price)).times(Number(line.discount)) };
  });
  // Rounded once, after adding: three lines of 0.335 give 1.005 and so 1.01, where rounding each
  // line would give 1.02.
  return {
    quantity: sum(lines.map(({ pieces }) => pieces)),
    products: sum(lines.map(({ money }) => money)).toDecimalPlaces(2, Decimal.ROUND_HALF_UP),
    tax: new Decimal(Number(document.tax_money ?? 0)),
    refunded: sum(rowsOf(document.pay).map(({ money }) => new Decimal(Number(money)))),
  };
}

/**
 * "2026-12-23 09:30:00" gives "2026-12-23", which sorts correctly as text.
 */
function dayOf({ document }: Pick<StoredOrder, 'document'>): string {
  return String(document.return_order_date).slice(0, 10);
}

function symbolOf(currencyId: unknown, server: ServerState): unknown {
  return server.rows('SELECT currency_symbol FROM currency WHERE id = :id', { id: String(currencyId) })[0]
    ?.currency_symbol;
}

function sum(values: readonly Decimal[]): Decimal {
  // The starting zero makes an empty list add up to 0 instead of throwing.
  return values.reduce((total, value) => total.plus(value), new Decimal(0));
}

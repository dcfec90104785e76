/*
 * Turns stored stock-ins into the records that the app shows: one in full detail, or a filtered
 * and sorted list of them. Both start from the ids in the stored document, look up the matching
 * names in the server's tables, and work out pieces and money afresh from the lines. Amounts stay
 * Decimal until they are written as text, so binary rounding doesn't creep into the sums. Nothing
 * here writes to the tables.
 */
import Decimal from 'decimal.js';
import type { ActionCall, Answer, ServerState } from './businessServer';
import type { StoredOrder } from './orderStore';
import { formattedMoney, pageOf } from './records';
import type { Fields } from './requestBody';
import { rowsOf } from './saleOrderStock';
import { namesOfGoods } from './supplierGoods';

/** A stock-in with all names and sums that the app shows of it. */
export function stockInAnswer(
  server: ServerState,
  { id, order_no, lock_version, document }: StoredOrder,
): Fields {
  const currency = find(server, 'currency', document.currency_id);
  const warehouse = find(server, 'warehouse', document.warehouse_id);
  // Each line is given the whole document too, because the fund state of its supplier is held
  // there and not on the line. The answer keys the lines by id, so ids must differ within a
  // stock-in or the later line replaces the earlier.
  const lines = rowsOf(document.detail).map(line => lineAnswer(server, line, document));
  return {
    id,
    instock_no: order_no,
    lock_version,
    sys_id: document.sys_id,
    sale_order_id: document.sale_order_id,
    instock_type: document.instock_type,
    relation_id: document.relation_id,
    load_container_id: document.load_container_id,
    container_no: document.container_no,
    warehouse_id: document.warehouse_id,
    warehouse_name: warehouse.w_name,
    real_arrive_date: document.real_arrive_date,
    logistics_id: document.logistics_id,
    logistics_name: find(server, 'company', document.logistics_id).comp_name,
    dml_delivery_fee:
      document.delivery_fee === undefined ? null : formattedMoney(Number(document.delivery_fee)),
    // Of the freight: the goods have their own, line by line.
    currency_id: document.currency_id,
    currency_no: currency.currency_no,
    comments: document.comments,
    edit_comments: document.comments,
    add_real_name: 'Anna Conti',
    fmd_create_time: `${document.real_arrive_date} 09:30:00`,
    flow_rate: flowRateAnswer((document.flow_rate ?? {}) as Fields),
    detail: Object.fromEntries(lines.map(line => [String(line.id), line])),
    detail_total: { currency_id_sum: currencySums(server, document) },
  };
}

/** The newest arrival first. */
export function stockInListAnswer(call: ActionCall, orders: readonly StoredOrder[]): Answer {
  const { body, server } = call;
  // The filter makes a new array, so sorting in place leaves the caller's list as it was. Days
  // written year first sort rightly as text; on the same day the higher id leads, compared as a
  // number so that 10 comes before 9.
  const matching = orders
    .filter(order => matches(server, order, body))
    .sort((a, b) => dayOf(b).localeCompare(dayOf(a)) || Number(b.id) - Number(a.id));
  return pageOf(call, matching, ({ id, order_no, document }) => ({
    id,
    sys_id: document.sys_id || '88',
    instock_no: order_no,
    container_no: document.container_no,
    real_arrive_date: document.real_arrive_date,
    fmd_real_arrive_date: document.real_arrive_date,
    dml_sum_quantity: formattedMoney(Number(sum(rowsOf(document.detail).map(piecesOf)))),
    currency_id_sum: currencySums(server, document),
  }));
}

/** What a unit of the first currency is worth in the second; of days to come nothing is known. */
export function exchangeRates(date: string): Fields {
  // Dates like 2026-12-23 can be compared as text. Today is the day in UTC and still counts as
  // known, and so does an empty text, which sorts before every date.
  const isKnown = date <= new Date().toISOString().slice(0, 10);
  // Only the day of the month counts, so a date gives the same rate each time: 2026-12-23 gives
  // 0.12 + 23 / 1000 = 0.143.
  const rate = (0.12 + Number(date.slice(-2)) / 1000).toFixed(3);
  return { '1': { from_currency_no: 'RMB', to_currency_no: 'EUR', new_rate: isKnown ? rate : '' } };
}

function flowRateAnswer(rates: Fields): Fields {
  // Only the two currency names are wanted from here, so the date doesn't matter. The stored rate
  // has to come after the spread to replace the computed one.
  const { '1': currencies } = exchangeRates('') as Record<string, Fields>;
  return Object.fromEntries(
    Object.entries(rates).map(([key, rate]) => [key, { ...currencies, new_rate: rate, rate }]),
  );
}

function lineAnswer(server: ServerState, line: Fields, document: Fields): Fields {
  // Taking price_list out keeps it from the answer, while the other three return both raw and
  // formatted. The discount is the share that is paid: 0.9 is shown as (1 - 0.9) × 100 = "10".
  const { price_list, price, quantity, discount, ...rest } = line;
  const supplier = find(server, 'company', line.factory_id);
  const { currency_no, currency_symbol } = find(server, 'currency', line.currency_id);
  // Keyed by supplier, so all lines of one supplier share the same state; a document without the
  // record gives "0" for each line.
  const locked = (document.fund_state ?? {}) as Fields;
  return {
    ...rest,
    ...namesOfGoods(server, line),
    factory_name: supplier.comp_name,
    currency_no,
    currency_symbol,
    quantity,
    fdml_quantity: Number(quantity).toLocaleString('en-US'),
    price,
    fdml_price: formattedMoney(Number(price)),
    discount,
    fdml_discount: new Decimal(1).minus(Number(discount)).times(100).toString(),
    dml_discount_money: moneyOf(line).toString(),
    fund_state: locked[String(line.factory_id)] ? '1' : '0',
  };
}

function matches(server: ServerState, { order_no, document }: StoredOrder, body: Fields): boolean {
  const { query = {}, date = {} } = body as Record<string, Fields | undefined>;
  const name = String(body.key_value ?? '').toLowerCase();
  // A request that names no kind gets "-2", which matches every kind.
  const kind = String(body.instock_type ?? '-2');
  const lines = rowsOf(document.detail);
  const day = String(document.real_arrive_date);
  // An empty filter lets the order through. Each filter looks for a line of its own, so a supplier
  // on one line and a product on another still match together.
  const isOf = (name: string) =>
    !query[name] || lines.some(line => String(line[name]) === String(query[name]));
  // A function, because it runs a query per line: it is called last, when the cheaper tests have
  // passed and there is a text to look for.
  const names = () => lines.map(line => Object.values(namesOfGoods(server, line)).join(' ')).join(' ');
  return (
    order_no.includes(String(query.instock_no ?? '')) &&
    String(document.container_no ?? '').includes(String(query.container_no ?? '')) &&
    isOf('factory_id') &&
    isOf('product_id') &&
    isOf('warehouse_id') &&
    (kind === '-2' || kind === kindOf(document)) &&
    (!date.from_real_arrive_date || day >= isoDay(date.from_real_arrive_date)) &&
    (!date.to_real_arrive_date || day <= isoDay(date.to_real_arrive_date)) &&
    (name === '' || names().toLowerCase().includes(name))
  );
}

/** "1" typed, "2" by container, "3" from a production order. */
function kindOf({ load_container_id, relation_id }: Fields): string {
  // A container wins where both ids are set. A missing id becomes NaN, which is not above 0, and
  // so falls through to the next case.
  return Number(load_container_id) > 0 ? '2' : Number(relation_id) > 0 ? '3' : '1';
}

/** Some users write "23/12/26". */
export function isoDay(date: unknown): string {
  // "23/12/26" becomes "2026-12-23", as a two-digit year is filled up to "2026" and a four-digit
  // one is kept. Text without slashes lands whole in the first part and is cut to its ten date
  // characters, which drops a time.
  const [day = '', month = '', year = ''] = String(date ?? '').split('/');
  return year === '' ? day.slice(0, 10) : `${year.padStart(4, '20')}-${month}-${day}`;
}

function currencySums(server: ServerState, { detail }: Fields): Fields {
  const lines = rowsOf(detail);
  // Amounts of different currencies can't be added, so each currency that occurs gets its own sum;
  // a stock-in without lines gives an empty record.
  const ids = [...new Set(lines.map(line => String(line.currency_id)))];
  return Object.fromEntries(
    ids.map(currency_id => {
      // Rounding happens once, after the exact sum. Rounding each line first could shift the total
      // by some cents.
      const money = sum(lines.filter(line => String(line.currency_id) === currency_id).map(moneyOf)).toFixed(
        2,
      );
      const { currency_no, currency_symbol } = find(server, 'currency', currency_id);
      return [
        currency_id,
        { currency_id, currency_no, currency_symbol, dml_money: money, dml_discount_money: money },
      ];
    }),
  );
}

/**
 * Quantity counts packs and capability the pieces in one: 3 packs of 12 are 36 pieces.
 */
function piecesOf({ quantity, capability }: Fields): Decimal {
  return new Decimal(Number(quantity)).times(Number(capability));
}

/**
 * The price is per piece and the discount a factor: 36 pieces at 2.50 with 0.9 come to 81.
 */
function moneyOf(line: Fields): Decimal {
  return piecesOf(line).times(Number(line.price)).times(Number(line.discount));
}

function sum(values: readonly Decimal[]): Decimal {
  return values.reduce((total, value) => total.plus(value), new Decimal(0));
}

function dayOf({ document }: StoredOrder): string {
  return String(document.real_arrive_date);
}

/**
 * The table name goes into the SQL text itself, so it must be a fixed name from the code and not
 * come from a request; only the id is bound. No match gives an empty record, so callers can read
 * fields of it and get undefined.
 */
function find(server: ServerState, table: string, id: unknown): Fields {
  return server.rows(`SELECT * FROM ${table} WHERE id = :id`, { id: String(id ?? '') })[0] ?? {};
}

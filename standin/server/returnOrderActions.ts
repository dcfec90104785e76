/*
 * Serves orders for returned goods: saving through a shared order store, showing one, listing
 * them, and offering the sales to which a return can be linked. The store calls back here to check
 * an order, to move stock and number lines on a change, and to create samples. Both the check and
 * the answers take a customer's sales from one function, which joins saved sales with invented
 * earlier ones, so a link that passed the check can be found again when the order is shown.
 */
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { createOrderStore, type StoredOrder } from './orderStore';
import { findRecord, pageOf, refusal } from './records';
import { returnOrderListAnswer, sumsOf } from './returnOrderList';
import { saleOrderAnswer } from './saleOrderAnswer';
import { moveStock, rowsOf } from './saleOrderStock';
import { saleOrderStore, someLinesOf } from './salesOrderActions';

/** Goods that came back, each order with the sales that they were part of. */
export const returnOrderStore = createOrderStore({
  controller: '/ReturnSaleOrder',
  idName: 'return_sale_order_id',
  numberName: 'return_sale_order_no',
  numberPrefix: 'TH',
  // Gives the text of the first objection, or undefined when the order may be saved. An empty sale
  // id passes as no link; any other must be among the sales offered for this customer.
  check({ client_id, detail, sale_order_ids }, server) {
    const [client] = server.rows('SELECT id FROM company WHERE comp_type = 1 AND id = :id', {
      id: String(client_id),
    });
    if (!client) return 'There is no such customer.';
    if (rowsOf(detail).length === 0) return 'The order has no products.';
    const offered = relatedSales(server, String(client_id)).map(({ id }) => id);
    const isStrange = (id: unknown) => id !== '' && !offered.includes(String(id));
    return rowsOf(sale_order_ids).some(isStrange) ? 'The sales are another customer’s.' : undefined;
  },
  // The former state is moved with the opposite sign of the new one, so a change takes back the
  // old lines before the new ones count.
  onChange(server, document, former) {
    moveStock(server, former, 1);
    moveStock(server, document, -1);
    for (const line of rowsOf(document?.detail)) {
      // Goes up for a line that already has an id too, so the numbers may have gaps but do not
      // repeat.
      lastLineId += 1;
      line.id ??= String(lastLineId);
    }
  },
  createSamples,
});

/**
 * Starts far above the ids of sample lines, which reach 12002 at most. It belongs to the module,
 * so all servers draw from the same count.
 */
let lastLineId = 900_000;

/**
 * The store's actions are spread first, so that the entries below replace any of the same path.
 */
export const returnOrderActions: Record<string, Action> = {
  ...returnOrderStore.actions,
  '/ReturnSaleOrder/edit': answerOrder,
  '/ReturnSaleOrder/view': answerOrder,
  '/ReturnSaleOrder/index': call => returnOrderListAnswer(call, returnOrderStore.ordersOf(call.server)),

  '/Ajax/getReturnRelationSaleOrderList'(call) {
    const { client_id, currency_id, sale_order_no = '' } = call.body;
    const sales = relatedSales(call.server, String(client_id)).filter(
      sale => sale.currency_id === currency_id && sale.sale_order_no.includes(String(sale_order_no)),
    );
    return pageOf(call, sales, ({ id, sale_order_no }) => ({ id, sale_order_no }));
  },
  '/AutoComplete/returnSaleOrderNo': ({ body, server }) => ({
    data: optionsFor(
      body.term,
      returnOrderStore.ordersOf(server).map(({ id, order_no }) => ({ id, value: order_no })),
    ),
  }),
  '/AutoComplete/saleOrderNo': ({ body, server }) => ({
    data: optionsFor(
      body.term,
      [...Array(20).keys()]
        .flatMap(client => relatedSales(server, String(client + 1)))
        .map(({ id, sale_order_no }) => ({ id, value: sale_order_no })),
    ),
  }),
};

function optionsFor(term: unknown, options: readonly { id: string; value: string }[]) {
  return options.filter(({ value }) => value.includes(String(term))).slice(0, 20);
}

function answerOrder({ query, server }: ActionCall): Answer {
  const order = findRecord(returnOrderStore.ordersOf(server), query.id);
  if (!order) return refusal('It was deleted meanwhile.');
  const { document, order_no, id } = order;
  // The sale's answer is reused: a copy of the document gets the return date as its order date,
  // and the sale's names are taken out of the result in favour of those of a return. The stored
  // order is not touched.
  const { sale_order_id, sale_order_no, return_sale_order_id, ...shared } = saleOrderAnswer(
    server,
    { ...order, document: { ...document, order_date: document.return_order_date, pr_money: '0' } },
    'edit',
  );
  const linked = rowsOf(document.sale_order_ids).map(String);
  // Looked up among the customer's sales, so an empty or unknown id simply yields nothing.
  const sale_order = relatedSales(server, String(document.client_id)).filter(sale =>
    linked.includes(sale.id),
  );
  const rs = {
    ...shared,
    return_sale_order_id: id,
    return_sale_order_no: order_no,
    fmd_return_order_date: document.return_order_date,
    edml_real_money: shared.dml_real_money,
    sale_order,
    product_comments: document.product_comments ?? {},
  };
  return { rs };
}

interface RelatedSale {
  id: string;
  sale_order_no: string;
  currency_id: unknown;
}

/** What the app saved, before it what the customer had bought earlier: more than fits on one page. */
function relatedSales(server: ServerState, clientId: string): RelatedSale[] {
  const saved = saleOrderStore
    .ordersOf(server)
    .filter(({ document }) => String(document.client_id) === clientId)
    .map(({ id, order_no, document }) => ({
      id,
      sale_order_no: order_no,
      currency_id: document.currency_id,
    }));
  // The ids are derived from the customer and thus the same on each call: customer 3 has 103000 to
  // 103059. The step of 1000 between customers keeps them apart as long as EARLIER_SALES stays
  // below it.
  const earlier = Array.from({ length: EARLIER_SALES }, (_, at) => {
    const id = String(Number(clientId) * 1000 + 100_000 + at);
    return { id, sale_order_no: `XS${id}`, currency_id: '2' };
  });
  return [...saved.toReversed(), ...earlier];
}

const EARLIER_SALES = 60;
const DAY = 86_400_000;

/** Some on each day up to now, with and without refunds, tax, remarks and links to sales. */
function createSamples(server: ServerState): StoredOrder[] {
  const [company] = server.rows('SELECT COUNT(*) AS customers FROM company WHERE comp_type = 1');
  // A database with more than 1000 customers gets the long list; a count that is missing becomes
  // NaN and gives the short one.
  const count = Number(company?.customers) > 1000 ? 1200 : 45;
  const goods = Array.from({ length: 40 }, (_, at) => someLinesOf(server, at + 1));
  return Array.from({ length: count }, (_, at) => {
    // Counts down, so the first sample has the highest number and the newest day.
    const number = count - at;
    const client = 1 + (number % 25);
    // Eight orders share a day: positions 0 to 7 fall on today, 8 to 15 on yesterday.
    const date = new Date(Date.now() - Math.floor(at / 8) * DAY).toISOString().slice(0, 10);
    const lines = goods[number % 40]?.slice(0, 1 + (number % 3)) ?? [];
    // Each line is copied, because several orders take their lines from the same goods.
    const detail = lines.map((line, place) => ({
      ...line,
      id: String(number * 10 + place),
      is_use: number % 4 === 0 ? '2' : '1',
    }));
    const { products } = sumsOf({ document: { detail } });
    const tax = {
      iva: '22',
      tax_money: products.times(0.22).toFixed(2),
      tax_arrears_money: products.toFixed(2),
    };
    // The remainders mix the cases. Number 45 is for customer 21, has a remark and a link to sale
    // 121000, but no refund or tax. The linked id has to follow the formula in relatedSales, whose
    // first earlier sale it is.
    const document = {
      client_id: String(client),
      basic_id: '1',
      currency_id: number % 7 === 0 ? '1' : '2',
      employee_id: String(1 + (number % 3)),
      return_order_date: `${date} 09:30:00`,
      comments: number % 5 === 0 ? 'Wrong size\nBox 3' : '',
      sale_order_ids: number % 3 === 0 ? [String(client * 1000 + 100_000)] : [],
      detail,
      pay: number % 2 === 0 ? [{ paid_type: '1', money: '10' }] : [],
      ...(number % 6 === 0 && tax),
    };
    return {
      id: String(number),
      lock_version: '1',
      order_no: `TH${String(number).padStart(6, '0')}`,
      document,
    };
  });
}

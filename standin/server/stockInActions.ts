/*
 * Takes in goods from the stock-in screens. save turns the posted body into one form of document
 * and hands it to the store, whose check refuses bad lines and whose onChange settles the goods,
 * keeps their prices and moves the stock. The order matters: check relies on the numbers and tag
 * list that stockInDocument prepared, and moveStock on the ids that settleGoods put on the lines.
 * Lists, completions and single answers read the same store.
 */
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { purchasePriceOf } from './cartActions';
import { createOrderStore, type StoredOrder } from './orderStore';
import { asTexts, findRecord, refusal } from './records';
import type { Fields } from './requestBody';
import { moveStock, rowsOf } from './saleOrderStock';
import { keepPrices, namedBySupplier, refusalOfSecond } from './scannedStockIn';
import { exchangeRates, isoDay, stockInAnswer, stockInListAnswer } from './stockInAnswer';
import { namesOfGoods, settleGoods } from './supplierGoods';

const CONTROLLER = '/Instock';

/** Goods that came in, whether they were typed, read by their tags or scanned with a supplier's sale. */
export const stockInStore = createOrderStore({
  controller: CONTROLLER,
  idName: 'instock_id',
  numberName: 'instock_no',
  numberPrefix: 'RK',
  check(document, server) {
    const lines = rowsOf(document.detail);
    const isMissing = (table: string, id: unknown) =>
      server.rows(`SELECT id FROM ${table} WHERE id = :id`, { id: String(id ?? '') }).length === 0;
    if (lines.length === 0) return 'The order has no products.';
    if (isMissing('warehouse', document.warehouse_id)) return 'There is no such warehouse.';
    for (const line of lines) {
      const { product_id, order_product_id, product_no, factory_id } = line;
      // A given product_id must exist. Without one, the supplier's id or a product number is
      // enough, as settleGoods deals with such lines later.
      if (product_id ? isMissing('product', product_id) : !order_product_id && !product_no) {
        return 'There is no such product.';
      }
      if (factory_id && isMissing('company', factory_id)) return 'There is no such supplier.';
      if (!(Number(line.quantity) > 0 && Number(line.capability) > 0)) return 'A line has no pieces.';
    }
    // Those of another order may be taken over.
    const epcs = rowsOf(document.epc).map(String);
    // A set drops repeated tags, so a smaller size means that one was listed twice.
    return new Set(epcs).size < epcs.length ? 'A tag is on two lines.' : undefined;
  },
  onChange(server, document, former) {
    for (const line of rowsOf(document?.detail)) {
      lastLineId += 1;
      line.id ??= String(lastLineId);
      // keepPrices and moveStock find the goods by the ids on the line, so these must be settled
      // before either runs.
      Object.assign(line, settleGoods(server, line));
      keepPrices(server, 'product', line);
    }
    // The directions are the reverse of a sale's: the former goods are taken out, the new ones put
    // in. An edit from 10 to 12 moves -10 and then +12. An insert runs only the second step in
    // effect, a deletion only the first.
    moveStock(server, former, 1);
    moveStock(server, document, -1);
  },
  createSamples,
});

/**
 * Far above the line ids of the samples, which stay below 500.
 */
let lastLineId = 500_000;

export const stockInActions: Record<string, Action> = {
  ...stockInStore.actions,
  '/Instock/insert': call =>
    refusalOfSecond(call, stockInStore.ordersOf(call.server)) ?? save('insert', call),
  '/Instock/update': call => save('update', call),
  '/Instock/edit': answerOrder,
  '/Instock/view': answerOrder,
  '/Instock/index': call => stockInListAnswer(call, stockInStore.ordersOf(call.server)),

  '/App/confirmCrossInstockByEpc'({ body, server }) {
    // The goods are settled line by line as in a real stock-in, but no order is stored and no
    // stock moved.
    const mapped_detail = rowsOf(body.detail).map(line => {
      const goods = settleGoods(server, line);
      return { ...goods, ...namesOfGoods(server, goods), epc_list: line.epc_list ?? [] };
    });
    return { data: { mapped_detail } };
  },

  '/Ajax/getFlowRate': ({ query }) => ({ rs: exchangeRates(String(query.object_date)) }),

  '/AutoComplete/instockNo': call => completions(call, ({ order_no }) => order_no),
  '/AutoComplete/instockContainerNo': call =>
    completions(call, ({ document }) => String(document.container_no ?? '')),
};

function save(operation: 'insert' | 'update', call: ActionCall): Answer {
  const { body, server } = call;
  const former = findRecord(stockInStore.ordersOf(server), body.id);
  // Only an update looks at the former document; an insert starts without one even if the body has
  // an id.
  const document = stockInDocument(body, operation === 'update' ? former?.document : undefined);
  const answer = stockInStore.actions[`${CONTROLLER}/${operation}`]?.({ ...call, body: document }) as Answer;
  // Older screens look for the number beside the status.
  return { ...answer, ...(answer.rs as Fields | undefined) };
}

/** The same record whichever screen sent it: numbers may come as texts, dates as the user writes them. */
function stockInDocument(body: Fields, former: Fields = {}): Fields {
  // A company with one warehouse names none.
  const warehouse_id = body.warehouse_id || '1';
  // The values above the spread are defaults that the line may override; those below it always
  // replace the line's own. So every line ends up in the order's warehouse.
  const detail = rowsOf(body.detail).map(line => ({
    factory_id: body.factory_id,
    discount: '1',
    capability: '1',
    dozen: '1',
    mantissa: '1',
    ...namedBySupplier(line),
    quantity: plain(line.quantity),
    price: plain(line.price),
    warehouse_id,
  }));
  // These three are taken from the former document even if the body has them, and are undefined in
  // a new order.
  const { instock_type, relation_id, load_container_id } = former;
  return {
    ...body,
    warehouse_id,
    // No screen sends where an order came from.
    instock_type,
    relation_id,
    load_container_id,
    real_arrive_date: isoDay(body.real_arrive_date),
    detail,
    epc: detail.flatMap(line => rowsOf((line as Fields).epc_list)),
  };
}

function plain(number: unknown): string {
  // Commas are taken for thousands separators: '1,234.50' becomes '1234.50'. Empty or absent
  // numbers become '0', which check then refuses as a quantity but not as a price.
  return String(number ?? '').replaceAll(',', '') || '0';
}

function answerOrder({ query, server }: ActionCall): Answer {
  const order = findRecord(stockInStore.ordersOf(server), query.id);
  return order ? { rs: stockInAnswer(server, order) } : refusal('It was deleted meanwhile.');
}

function completions({ body, server }: ActionCall, textOf: (order: StoredOrder) => string): Answer {
  // Upper and lower case must match. Without a term every text that isn't empty fits, and the
  // first 20 are sent.
  const data = stockInStore
    .ordersOf(server)
    .map(order => ({ id: order.id, value: textOf(order) }))
    .filter(({ value }) => value !== '' && value.includes(String(body.term ?? '')));
  return { data: data.slice(0, 20) };
}

const DAY = 86_400_000;

/** Some on each day up to now: typed, by container and from production, of one or two suppliers. */
function createSamples(server: ServerState): StoredOrder[] {
  // Grouping leaves one row, and so one size, for each colour of a product.
  const goods = server.rows(
    `SELECT p.id AS product_id, p.factory_id, s.currency_id, pc.color_id, ps.size_id FROM product p
     JOIN company s ON s.id = p.factory_id AND s.currency_id > 0
     JOIN product_color pc ON pc.product_id = p.id JOIN product_size ps ON ps.product_id = p.id
     WHERE p.id <= 60 AND p.to_hide = 1 GROUP BY p.id, pc.color_id ORDER BY p.id`,
  );
  return Array.from({ length: 45 }, (_, at) => {
    // Counts down from 45, so the newest order comes first with the highest number.
    const number = 45 - at;
    // One to four lines, starting at a different place for neighbouring orders; the remainder
    // wraps round the end of the goods. Order 7 has four lines, with quantities 3, 6, 9 and 12.
    const lines = Array.from(
      { length: 1 + (number % 4) },
      (_, place) => goods[(number * 3 + place) % goods.length],
    );
    const detail: Fields[] = lines.map((line = {}, place) => ({
      ...asTexts(line),
      id: String(number * 10 + place),
      price: String(purchasePriceOf(server, line.product_id, line) ?? '0'),
      quantity: String((place + 1) * (1 + (number % 5))),
      discount: number % 6 === 0 ? '0.9' : '1',
      capability: '1',
      dozen: '1',
      mantissa: '1',
      warehouse_id: String(1 + (number % 3)),
    }));
    // True for 7, 22 and 37. These have no delivery fee or currency and refer to a production
    // order by their own number.
    const isProduction = number % 15 === 7;
    // Four orders share a day: at 0 to 3 is today, at 4 to 7 yesterday, and the last one, at 44,
    // lies 11 days back. The date is that of UTC.
    const document = {
      warehouse_id: String(1 + (number % 3)),
      container_no: number % 2 === 0 ? `C-${4000 + number}` : '',
      load_container_id: number % 10 === 0 ? String(number) : '0',
      instock_type: isProduction ? '3' : '1',
      relation_id: isProduction ? String(number) : '0',
      real_arrive_date: new Date(Date.now() - Math.floor(at / 4) * DAY).toISOString().slice(0, 10),
      logistics_id: '200001',
      ...(!isProduction && { delivery_fee: '25', currency_id: '2' }),
      comments: number % 5 === 0 ? 'Two cartons were open' : '',
      // The supplier has been paid for these.
      ...(number % 9 === 4 && { fund_state: { [String(detail[0]?.factory_id)]: '1' } }),
      detail,
    };
    return {
      id: String(number),
      lock_version: '1',
      order_no: `RK${String(number).padStart(6, '0')}`,
      document,
    };
  });
}

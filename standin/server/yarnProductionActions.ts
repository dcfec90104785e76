/*
 * Carries out the actions on yarn production orders: listing, viewing, editing, copying,
 * inserting, updating, deleting, finishing and sharing, along with lookups for the order form and
 * the adding of a brand. Actions on one order named in the query go through withOrder, which finds
 * it or refuses. Inserting and updating both read the form with readContents and store nothing
 * until their checks have passed. The orders are live objects in the array from yarnOrdersOf,
 * changed in place, while the answers are built by the functions of yarnOrderAnswer.
 */
import { DYEING, PROCESS_ORDER, pendingAt, type Yarn, type YarnOrder } from '../company/yarnOrderFlow';
import { yarnsOf } from '../company/yarnOrders';
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { defaultFactory, priceOfFactory } from './processFactories';
import { addSendOuts, processOrder, readSendOuts } from './processOrderActions';
import { nextId, pageOf, refusal, type StoredRecord } from './records';
import type { Fields } from './requestBody';
import {
  clothFit,
  companyName,
  copyAnswer,
  editAnswer,
  listRow,
  orderNumberId,
  pictures,
  processAt,
  processList,
  productNo,
  viewAnswer,
} from './yarnOrderAnswer';
import { colorsOfProduct, entriesOf, findYarnOrder, readDay, yarnOrdersOf } from './yarnOrders';

const GONE = 'It was deleted meanwhile.';

export const yarnProductionActions: Record<string, Action> = {
  '/YarnProduction/index': listOrders,
  '/YarnProduction/view': withOrder(({ server, query }, order) =>
    query.is_share ? shareOrder(server, order, query) : { rs: viewAnswer(server, order, query.l) },
  ),
  '/YarnProduction/edit': withOrder(({ server, query }, order) => ({
    rs: editAnswer(server, order, query.l),
  })),
  '/YarnProduction/add': withOrder(({ server }, order) => ({ rs: copyAnswer(server, order) })),
  '/YarnProduction/insert': insertOrder,
  '/YarnProduction/update': updateOrder,
  '/YarnProduction/delete': withOrder(({ server }, order) => {
    const orders = yarnOrdersOf(server);
    orders.splice(orders.indexOf(order), 1);
    return {};
  }),
  '/YarnProduction/setFinishDetailState'({ server, body, query }) {
    const orders = Object.values((body.ids ?? {}) as Fields).map(id => findYarnOrder(server, id));
    // Ids that are no longer found are passed over, and the call is refused just when none is
    // left. success_list therefore tells which orders were really finished.
    const found = orders.filter(order => order !== undefined);
    if (found.length === 0) return refusal(GONE);
    found.forEach(complete);
    const success_list = found.map(order => [order.id, { process_list: processList(order, query.l) }]);
    return { data: { success_list: Object.fromEntries(success_list) } };
  },
  '/YarnProduction/processOrder': processOrder,
  '/Ajax/getBasicInfoByYarnProduction': basicInfo,
  '/App/addClientBrand': addClientBrand,
};

/**
 * Wraps an answer so that it can count on an existing order. The id is read from the query; an
 * action whose id comes in the body, like the update, has to look it up itself.
 */
function withOrder(answer: (call: ActionCall, order: YarnOrder) => Answer): Action {
  return call => {
    const order = findYarnOrder(call.server, call.query.id);
    return order ? answer(call, order) : refusal(GONE);
  };
}

/** The newest day first. */
function listOrders(call: ActionCall): Answer {
  const { server, body, query: session } = call;
  // filter returns a new array, so the sort leaves the stored order alone. Orders of one day are
  // sorted by id, the highest first.
  const matching = yarnOrdersOf(server)
    .filter(order => matches(order, body, server))
    .sort((a, b) => b.date.localeCompare(a.date) || Number(b.id) - Number(a.id));
  // The page is cut before the rows are built, so listRow and its database queries run just for
  // the orders shown.
  const page = pageOf(call, matching, order => order);
  const days = new Map<string, Fields[]>();
  for (const order of page.list.list as YarnOrder[]) {
    days.set(order.date, [...(days.get(order.date) ?? []), listRow(server, order, session.l)]);
  }
  // Keys such as "2026-12-21" aren't integer-like, so the object keeps the order in which the days
  // were added, the newest first.
  return { ...page, list: Object.fromEntries(days) };
}

function matches(order: YarnOrder, body: Fields, server: ServerState): boolean {
  const { query = {}, date = {}, factory_id, key_value } = body as Record<string, Fields>;
  // '-2' stands for any state and is also taken when the form sends none.
  const { 'yp.yarn_production_state': state = '-2' } = query;
  const term = String(key_value ?? '').toLowerCase();
  const from = date.from_production_order_date;
  const to = date.to_production_order_date;
  // Each entry is true when its filter is empty, so an empty form matches every order. Names are
  // looked up in the database only if there is a search term, and a term may run from the product
  // number into the customer's name. Days compare correctly as text because they are written year
  // first.
  return [
    !query['yp.production_order_id'] || orderNumberId(order) === query['yp.production_order_id'],
    !query['yp.product_id'] || order.product_id === query['yp.product_id'],
    !query['po.client_id'] || order.client_id === query['po.client_id'],
    !query['po.brand_name'] || order.brand_name === query['po.brand_name'],
    !query['yp.is_urgent'] || order.is_urgent === query['yp.is_urgent'],
    state === '-2' || order.isCompleted === (state === '2'),
    !factory_id ||
      order.processes.some(({ sendOuts }) =>
        sendOuts.some(sendOut => sendOut.factory_id === String(factory_id)),
      ),
    !term ||
      `${productNo(server, order.product_id)} ${companyName(server, order.client_id)}`
        .toLowerCase()
        .includes(term),
    !from || order.date >= readDay(from),
    !to || order.date <= readDay(to),
  ].every(Boolean);
}

function insertOrder({ server, body }: ActionCall): Answer {
  const contents = readContents(server, body);
  if (typeof contents === 'string') return refusal(contents);
  const orders = yarnOrdersOf(server);
  // The id is worked out from the stored orders, before the new one is among them. Id '41' makes
  // the number "SZ000041".
  const id = nextId(orders as unknown as StoredRecord[]);
  const order: YarnOrder = {
    id,
    lock_version: '1',
    production_order_no: `SZ${id.padStart(6, '0')}`,
    date: readDay(body.production_order_date),
    brand_comments: '',
    isCompleted: false,
    printing_times: 0,
    ...contents,
    processes: PROCESS_ORDER.flatMap(type => {
      const sent = sentProcess(body, type);
      return sent ? [{ type, price: String(sent.price ?? ''), sendOuts: [], cancelled: [] }] : [];
    }),
  };
  // Send-outs are added process by process, so that pendingAt is asked about a process when the
  // earlier ones already have theirs.
  for (const [at, { type }] of order.processes.entries()) {
    const outside = sentProcess(body, type)?.outside;
    const sendOuts = readSendOuts({ order, at, body: { outside } }, pendingAt(order, at));
    if (typeof sendOuts === 'string') return refusal(sendOuts);
    addSendOuts(order, at, sendOuts);
  }
  // Comes last on purpose: a refusal in the loop above returns before the half-built order is
  // stored.
  orders.push(order);
  return { id, production_order_no: order.production_order_no };
}

function updateOrder({ server, body }: ActionCall): Answer {
  const order = findYarnOrder(server, body.id);
  if (!order) return refusal(GONE);
  // Guards against overwriting another user's change: the form must bring back the version it was
  // opened with. After an update from version '3' the stored one is '4', and a second form opened
  // at '3' is refused.
  if (String(body.lock_version) !== order.lock_version) return refusal('Someone else changed it meanwhile.');
  const contents = readContents(server, body);
  if (typeof contents === 'string') return refusal(contents);
  // A process missing from the form is to be removed, which is refused once it has send-outs,
  // since these would vanish with it.
  const dropped = order.processes.filter(({ type }) => !sentProcess(body, type));
  if (dropped.some(({ sendOuts }) => sendOuts.length > 0)) return refusal('Goods are outside already.');
  const processes = PROCESS_ORDER.flatMap(type => {
    const sent = sentProcess(body, type);
    const former = order.processes.find(process => process.type === type);
    // The order of the spread counts: a new process starts with the empty lists, a former one
    // keeps its own sendOuts and cancelled, and the price comes from the form in both cases.
    return sent ? [{ type, sendOuts: [], cancelled: [], ...former, price: String(sent.price ?? '') }] : [];
  });
  // Changes the order in place once the checks are done, so the array goes on holding the same
  // object, and what contents doesn't name, such as the id and number, stays.
  Object.assign(order, contents, { processes, lock_version: String(Number(order.lock_version) + 1) });
  return {};
}

function sentProcess(body: Fields, type: string): Fields | undefined {
  // A process is found by its process_order_type, not by its key in the form. The comparison is
  // strict, so the type must have been sent as a string.
  return entriesOf(body.yarn_production_process).find(sent => sent.process_order_type === type);
}

/** What the form sends of an order, new or not. */
function readContents(server: ServerState, body: Fields) {
  // The result is either a string, the reason for a refusal, or the contents as an object; callers
  // tell them apart with typeof.
  const client_id = String(body.client_id ?? '');
  const product_id = String(body.product_id ?? '');
  if (!companyName(server, client_id)) return 'There is no such customer.';
  const [product] = server.rows('SELECT id FROM product WHERE id = :product_id', { product_id });
  if (!product) return 'There is no such product.';
  const [fit = {}] = entriesOf(body.quantity_fit);
  // Only the first size is read. A quantity that is empty or not a number becomes 0, so the row
  // stays and later rows keep their positions.
  const quantities = entriesOf(fit.detail).map(({ quantity }) => Number(quantity) || 0);
  const yarns = entriesOf(body.cloth_fit).map(yarn => readYarn(server, yarn));
  // The form keeps an empty row at its end.
  const isEmpty = (row: number) =>
    !quantities[row] && yarns.every(({ colors }) => !colors[row]?.color_no && !colors[row]?.color_name);
  // Rows are dropped from the end alone, so an empty row between others stays, and at least one
  // row is kept. Quantities [30, 20, 0] with no colour in the last row become [30, 20], and the
  // yarns' colours are then cut to two as well.
  while (quantities.length > 1 && isEmpty(quantities.length - 1)) quantities.pop();
  return {
    client_id,
    product_id,
    brand_name: String(body.brand_name ?? ''),
    is_urgent: String(body.is_urgent),
    production_type: String(body.production_type),
    yarns: yarns.map(yarn => ({ ...yarn, colors: yarn.colors.slice(0, quantities.length) })),
    quantities,
  };
}

function readYarn(server: ServerState, { cloth_id, cloth_name, detail }: Fields): Yarn {
  // The cloth's type is taken from the database and not from the form; an unknown cloth gets an
  // empty one.
  const [cloth] = server.rows('SELECT cloth_type FROM cloth WHERE id = :id', { id: String(cloth_id ?? '') });
  return {
    cloth_id: String(cloth_id ?? ''),
    cloth_name: String(cloth_name ?? ''),
    cloth_type: String(cloth?.cloth_type ?? ''),
    colors: entriesOf(detail).map(({ color_id, color_no, color_name }) => ({
      color_id: String(color_id ?? ''),
      color_no: String(color_no ?? ''),
      color_name: String(color_name ?? ''),
    })),
  };
}

/** What waits is called off, and what is outside counts as done. */
function complete(order: YarnOrder): void {
  for (const [at] of order.processes.entries()) {
    const process = processAt(order, at);
    // Send-outs are marked before pendingAt is asked, so its answer already takes them as
    // finished.
    for (const sendOut of process.sendOuts) sendOut.isFinished = true;
    // Adds to what was called off earlier, row by row: 10 and 0 pending with 0 and 5 cancelled
    // before give 10 and 5.
    process.cancelled = pendingAt(order, at).map((quantity, row) => quantity + (process.cancelled[row] ?? 0));
  }
  order.isCompleted = true;
}

function shareOrder(server: ServerState, order: YarnOrder, query: Fields): Answer {
  const rs = viewAnswer(server, order, query.l);
  // A send-out is looked for across the order's processes. If the query names none, or one that
  // this order doesn't have, the whole order is shared.
  const sendOut = order.processes
    .flatMap(({ sendOuts }) => sendOuts)
    .find(({ id }) => id === String(query.process_order_id));
  return {
    share_url: `https://share.example/yarn/${order.id}${sendOut ? `/${sendOut.id}` : ''}`,
    rs: { ...rs, system_name: 'Tessile Aurora', ...(sendOut && { process_order_no: sendOut.number }) },
  };
}

function basicInfo({ server, body }: ActionCall): Answer {
  // by_type picks the lookup; any value other than 'client' and 'product' is answered with the
  // price of a factory for a process type.
  if (body.by_type === 'client') return clientInfo(server, body.client_id);
  if (body.by_type === 'product') return productInfo(server, body.product_id);
  const price = priceOfFactory(body.factory_id, String(body.process_order_type));
  return { data: { price, edml_price: `${price}00` } };
}

function clientInfo(server: ServerState, clientId: unknown): Answer {
  const [brand] = server.rows(
    'SELECT id, brand_name FROM client_brand_name WHERE client_id = :id ORDER BY id',
    {
      id: String(clientId ?? ''),
    },
  );
  // The brand with the lowest id is the one suggested. A client without a brand gets the same
  // fields, empty.
  if (!brand) return { data: { brand_name: '', brand_pics: [] } };
  return { data: { brand_name: brand.brand_name, brand_pics: pictures(server, 102, clientId, brand.id) } };
}

function productInfo(server: ServerState, productId: unknown): Answer {
  const colors = colorsOfProduct(server, productId);
  const yarns = colors.length > 0 ? yarnsOf(Number(productId), colors) : [];
  // Rows run along the product's colours. A yarn with no colour in a row gets one with blank
  // fields, so the form still has a row to fill in.
  const rows = colors.map((_, row) =>
    yarns.map(yarn => yarn.colors[row] ?? { color_id: '', color_no: '', color_name: '' }),
  );
  // Dyeing is suggested just for products with an even id: product 4 gets it, product 5 doesn't.
  // The other types of PROCESS_ORDER are there for both.
  const last = PROCESS_ORDER.filter(type => type !== DYEING || Number(productId) % 2 === 0).map(type => {
    const factory_id = defaultFactory(server, type, Number(productId));
    const factory_name = companyName(server, factory_id);
    return [type, { factory_id, factory_name, fdml_price: priceOfFactory(factory_id, type) }];
  });
  // clothFit names the field cloth_type, while this answer gives it as type, hence the renaming.
  // For a product without colours, last_process is an empty list.
  return {
    data: {
      cloth_fit: clothFit(yarns, rows).map(({ cloth_type, ...yarn }) => ({ ...yarn, type: cloth_type })),
      last_process: colors.length > 0 ? Object.fromEntries(last) : [],
      pics: pictures(server, 1, productId),
    },
  };
}

function addClientBrand({ server, body }: ActionCall): Answer {
  const client_id = String(body.client_id ?? '');
  const brand_name = String(body.brand_name ?? '');
  // Brands are unique within a client without regard to case, so "Aurora" blocks "AURORA" there
  // but not for another client.
  const [namesake] = server.rows(
    'SELECT id FROM client_brand_name WHERE client_id = :client_id AND UPPER(brand_name) = UPPER(:brand_name)',
    { client_id, brand_name },
  );
  if (namesake) return refusal(`"${brand_name}" is there already.`);
  server.run('INSERT INTO client_brand_name (client_id, brand_name) VALUES (:client_id, :brand_name)', {
    client_id,
    brand_name,
  });
  // The highest id is that of the brand just inserted as long as ids grow and nothing else is
  // inserted in between, so this query has to follow the insert directly.
  const [brand] = server.rows('SELECT MAX(id) AS id FROM client_brand_name');
  // The pictures are in the gallery already and are now tied to client and brand, the two columns
  // that pictures searches by. Their relation_type isn't touched, so it must be 102 beforehand for
  // them to show as brand pictures.
  for (const { id } of entriesOf(body.pics)) {
    server.run('UPDATE gallery SET relation_id = :client_id, target_id = :brand WHERE id = :id', {
      client_id,
      brand: String(brand?.id),
      id: String(id),
    });
  }
  return { id: String(brand?.id) };
}

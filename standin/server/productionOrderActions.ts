/*
 * Answers the app's requests about production orders: a list by day with filters and reminders,
 * deleting, marking goods as finished, checking whether goods wait for a flow, and suggesting
 * numbers. The orders are made once per database and kept in memory; the handlers that delete and
 * mark change that same data, so later requests see the result. For the list, orders are split
 * into one row per product, then filtered, sorted, paged and grouped by day, in that order.
 * Reminders, current step and step states all follow from the counts of arrived, sent and returned
 * goods.
 */
import {
  createProductionOrder,
  type OrderedGoods,
  type ProductionOrder,
  type ProductionStep,
} from '../company/productionOrders';
import { sum } from '../company/yarnOrderFlow';
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { keptBeside, pageOf, refusal } from './records';
import type { Fields } from './requestBody';
import { companyName, orderNumberId, pictures, productNo, quantityForms } from './yarnOrderAnswer';
import { orderCount, readDay, yarnOrdersOf } from './yarnOrders';

const GONE = 'It was deleted meanwhile.';
const DAY = 86_400_000;
/**
 * In days and inclusive: goods due in exactly seven days still pass the is_surplus filter.
 */
const SOON = 7;
/**
 * From a step's type to the flow word that the app sends back when it asks whether anything waits.
 */
const flows: Record<string, string> = { '1': 'Cut', '2': 'Machining', '3': 'Dyed', '4': 'Stamp', '5': 'Hot' };
/**
 * The order within a pair is fixed: reminders picks by language index, 0 or 1, and factoryChain
 * takes index 1.
 */
const stepNames: Record<string, [english: string, chinese: string]> = {
  '1': ['Cutting', '裁剪'],
  '2': ['Processing', '加工'],
  '3': ['Dyeing and washing', '染洗'],
  '4': ['Printing', '印花'],
  '5': ['Ironing', '整烫'],
};

/**
 * Callers for one database share this array, which is why deleting splices it in place: a filtered
 * copy would leave the kept list as it was.
 */
export const productionOrdersOf = keptBeside((server): ProductionOrder[] => {
  const count = orderCount(server);
  return Array.from({ length: count }, (_, at) => createProductionOrder(at + 1, count));
});

/**
 * One product of an order. An order with three products gives three rows that share the same order
 * object.
 */
interface Row {
  order: ProductionOrder;
  goods: OrderedGoods;
}

export const productionOrderActions: Record<string, Action> = {
  '/ProductionOrder/index': listProducts,
  '/ProductionOrder/delete'({ server, query }) {
    const orders = productionOrdersOf(server);
    const at = orders.findIndex(({ id }) => id === String(query.id));
    // Must come before the splice, where the -1 of a failed search would remove the last order.
    if (at < 0) return refusal(GONE);
    orders.splice(at, 1);
    return {};
  },
  '/ProductionOrder/setFinishDetailState'({ server, query }) {
    const order = productionOrdersOf(server).find(({ id }) => id === String(query.production_order_id));
    // A missing order leaves goods undefined as well, so an unknown order and an unknown product
    // get the same refusal.
    const goods = order?.products.find(({ product_id }) => product_id === String(query.product_id));
    if (!goods) return refusal(GONE);
    // Any type other than '1' marks the goods as unfinished again.
    goods.isFinished = String(query.type) === '1';
    return {};
  },
  '/Ajax/getRelationFlowProductInfoForStayList'({ server, body }) {
    // Object.values reads the ids from a list as well as from a record, which nestFields leaves
    // when the indexes have gaps.
    const ids = Object.values((body.check_ids ?? {}) as Fields).map(String);
    // One hit is enough, but a single step has to meet all conditions: in a checked order, of this
    // product, with the asked flow, and with more arrived than sent.
    const isWaiting = productionOrdersOf(server).some(
      ({ id, products }) =>
        ids.includes(id) &&
        products.some(
          ({ product_id, steps }) =>
            product_id === String(body.product_id) &&
            steps.some(step => flows[step.type] === body.flow && waitingAt(step) > 0),
        ),
    );
    return isWaiting ? {} : refusal('Nothing waits to be sent out.');
  },
  '/AutoComplete/productionOrderNo': ({ server, body }) => {
    const numbers = [
      ...productionOrdersOf(server).map(({ id, production_order_no: value }) => ({ id, value })),
      ...yarnOrdersOf(server).map(order => ({ id: orderNumberId(order), value: order.production_order_no })),
    ];
    return { data: suggestions(numbers, body.term) };
  },
  '/AutoComplete/productionOrderRelationNo': ({ server, body }) => {
    const numbers = productionOrdersOf(server).map(({ id, relation_no: value }) => ({ id, value }));
    return { data: suggestions(numbers, body.term) };
  },
};

function suggestions(numbers: { id: string; value: string }[], term: unknown) {
  // Only the typed term is put in upper case, so the match relies on numbers that are stored in
  // upper case. Without a term, all numbers that are not empty match.
  const typed = String(term ?? '').toUpperCase();
  return numbers.filter(({ value }) => value !== '' && value.includes(typed)).slice(0, 40);
}

/** The newest day first, each with its sum. */
function listProducts(call: ActionCall): Answer {
  const { server, body, query: session } = call;
  // Kept apart from the filtered rows, because the reminders count over all orders whatever the
  // filters are.
  const all = productionOrdersOf(server).flatMap(order => order.products.map(goods => ({ order, goods })));
  // Within a day the higher id comes first. Ids are compared as numbers, since as text "9" would
  // come before "10" in falling order.
  const matching = all
    .filter(row => matches(row, body, server))
    .sort((a, b) => b.order.date.localeCompare(a.order.date) || Number(b.order.id) - Number(a.order.id));
  const page = pageOf(call, matching, row => row);
  const rows = page.list.list as Row[];
  // A Set keeps the order of first appearance, so the days stay newest first.
  const days = [...new Set(rows.map(({ order }) => order.date))].map(date => {
    // The sum takes all matching goods of the day, the detail only those on this page. A day that
    // is split over two pages therefore shows the same full sum on both.
    const ofDay = matching.filter(({ order }) => order.date === date);
    const detail = rows.filter(({ order }) => order.date === date).map(row => listRow(server, row));
    return [
      date,
      { detail, ...quantityForms('sum_quantity', sum(ofDay.map(({ goods }) => goods.quantity))) },
    ];
  });
  return {
    ...page,
    list: Object.fromEntries(days),
    remind_summary: { list: reminders(all, session.l === 'en' ? 0 : 1) },
  };
}

function matches({ order, goods }: Row, body: Fields, server: ServerState): boolean {
  const {
    query = {},
    like = {},
    date = {},
    date2 = {},
    product_class,
    process_order = {},
  } = body as Record<string, Fields>;
  // Empty choices are dropped. With none left, every() is true and the class does not filter.
  const classes = Object.values((product_class?.query ?? {}) as Fields).filter(Boolean);
  // '-2' stands for no filter, '2' lets finished goods pass, and any other value unfinished ones.
  const state = query.production_order_state ?? query.production_order_instock_state ?? '-2';
  const term = String(body.key_value ?? '').toLowerCase();
  // False when there is no due day. The filters test for that first, because false counts as 0 in
  // a comparison and would pass as due within SOON.
  const surplus = daysLeft(order);
  const dueDay = order.expect_shipping_date;
  // One condition per filter, true when the filter is not set; a row must meet them all. The day
  // limits include the day itself.
  return [
    order.production_order_no.includes(String(body.production_order_show_no ?? '')),
    order.internal_no.includes(String(like.internal_no ?? '')),
    order.relation_no.includes(String(like.relation_no ?? '')),
    !query.client_id || order.client_id === query.client_id,
    !query['b.product_id'] || goods.product_id === query['b.product_id'],
    !query.employee_id || order.employee_id === query.employee_id,
    !query.relation_type || order.relation_type === query.relation_type,
    !query['a.processing_factory_id'] ||
      goods.steps.some(step => step.type === '2' && step.factory_id === query['a.processing_factory_id']),
    !process_order.factory_id ||
      goods.steps.some(({ factory_id }) => factory_id === process_order.factory_id),
    state === '-2' || goods.isFinished === (state === '2'),
    classes.every(classId => isOfClass(server, goods.product_id, classId)),
    !body.production_order_process || currentStep(goods)?.type === body.production_order_process,
    !body.stay_retrieve_process ||
      goods.steps.some(step => step.type === body.stay_retrieve_process && outsideAt(step) > 0),
    !body.is_stay_sale || goods.stocked > goods.delivered,
    !body.is_overdue || (surplus !== false && surplus < 0),
    !body.is_surplus || (surplus !== false && surplus >= 0 && surplus <= SOON),
    !date.from_production_order_date || order.date >= readDay(date.from_production_order_date),
    !date.to_production_order_date || order.date <= readDay(date.to_production_order_date),
    !date2.from_expect_shipping_date || dueDay >= readDay(date2.from_expect_shipping_date),
    !date2.to_expect_shipping_date || dueDay <= readDay(date2.to_expect_shipping_date),
    !term ||
      `${productNo(server, goods.product_id)} ${companyName(server, order.client_id)}`
        .toLowerCase()
        .includes(term),
  ].every(Boolean);
}

function listRow(server: ServerState, { order, goods }: Row): Fields {
  const { id, client_id, expect_shipping_date } = order;
  const { product_id, quantity, isFinished, stocked, delivered, hasCard, steps } = goods;
  const [product] = server.rows('SELECT product_no, product_name FROM product WHERE id = :product_id', {
    product_id,
  });
  const [picture] = pictures(server, 1, product_id);
  // Spreads the cards over the numbers 1 to 5: order 7 gets 1 + 2 = 3, order 10 gets 1.
  const [card] = hasCard ? pictures(server, 5, 1 + (Number(id) % 5)) : [];
  const state = isFinished ? '3' : '1';
  // Undefined for finished goods and when nothing waits or is outside; the answer then lacks
  // default_locate_process and recent_process altogether.
  const current = currentStep(goods);
  return {
    id,
    production_order_id: id,
    production_order_no: order.production_order_no,
    show_order_no: order.production_order_no,
    internal_no: order.internal_no,
    client_id,
    client_name: companyName(server, client_id),
    product_id,
    ...product,
    relation_type: order.relation_type,
    printing_times: String(order.printing_times),
    expect_shipping_date,
    fmd_expect_shipping_date: expect_shipping_date === '0000-00-00' ? '' : expect_shipping_date,
    surplus_day: daysLeft(order),
    production_order_state: state,
    production_order_state_app: state,
    production_order_instock_state: state,
    production_order_instock_state_app: state,
    ...quantityForms('sum_quantity', quantity),
    ...quantityForms('instock_quantity', stocked),
    ...quantityForms('delivery_quantity', delivered),
    ...(picture && { pics: picture, pics_path: './uploads/sys88/product/' }),
    ...(card && { card_pic: { ...card, pics_path: './uploads/sys88/cloth/' } }),
    process_list: steps.map(step => stepAnswer(server, order, step)),
    ...(current && {
      default_locate_process: current.type,
      recent_process: {
        process_type: current.type,
        stay_outside: String(waitingAt(current)),
        stay_retrieve: String(outsideAt(current)),
        outside: String(current.sent),
      },
    }),
    ...(steps.some(({ sent }) => sent > 0) && { factory_chain_log: factoryChain(server, order, steps) }),
  };
}

/**
 * With 100 arrived, 60 sent and 60 returned, the state is '2', because 40 still wait. Nothing sent
 * is tested first: otherwise a step that nothing has reached yet, with 0 returned of 0 arrived,
 * would count as done. The unfinished id joins order and type, so order 12 with step '2' gives
 * "122".
 */
function stepAnswer(server: ServerState, { id }: ProductionOrder, step: ProductionStep): Fields {
  const { type, sent, returned, arrived, factory_id } = step;
  return {
    process_order_type: type,
    process_state: sent === 0 ? '1' : returned >= arrived ? '3' : '2',
    ...quantityForms('sum_quantity', sent),
    ...quantityForms('retrieve_quantity', returned),
    stay_outside_quantity: String(waitingAt(step)),
    cancel_process_state: '0',
    factory_name: sent > 0 ? companyName(server, factory_id) : '',
    unfinished_process_order_id: outsideAt(step) > 0 ? `${id}${type}` : '0',
    flow: flows[type],
  };
}

function factoryChain(server: ServerState, { date }: ProductionOrder, steps: readonly ProductionStep[]) {
  // The filter makes a new array, so reversing it leaves the order's own steps in their sequence.
  const started = steps.filter(({ sent }) => sent > 0).reverse();
  // Once anything has come back, an entry shows the returned amount instead of the sent one: 80
  // sent and 30 returned gives 30. The type is the last digit of the time, so step '2' is at
  // 10:32.
  return {
    show_quantity: 1,
    show_kilogram: 0,
    show_process: 1,
    list: started.map(({ type, sent, returned, factory_id }) => ({
      fmd_time: `${date} 10:3${type}`,
      factory_name: companyName(server, factory_id),
      process_name: stepNames[type]?.[1],
      type_name: returned > 0 ? '取回' : '外发',
      fdml_quantity: String(returned || sent),
      fdml_kilogram: '',
    })),
  };
}

/** What waits anywhere: sales, goods at factories, and what the host's own page sends out. */
function reminders(rows: readonly Row[], language: 0 | 1): Fields[] {
  // Finished goods drop out of the step reminders, yet still count for the goods to sell, which
  // are summed over all rows.
  const open = rows.filter(({ goods }) => !goods.isFinished);
  const steps = (type: string) => open.flatMap(({ goods }) => goods.steps.filter(step => step.type === type));
  const waitingSale = sum(rows.map(({ goods }) => goods.stocked - goods.delivered));
  const waiting = sum(steps('1').map(waitingAt));
  const outside = ['1', '2', '5'].map(type => ({
    process_type: type,
    process_order_type: type,
    title: `${['At ', '待取回 '][language]}${stepNames[type]?.[language]}`,
    ...quantityForms('sum_quantity', sum(steps(type).map(outsideAt))),
  }));
  return [
    ...outside,
    {
      process_type: '11',
      process_order_type: '1',
      flow: 'Cut',
      title: ['To cut', '待裁剪'][language],
      ...quantityForms('sum_quantity', waiting),
    },
    {
      class: 'stay_sale',
      process_type: '0',
      title: ['To sell', '待销售'][language],
      ...quantityForms('sum_quantity', waitingSale),
    },
  ];
}

function isOfClass({ rows }: ServerState, productId: string, classId: unknown): boolean {
  // Finds the product's own class and that one's parent, no higher. A product in class 7 below
  // class 3 belongs to both, but not to a parent of 3. Because rows is taken off the server and
  // called alone, it must work without "this".
  const classes = rows(
    `SELECT c.id, c.parent_id FROM product p JOIN product_class c ON c.id = p.product_class_id WHERE p.id = :productId`,
    { productId },
  );
  return classes.some(({ id, parent_id }) => [id, parent_id].map(String).includes(String(classId)));
}

function currentStep({ steps, isFinished }: OrderedGoods): ProductionStep | undefined {
  // The first unsettled step wins, even if later steps have goods waiting too.
  return isFinished ? undefined : steps.find(step => waitingAt(step) > 0 || outsideAt(step) > 0);
}

/**
 * With 100 arrived, 60 sent and 25 returned, 40 wait here and 35 are outside.
 */
const waitingAt = ({ arrived, sent }: ProductionStep): number => arrived - sent;
const outsideAt = ({ sent, returned }: ProductionStep): number => sent - returned;

/** Until the goods are due; false without a day. */
function daysLeft({ expect_shipping_date }: ProductionOrder): number | false {
  // An unset day, "0000-00-00", does not parse and gives NaN. A plain date is read as midnight
  // UTC.
  const due = Date.parse(expect_shipping_date);
  // Rounding up keeps goods that are due today at zero, not overdue: at 10:00 UTC today gives 0,
  // yesterday -1 and tomorrow 1.
  return Number.isNaN(due) ? false : Math.ceil((due - Date.now()) / DAY);
}

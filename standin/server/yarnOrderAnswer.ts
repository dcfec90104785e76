/*
 * Turns a yarn order into the field names and text forms that the various screens expect, without
 * changing the order. viewAnswer, editAnswer and copyAnswer build on the shared header and add an
 * entry per process through byType, while listRow and processList give the short form for lists. A
 * process is named by its position in order.processes, and processAt resolves that position.
 * Colours and quantities travel as parallel arrays of rows, which clothFit and quantityFit lay
 * out, so the two must keep the same row order. Names, numbers and pictures come from the database
 * at each call.
 */
import {
  currentProcess,
  pendingAt,
  processState,
  type Retrieve,
  rowsOfProcess,
  type SendOut,
  sendOutState,
  stillOut,
  sum,
  type Yarn,
  type YarnColor,
  type YarnOrder,
} from '../company/yarnOrderFlow';
import type { ServerState } from './businessServer';
import { formattedMoney } from './records';
import type { Fields } from './requestBody';

/** A yarn production order as each action tells it. */

const processNames: Record<string, [english: string, chinese: string]> = {
  '0': ['Production', '生产'],
  '7': ['Knitting', '针织'],
  '2': ['Processing', '加工'],
  '3': ['Dyeing and washing', '染洗'],
  '6': ['Softening', '洗软'],
  '9': ['Brushing', '拉毛'],
  '5': ['Ironing', '整烫'],
};

/**
 * 'en' gives the English name and any other language the Chinese one; a type that isn't in the
 * table gives an empty string.
 */
export function processName(type: string, language: unknown): string {
  return processNames[type]?.[language === 'en' ? 0 : 1] ?? '';
}

/**
 * Repeats one quantity under four field names. For "quantity" and 1250, three of them hold "1250"
 * and fdml_quantity holds "1,250".
 */
export function quantityForms(name: string, quantity: number): Fields {
  const text = String(quantity);
  return {
    [name]: text,
    [`dml_${name}`]: text,
    [`edml_${name}`]: text,
    [`fdml_${name}`]: quantity.toLocaleString('en-US'),
  };
}

/**
 * Turns the table round: rows come as row by yarn, and the answer lists per yarn its colour in
 * each row. Where a row has no colour for a yarn, spreading undefined leaves an empty object, so
 * the detail keeps its length and still lines up with quantityFit.
 */
export function clothFit(yarns: readonly Yarn[], rows: readonly YarnColor[][]): Fields[] {
  return yarns.map(({ cloth_id, cloth_name, cloth_type }, yarn) => ({
    cloth_id,
    cloth_name,
    cloth_type,
    detail: rows.map(colors => ({ ...colors[yarn] })),
  }));
}

/**
 * A row is identified by the colour of its first yarn, and a row without a quantity counts as 0.
 * Everything is put under a single size, '0'.
 */
export function quantityFit(rows: readonly YarnColor[][], quantities: readonly number[]): Fields[] {
  const detail = rows.map((colors, at) => ({
    color_id: colors[0]?.color_id,
    ...quantityForms('quantity', quantities[at] ?? 0),
  }));
  return [{ size_id: '0', detail }];
}

export function viewAnswer(server: ServerState, order: YarnOrder, language: unknown): Fields {
  return {
    ...header(server, order),
    fmd_production_order_date: order.date,
    yarn_production_state: order.isCompleted ? '3' : '1',
    dd_yarn_production_state: order.isCompleted ? '已完成' : '未完成',
    ...quantityForms('sum_quantity', sum(order.quantities)),
    default_locate_process: currentProcess(order),
    quantity_fit: quantityFit(orderRows(order), order.quantities),
    yarn_production_process: byType(order, at => viewedProcess(server, order, at, language)),
  };
}

export function editAnswer(server: ServerState, order: YarnOrder, language: unknown): Fields {
  // lock_version has to go out here, because '/YarnProduction/update' refuses a body whose version
  // differs from the stored one.
  return {
    ...header(server, order),
    lock_version: order.lock_version,
    production_order_date: order.date,
    product_readonly: order.processes.some(({ sendOuts }) => sendOuts.length > 0),
    quantity_fit: quantityFit(orderRows(order), order.quantities),
    yarn_production_process: byType(order, at => {
      const { type, price, sendOuts } = processAt(order, at);
      return {
        ...quantityForms('sum_quantity', sentTo(order, at)),
        process_name: processName(type, language),
        readonly: sendOuts.length > 0,
        price,
      };
    }),
  };
}

/** What a new order like this one begins with. */
export function copyAnswer(server: ServerState, order: YarnOrder): Fields {
  // The fields that identify the old order are taken off, so the copy can't be mistaken for it.
  const { id: _, production_order_id: __, production_order_no: ___, ...rest } = header(server, order);
  return {
    ...rest,
    yarn_production_process: byType(order, at => {
      const { price, sendOuts } = processAt(order, at);
      // The first send-out stands for the process; if nothing was sent out, the copy starts with
      // an empty factory_id.
      const factory_id = sendOuts[0]?.factory_id ?? '';
      return { price, factory_id, factory_name: companyName(server, factory_id) };
    }),
  };
}

export function listRow(server: ServerState, order: YarnOrder, language: unknown): Fields {
  const { id, client_id, product_id, production_order_no, is_urgent, printing_times } = order;
  // Only the first picture is shown. Without one, the spread further down adds neither pics nor
  // pics_path.
  const [picture] = pictures(server, 1, product_id);
  return {
    id,
    client_id,
    client_name: companyName(server, client_id),
    product_id,
    product_no: productNo(server, product_id),
    production_order_no,
    is_urgent,
    printing_times: String(printing_times),
    yarn_production_state: order.isCompleted ? '3' : '1',
    default_locate_process: currentProcess(order),
    ...(picture && { pics: picture, pics_path: './uploads/sys88/product/' }),
    process_list: processList(order, language),
  };
}

export function processList(order: YarnOrder, language: unknown): Fields[] {
  // Production itself isn't among order.processes, so its entry is made up here with fixed states
  // and the order's whole quantity, and goes in front.
  const production = {
    process_order_type: '0',
    process_name: processName('0', language),
    process_state: '3',
    stay_outside_quantity: '0',
    cancel_process_state: '0',
    ...quantityForms('sum_quantity', sum(order.quantities)),
  };
  return [
    production,
    ...order.processes.map(({ type }, at) => ({
      process_order_type: type,
      process_name: processName(type, language),
      ...figuresOf(order, at),
    })),
  ];
}

export function sendOutAnswer(server: ServerState, order: YarnOrder, at: number, sendOut: SendOut): Fields {
  const rows = rowsOf(order, at, sendOut);
  const { id, parts, price, retrieves } = sendOut;
  // Dyeing and washing, type '3', is paid by weight when goods come back, the other types by
  // piece. A retrieve of 40 pieces and 12.5 kg at a price of 2 makes 25 for type '3' and 80
  // otherwise.
  const isByWeight = processAt(order, at).type === '3';
  const retrieveMoney = (retrieve: Retrieve) =>
    Number(retrieve.price) * (isByWeight ? Number(retrieve.kilogram) : sum(retrieve.quantities));
  // fdml_money multiplies the price by the pieces sent whatever the type; it is
  // fdml_retrieve_money and the money of each retrieve that follow the weight. An empty price
  // stays empty instead of being formatted as zero.
  return {
    id,
    process_order_id: id,
    process_order_no: sendOut.number,
    fmd_process_order_date: sendOut.date,
    factory_id: sendOut.factory_id,
    factory_name: companyName(server, sendOut.factory_id),
    edml_price: price,
    fdml_price: price && formattedMoney(Number(price)),
    currency_symbol: '€',
    fdml_money: formattedMoney(Number(price) * sum(parts.map(({ quantity }) => quantity))),
    fdml_retrieve_money: retrieves.length > 0 ? formattedMoney(sum(retrieves.map(retrieveMoney))) : '',
    process_order_state: String(sendOutState(sendOut)),
    edit_comments: sendOut.comments,
    cloth_fit: clothFit(order.yarns, rows),
    quantity_fit: quantityFit(
      rows,
      parts.map(({ quantity }) => quantity),
    ),
    retrieve: retrieves.map(retrieve => ({
      ...retrieveAnswer(order, at, sendOut, retrieve),
      fdml_money: formattedMoney(retrieveMoney(retrieve)),
    })),
  };
}

export function retrieveAnswer(order: YarnOrder, at: number, sendOut: SendOut, retrieve: Retrieve): Fields {
  // A retrieve has no rows of its own: its quantities follow the parts of its send-out, so the
  // rows are taken from there.
  const rows = rowsOf(order, at, sendOut);
  // The weight is stored as text. "12.5" goes out as "12.50" in edml_kilogram and unchanged in
  // fdml_kilogram, and an empty weight stays empty.
  return {
    process_order_retrieve_id: retrieve.id,
    fmd_process_order_retrieve_date: retrieve.date,
    process_order_retrieve_date: retrieve.date,
    edml_price: retrieve.price,
    edml_kilogram: retrieve.kilogram && Number(retrieve.kilogram).toFixed(2),
    fdml_kilogram: retrieve.kilogram,
    currency_symbol: '€',
    process_order_state: retrieve.finishes ? '3' : '1',
    cloth_fit: clothFit(order.yarns, rows),
    quantity_fit: quantityFit(rows, retrieve.quantities),
  };
}

/**
 * Gives an empty string for an unknown id, which the insert and update of orders take as the sign
 * that there is no such customer. rows is called apart from its server, so it must not depend on
 * "this".
 */
export function companyName({ rows }: ServerState, id: unknown): string {
  return String(rows('SELECT comp_name FROM company WHERE id = :id', { id: String(id) })[0]?.comp_name ?? '');
}

export function productNo({ rows }: ServerState, id: unknown): string {
  return String(
    rows('SELECT product_no FROM product WHERE id = :id', { id: String(id) })[0]?.product_no ?? '',
  );
}

/**
 * Without a targetId the parameter is null and that condition falls away, so pictures of any
 * target are found. Brand pictures use relation type 102, with the client as relation and the
 * brand as target.
 */
export function pictures({ rows }: ServerState, relationType: number, id: unknown, targetId?: unknown) {
  const found = rows(
    `SELECT id, relation_type, file_url FROM gallery WHERE relation_type = :relationType AND relation_id = :id
     AND (:targetId IS NULL OR target_id = :targetId) ORDER BY id`,
    { relationType, id: String(id), targetId: targetId === undefined ? null : String(targetId) },
  );
  return found.map(picture => ({ ...picture, relation_type: String(relationType) }));
}

function header(server: ServerState, order: YarnOrder): Fields {
  const { id, client_id, product_id, brand_name, brand_comments, is_urgent, production_type } = order;
  // An order stores its brand by name, so the id that the pictures need is looked up by client and
  // name. If there is no such brand, brand_pics is empty.
  const [brand] = server.rows(
    'SELECT id FROM client_brand_name WHERE client_id = :client_id AND brand_name = :brand_name',
    { client_id, brand_name },
  );
  return {
    id,
    production_order_id: orderNumberId(order),
    production_order_no: order.production_order_no,
    client_id,
    client_name: companyName(server, client_id),
    brand_name,
    brand_comments,
    product_id,
    product_no: productNo(server, product_id),
    is_urgent,
    production_type,
    brand_pics: brand ? pictures(server, 102, client_id, brand.id) : [],
    product_pics: pictures(server, 1, product_id),
    cloth_fit: clothFit(order.yarns, orderRows(order)),
  };
}

/** Yarn orders and other production orders share one list of numbers. */
export function orderNumberId({ id }: Pick<YarnOrder, 'id'>): string {
  // Shifts the id by 10,000, so order '7' has the number id "10007". The list's filter on
  // production_order_id compares with this value, not with the id.
  return String(10_000 + Number(id));
}

/**
 * The number of rows comes from quantities, not from the yarns. A yarn with fewer colours leaves
 * undefined behind the cast, which clothFit and quantityFit both cope with.
 */
export function orderRows({ yarns, quantities }: YarnOrder): YarnColor[][] {
  return quantities.map((_, row) => yarns.map(({ colors }) => colors[row] as YarnColor));
}

/**
 * Takes a position in order.processes, not a process type, and throws for a position that doesn't
 * exist, so callers needn't check the result.
 */
export function processAt(order: YarnOrder, at: number) {
  const process = order.processes[at];
  if (!process) throw new Error(`The order has no process ${at}.`);
  return process;
}

/**
 * A send-out may cover some of the rows, in its own order. Parts with row 2 and 0 give the third
 * and then the first row of the process; an unknown row gives an empty one.
 */
function rowsOf(order: YarnOrder, at: number, { parts }: SendOut): YarnColor[][] {
  const rows = rowsOfProcess(order, at);
  return parts.map(({ row }) => rows[row] ?? []);
}

function byType(order: YarnOrder, answer: (at: number) => Fields): Fields {
  // Types such as '7' and '2' are integer-like keys, which JavaScript lists in ascending order, so
  // the order of work can't be read from this object. processList keeps it by giving an array.
  return Object.fromEntries(order.processes.map(({ type }, at) => [type, answer(at)]));
}

function sentTo(order: YarnOrder, at: number): number {
  return sum(processAt(order, at).sendOuts.flatMap(({ parts }) => parts.map(({ quantity }) => quantity)));
}

function figuresOf(order: YarnOrder, at: number): Fields {
  const { sendOuts, cancelled } = processAt(order, at);
  // What has come back is not stored but worked out as sent less still out: 50 sent with 20 out
  // gives a retrieve_quantity of 30.
  const out = sum(sendOuts.flatMap(stillOut));
  return {
    process_state: String(processState(order, at)),
    ...quantityForms('sum_quantity', sentTo(order, at)),
    ...quantityForms('retrieve_quantity', sentTo(order, at) - out),
    stay_outside_quantity: String(sum(pendingAt(order, at))),
    cancel_process_state: sum(cancelled) > 0 ? '1' : '0',
  };
}

function viewedProcess(server: ServerState, order: YarnOrder, at: number, language: unknown): Fields {
  const { type, sendOuts, cancelled } = processAt(order, at);
  const rows = rowsOfProcess(order, at);
  // pending and cancelled are both indexed by the rows of the process, so they can share rows in
  // the quantity_fit of stay_outside and cancel.
  const pending = pendingAt(order, at);
  return {
    ...figuresOf(order, at),
    dd_process_order_type: processName(type, language),
    stay_outside: {
      ...quantityForms('quantity', sum(pending)),
      show_stay_detail: rows.length > 1,
      cloth_fit: clothFit(order.yarns, rows),
      quantity_fit: quantityFit(rows, pending),
    },
    ...(sum(cancelled) > 0 && {
      cancel: { cloth_fit: clothFit(order.yarns, rows), quantity_fit: quantityFit(rows, cancelled) },
    }),
    outside: sendOuts.map(sendOut => sendOutAnswer(server, order, at, sendOut)),
  };
}

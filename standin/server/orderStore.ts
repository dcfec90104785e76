import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import {
  changeRecord,
  findRecord,
  keptBeside,
  nextId,
  refusal,
  removeRecord,
  type StoredRecord,
} from './records';
import type { Fields } from './requestBody';
import { moveTags } from './tagPlaces';

/** An order as its last save sent it. */
export interface StoredOrder extends StoredRecord {
  lock_version: string;
  order_no: string;
  document: Fields;
}

export interface OrderStoreOptions {
  /** Of the server's actions, such as "/SaleOrder". */
  controller: string;
  /** What its answers call an order's id and its number. */
  idName: string;
  numberName: string;
  /** Begins the numbers that the server gives to orders that come without one. */
  numberPrefix: string;
  /** Why this order can't be stored; nothing when it can. */
  check?(document: Fields, server: ServerState): string | undefined;
  /** What else follows from a save or a removal, such as other stock. A new order has no former document. */
  onChange?(server: ServerState, document: Fields | undefined, former: Fields | undefined): void;
  /** What was stored before any app. */
  createSamples?(server: ServerState): StoredOrder[];
}

/**
 * The orders of one kind, with the actions that change them. Each save brings the whole order: what an update doesn't
 * name is gone. A repeated token never gets here, since the server answers it as before.
 */
export function createOrderStore(options: OrderStoreOptions) {
  const { controller, idName, numberName, numberPrefix, check, onChange, createSamples } = options;
  const ordersOf = keptBeside(server => createSamples?.(server) ?? []);

  function savedAnswer(order: StoredOrder | undefined): Answer {
    if (!order) return {};
    return { rs: { [idName]: order.id, [numberName]: order.order_no, lock_version: order.lock_version } };
  }

  function insert({ body, server }: ActionCall): Answer {
    const reason = check?.(body, server);
    if (reason) return refusal(reason);
    const orders = ordersOf(server);
    const id = nextId(orders);
    const order_no = String(body[numberName] || `${numberPrefix}${id.padStart(6, '0')}`);
    const order = { id, lock_version: '1', order_no, document: body };
    orders.push(order);
    moveTags(server, { controller, order }, undefined);
    onChange?.(server, body, undefined);
    return savedAnswer(order);
  }

  function update({ body, server }: ActionCall): Answer {
    const reason = check?.(body, server);
    if (reason) return refusal(reason);
    const orders = ordersOf(server);
    const number = body[numberName] ? { order_no: String(body[numberName]) } : {};
    const order = findRecord(orders, body.id);
    const former = order?.document;
    const answer = changeRecord(orders, body, { ...number, document: body });
    if (answer.status !== undefined) return answer;
    if (order) moveTags(server, { controller, order }, former);
    onChange?.(server, body, former);
    return savedAnswer(order);
  }

  function remove({ query, body, server }: ActionCall): Answer {
    const id = query.id ?? body.id;
    const order = findRecord(ordersOf(server), id);
    const answer = removeRecord(ordersOf(server), id);
    if (order) {
      moveTags(server, { controller, order: { ...order, document: {} } }, order.document);
      onChange?.(server, undefined, order.document);
    }
    return answer;
  }

  const actions: Record<string, Action> = {
    [`${controller}/insert`]: insert,
    [`${controller}/update`]: update,
    [`${controller}/delete`]: remove,
  };
  return { actions, ordersOf };
}

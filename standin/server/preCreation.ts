import { REFUSED_PRODUCT, type SupplierOrder } from '../company/supplierOrders';
import type { ActionCall, Answer, ServerState } from './businessServer';
import { keptBeside } from './records';
import type { Fields } from './requestBody';
import { settleGoods } from './supplierGoods';
import { rowOfNumbers } from './supplierRows';

interface Task {
  total: number;
  created: number;
  failedTask: { product_no: string; error: string }[];
  isDone: boolean;
}

/** A stream's way of going wrong: nothing more comes, it ends, the line breaks, or something else has answered. */
export type StreamFault = 'silent' | 'ends' | 'breaks' | 'garbled';

/** Each product takes the server so long. */
const CREATION = 600;

const tasksOf = keptBeside(() => new Map<string, Task>());

/** Begins to create what the company lacks of an order; the answer doesn't wait for it. */
export function preCreate(server: ServerState, order: SupplierOrder, supplier: Fields): Answer {
  const rows = order.lines
    .map(line => rowOfNumbers(server, line, String(supplier.factory_id)))
    .filter(({ product_id }) => !product_id);
  if (rows.length === 0) return { status: 2, info: 'They are there already.', data: { need_sync: 1 } };
  const tasks = tasksOf(server);
  const task_id = `pre/${tasks.size + 1}`;
  const task: Task = { total: rows.length, created: 0, failedTask: [], isDone: false };
  tasks.set(task_id, task);
  void createAll(server, task, rows, supplier);
  return { data: { task_id } };
}

async function createAll(server: ServerState, task: Task, rows: Fields[], supplier: Fields): Promise<void> {
  for (const row of rows) {
    await pause(CREATION);
    if (Number(row.order_product_id) === REFUSED_PRODUCT) {
      task.failedTask.push({ product_no: String(row.order_product_no), error: 'The number is taken' });
    } else {
      settleGoods(server, { ...row, ...supplier, currency_id: supplier.factory_currency_id });
      task.created += 1;
    }
  }
  task.isDone = true;
}

/** Tells how far a task is until it is done, or until the stream goes wrong after its first message. */
export async function* followPreCreation(
  { query, server }: ActionCall,
  fault?: StreamFault,
): AsyncGenerator<string> {
  const task = tasksOf(server).get(String(query.task_id));
  if (!task) {
    yield event({ status: 0, info: 'There is no such task.' });
    return;
  }
  for (;;) {
    const { created, total, failedTask, isDone } = task;
    yield event({ status: 1, info: '', created, total, failedTask, state: isDone ? 'done' : 'running' });
    if (isDone || fault === 'ends') return;
    if (fault === 'breaks') throw new Error('The line broke.');
    if (fault === 'garbled') yield 'data: <html>\n\n';
    if (fault === 'silent') await new Promise(() => {});
    await pause(CREATION);
  }
}

function event(message: object): string {
  return `data: ${JSON.stringify(message)}\n\n`;
}

/** Keeps no process alive. */
function pause(milliseconds: number): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, milliseconds).unref());
}

/** A yarn production order, and how its goods pass from process to process. */
export interface YarnOrder {
  id: string;
  lock_version: string;
  production_order_no: string;
  /** 2026-12-23 */
  date: string;
  client_id: string;
  product_id: string;
  brand_name: string;
  brand_comments: string;
  is_urgent: string;
  production_type: string;
  isCompleted: boolean;
  printing_times: number;
  yarns: Yarn[];
  /** Of each colour row. */
  quantities: number[];
  /** In the order in which goods pass through them. */
  processes: YarnProcess[];
}

export interface Yarn {
  cloth_id: string;
  cloth_name: string;
  cloth_type: string;
  /** Of each colour row. */
  colors: YarnColor[];
}

export interface YarnColor {
  color_id: string;
  color_no: string;
  color_name: string;
}

export interface YarnProcess {
  type: string;
  price: string;
  sendOuts: SendOut[];
  /** By row, what needs no such process. */
  cancelled: number[];
}

export interface SendOut {
  id: string;
  number: string;
  factory_id: string;
  date: string;
  price: string;
  comments: string;
  isFinished: boolean;
  /** Some of the process's rows, by their places. */
  parts: { row: number; quantity: number }[];
  retrieves: Retrieve[];
}

export interface Retrieve {
  id: string;
  date: string;
  price: string;
  kilogram: string;
  finishes: boolean;
  /** Of each part of its send-out. */
  quantities: number[];
}

export const PROCESS_ORDER = ['7', '2', '3', '6', '9', '5'];
export const DYEING = '3';
const greige: YarnColor = { color_id: '2', color_no: '002', color_name: 'White' };

export const sum = (quantities: readonly (number | undefined)[]): number =>
  quantities.reduce<number>((total, quantity) => total + (quantity ?? 0), 0);

export function isColored({ yarns }: YarnOrder): boolean {
  return yarns.some(({ cloth_type }) => cloth_type === '2');
}

/** Undyed goods are all the same, whatever colour they are for. */
function isMerged(order: YarnOrder, at: number): boolean {
  const dyeing = order.processes.findIndex(({ type }) => type === DYEING);
  return !isColored(order) && (dyeing < 0 || at < dyeing);
}

/** The colours of each row of a process, one for each yarn. */
export function rowsOfProcess(order: YarnOrder, at: number): YarnColor[][] {
  if (isMerged(order, at)) return [order.yarns.map(() => greige)];
  return order.quantities.map((_, row) => order.yarns.map(({ colors }) => colors[row] ?? greige));
}

/** What may be sent to a process so far: the whole order to the first, to others what the one before is done with. */
function arrivedAt(order: YarnOrder, at: number): number[] {
  const rows = rowsOfProcess(order, at).length;
  const before = at === 0 ? order.quantities : doneWith(order, at - 1);
  if (before.length === rows) return before;
  let left = sum(before);
  if (rows === 1) return [left];
  return order.quantities.map(quantity => {
    const share = Math.min(left, quantity);
    left -= share;
    return share;
  });
}

function doneWith(order: YarnOrder, at: number): number[] {
  const { sendOuts = [], cancelled = [] } = order.processes[at] ?? {};
  return rowsOfProcess(order, at).map(
    (_, row) => sum(sendOuts.map(sendOut => returned(sendOut, row))) + (cancelled[row] ?? 0),
  );
}

function returned({ parts, retrieves, isFinished }: SendOut, row: number): number {
  const part = parts.findIndex(candidate => candidate.row === row);
  if (isFinished && retrieves.length === 0) return parts[part]?.quantity ?? 0;
  return sum(retrieves.map(({ quantities }) => quantities[part]));
}

/** By row, what waits to be sent out. */
export function pendingAt(order: YarnOrder, at: number): number[] {
  const { sendOuts = [], cancelled = [] } = order.processes[at] ?? {};
  return arrivedAt(order, at).map((arrived, row) => {
    const sent = sum(
      sendOuts.flatMap(({ parts }) => parts.map(part => (part.row === row ? part.quantity : 0))),
    );
    return Math.max(0, arrived - sent - (cancelled[row] ?? 0));
  });
}

/** What is still at the factory, by part. */
export function stillOut({ parts, retrieves }: SendOut): number[] {
  return parts.map(({ quantity }, at) => quantity - sum(retrieves.map(({ quantities }) => quantities[at])));
}

/** 1 open, 2 all back, 3 finished. */
export function sendOutState(sendOut: SendOut): 1 | 2 | 3 {
  if (sendOut.isFinished) return 3;
  return sum(stillOut(sendOut)) <= 0 ? 2 : 1;
}

/** 1 pending, 2 in progress, 3 completed. */
export function processState(order: YarnOrder, at: number): 1 | 2 | 3 {
  const { sendOuts = [] } = order.processes[at] ?? {};
  if (sendOuts.length === 0) return 1;
  const isComplete =
    sendOuts.every(sendOut => sendOutState(sendOut) > 1) &&
    sum(pendingAt(order, at)) === 0 &&
    (order.isCompleted || sum(arrivedAt(order, at)) >= sum(order.quantities));
  return isComplete ? 3 : 2;
}

/** Where the order stands: the first process with goods outside or waiting. */
export function currentProcess(order: YarnOrder): string {
  const isCurrent = (_: YarnProcess, at: number) =>
    processState(order, at) === 2 || sum(pendingAt(order, at)) > 0;
  return order.processes.find(isCurrent)?.type ?? '';
}

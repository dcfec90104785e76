/*
 * Carries out what the app does with one process of a yarn order: sending goods out, taking them
 * back, and cancelling what waits. A call first finds its order and the place of the process, then
 * runs the named action, which for existing records goes through a wrapper that looks up the
 * send-out or the retrieve. The actions change the order's objects in place, and check quantities
 * before they store anything. Quantities that wait or are cancelled are listed by the row of the
 * process, but those of a retrieve by the parts of its send-out.
 */
import {
  DYEING,
  pendingAt,
  type Retrieve,
  rowsOfProcess,
  type SendOut,
  stillOut,
  sum,
  type YarnColor,
  type YarnOrder,
} from '../company/yarnOrderFlow';
import { sendOutNumber } from '../company/yarnOrders';
import type { ActionCall, Answer } from './businessServer';
import { defaultFactory, priceOfFactory } from './processFactories';
import { refusal } from './records';
import type { Fields } from './requestBody';
import {
  clothFit,
  companyName,
  processAt,
  processName,
  quantityFit,
  retrieveAnswer,
  sendOutAnswer,
} from './yarnOrderAnswer';
import { entriesOf, findYarnOrder, readDay } from './yarnOrders';

const GONE = 'It was deleted meanwhile.';

/**
 * A call for which the order and the process have been found, so the actions needn't look for them
 * again.
 */
interface ProcessCall extends ActionCall {
  order: YarnOrder;
  /** The place of the process in the order. */
  at: number;
}

export function processOrder(call: ActionCall): Answer {
  const { id, process_order_type, process_order_action } = call.body;
  const order = findYarnOrder(call.server, id);
  if (!order) return refusal(GONE);
  // The type may come as a number, hence the conversion. The place found here, not the type, is
  // what later steps pass on.
  const at = order.processes.findIndex(({ type }) => type === String(process_order_type));
  if (at < 0) return refusal('The order has no such process.');
  const action = actions[String(process_order_action)];
  return action ? action({ ...call, order, at }) : refusal(`No action ${process_order_action}`);
}

/**
 * The table is filled while the module loads and calls the two wrappers at once. They stand
 * further down, which works because function declarations are hoisted; as constants they would
 * fail here.
 */
const actions: Record<string, (call: ProcessCall) => Answer> = {
  add: proposeSendOut,
  insert: insertSendOuts,
  cancel({ order, at }) {
    const process = processAt(order, at);
    // Adds to what was cancelled before: 3 waiting and 2 cancelled make 5.
    process.cancelled = pendingAt(order, at).map((quantity, row) => quantity + (process.cancelled[row] ?? 0));
    return {};
  },
  edit: withSendOut(({ server, order, at, query }, sendOut) => ({
    rs: {
      dd_process_order_type: processName(processAt(order, at).type, query.l),
      outside: [sendOutAnswer(server, order, at, sendOut)],
    },
  })),
  update: withSendOut((call, sendOut) => {
    const { order, at, body } = call;
    // Fields read anew include an empty list of retrieves, which would wipe out existing ones. So
    // a change is allowed only before the first goods return.
    if (sendOut.retrieves.length > 0) return refusal('Goods have come back already.');
    const process = processAt(order, at);
    const others = process.sendOuts.filter(other => other !== sendOut);
    const { sendOuts } = process;
    // Takes the send-out away for the moment, so that its own quantities aren't held against the
    // change when the pending ones are worked out.
    process.sendOuts = others;
    const changed = readSendOuts(call, pendingAt(order, at));
    // Has to come before the refusal below, or a refused change would lose the send-out.
    process.sendOuts = sendOuts;
    if (typeof changed === 'string') return refusal(changed);
    // The fields read have a blank id and number; leaving them out keeps the stored ones.
    const { id: _, number: __, ...fields } = changed[0] ?? sendOut;
    if (entriesOf(body.outside).length > 0) Object.assign(sendOut, fields);
    return {};
  }),
  delete: withSendOut(({ order, at }, sendOut) => {
    if (sendOut.retrieves.length > 0) return refusal('Goods have come back already.');
    const process = processAt(order, at);
    process.sendOuts = process.sendOuts.filter(other => other !== sendOut);
    return {};
  }),
  setFinishDetailState: withSendOut(({ body }, sendOut) => {
    sendOut.isFinished = String(body.type) === '1';
    return {};
  }),
  retrieveEdit: withRetrieve(({ order, at }, sendOut, retrieve) => ({
    rs: { retrieve: [retrieveAnswer(order, at, sendOut, retrieve)] },
  })),
  retrieveInsert: withSendOut((call, sendOut) => {
    const [sent = {}] = entriesOf(call.body.retrieve);
    const retrieve = readRetrieve(call, sendOut, sent, stillOut(sendOut));
    if (typeof retrieve === 'string') return refusal(retrieve);
    // Counts on from the highest last two digits: after 01 and 03 comes 04, so a gap isn't filled
    // and no id occurs twice.
    const number = Math.max(0, ...sendOut.retrieves.map(({ id }) => Number(id.slice(-2)))) + 1;
    sendOut.retrieves.push({ ...retrieve, id: `${sendOut.id}${String(number).padStart(2, '0')}` });
    // A retrieve can finish the send-out, but one that doesn't finish leaves an earlier finish
    // standing.
    sendOut.isFinished ||= retrieve.finishes;
    return {};
  }),
  retrieveUpdate: withRetrieve((call, sendOut, former) => {
    const [sent = {}] = entriesOf(call.body.retrieve);
    // Gives back what this retrieve took before: with 3 still out and 5 in the former version, up
    // to 8 may be entered.
    const free = stillOut(sendOut).map((quantity, part) => quantity + (former.quantities[part] ?? 0));
    const retrieve = readRetrieve(call, sendOut, sent, free);
    if (typeof retrieve === 'string') return refusal(retrieve);
    Object.assign(former, retrieve, { id: former.id });
    // Worked out from all retrieves, since the changed one may have been the one that finished the
    // send-out.
    sendOut.isFinished = sendOut.retrieves.some(({ finishes }) => finishes);
    return {};
  }),
  retrieveDelete: withRetrieve((_, sendOut, retrieve) => {
    sendOut.retrieves = sendOut.retrieves.filter(other => other !== retrieve);
    sendOut.isFinished = sendOut.retrieves.some(({ finishes }) => finishes);
    return {};
  }),
};

/** Dyers get their colours by halves; every fifth order leaves it to the user. */
function proposeSendOut({ server, order, at, body, query }: ProcessCall): Answer {
  const { type, sendOuts, cancelled } = processAt(order, at);
  const rows = rowsOfProcess(order, at);
  // The quantities come either from what was cancelled, to send it out after all, or from what
  // still waits.
  const quantities = body.is_cancel ? rows.map((_, row) => cancelled[row] ?? 0) : pendingAt(order, at);
  if (sum(quantities) === 0) return refusal('Nothing waits to be sent out.');
  // The factory of the latest send-out is proposed again; the company's default serves only the
  // first time.
  const factory_id = sendOuts.at(-1)?.factory_id ?? defaultFactory(server, type);
  const proposal = (places: readonly number[], factory: string) => ({
    factory_id: factory,
    factory_name: companyName(server, factory),
    edml_price: priceOfFactory(factory, type),
    edit_comments: '',
    ...layout(order, rows, quantities, places),
  });
  const name = { dd_process_order_type: processName(type, query.l) };
  const all = rows.map((_, row) => row);
  // Other processes get a single proposal with all rows, even those where nothing waits.
  if (type !== DYEING) return { rs: { ...name, outside: [proposal(all, factory_id)] } };
  const waiting = all.filter(row => (quantities[row] ?? 0) > 0);
  // The first share takes the odd row: 5 waiting rows are split into 3 and 2. A single one leaves
  // the second share empty, and the filter drops it.
  const half = Math.ceil(waiting.length / 2);
  const shares = [waiting.slice(0, half), waiting.slice(half)].filter(share => share.length > 0);
  const outside = shares.map((share, part) =>
    proposal(share, part === 0 ? factory_id : defaultFactory(server, type, 1)),
  );
  // An order such as 15 gets no proposals, but the waiting rows are told in any case, so the user
  // can share them out.
  return {
    rs: {
      ...name,
      outside: Number(order.id) % 5 === 0 ? [] : outside,
      stay_outtside: layout(order, rows, quantities, waiting),
    },
  };
}

function insertSendOuts(call: ProcessCall): Answer {
  const { order, at, body } = call;
  const process = processAt(order, at);
  const rows = rowsOfProcess(order, at);
  const isCancelled = String(body.is_cancel) === '1';
  // What is free is read before anything is stored, and the cancelled rest is later worked out
  // from this same list.
  const free = isCancelled ? rows.map((_, row) => process.cancelled[row] ?? 0) : pendingAt(order, at);
  const sendOuts = readSendOuts(call, free);
  if (typeof sendOuts === 'string') return refusal(sendOuts);
  if (sendOuts.length === 0) return refusal('There is nothing to send out.');
  addSendOuts(order, at, sendOuts);
  if (isCancelled) {
    // Several send-outs may draw on one row, so their parts are summed: 5 cancelled with 2 and 1
    // sent leave 2.
    const taken = sendOuts.flatMap(({ parts }) => parts);
    process.cancelled = free.map(
      (quantity, row) => quantity - sum(taken.filter(part => part.row === row).map(part => part.quantity)),
    );
  }
  return {};
}

/**
 * Stores the send-outs under their final numbers. The highest number is looked up anew in each
 * round, as the push before has raised it, and the number is spread last to replace the blank id.
 */
export function addSendOuts(order: YarnOrder, at: number, sendOuts: readonly SendOut[]): void {
  const process = processAt(order, at);
  for (const sendOut of sendOuts) {
    const last = Math.max(0, ...process.sendOuts.map(({ id }) => Number(id.slice(-2))));
    process.sendOuts.push({ ...sendOut, ...sendOutNumber(order, process.type, last + 1) });
  }
}

/** The sent ones that hold anything, or why they can't be stored. */
export function readSendOuts(
  { order, at, body }: Pick<ProcessCall, 'order' | 'at' | 'body'>,
  free: readonly number[],
): SendOut[] | string {
  const rows = rowsOfProcess(order, at);
  // A running balance for the whole call, in a copy so that the caller's list stays as it was.
  // With 10 free, two send-outs of 6 leave 4 and then -2: the second is refused.
  const left = [...free];
  const sendOuts: SendOut[] = [];
  for (const sent of entriesOf(body.outside)) {
    const parts = readQuantities(sent, rows).filter(({ quantity }) => quantity > 0);
    // Comes before the check of the factory, so an entry without quantities needs none.
    if (parts.length === 0) continue;
    if (!sent.factory_id) return 'The factory is missing.';
    for (const { row, quantity } of parts) {
      left[row] = (left[row] ?? 0) - quantity;
      if (left[row] < 0) return `Only ${free[row] ?? 0} of ${colorName(rows[row])} are there.`;
    }
    sendOuts.push({
      id: '',
      number: '',
      factory_id: String(sent.factory_id),
      date: readDay(sent.process_order_date),
      price: String(sent.price ?? ''),
      comments: String(sent.comments ?? ''),
      isFinished: false,
      parts,
      retrieves: [],
    });
  }
  return sendOuts;
}

/** By the colours of the first yarn: a send-out holds some of the rows. */
function readQuantities(sent: Fields, rows: readonly YarnColor[][]): SendOut['parts'] {
  const [first = {}] = entriesOf(sent.quantity_fit);
  return entriesOf(first.detail).map(({ color_id, quantity }, place) => {
    // A colour that matches no row counts by its position in the list. Rows are known by their
    // first colour.
    const row = rows.findIndex(colors => colors[0]?.color_id !== '' && colors[0]?.color_id === color_id);
    return { row: row < 0 ? place : row, quantity: Number(quantity) || 0 };
  });
}

function readRetrieve(
  { order, at }: ProcessCall,
  sendOut: SendOut,
  sent: Fields,
  free: readonly number[],
): Omit<Retrieve, 'id'> | string {
  const rows = rowsOfProcess(order, at);
  const read = readQuantities(sent, rows);
  // Brings what was sent into the order of the send-out's parts; a part that isn't mentioned gets
  // 0.
  const quantities = sendOut.parts.map(({ row }) =>
    sum(read.filter(part => part.row === row).map(part => part.quantity)),
  );
  // Both lists go by part here, so the message has to go through the part to its row for the
  // colour.
  const excess = quantities.findIndex((quantity, part) => quantity > (free[part] ?? 0));
  if (excess >= 0) {
    return `Only ${free[excess]} of ${colorName(rows[sendOut.parts[excess]?.row ?? 0])} are at the factory.`;
  }
  return {
    date: readDay(sent.process_order_retrieve_date),
    price: String(sent.price ?? ''),
    kilogram: String(sent.kilogram ?? ''),
    finishes: String(sent.process_order_state) === '3',
    quantities,
  };
}

function withSendOut(act: (call: ProcessCall, sendOut: SendOut) => Answer) {
  return (call: ProcessCall): Answer => {
    const { order, at, body } = call;
    // An id in the body itself wins; otherwise that of the first entry counts, with send-outs
    // looked at before retrieves.
    const [sent] = [...entriesOf(body.outside), ...entriesOf(body.retrieve)];
    const id = String(body.process_order_id ?? sent?.process_order_id);
    const sendOut = processAt(order, at).sendOuts.find(candidate => candidate.id === id);
    return sendOut ? act(call, sendOut) : refusal(GONE);
  };
}

function withRetrieve(act: (call: ProcessCall, sendOut: SendOut, retrieve: Retrieve) => Answer) {
  // Built on the other wrapper, so a missing send-out is refused before its retrieve is looked
  // for.
  return withSendOut((call, sendOut) => {
    const [sent] = entriesOf(call.body.retrieve);
    const id = String(call.body.process_order_retrieve_id ?? sent?.process_order_retrieve_id);
    const retrieve = sendOut.retrieves.find(candidate => candidate.id === id);
    return retrieve ? act(call, sendOut, retrieve) : refusal(GONE);
  });
}

function layout(
  { yarns }: YarnOrder,
  rows: readonly YarnColor[][],
  quantities: readonly number[],
  places: readonly number[],
): Fields {
  // Both results follow the order of the places: [2, 0] gives the third row and then the first, in
  // colours as in quantities.
  const chosen = places.map(row => rows[row] ?? []);
  return {
    cloth_fit: clothFit(yarns, chosen),
    quantity_fit: quantityFit(
      chosen,
      places.map(row => quantities[row] ?? 0),
    ),
  };
}

function colorName(colors: readonly YarnColor[] = []): string {
  return colors[0]?.color_name || 'these';
}

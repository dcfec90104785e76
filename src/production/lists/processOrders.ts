import { recordOf, recordsOf } from '#/data/serverValues';
import type { ApiEnvelope } from '#/network/HttpClient';
import { textOf } from '#/utils/textOf';
import { type ColorRow, clothFitOf, quantityFitOf, type YarnColumn } from '../yarn/colorRows';
import { ProcessOrder } from '../yarn/productionApi';
import { type OutsourcingRow, quantityOfRow, type SendOutQuantity } from '../yarn/sendOuts';
import {
  type ColorLayout,
  type RetrieveRecord,
  readColorLayout,
  readRetrieve,
  readSendOut,
  type SendOutRecord,
} from '../yarn/yarnProduction';

/** What the server does with the process orders of a yarn production order. */
export type ProcessOrderAction =
  | 'add'
  | 'edit'
  | 'insert'
  | 'update'
  | 'delete'
  | 'cancel'
  | 'retrieveEdit'
  | 'retrieveInsert'
  | 'retrieveUpdate'
  | 'retrieveDelete'
  | 'setFinishDetailState';

/** Shows nothing itself, not even a lost connection. */
export function sendProcessOrderAction(
  orderId: string,
  action: ProcessOrderAction,
  processId: string | number,
  fields?: Record<string, unknown>,
): Promise<ApiEnvelope> {
  return ProcessOrder({
    id: orderId,
    process_order_action: action,
    process_order_type: processId,
    ...fields,
  });
}

/** What the server proposes to send out, or the send-out to edit. */
export interface SendOutProposal {
  /** The process's name. */
  dd_process_order_type: string;
  /** Dyeing has one for each factory with its colours, every other process one that holds all rows. */
  outside: SendOutRecord[];
  /** All that waits, for dyeing alone. The server spells it so. */
  stay_outtside: ColorLayout;
}

export function readSendOutProposal(rs: unknown): SendOutProposal {
  const { dd_process_order_type, outside, stay_outtside } = recordOf(rs);
  return {
    dd_process_order_type: textOf(dd_process_order_type),
    outside: recordsOf(outside).map(readSendOut),
    stay_outtside: readColorLayout(recordOf(stay_outtside)),
  };
}

/** The retrieve in the answer to "retrieveEdit". */
export function readRetrieveToEdit(rs: unknown): RetrieveRecord {
  return readRetrieve(recordsOf(recordOf(rs).retrieve)[0]);
}

/**
 * The `outside` of "insert" and "update". Each quantity belongs to the row whose key it has, wherever it stands: dyeing
 * moves rows from one send-out to another.
 */
export function buildSendOutPayload(
  sendOuts: readonly OutsourcingRow[],
  columns: readonly YarnColumn[],
  rowsOf: (sendOut: OutsourcingRow) => readonly ColorRow[],
  edited?: Pick<SendOutRecord, 'id' | 'process_order_id'>,
): object[] {
  return sendOuts.map(sendOut => {
    const rows = rowsOf(sendOut);
    return {
      factory_id: sendOut.company.id,
      process_order_date: sendOut.date,
      price: sendOut.price,
      comments: sendOut.mark,
      quantity_fit: quantityFitOf(rows, row => quantityOfRow(sendOut, row.id) || '0'),
      cloth_fit: clothFitOf(columns, rows),
      ...(edited && { id: edited.id, process_order_id: edited.process_order_id }),
    };
  });
}

export interface RetrieveSubmission {
  process_order_id: string;
  /** In the user's form. */
  date: string;
  edml_price: string;
  kilogram: string;
  /** The send-out is finished with it. */
  finishes: boolean;
  /** `givenClothFit` of the send-out or, when edited, of the retrieve. */
  clothFit: unknown;
  rows: readonly ColorRow[];
  quantities: readonly SendOutQuantity[];
  /** Of the retrieve being edited. */
  process_order_retrieve_id?: string;
}

/** The `retrieve` of "retrieveInsert" and "retrieveUpdate". */
export function buildRetrievePayload(retrieve: RetrieveSubmission): object[] {
  const { rows, quantities, process_order_retrieve_id } = retrieve;
  return [
    {
      process_order_id: retrieve.process_order_id,
      process_order_retrieve_date: retrieve.date || undefined,
      price: retrieve.edml_price,
      kilogram: retrieve.kilogram,
      process_order_state: retrieve.finishes ? 3 : 1,
      cloth_fit: retrieve.clothFit,
      quantity_fit: quantityFitOf(rows, ({ id }) => quantities.find(({ key }) => key === id)?.quantity ?? ''),
      ...(process_order_retrieve_id && { process_order_retrieve_id }),
    },
  ];
}

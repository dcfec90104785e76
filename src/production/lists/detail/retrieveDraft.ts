/*
 * Makes the draft of a retrieve, either a new one from what a send-out still lacks or one from a
 * stored retrieve. Both ways share `goodsOf` and differ in the quantity they give for a row's
 * position. Layout and quantities are matched by that position alone.
 */
import { deleteDecimalZeroEnd, formatQuantity } from '#/utils/numberText';
import { type ColorRow, colorRowsOf, type YarnColumn, yarnColumnsOf } from '../../yarn/colorRows';
import { sumOfQuantities } from '../../yarn/quantities';
import type { SendOutQuantity } from '../../yarn/sendOuts';
import { type RetrieveRecord, retrievedQuantity, type SendOutRecord } from '../../yarn/yarnProduction';

/** What comes back of a send-out, as it is edited. */
export interface RetrieveDraft {
  columns: YarnColumn[];
  rows: ColorRow[];
  /**
   * Each `key` is the `id` of a row, and the quantity starts as the one in `rows`.
   */
  outingData: SendOutQuantity[];
  /** In the user's form. */
  date: string;
  /** As typed. */
  amount: string;
  /** Nothing else will come back. */
  finished: boolean;
}

/** Proposes all that is still at the factory. */
export function newRetrieve(sendOut: SendOutRecord): RetrieveDraft {
  return {
    ...goodsOf(sendOut.cloth_fit, at => stillOutside(sendOut, at)),
    date: sendOut.fmd_process_order_date,
    amount: '',
    finished: false,
  };
}

export function retrieveToEdit(retrieve: RetrieveRecord): RetrieveDraft {
  return {
    ...goodsOf(retrieve.cloth_fit, at => formatQuantity(retrievedQuantity(retrieve.quantity_fit[at]))),
    date: retrieve.fmd_process_order_retrieve_date,
    amount: deleteDecimalZeroEnd(retrieve.edml_kilogram),
    finished: retrieve.process_order_state !== 1,
  };
}

function goodsOf(clothFit: SendOutRecord['cloth_fit'], quantityOfRow: (at: number) => string) {
  const rows = colorRowsOf(clothFit, quantityOfRow);
  const outingData = rows.map(({ id, quantity }) => ({ key: id, quantity }));
  return { columns: yarnColumnsOf(clothFit), rows, outingData };
}

/** Nothing where a retrieve doesn't say how much it brought. */
function stillOutside({ quantity_fit, retrieve }: SendOutRecord, at: number): string {
  const sent = quantity_fit[at]?.quantity ?? '';
  if (retrieve.length === 0) return sent;
  const back = retrieve.map(record => {
    const row = record.quantity_fit[at];
    // NaN marks a row that the retrieve lacks, as 0 would claim that nothing came back.
    return row ? Number(retrievedQuantity(row)) : Number.NaN;
  });
  // One unknown retrieve is enough to make the rest unknown, so nothing is proposed.
  if (back.some(Number.isNaN)) return '';
  const left = sumOfQuantities([sent, ...back.map(quantity => -quantity)]);
  // For 100 sent with 30 and 50 back this gives "20". If 110 came back, the field stays empty.
  return left > 0 ? String(left) : '';
}

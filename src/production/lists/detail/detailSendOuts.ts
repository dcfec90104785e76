/*
 * Fills the popup for a stored send-out and divides the colours of a dyeing order among factories.
 * Rows are the common ground: a send-out holds only row keys with quantities, and the colour of a
 * key is looked up in `rows`. A new choice first settles every existing send-out, and only then
 * gathers the rows that none of them holds.
 */
import { colorRowsOf, yarnColumnsOf } from '../../yarn/colorRows';
import { newSendOut, type OutsourcingRow } from '../../yarn/sendOuts';
import {
  colorIdOf,
  colorsOfSendOut,
  editableQuantity,
  type WaitingGoods,
  withoutSharedRows,
} from '../listSendOuts';
import type { SendOutProposal } from '../processOrders';

/** The send-out to edit, with its own rows. */
export function fillSendOutPopupForEdit({ outside }: SendOutProposal, today: string): WaitingGoods {
  // Only the first send-out supplies columns and rows. Dates are matched by position, so
  // `withoutSharedRows` has to keep the order of `outside`.
  const { cloth_fit = [], quantity_fit = [] } = outside[0] ?? {};
  const rows = colorRowsOf(cloth_fit, at => editableQuantity(quantity_fit[at]));
  return {
    columns: yarnColumnsOf(cloth_fit),
    rows,
    sendOuts: withoutSharedRows(outside, rows, today).map((sendOut, at) => ({
      ...sendOut,
      date: outside[at]?.fmd_process_order_date || today,
    })),
    colors: [],
  };
}

/**
 * The send-out gets exactly these colours, each with the quantity that it had so far. No factory is left with a single
 * colour by this: what nobody has any more goes into a new send-out, for another factory.
 */
export function applyDyeingColorSelection(
  { rows, colors }: Pick<WaitingGoods, 'rows' | 'colors'>,
  sendOuts: readonly OutsourcingRow[],
  key: string,
  colorIds: readonly string[],
  today: string,
): OutsourcingRow[] {
  if (colorIds.length === 0 && sendOuts.length === 1) return [...sendOuts];
  const former = sendOuts.flatMap(({ outingData }) => outingData);
  const colorOfRow = new Map(rows.map(row => [row.id, colorIdOf(row)]));
  // Goes through `rows`, so the result keeps the table's order. A quantity from any send-out moves
  // along with its row, and the row's own serves only where nobody held it.
  const quantitiesOf = (isTaken: (rowId: string, colorId: string) => boolean) =>
    rows
      .filter(row => isTaken(row.id, colorIdOf(row)))
      .map(({ id, quantity }) => former.find(entry => entry.key === id) ?? { key: id, quantity });

  const kept = sendOuts.flatMap(sendOut => {
    if (sendOut.key === key) {
      const outingData = quantitiesOf((_, colorId) => colorIds.includes(colorId));
      return colorIds.length === 0 ? [] : [{ ...sendOut, outingData }];
    }
    const outingData = sendOut.outingData.filter(
      entry => !colorIds.includes(colorOfRow.get(entry.key) ?? ''),
    );
    // A send-out that had a single colour from the start stays, as only a loss can drop it.
    const hasLost = outingData.length < sendOut.outingData.length;
    const isDropped = hasLost && colorsOfSendOut(rows, { ...sendOut, outingData }).length <= 1;
    return isDropped ? [] : [{ ...sendOut, outingData }];
  });

  const held = new Set(kept.flatMap(({ outingData }) => outingData.map(entry => entry.key)));
  // Rows whose colour isn't among `colors` are left out and not handed to a new factory.
  const free = quantitiesOf((rowId, colorId) => !held.has(rowId) && colors.some(({ id }) => id === colorId));
  return free.length === 0 ? kept : [...kept, newSendOut(today, free)];
}

import { formatQuantity } from '#/utils/numberText';
import { type ColorRow, colorRowsOf, type YarnColumn, yarnColumnsOf } from '../yarn/colorRows';
import { type DyeingColorOption, dyeingColorsOf } from '../yarn/DyeingColorSelectPopup';
import { newSendOut, type OutsourcingRow, remaindersOf, type SendOutQuantity } from '../yarn/sendOuts';
import type { ColorLayout, FittedQuantity, SendOutRecord } from '../yarn/yarnProduction';
import type { SendOutProposal } from './processOrders';

/** What the popup of the list begins with: all that waits for one process. */
export interface WaitingGoods {
  columns: YarnColumn[];
  /** With the quantities that wait. */
  rows: ColorRow[];
  sendOuts: OutsourcingRow[];
  /** Of dyeing alone, which divides colours in place of quantities. */
  colors: DyeingColorOption[];
}

export function fillSendOutPopupForAdd(
  { outside, stay_outtside }: SendOutProposal,
  isDyeing: boolean,
  today: string,
): WaitingGoods {
  const [first] = outside;
  const layout: ColorLayout = (isDyeing ? stay_outtside : first) ?? { cloth_fit: [], quantity_fit: [] };
  const rows = colorRowsOf(layout.cloth_fit, at => editableQuantity(layout.quantity_fit[at]));
  const goods = { columns: yarnColumnsOf(layout.cloth_fit), rows };
  if (!isDyeing) {
    return { ...goods, sendOuts: [{ ...toFactory(first, today), outingData: whole(rows) }], colors: [] };
  }
  // Nothing proposed: one factory gets all colours, and they can be divided from there.
  if (!first) {
    return {
      ...goods,
      sendOuts: [newSendOut(today, whole(rows))],
      colors: dyeingColorsOf([stay_outtside]),
    };
  }
  return {
    ...goods,
    sendOuts: withoutSharedRows(outside, rows, today),
    colors: dyeingColorsOf(outside),
  };
}

/** The colour rows of a send-out. Dyeing gives each row to one of them. */
export function sendOutColorRows(rows: readonly ColorRow[], { outingData }: OutsourcingRow): ColorRow[] {
  return rows.filter(({ id }) => outingData.some(({ key }) => key === id));
}

/** A further send-out with what the others leave. */
export function addRemainderSendOut(
  rows: readonly ColorRow[],
  sendOuts: readonly OutsourcingRow[],
  today: string,
): OutsourcingRow[] {
  return [...sendOuts, newSendOut(today, remaindersOf(rows, sendOuts, '0'))];
}

export function colorsOfSendOut(rows: readonly ColorRow[], sendOut: OutsourcingRow): string[] {
  return [...new Set(sendOutColorRows(rows, sendOut).map(colorIdOf))];
}

/** The send-out gets all that waits of these colours, and the others lose them. Without colours it goes, unless it is the last. */
export function applyDyeingColorSelection(
  rows: readonly ColorRow[],
  sendOuts: readonly OutsourcingRow[],
  key: string,
  colorIds: readonly string[],
): OutsourcingRow[] {
  if (colorIds.length === 0) {
    return sendOuts.length === 1 ? [...sendOuts] : sendOuts.filter(sendOut => sendOut.key !== key);
  }
  const chosen = whole(rows.filter(row => colorIds.includes(colorIdOf(row))));
  return sendOuts.map(sendOut => ({
    ...sendOut,
    outingData:
      sendOut.key === key
        ? chosen
        : sendOut.outingData.filter(entry => !chosen.some(taken => taken.key === entry.key)),
  }));
}

function toFactory(proposed: SendOutRecord | undefined, today: string): OutsourcingRow {
  return {
    ...newSendOut(today, []),
    company: { id: proposed?.factory_id ?? '', value: proposed?.factory_name ?? '' },
    price: formatQuantity(proposed?.edml_price),
  };
}

/** Two rows may be dyed alike in their first yarn: each goes to one factory, once. */
export function withoutSharedRows(
  proposed: readonly SendOutRecord[],
  rows: readonly ColorRow[],
  today: string,
): OutsourcingRow[] {
  const free = [...rows];
  const take = (colorIds: readonly string[]): ColorRow | undefined => {
    const isSame = ({ products }: ColorRow) => products.every(({ colorId }, at) => colorId === colorIds[at]);
    const exact = free.findIndex(isSame);
    const at = exact >= 0 ? exact : free.findIndex(row => colorIdOf(row) === colorIds[0]);
    return at < 0 ? undefined : free.splice(at, 1)[0];
  };
  return proposed.map(sendOut => ({
    ...toFactory(sendOut, today),
    mark: sendOut.edit_comments,
    outingData: (sendOut.cloth_fit[0]?.detail ?? []).flatMap((_, at): SendOutQuantity[] => {
      const row = take(sendOut.cloth_fit.map(({ detail }) => detail[at]?.color_id ?? ''));
      const quantity = editableQuantity(sendOut.quantity_fit[at]);
      return row ? [{ key: row.id, quantity }] : [];
    }),
  }));
}

/** Not every answer has the form for editing. */
export function editableQuantity(row: FittedQuantity | undefined): string {
  return formatQuantity(row?.edml_quantity || row?.quantity);
}

function whole(rows: readonly ColorRow[]): SendOutQuantity[] {
  return rows.map(({ id, quantity }) => ({ key: id, quantity }));
}

export function colorIdOf({ products }: ColorRow): string {
  return products[0]?.colorId ?? '';
}

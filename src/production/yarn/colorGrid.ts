/*
 * Pure edits of the order form, each returning a changed copy for the store to take. They keep one
 * cell per yarn column in every row, and keep the send-outs' quantities in step with the rows by
 * using the row's id as key. Untouched rows and cells stay the same objects, on which the grid's
 * memoised drawing relies.
 */
import { type ColorCell, type ColorRow, emptyCell, hasColoredYarn, type YarnColumn } from './colorRows';
import { withSendOuts } from './processSteps';
import { quantityOf } from './quantities';
import { emptyColumn, emptyRow, type YarnForm } from './yarnForm';

/** What can be changed in the form's grid of yarns and colours. */

export type PickedColor = Omit<ColorCell, 'key'>;

/**
 * Colours already chosen below the yarn stay.
 */
export function withColumn(form: YarnForm, key: string, patch: Partial<YarnColumn>): YarnForm {
  return {
    ...form,
    columns: form.columns.map(column => (column.key === key ? { ...column, ...patch } : column)),
  };
}

/**
 * Columns and cells have to grow together, because they are matched by position.
 */
export function withAddedColumn(form: YarnForm): YarnForm {
  return {
    ...form,
    columns: [...form.columns, emptyColumn()],
    rows: form.rows.map(row => ({ ...row, products: [...row.products, emptyCell()] })),
  };
}

export function withAddedRow(form: YarnForm): YarnForm {
  const row = emptyRow(form.columns.length);
  // Bears the row's id, by which `withoutRow` finds it again. All send-outs share this one object,
  // so edits must copy it.
  const entry = { key: row.id, quantity: '' };
  // With three processes the first two get the entry; a single process gets none.
  const last = form.processes.length - 1;
  return {
    ...form,
    rows: [...form.rows, row],
    processes: !hasColoredYarn(form.columns)
      ? form.processes
      : form.processes.map((step, at) =>
          // The last one has no quantities but those that it takes over from the one before.
          at === last
            ? step
            : withSendOuts(step, sendOuts =>
                sendOuts.map(sendOut => ({ ...sendOut, outingData: [...sendOut.outingData, entry] })),
              ),
        ),
  };
}

/**
 * Here the last process is filtered too, as it may have taken over this row's entry.
 */
export function withoutRow(form: YarnForm, rowId: string): YarnForm {
  return {
    ...form,
    rows: form.rows.filter(({ id }) => id !== rowId),
    processes: form.processes.map(step =>
      withSendOuts(step, sendOuts =>
        sendOuts.map(sendOut => ({
          ...sendOut,
          outingData: sendOut.outingData.filter(({ key }) => key !== rowId),
        })),
      ),
    ),
  };
}

/** An emptied field counts as 0, and shows it. */
export function withRowQuantity(form: YarnForm, rowId: string, text: string): YarnForm {
  return withRow(form, rowId, row => ({ ...row, quantity: String(quantityOf(text)) }));
}

/**
 * The cell keeps its own key, so its fields stay mounted.
 */
export function withColor(form: YarnForm, rowId: string, column: number, color: PickedColor): YarnForm {
  return withRow(form, rowId, row => ({
    ...row,
    products: row.products.map((cell, at) => (at === column ? { ...cell, ...color } : cell)),
  }));
}

/** The first yarn's colour tells the rows apart. */
export function isColorTaken(form: YarnForm, rowId: string, column: number, colorId: string): boolean {
  // An empty id never clashes, nor does a row with itself. If another row has "7" as its first
  // colour, "7" is taken in column 0 but free in column 1.
  return (
    column === 0 &&
    colorId !== '' &&
    form.rows.some(({ id, products }) => id !== rowId && products[0]?.colorId === colorId)
  );
}

export function isLastRow({ rows }: YarnForm, rowId: string): boolean {
  // Without rows this is false.
  return rows.at(-1)?.id === rowId;
}

function withRow(form: YarnForm, rowId: string, change: (row: ColorRow) => ColorRow): YarnForm {
  return { ...form, rows: form.rows.map(row => (row.id === rowId ? change(row) : row)) };
}

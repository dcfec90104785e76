import type { AssociationRow } from '#/import-association/AssociationRow';

type Rows = readonly AssociationRow[];

/** The product whose sheet is open. */
export interface OpenedProduct {
  /** Another one each time that the sheet opens. */
  opening: object;
  /** As the stock-in has it. */
  row: AssociationRow;
  /** As the sheet has it. */
  edited: AssociationRow;
}

/**
 * The rows and the sheet after a change that was asked for while `asker` was open. What concerns its product stays in the
 * sheet, and is dropped once that has closed; all else goes into the rows, which the sheet follows.
 */
export function changedInSheet(
  rows: Rows,
  opened: OpenedProduct | undefined,
  asker: OpenedProduct | undefined,
  update: (rows: Rows) => Rows,
): { rows: Rows; opened: OpenedProduct | undefined } {
  const askerKey = asker?.row.upstream.key;
  const isOpen = opened !== undefined && opened.opening === asker?.opening;
  const isOfSheet = (row: AssociationRow) => row.upstream.key === askerKey;
  const shown = isOpen ? rows.map(row => (isOfSheet(row) ? opened.edited : row)) : rows;
  const changed = update(shown);
  const edited = isOpen ? changed.find(isOfSheet) : undefined;
  const next = changed.map((row, at) => (isOfSheet(row) ? (rows[at] ?? row) : row));
  const isSame = next.every((row, at) => row === rows[at]);
  return {
    rows: isSame ? rows : next,
    opened: edited && opened ? { ...opened, edited } : followed(opened, next),
  };
}

/** Its row may have changed meanwhile: what the sheet has of it is outdated. */
function followed(opened: OpenedProduct | undefined, rows: Rows): OpenedProduct | undefined {
  const row = opened && rows.find(({ upstream }) => upstream.key === opened.row.upstream.key);
  return opened && row && row !== opened.row ? { ...opened, row, edited: row } : opened;
}

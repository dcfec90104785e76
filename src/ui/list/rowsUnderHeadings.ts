export type HeadedRow<Item> =
  { type: 'heading'; id: string; title: string } | { type: 'item'; id: string; item: Item };

interface Naming<Item> {
  idOf: (item: Item) => string;
  /** Items of one heading stand together, where the first of them stood. */
  headingOf: (item: Item) => string;
  /** Off: only the order and the places. */
  hasHeadings?: boolean;
}

/** Flat rows for a `PagedList`, and where each heading stands: an `AlphabetIndex` jumps there. */
export function rowsUnderHeadings<Item>(
  items: readonly Item[],
  { idOf, headingOf, hasHeadings = true }: Naming<Item>,
) {
  const blocks = new Map<string, HeadedRow<Item>[]>();
  for (const item of items) {
    const title = headingOf(item);
    const heading: HeadedRow<Item> = { type: 'heading', id: `header-${title}`, title };
    const block = blocks.get(title) ?? (hasHeadings ? [heading] : []);
    block.push({ type: 'item', id: idOf(item), item });
    blocks.set(title, block);
  }
  const rows: HeadedRow<Item>[] = [];
  const positions = new Map<string, number>();
  for (const [title, block] of blocks) {
    positions.set(title, rows.length);
    for (const row of block) rows.push(row);
  }
  return { rows, positions };
}

export function isHeadingRow(row: HeadedRow<unknown>): boolean {
  return row.type === 'heading';
}

import { namedSqlList } from '#/data/namedSqlList';
import {
  compareSortKeys,
  firstGbkCode,
  gbkChineseSortKey,
  type SortKey,
  utf8GeneralSortKey,
} from './collation';

type SortValue = number | string | null | undefined;

/** A row of the sort query, or one built from the sort columns of SKU rows. */
export interface ColorSizeSortRow {
  kind?: unknown;
  id?: unknown;
  sort_value?: unknown;
  sort_name?: unknown;
}

export interface ColorSortEntry {
  id: string;
  numeric_sort?: SortValue;
  color_name?: string | null;
}

export interface SizeSortEntry {
  id: string;
  sort?: SortValue;
  group_name?: string | null;
}

/** The place of each colour and size among its like, from 0, by id. */
export interface ColorSizeRanks {
  colors: Map<string, number>;
  sizes: Map<string, number>;
}

/** The first GBK code of each pinyin initial; there are no words with I, U or V. */
const pinyinInitials: [code: number, letter: string][] = [
  [0xb0a1, 'A'],
  [0xb0c5, 'B'],
  [0xb2c1, 'C'],
  [0xb4ee, 'D'],
  [0xb6ea, 'E'],
  [0xb7a2, 'F'],
  [0xb8c1, 'G'],
  [0xb9fe, 'H'],
  [0xbbf7, 'J'],
  [0xbfa6, 'K'],
  [0xc0ac, 'L'],
  [0xc2e8, 'M'],
  [0xc4c3, 'N'],
  [0xc5b6, 'O'],
  [0xc5be, 'P'],
  [0xc6da, 'Q'],
  [0xc8bb, 'R'],
  [0xc8f6, 'S'],
  [0xcbfa, 'T'],
  [0xcdda, 'W'],
  [0xcef4, 'X'],
  [0xd1b9, 'Y'],
  [0xd4d1, 'Z'],
];

/** Reads what colours and sizes are sorted by; an empty statement when there is nothing to sort. */
export function buildColorSizeSortQuery(
  colorIds: string[],
  sizeIds: string[],
): { sql: string; params: Record<string, unknown> } {
  const colors = namedSqlList('colorId', [...new Set(colorIds)]);
  const sizes = namedSqlList('sizeId', [...new Set(sizeIds)]);
  const parts = [
    colors.placeholders !== '' &&
      `SELECT 'color' AS kind, id, numeric_sort AS sort_value, color_name AS sort_name FROM color WHERE id IN (${colors.placeholders})`,
    sizes.placeholders !== '' &&
      `SELECT 'size' AS kind, id, sort AS sort_value, group_name AS sort_name FROM size WHERE id IN (${sizes.placeholders})`,
  ];
  return { sql: parts.filter(Boolean).join(' UNION ALL '), params: { ...colors.params, ...sizes.params } };
}

export function colorSizeSortRanks(rows: readonly ColorSizeSortRow[]): ColorSizeRanks {
  const colors: ColorSortEntry[] = [];
  const sizes: SizeSortEntry[] = [];
  for (const row of rows) {
    const id = String(row.id);
    const sortValue = (row.sort_value === '' ? null : row.sort_value) as SortValue;
    const name = row.sort_name == null ? null : String(row.sort_name);
    if (row.kind === 'color') colors.push({ id, numeric_sort: sortValue, color_name: name });
    else if (row.kind === 'size') sizes.push({ id, sort: sortValue, group_name: name });
  }
  return { colors: ranksOf(sortColors(colors)), sizes: ranksOf(sortSizes(sizes)) };
}

/** The same rows by colour, then size; rows whose colour or size has no rank keep their place. */
export function sortRowsByColorSizeRanks<Row extends { colorId?: string; sizeId?: string }>(
  rows: readonly Row[],
  ranks: ColorSizeRanks,
): Row[] {
  return [...rows].sort((a, b) =>
    a.colorId !== b.colorId
      ? compareRanks(ranks.colors, a.colorId, b.colorId)
      : compareRanks(ranks.sizes, a.sizeId, b.sizeId),
  );
}

export function sortColors<Entry extends ColorSortEntry>(entries: readonly Entry[]): Entry[] {
  return entries
    .map(entry => ({
      entry,
      sortValue: readSortValue(entry.numeric_sort),
      name: utf8GeneralSortKey(entry.color_name),
    }))
    .sort((a, b) => compareSortKeys(a.sortValue, b.sortValue) || compareSortKeys(a.name, b.name))
    .map(({ entry }) => entry);
}

export function sortSizes<Entry extends SizeSortEntry>(entries: readonly Entry[]): Entry[] {
  const groups = new Map<string | null | undefined, { letter?: SortKey; name?: SortKey }>();
  for (const { group_name: group } of entries) {
    if (groups.has(group)) continue;
    groups.set(group, { letter: utf8GeneralSortKey(firstPinyin(group)), name: gbkChineseSortKey(group) });
  }
  return entries
    .map(entry => ({ entry, sortValue: readSortValue(entry.sort), group: groups.get(entry.group_name) }))
    .sort(
      (a, b) =>
        compareSortKeys(a.group?.letter, b.group?.letter) ||
        compareSortKeys(a.group?.name, b.group?.name) ||
        compareSortKeys(a.sortValue, b.sortValue),
    )
    .map(({ entry }) => entry);
}

/** The letter under which a Chinese reader looks the text up; undefined for digits and signs. */
export function firstPinyin(text: string | null | undefined): string | undefined {
  if (text == null || text === '') return undefined;
  if (/^[a-z]/i.test(text)) return text[0];
  const code = firstGbkCode(text) ?? 0;
  return pinyinInitials.findLast(([first]) => code >= first)?.[1];
}

/** Fails on a value that is no number: a wrong order on an order's lines is worse than none. */
function readSortValue(value: SortValue): number | null {
  if (value === null) return null;
  const number = value === undefined || value === '' ? Number.NaN : Number(value);
  if (!Number.isFinite(number)) throw new Error('Invalid color/size sort value');
  return number;
}

function ranksOf(entries: { id: string }[]): Map<string, number> {
  return new Map(entries.map(({ id }, rank) => [id, rank]));
}

function compareRanks(ranks: Map<string | undefined, number>, a?: string, b?: string): number {
  const [rankA, rankB] = [ranks.get(a), ranks.get(b)];
  return rankA === undefined || rankB === undefined ? 0 : rankA - rankB;
}

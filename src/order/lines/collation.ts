import tables from './collationTables.json';

/**
 * The server's database orders names by two collations that the phone's database lacks. A name becomes a sort
 * key here, and keys compare as the server compares the names.
 *
 * The tables hold one character for each value: values below 0x80 as they are, double-byte ones as 0x3000 plus
 * their place among the 23,940 double-byte positions. A text is there at once and needs no decoding.
 */
export type SortKey = string;

const PACKED_FROM = 0x3000;
const FIRST_DOUBLE_BYTE_WEIGHT = 0x8100;
const TRAILS_PER_LEAD = 190;
/** What a character outside the tables counts as: a question mark. */
const UNKNOWN = 63;
const SPACE = 32;

let generalWeights: Map<number, number> | null = null;

/** The order of `utf8_general_ci`: letter case and most accents count for nothing. */
export function utf8GeneralSortKey(text: string): SortKey;
export function utf8GeneralSortKey(text: string | null | undefined): SortKey | undefined;
export function utf8GeneralSortKey(text: string | null | undefined): SortKey | undefined {
  if (text == null) return undefined;
  generalWeights ??= readGeneralWeights();
  let key = '';
  for (const character of withoutTrailingSpaces(text)) {
    const codePoint = character.codePointAt(0) ?? 0;
    key += String.fromCharCode(codePoint > 0xffff ? UNKNOWN : (generalWeights.get(codePoint) ?? codePoint));
  }
  return key;
}

/** The order of `gbk_chinese_ci`: Chinese characters by pinyin, after all ASCII. */
export function gbkChineseSortKey(text: string): SortKey;
export function gbkChineseSortKey(text: string | null | undefined): SortKey | undefined;
export function gbkChineseSortKey(text: string | null | undefined): SortKey | undefined {
  if (text == null) return undefined;
  let key = '';
  for (const character of withoutTrailingSpaces(text)) {
    const packed = gbkEntry(character, 'weights');
    if (packed < PACKED_FROM) {
      key += String.fromCharCode(packed);
    } else {
      const weight = packed - PACKED_FROM + FIRST_DOUBLE_BYTE_WEIGHT;
      key += String.fromCharCode(weight >> 8, weight & 0xff);
    }
  }
  return key;
}

/** The GBK code of a text's first character; undefined for an empty text. */
export function firstGbkCode(text: string): number | undefined {
  const codePoint = text.codePointAt(0);
  if (codePoint === undefined) return undefined;
  const packed = gbkEntry(String.fromCodePoint(codePoint), 'codes');
  if (packed < PACKED_FROM) return packed;
  const place = packed - PACKED_FROM;
  const trail = place % TRAILS_PER_LEAD;
  // 0x7F is no trail byte.
  return ((0x81 + Math.floor(place / TRAILS_PER_LEAD)) << 8) + trail + (trail < 63 ? 0x40 : 0x41);
}

/** Compares two keys, or two numbers; what is absent comes first, a shorter key counts as filled with spaces. */
export function compareSortKeys(
  a: SortKey | number | null | undefined,
  b: SortKey | number | null | undefined,
): number {
  if (a === b || (a == null && b == null)) return 0;
  if (a == null) return -1;
  if (b == null) return 1;
  if (typeof a !== 'string' || typeof b !== 'string') return Number(a) < Number(b) ? -1 : 1;
  // The engine's own comparison is many times faster, and differs only where one key begins the other.
  const longer = a.length < b.length ? b : a;
  const shorter = longer === a ? b : a;
  if (!longer.startsWith(shorter)) return a < b ? -1 : 1;
  for (let at = shorter.length; at < longer.length; at += 1) {
    const difference = longer.charCodeAt(at) - SPACE;
    if (difference !== 0) return longer === a ? difference : -difference;
  }
  return 0;
}

function gbkEntry(character: string, column: 'codes' | 'weights'): number {
  const codePoint = character.codePointAt(0) ?? 0;
  if (codePoint < 0x80) return tables.gbk[0]?.[column].charCodeAt(codePoint) ?? UNKNOWN;
  let low = 0;
  let high = tables.gbk.length - 1;
  while (low <= high) {
    const middle = (low + high) >> 1;
    const run = tables.gbk[middle];
    if (run === undefined) break;
    const offset = codePoint - run.first;
    if (offset < 0) high = middle - 1;
    else if (offset >= run.codes.length) low = middle + 1;
    else return run[column].charCodeAt(offset);
  }
  return UNKNOWN;
}

function readGeneralWeights(): Map<number, number> {
  const { characters, weights } = tables.general;
  const read = new Map<number, number>();
  for (let at = 0; at < characters.length; at += 1)
    read.set(characters.charCodeAt(at), weights.charCodeAt(at));
  return read;
}

/** Only plain spaces: a trailing tab or ideographic space counts. */
function withoutTrailingSpaces(text: string): string {
  let end = text.length;
  while (end > 0 && text.charCodeAt(end - 1) === SPACE) end -= 1;
  return end === text.length ? text : text.slice(0, end);
}

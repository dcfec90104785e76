/**
 * Turns texts with HTML entities and tags into plain ones. Both exported readers of markup decode
 * first and look for tags afterwards, so an encoded tag counts like a written one. They differ in
 * what they then remove: one drops all tags, the other only turns `<br>` into a line break.
 */
const namedEntities: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
  copy: '©',
  reg: '®',
  trade: '™',
  euro: '€',
  pound: '£',
  yen: '¥',
  cent: '¢',
  sect: '§',
  para: '¶',
  middot: '·',
  bull: '•',
  hellip: '…',
  mdash: '—',
  ndash: '–',
  lsquo: '‘',
  rsquo: '’',
  ldquo: '“',
  rdquo: '”',
  laquo: '«',
  raquo: '»',
  deg: '°',
  times: '×',
  divide: '÷',
  plusmn: '±',
  micro: 'µ',
  macr: '¯',
  acute: '´',
  cedil: '¸',
  ordm: 'º',
  ordf: 'ª',
  iexcl: '¡',
  iquest: '¿',
  frac14: '¼',
  frac12: '½',
  frac34: '¾',
  oelig: 'œ',
  OElig: 'Œ',
  aelig: 'æ',
  AElig: 'Æ',
  szlig: 'ß',
};

/**
 * A bound on the work for one text. "&amp;amp;" needs two passes, and a third finds nothing to
 * change.
 */
const MOST_PASSES = 16;

/** Some texts were encoded more than once, so passes repeat while they change something. */
export function decodeHtmlEntities(text: string | null | undefined): string {
  let decoded = text ?? '';
  for (let pass = 0; pass < MOST_PASSES; pass += 1) {
    const next = decodeOnce(decoded);
    if (next === decoded) break;
    decoded = next;
  }
  return decoded;
}

/**
 * Closing block tags must become line breaks before the remaining tags are dropped, or paragraphs
 * would run together. Three or more breaks shrink to two, which leaves one blank line.
 */
export function htmlToDisplayText(html: string | null | undefined): string {
  return decodeHtmlEntities(html)
    .replace(/<\s*(?:br|hr)\s*\/?\s*>/gi, '\n')
    .replace(/<\s*\/\s*(?:p|div|h[1-6]|tr|li|table|section|article)\s*>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/\r\n/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** A note with its line breaks. What else stands between angle brackets may be the user's own: "mail <a@b.de>". */
export function noteText(note: string): string {
  return decodeHtmlEntities(note).replace(/<br\s*\/?>/gi, '\n');
}

/**
 * Numbers go before names, so "&#38;lt;" becomes "&lt;" and then "<" within one pass. The exact
 * name is tried first, as "OElig" and "oelig" differ; an unknown one stays as written.
 */
function decodeOnce(text: string): string {
  return text
    .replace(/&#x([\da-f]{1,6});/gi, (_, digits) => characterOf(Number.parseInt(digits, 16)))
    .replace(/&#(\d{1,7});/g, (_, digits) => characterOf(Number(digits)))
    .replace(/&([a-z][a-z\d]*);/gi, (found, name) => entity(name) ?? entity(name.toLowerCase()) ?? found);
}

/**
 * Own keys only: "&constructor;" would otherwise find what every object inherits.
 */
function entity(name: string): string | undefined {
  return Object.hasOwn(namedEntities, name) ? namedEntities[name] : undefined;
}

/**
 * `String.fromCodePoint` throws above 0x10ffff, which six hex digits can exceed.
 */
function characterOf(codePoint: number): string {
  return codePoint <= 0x10ffff ? String.fromCodePoint(codePoint) : '\uFFFD';
}

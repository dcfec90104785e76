/** Half an emoji, left by a text cut short, can't be encoded: it goes as the sign for an unknown character. */
export function percentEncoded(text: string): string {
  // Most texts are ids and numbers.
  if (/^[\w.-]*$/.test(text)) return text;
  return encodeURIComponent(text.replace(/[\uD800-\uDFFF]/gu, '\uFFFD'));
}

/**
 * Encodes the text's UTF-8 bytes, since `btoa` throws on characters above U+00FF.
 */
export function encodeBase64(text: string): string {
  let bytes = '';
  for (const byte of new TextEncoder().encode(text)) bytes += String.fromCharCode(byte);
  return btoa(bytes);
}

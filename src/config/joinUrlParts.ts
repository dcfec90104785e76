/** One slash between the parts, none at the end; empty parts are left out. */
export function joinUrlParts(parts: readonly string[]): string {
  return parts
    .map((part, at) => (at === 0 ? part : part.replace(/^\/+/, '')).replace(/\/+$/, ''))
    .filter(part => part !== '')
    .join('/');
}

/** An id under which one component draws in the portal for its whole life. */
export function createPortalId(prefix: string): string {
  return `${prefix}-${Math.random().toString(36).slice(2, 10).padEnd(8, '0')}`;
}

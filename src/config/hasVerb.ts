/** Whether a business object's entry among the user's rights grants a verb. */
export function hasVerb(entry: unknown, verb: string): boolean {
  return (Array.isArray(entry) || typeof entry === 'string') && entry.includes(verb);
}

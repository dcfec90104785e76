/** Binds a list to numbered parameters: ("id", ["7", "9"]) gives ":id0, :id1" with id0 = "7", id1 = "9". */
export function namedSqlList(
  prefix: string,
  values: readonly unknown[],
): { placeholders: string; params: Record<string, unknown> } {
  const names = values.map((_, at) => `${prefix}${at}`);
  return {
    placeholders: names.map(name => `:${name}`).join(', '),
    params: Object.fromEntries(names.map((name, at) => [name, values[at]])),
  };
}

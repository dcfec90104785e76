import { escapeSqlString } from './sqlBuilders';

/** Databases of older phones take 999 parameters for a statement, which may hold two lists. */
const MOST_BOUND = 450;

/**
 * Binds a list to numbered parameters: ("id", ["7", "9"]) gives ":id0, :id1" with id0 = "7", id1 = "9". A longer one
 * stands in the statement itself.
 */
export function namedSqlList(
  prefix: string,
  values: readonly string[],
): { placeholders: string; params: Record<string, unknown> } {
  if (values.length > MOST_BOUND) {
    return { placeholders: values.map(value => `'${escapeSqlString(value)}'`).join(', '), params: {} };
  }
  const names = values.map((_, at) => `${prefix}${at}`);
  return {
    placeholders: names.map(name => `:${name}`).join(', '),
    params: Object.fromEntries(names.map((name, at) => [name, values[at]])),
  };
}

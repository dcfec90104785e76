/**
 * Puts together SELECT statements as text, one kind for plain queries and one for lookups by a
 * typed term. Both hand their optional parts to `clauses`, which drops those that are `false`, so
 * a missing part leaves no stray keyword. Only the search term is escaped here; tables, fields,
 * joins and conditions go into the text as they come.
 */
export interface SqlJoin {
  type?: string;
  table: string;
  alias?: string;
  on: string;
}

/** All texts here are written by the program; a user's text goes in only through `escapeSqlString` or bound. */
export interface SqlQuery {
  selectFields?: readonly string[];
  table: string;
  tableAlias?: string;
  joins?: readonly SqlJoin[];
  whereConditions?: readonly string[];
  groupBy?: readonly string[];
  orderBy?: string | readonly string[];
  limit?: number;
  /**
   * Counts only together with `limit`; without one it is left out of the statement.
   */
  offset?: number;
}

export interface SqlCompletion {
  table: string;
  tableAlias?: string;
  /** Compared with the term, and what the order goes by. */
  searchField: string;
  /** Compared with the term in its place. */
  searchFields?: readonly string[];
  selectFields?: readonly string[];
  joins?: readonly SqlJoin[];
  fixedConditions?: readonly string[];
  groupBy?: readonly string[];
  limit?: number;
  orderDirection?: 'ASC' | 'DESC';
  orderByPrefix?: string;
  orderByInstrWhenHasTerm?: boolean;
  orderByAfterLengthWhenHasTerm?: string;
  /**
   * Takes the place of the last step, the order by `searchField`. An empty text drops that step,
   * since `??` lets it through and blank orders are filtered out.
   */
  orderTrailingWhenHasTerm?: string;
  orderBySuffix?: string;
  /**
   * Replaces the whole order, prefix and suffix included. Needs at least one entry, as `ORDER BY`
   * is written in any case.
   */
  orderByOverride?: readonly string[];
}

/**
 * Doubles each single quote, so `kid's` becomes `kid''s` and doesn't end its literal. `%` and `_`
 * stay as they are and act as wildcards in LIKE.
 */
export function escapeSqlString(text: string): string {
  return text.replace(/'/g, "''");
}

export function buildQuerySql(query: SqlQuery): string {
  const { selectFields = ['*'], whereConditions = [], groupBy = [], orderBy, limit, offset } = query;
  return clauses([
    `SELECT ${selectFields.join(', ')}`,
    fromClause(query),
    whereConditions.length > 0 && `WHERE ${whereConditions.join(' AND ')}`,
    groupBy.length > 0 && `GROUP BY ${groupBy.join(', ')}`,
    orderBy !== undefined && `ORDER BY ${typeof orderBy === 'string' ? orderBy : orderBy.join(', ')}`,
    limit !== undefined && `LIMIT ${limit}${offset === undefined ? '' : ` OFFSET ${offset}`}`,
  ]);
}

/** What an input offers while the user types: exact matches first, then shorter ones. */
export function buildCompleteSql(completion: SqlCompletion, searchTerm?: string | null): string {
  const { searchField, limit = 40, groupBy = [] } = completion;
  // Null, missing and blank terms all become an empty text, which turns off both the search
  // condition and the order by relevance.
  const term = escapeSqlString(searchTerm?.trim() ?? '');
  const { selectFields = ['id', `${searchField} AS value`], fixedConditions = [] } = completion;
  const conditions = [searchCondition(completion, term), ...fixedConditions].filter(
    condition => condition !== '',
  );
  return clauses([
    `SELECT ${selectFields.join(', ')}`,
    fromClause(completion),
    conditions.length > 0 && `WHERE ${conditions.join(' AND ')}`,
    groupBy.length > 0 && `GROUP BY ${groupBy.join(', ')}`,
    `ORDER BY ${completionOrder(completion, term).join(', ')}`,
    `LIMIT ${limit} OFFSET 0`,
  ]);
}

function fromClause({
  table,
  tableAlias,
  joins = [],
}: Pick<SqlQuery, 'table' | 'tableAlias' | 'joins'>): string {
  return [
    `FROM ${aliased(table, tableAlias)}`,
    ...joins.map(
      ({ type = 'INNER', table: joined, alias, on }) => `${type} JOIN ${aliased(joined, alias)} ON ${on}`,
    ),
  ].join(' ');
}

/**
 * Several fields are put in brackets because AND binds tighter than OR: without them a fixed
 * condition would restrict the last field alone.
 */
function searchCondition({ searchField, searchFields }: SqlCompletion, term: string): string {
  if (term === '') return '';
  const fields = searchFields && searchFields.length > 0 ? searchFields : [searchField];
  const likes = fields.map(field => `${field} LIKE '%${term}%'`).join(' OR ');
  return fields.length > 1 ? `(${likes})` : likes;
}

/**
 * With the term `44`, the row `44` comes first, then `440` before `4400` by length, and equal
 * lengths go on to the later steps. Without a term the field alone stands between prefix and
 * suffix.
 */
function completionOrder(completion: SqlCompletion, term: string): readonly string[] {
  if (completion.orderByOverride) return completion.orderByOverride;
  const { searchField, orderDirection = 'ASC' } = completion;
  const byField = `${searchField} ${orderDirection}`;
  const relevance = [
    `(CASE WHEN ${searchField} = '${term}' THEN 1 ELSE 0 END) DESC`,
    `LENGTH(${searchField}) ASC`,
    completion.orderByInstrWhenHasTerm &&
      `CASE WHEN INSTR(${searchField}, '${term}') > 0 THEN 1 ELSE 0 END DESC`,
    completion.orderByAfterLengthWhenHasTerm,
    completion.orderTrailingWhenHasTerm ?? byField,
  ];
  return [
    completion.orderByPrefix,
    ...(term === '' ? [byField] : relevance),
    completion.orderBySuffix,
  ].filter((order): order is string => typeof order === 'string' && order.trim() !== '');
}

function aliased(table: string, alias?: string): string {
  return alias ? `${table} AS ${alias}` : table;
}

function clauses(parts: readonly (string | false)[]): string {
  return parts.filter(part => part !== false).join(' ');
}

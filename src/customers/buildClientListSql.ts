/*
 * Turns the customer list's filters into one query on the local database and unpacks its answer. A
 * filled filter goes through its entry in `conditions`, which gives a piece of SQL, or an empty
 * text that is dropped before the query is built; the rest stands beside a fixed condition on the
 * company type. Filter values enter the SQL through `equals` and `contains`, which escape them, so
 * a new condition has to build on these two.
 */
import type { SqlRow } from '#/data/executeSqlWithProcessor';
import { buildQuerySql, escapeSqlString } from '#/data/sqlBuilders';
import { isRecord } from '#/utils/isRecord';

/** Texts; an empty or missing one adds no condition. */
export interface ClientListFilter {
  detail_type?: string;
  comp_name?: string;
  comp_no?: string;
  corporate_name?: string;
  mobile?: string;
  brand_name?: string;
  employee_id?: string;
  country_id?: string;
  /** "1" in use, "2" cancelled, "-2" all. */
  to_hide?: string;
  /** Perhaps led by the country's two letters. */
  show_tax_no?: string;
  process_name_complex?: string;
}

/** A customer of the local database, with numbers or texts as the host returns them. */
export interface ClientListRecord {
  id: string | number;
  comp_name?: string | null;
  corporate_name?: string | null;
  mobile?: string | number | null;
  /** "1" accepted, "2" or "3" rejected, above 3 a warning. */
  tax_no_state?: string | number | null;
  tax_no_country_id?: string | number | null;
  tax_no?: string | number | null;
  client_type_name?: string | null;
  abbr_district_name?: string | null;
  is_european_union?: string | number | null;
  to_hide?: string | number | null;
}

const ALL_STATES = '-2';

/**
 * The type asks for an entry for every filter field, so a field added to `ClientListFilter`
 * without one does not compile.
 */
const conditions: Record<keyof ClientListFilter, (value: string) => string> = {
  detail_type: value => equals('a.detail_type', value),
  comp_name: value => contains('a.comp_name', value),
  comp_no: value => contains('a.comp_no', value),
  corporate_name: value => contains('a.corporate_name', value),
  mobile: value => contains('a.mobile', value),
  brand_name: value =>
    `EXISTS (SELECT 1 FROM client_brand_name WHERE client_brand_name.client_id = a.id AND ${equals('client_brand_name.brand_name', value)})`,
  employee_id: value => equals('a.employee_id', value),
  country_id: value => equals('a.tax_no_country_id', value),
  // "-2" is a filled value like the others, so it needs its own case: the empty text is dropped
  // and the state is not asked for.
  to_hide: value => (value === ALL_STATES ? '' : equals('a.to_hide', value)),
  show_tax_no: taxNoCondition,
  process_name_complex: searchCondition,
};

/** The whole list for these filters; the page is cut out of it later. */
export function buildClientListSql(filter: ClientListFilter): string {
  const fields = Object.keys(conditions) as (keyof ClientListFilter)[];
  return buildQuerySql({
    selectFields: [
      'a.id',
      'a.comp_name',
      'a.corporate_name',
      'a.mobile',
      'a.tax_no_state',
      'a.tax_no_country_id',
      'a.tax_no',
      'b.client_type_name',
      'c.abbr_district_name',
      'c.is_european_union',
      'a.to_hide',
    ],
    table: 'company',
    tableAlias: 'a',
    joins: [
      { type: 'LEFT', table: 'client_type', alias: 'b', on: 'a.detail_type = b.id' },
      { type: 'LEFT', table: 'district', alias: 'c', on: 'a.tax_no_country_id = c.id' },
    ],
    whereConditions: [
      'a.comp_type = 1',
      ...fields.map(field => (filter[field] ? conditions[field](String(filter[field])) : '')),
    ].filter(condition => condition !== ''),
    orderBy: 'a.comp_name ASC',
  });
}

/** Success is told by true alone, unlike for `rowsOfAnswer`. */
export function clientRowProcessor(answer: { success: unknown; rows: SqlRow[] }): ClientListRecord[] {
  // A failed answer reads as an empty list. The cast checks no fields; only entries that are not
  // records are dropped.
  return answer.success === true && Array.isArray(answer.rows) ? (answer.rows.filter(isRecord) as never) : [];
}

function taxNoCondition(value: string): string {
  const term = value.trim().replaceAll('.', '');
  const anywhere = contains('a.tax_no', term);
  // For "IT.0123" the number holds IT0123, or it holds 0123 and the country is IT. Dots alone
  // leave an empty term, which has no country to look up.
  return term === '' ? anywhere : `(${anywhere} OR ${countryLedTaxNo(term)})`;
}

function searchCondition(value: string): string {
  const term = value.trim();
  const alternatives = ['a.comp_name', 'a.corporate_name', 'a.mobile', 'a.tax_no'].map(column =>
    contains(column, term),
  );
  // Two characters leave nothing for the number, so "IT" would bring up the customers of a whole
  // country.
  if (term.length > 2) alternatives.push(countryLedTaxNo(term));
  return `(${alternatives.join(' OR ')})`;
}

/** The database keeps the country beside the number, while people write them as one. */
function countryLedTaxNo(term: string): string {
  const country = equals('abbr_district_name', term.slice(0, 2));
  // Without such a district the subquery gives NULL, the comparison is not true and this
  // alternative finds nothing.
  return `(${contains('a.tax_no', term.slice(2))} AND a.tax_no_country_id = (SELECT id FROM district WHERE ${country} LIMIT 1))`;
}

function equals(column: string, value: string): string {
  return `${column} = '${escapeSqlString(value)}'`;
}

function contains(column: string, value: string): string {
  return `${column} LIKE '%${escapeSqlString(value)}%'`;
}

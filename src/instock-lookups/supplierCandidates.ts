import { executeSqlWithProcessor, rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import { buildQuerySql, escapeSqlString } from '#/data/sqlBuilders';
import { textOf } from '#/utils/textOf';
import { type FactoryClassId, PRODUCT_INSTOCK_FACTORY_CLASS_ID } from './instockModes';

/** A supplier whose goods may be taken in; also what the screens of a scan hand on to one another. */
export type SupplierCandidate = {
  id: string;
  comp_name: string;
  /** Empty or "0" where the supplier has none. */
  currency_id: string;
};

export interface SupplierPage {
  suppliers: SupplierCandidate[];
  /** There are further ones after the limit. */
  hasMore: boolean;
}

interface Wanted {
  /** All of them when absent. */
  limit?: number;
  /** How many of them are known already. */
  offset?: number;
  factoryClassId?: FactoryClassId;
}

/** The suppliers of a factory class whose names hold the term: the very name first, then shorter ones. */
export async function fetchSupplierCandidates(term = '', wanted: Wanted = {}): Promise<SupplierPage> {
  const limit = wholeNumber(wanted.limit);
  const sql = buildSupplierCandidatesSql(term, wanted);
  const found = await executeSqlWithProcessor(sql, candidatesOfAnswer);
  return limit > 0
    ? { suppliers: found.slice(0, limit), hasMore: found.length > limit }
    : { suppliers: found, hasMore: false };
}

function buildSupplierCandidatesSql(term: string, { factoryClassId, limit, offset }: Wanted): string {
  const name = escapeSqlString(term.trim());
  const classId = wholeNumber(factoryClassId ?? PRODUCT_INSTOCK_FACTORY_CLASS_ID);
  const rows = wholeNumber(limit);
  return buildQuerySql({
    table: 'company',
    selectFields: ['id', 'comp_name', 'currency_id'],
    whereConditions: [
      ...(name === '' ? [] : [`comp_name LIKE '%${name}%'`]),
      'comp_type = 2',
      'to_hide = 1',
      `EXISTS (SELECT 1 FROM factory_class_info WHERE factory_id = company.id AND factory_class_id = ${classId})`,
    ],
    orderBy: [
      ...(name === '' ? [] : [`comp_name = '${name}' DESC`]),
      'LENGTH(comp_name) ASC',
      'comp_name DESC',
      // Two of one name keep their places from page to page.
      'id ASC',
    ],
    // One more tells whether there are further ones.
    ...(rows > 0 && { limit: rows + 1, offset: wholeNumber(offset) }),
  });
}

function candidatesOfAnswer(answer: unknown): SupplierCandidate[] {
  return rowsOfAnswer(answer)
    .map(row => ({
      id: textOf(row.id),
      comp_name: textOf(row.comp_name),
      currency_id: textOf(row.currency_id),
    }))
    .filter(({ id, comp_name }) => id !== '' && comp_name !== '');
}

/** 0 for what is no number above 0. */
function wholeNumber(value: unknown): number {
  const number = Math.floor(Number(value));
  return Number.isFinite(number) && number > 0 ? number : 0;
}

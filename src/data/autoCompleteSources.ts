/*
 * Answers the suggestions of input fields, mostly by SQL. A source is described as an
 * `SqlCompletion`; `completion` wraps the description in a function, and `complete` builds and
 * runs the statement when that function is called with a term. Sources that depend on an id or on
 * the current server build their description inside the call. Ids are reduced to digits before
 * they enter a statement. The production order numbers come from the server instead, and their
 * answers are passed on as they are.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { executeSqlWithProcessor, rowsOfAnswer, type SqlRow } from './executeSqlWithProcessor';
import { buildCompleteSql, buildQuerySql, escapeSqlString, type SqlCompletion } from './sqlBuilders';

/** What an input asks of its source. */
export interface CompleteQuery {
  term?: string;
  /**
   * Among the SQL sources `getBrandComplete` alone reads this, and it takes just a number from it.
   */
  where?: string;
  extra?: unknown;
  /**
   * The country picker reads this; `complete` does not.
   */
  limit?: number;
}

export interface CompleteRow {
  /**
   * Is 0 where a row stands for a repeated name and not for one record, so it can't serve as a
   * unique key there.
   */
  id: number | string;
  value: string;
  [column: string]: unknown;
}

export type CompleteSource = (query: CompleteQuery) => Promise<CompleteRow[]>;

/**
 * The value 1 keeps a row; a cancelled customer carries 2.
 */
const IN_USE = 'to_hide = 1';
/**
 * These are compared with stored class names and already carry their quotes, so they must match
 * the data and not be translated.
 */
const processingFactoryClasses = "'裁剪', '加工', '染洗', '印花', '整烫'";

/** Suppliers with the classes that they belong to; those in several classes are grouped into one row. */
function factories(classCondition: string, grouped = true): SqlCompletion {
  // `classCondition` enters the statement as it stands: ids in it must have been checked. It may
  // name the alias `f`; another alias needs its join added by the caller.
  return {
    table: 'company',
    tableAlias: 'c',
    joins: [{ table: 'factory_class_info', alias: 'f', on: 'f.factory_id = c.id' }],
    searchField: 'c.comp_name',
    selectFields: ['c.id AS id', 'c.comp_name AS value'],
    fixedConditions: ['c.comp_type = 2', 'c.to_hide = 1', classCondition],
    groupBy: grouped ? ['c.id', 'c.comp_name'] : [],
    orderDirection: 'DESC',
  };
}

/** A product class below the first level is shown with the classes above it. */
function productClass(level: 2 | 3 | 4): SqlCompletion {
  // For level 3 this is [2, 1]. The order matters, as each join refers to the class one level
  // below it: `class_2` to `class_3`, then `class_1` to `class_2`.
  const above = Array.from({ length: level - 1 }, (_, at) => level - 1 - at);
  // Runs the other way, from the top down, which gives "Men->Trousers->Cargo" for level 3. The
  // search field is the lowest name alone, so a term that fits just "Men" doesn't find that row.
  const path = Array.from({ length: level }, (_, at) => `class_${at + 1}.class_name`).join(" || '->' || ");
  return {
    table: 'product_class',
    tableAlias: `class_${level}`,
    joins: above.map(parent => ({
      type: 'LEFT',
      table: 'product_class',
      alias: `class_${parent}`,
      on: `class_${parent}.class_level = ${parent} AND class_${parent + 1}.parent_id = class_${parent}.id`,
    })),
    searchField: `class_${level}.class_name`,
    selectFields: [`class_${level}.id AS id`, `${path} AS value`],
    fixedConditions: [`class_${level}.to_hide = 1`, `class_${level}.class_level = ${level}`],
    orderDirection: 'DESC',
  };
}

/**
 * A group is merely a text repeated on many colours or sizes. Grouping lists it once, and as it
 * has no record of its own the id is 0.
 */
function groupNames(table: 'color' | 'size'): SqlCompletion {
  return {
    table,
    searchField: 'group_name',
    selectFields: ['0 AS id', 'group_name AS value'],
    fixedConditions: ["group_name != ''"],
    groupBy: ['group_name'],
    orderDirection: 'DESC',
  };
}

/**
 * Customers and suppliers share the table; `comp_type` 1 keeps the suppliers out. `IN_USE` is not
 * implied, so a source that wants it has to pass it.
 */
function customers(searchField: string, ...conditions: string[]): SqlCompletion {
  return { table: 'company', searchField, fixedConditions: ['comp_type = 1', ...conditions] };
}

/**
 * Without `as const` the direction would widen to a plain string when it is spread into a
 * description.
 */
const byRelevance = { orderDirection: 'DESC', orderByInstrWhenHasTerm: true, orderBySuffix: 'id' } as const;

export const getProcessingFactoryComplete = completion(factories('f.factory_class_id = 5'));

export async function getFactoryComplete(
  query: CompleteQuery,
  factoryClassId: number | string,
): Promise<CompleteRow[]> {
  // One class can't repeat a supplier through its other classes, so grouping is turned off. As the
  // function is async, a bad id rejects the promise instead of throwing at the caller.
  return complete(factories(`f.factory_class_id = ${idText(factoryClassId)}`, false), query);
}

export async function getNextProcessesFactoryComplete(
  query: CompleteQuery,
  /** A list, or a text such as "4,5". */
  factoryClassIds: readonly (number | string)[] | string,
): Promise<CompleteRow[]> {
  const given = typeof factoryClassIds === 'string' ? factoryClassIds.split(',') : factoryClassIds;
  // "4, 5," splits into "4", " 5" and an empty text, and leaves 4 and 5. An empty list ends as `IN
  // ()`, which matches no row.
  const ids = given.map(id => String(id).trim()).filter(id => id !== '');
  return complete(factories(`f.factory_class_id IN (${ids.map(idText).join(',')})`), query);
}

/**
 * Not usable alone: the condition names `fc`, which the next statement joins. That join has to
 * come after `f`, whose `factory_class_id` it refers to.
 */
const relatedFactories = factories(`fc.factory_class_name IN (${processingFactoryClasses})`);
export const getNextProcessesFactoryRelationComplete = completion({
  ...relatedFactories,
  joins: [
    ...(relatedFactories.joins ?? []),
    { table: 'factory_class', alias: 'fc', on: 'fc.id = f.factory_class_id' },
  ],
});

export const getProductClass1Complete = completion({
  table: 'product_class',
  searchField: 'class_name',
  fixedConditions: [IN_USE, 'class_level = 1'],
  orderDirection: 'DESC',
});
export const getProductClass2Complete = completion(productClass(2));
export const getProductClass3Complete = completion(productClass(3));
export const getProductClass4Complete = completion(productClass(4));

const products: SqlCompletion = { table: 'product', searchField: 'product_no', fixedConditions: [IN_USE] };
export const getProductComplete = completion(products);
/**
 * Grouped, so a number shared by several products is offered once, whereas `getProductComplete`
 * keeps a row for each product.
 */
export const getProductNoComplete = completion({ ...products, groupBy: ['product_no'] });

const cloths: SqlCompletion = { table: 'cloth', searchField: 'cloth_name', fixedConditions: [IN_USE] };
export const getClothComplete = completion({
  ...cloths,
  selectFields: ['id', 'cloth_name AS value', 'cloth_type'],
});
export const getClothNameComplete = completion(cloths);

/**
 * Grouped by both columns: one name with two numbers stays two rows, so the number beside the name
 * is definite.
 */
export const getColorNameComplete = completion({
  table: 'color',
  searchField: 'color_name',
  selectFields: ['id', 'color_name AS value', 'color_no'],
  fixedConditions: [IN_USE],
  groupBy: ['color_name', 'color_no'],
});
export const getColorNoComplete = completion({
  table: 'color',
  searchField: 'color_no',
  selectFields: ['id', 'color_no AS value', 'color_name'],
  fixedConditions: [IN_USE],
  groupBy: ['color_no', 'color_name'],
});
export const getColorGroup = completion(groupNames('color'));
export const getSizeNameComplete = completion({
  table: 'size',
  searchField: 'size_name',
  fixedConditions: [IN_USE],
  groupBy: ['size_name'],
});
export const getSizeGroup = completion(groupNames('size'));

export const getClientComplete = completion(customers('comp_name', IN_USE));
export const getClientNameComplete = getClientComplete;
export const getClientNoComplete = completion(customers('comp_no', "comp_no != ''"));
export const getClientCorporateNameComplete = completion({
  ...customers('corporate_name', 'corporate_name IS NOT NULL', "corporate_name != ''"),
  ...byRelevance,
});
export const getClientMobileComplete = completion({
  ...customers('mobile', 'mobile IS NOT NULL', "mobile != ''"),
  ...byRelevance,
});
export const getClientTypeNameComplete = completion({
  table: 'client_type',
  searchField: 'client_type_name',
  fixedConditions: [IN_USE],
  orderByPrefix: 'numeric_sort ASC',
  orderTrailingWhenHasTerm: 'id',
});
/**
 * The same brand name may belong to several customers. It is listed once, with id 0, because it
 * then stands for no single record.
 */
export const getAllClientBrandNameComplete = completion({
  table: 'client_brand_name',
  searchField: 'brand_name',
  selectFields: ['0 AS id', 'brand_name AS value'],
  groupBy: ['brand_name'],
});
export const getEmployeeNameComplete = completion({
  table: 'employee',
  searchField: 'employee_name',
  fixedConditions: [IN_USE],
  orderDirection: 'DESC',
});

/** The brands of the customer that `where` names, such as "id=12". */
export const getBrandComplete: CompleteSource = async query => {
  // Both "client_id=12" and "id=12 OR 1=1" give 12. "brand_id=12" gives nothing, because the
  // underscore before "id" is a word character.
  const clientId = query.where?.match(/(?:^|\W)(?:client_)?id=(\d+)/)?.[1];
  // Without a customer no statement is run, as there would be no condition to limit the brands.
  if (!clientId) return [];
  const brands = {
    table: 'client_brand_name',
    searchField: 'brand_name',
    fixedConditions: [`client_id = ${clientId}`],
  };
  return complete(brands, query);
};

/** The pictures of a customer's brand, newest first. */
export async function getBrandPic(clientId: number | string, brandId: number | string): Promise<SqlRow[]> {
  // Takes the leading digits, so "12abc" counts as 12 and "none" throws. The customer's id is held
  // to more: it must consist of digits throughout.
  const brand = String(brandId).match(/^\d+/)?.[0];
  if (brand === undefined) throw new Error('Invalid brand ID');
  const sql = buildQuerySql({
    table: 'gallery',
    whereConditions: ['relation_type = 102', `relation_id = ${idText(clientId)}`, `target_id = ${brand}`],
    orderBy: 'id DESC',
  });
  return executeSqlWithProcessor(sql, rowsOfAnswer);
}

/**
 * The column is chosen on each call, not when the module loads, because the server setting can
 * change in between.
 */
export const getCountryNameComplete: CompleteSource = async query =>
  complete(
    { table: 'district', searchField: countryNameColumn(), fixedConditions: ['parent_id = 0', IN_USE] },
    query,
  );

/** Countries for the picker: in the order of their names alone. */
export const getDistrictTopCountryByNameComplete: CompleteSource = async ({ term = '', limit = 40 }) => {
  const name = countryNameColumn();
  const search = escapeSqlString(term.trim());
  // Built here and not through `complete`, so that the names alone decide the order. A blank term
  // leaves out the `LIKE` and gives the first countries up to `limit`.
  const sql = buildQuerySql({
    selectFields: ['id', `${name} AS value`],
    table: 'district',
    whereConditions: ['parent_id = 0', IN_USE, ...(search === '' ? [] : [`${name} LIKE '%${search}%'`])],
    orderBy: name,
    limit,
    offset: 0,
  });
  return executeSqlWithProcessor(sql, completeRows);
};

export const getEmptyComplete: CompleteSource = async () => [];

export function getProductionOrderNoComplete(query: CompleteQuery): Promise<unknown> {
  // The whole query goes to the server, not just the term, and the answer isn't turned into
  // `CompleteRow`s.
  return httpClient.post('/AutoComplete/productionOrderNo', query, { useFormData: true });
}

export function getProductionOrderRelationNoComplete(query: CompleteQuery): Promise<unknown> {
  return httpClient.post('/AutoComplete/productionOrderRelationNo', query, { useFormData: true });
}

/**
 * The description is fixed when the source is created; the statement is built anew for each query.
 */
export function completion(source: SqlCompletion): CompleteSource {
  return query => complete(source, query);
}

function complete(source: SqlCompletion, { term }: CompleteQuery): Promise<CompleteRow[]> {
  return executeSqlWithProcessor(buildCompleteSql(source, term), completeRows);
}

/**
 * A cast without a check: a source that sets its own `selectFields` has to name both `id` and
 * `value` there.
 */
function completeRows(answer: unknown): CompleteRow[] {
  return rowsOfAnswer(answer) as CompleteRow[];
}

/** Accounts of server 1 read English names. */
export function countryNameColumn(): 'district_name_en' | 'district_name' {
  const { fixConfiguration, settings } = useAppStore.getState();
  // The fixed configuration wins over the user's settings. With neither set the number becomes 0,
  // which gives the column without the suffix; 1 and "1" count alike.
  const serverId = fixConfiguration.visit_server_id ?? settings.baseQuery?.visit_server_id;
  return Number(serverId || 0) === 1 ? 'district_name_en' : 'district_name';
}

/** An id stands in a statement as it is, so it must be nothing but one. */
function idText(id: number | string): string {
  // The pattern is anchored at both ends, so "5 OR 1=1" fails, as do an empty text, a sign and a
  // decimal point.
  if (!/^\d+$/.test(String(id))) throw new Error(`Invalid ID: ${id}`);
  return String(id);
}

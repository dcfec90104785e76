/*
 * Reads colours and sizes, their groups, and the ids tied to a product or in stock, through a
 * runner that the caller hands in. Table and column names are built from the kind, while names,
 * ids and search texts travel as named parameters. For option lists, small functions each give a
 * piece of SQL with its parameters, and `readOptions` joins them and reads the rows. What depends
 * on the caller, such as `selected` or `canUnselect`, is added afterwards and isn't part of the
 * SQL.
 */
import { namedSqlList } from '#/data/namedSqlList';
import type { SqlRunner } from '#/order/lines/currencies';
import { textValue } from '#/order/lines/orderValueHelpers';
import { letterIndex } from '#/ui/list/letterIndex';
import { collators } from '#/utils/collators';
import { getPinyinFirstLetter } from '#/utils/getPinyinFirstLetter';
import { trimmedText } from '#/utils/textOf';
import { present, uniqueIds } from './colorSizeOptions';
import { containing } from './productListSql';
import type { ColorSizeKind, ColorSizeOption } from './productTypes';
import { sqlAnswerRows } from './sqlAnswerRows';

type Row = Record<string, unknown>;

export interface ColorSizeOptionQuery {
  kind: ColorSizeKind;
  searchText?: string;
  /** The translated "unclassified" stands for those without a group. */
  groupName?: string;
  /** Deleted options, too. */
  includeInvalid?: boolean;
  /** Of those only the ones among `boundIds`. */
  includeInvalidBoundOnly?: boolean;
  /**
   * Has two uses: it marks options as `productBound`, and it names the deleted ones that
   * `includeInvalidBoundOnly` lets in.
   */
  boundIds?: readonly string[];
  /** Left out of the list. */
  filterIds?: readonly string[];
  /**
   * Marks options only; a selected id that the conditions rule out isn't added to the list.
   */
  selectedIds?: readonly string[];
  /** Selected for good. */
  lockedIds?: readonly string[];
  /**
   * On unless set to false; sizes get no index either way.
   */
  buildIndex?: boolean;
}

export interface ColorSizeOptionList {
  items: ColorSizeOption[];
  /** The letters of a colour list, and where each begins. */
  indexTitles: string[];
  /**
   * `row` is a position in `items`, so it holds only while their order is unchanged.
   */
  indexRows: { title: string; row: number }[];
}

export interface ColorSizeGroup {
  name: string;
  selected: boolean;
}

export async function queryColorSizeOptions(
  run: SqlRunner,
  query: ColorSizeOptionQuery,
): Promise<ColorSizeOptionList> {
  const { kind, selectedIds = [], lockedIds = [], boundIds = [], buildIndex = true } = query;
  // `validity` gives a condition in every case, so the WHERE clause is never empty even if the
  // other three give none.
  const conditions = [
    validity(query),
    searchCondition(query),
    groupCondition(query.groupName),
    exclusion(query.filterIds),
  ];
  const options = await readOptions(run, kind, conditions);
  // The ids are trimmed to texts as those of the rows are; otherwise the lookups below could miss.
  const selected = new Set(uniqueIds(selectedIds));
  const locked = new Set(uniqueIds(lockedIds));
  const bound = new Set(uniqueIds(boundIds));
  const items = options.map(option => ({
    ...option,
    selected: selected.has(option.id),
    canUnselect: !locked.has(option.id),
    productBound: bound.has(option.id),
  }));
  // Built from the sorted items, since it records positions among them.
  const indexRows = kind === 'color' && buildIndex ? letterIndex(items.map(({ name }) => name)) : [];
  return { items, indexTitles: indexRows.map(({ title }) => title), indexRows };
}

/** The options with these ids, deleted ones too, all of them selected. */
export async function queryManyColorSizeOptions(
  run: SqlRunner,
  kind: ColorSizeKind,
  ids: readonly string[],
  lockedIds: readonly string[] = [],
): Promise<ColorSizeOption[]> {
  const wanted = uniqueIds(ids);
  if (wanted.length === 0) return [];
  const { placeholders, params } = namedSqlList('targetId', wanted);
  // There is no condition on `to_hide`, which is how deleted options are found too. The order is
  // that of `readOptions`, not that of `ids`.
  const options = await readOptions(run, kind, [{ sql: `id IN (${placeholders})`, params }]);
  const locked = uniqueIds(lockedIds);
  return options.map(option => ({
    ...option,
    selected: true,
    canUnselect: !locked.includes(option.id),
    productBound: false,
  }));
}

export async function queryColorSizeGroups(
  run: SqlRunner,
  kind: ColorSizeKind,
  selectedGroupName = '',
  {
    includeInvalidBoundOnly,
    boundIds,
  }: Pick<ColorSizeOptionQuery, 'includeInvalidBoundOnly' | 'boundIds'> = {},
): Promise<ColorSizeGroup[]> {
  // `includeInvalid` is fixed here, so the other flag decides: without it the groups of all
  // deleted options count, with it only those of bound ones.
  const valid = validity({ includeInvalid: true, includeInvalidBoundOnly, boundIds });
  const answer = await run(
    `SELECT group_name FROM ${kind} WHERE ${valid.sql} AND TRIM(group_name) != '' GROUP BY group_name COLLATE NOCASE ORDER BY group_name COLLATE NOCASE ASC`,
    paramsOf([valid]),
  );
  // `uniqueIds` serves to trim and merge the names, as ' Red ' and 'Red' are two groups to the
  // database. The order of the query gives way to one by first letter, then by the Chinese
  // collation.
  return uniqueIds(sqlAnswerRows(answer).map(row => row.group_name))
    .map(name => ({ name, letter: getPinyinFirstLetter(name) }))
    .sort((a, b) => collators.plain.compare(a.letter, b.letter) || collators.chinese.compare(a.name, b.name))
    .map(({ name }) => ({ name, selected: name === selectedGroupName }));
}

/** The option that has this name already, in whatever letter case. A deleted one comes first: it can be restored. */
export async function findColorSizeNameConflict(
  run: SqlRunner,
  kind: ColorSizeKind,
  name: string,
): Promise<ColorSizeOption | null> {
  if (name.trim() === '') return null;
  // The CASE gives 0 to a deleted option and 1 to one in use, so with 'Hot' in use and 'HOT'
  // deleted the single row is 'HOT'.
  const answer = await run(
    `SELECT ${columns[kind]} FROM ${kind} WHERE UPPER(${kind}_name) = UPPER(:name) ORDER BY CASE WHEN to_hide = 1 THEN 1 ELSE 0 END LIMIT 1`,
    { name: name.trim() },
  );
  return optionsOf(answer, kind)[0] ?? null;
}

export async function queryProductBoundColorSizeIds(
  run: SqlRunner,
  productId: string,
  kind: ColorSizeKind,
): Promise<string[]> {
  if (productId.trim() === '') return [];
  // The alias lets both kinds be read as `id`. Whether the option is deleted isn't looked at, so
  // deleted ones are among the ids.
  const answer = await run(
    `SELECT ${kind}_id AS id FROM product_${kind} WHERE product_id = :productId GROUP BY ${kind}_id`,
    { productId: productId.trim() },
  );
  return uniqueIds(sqlAnswerRows(answer).map(({ id }) => id));
}

/** The colours and sizes that a product has in stock, in whichever warehouse: also where the user may not look. */
export async function queryStockedColorSizeIds(
  run: SqlRunner,
  productId: string,
): Promise<Record<ColorSizeKind, string[]>> {
  // Quantities are summed within one warehouse and specification, and each sum is judged by
  // itself. Entries of 3 and -3 there cancel out, but -5 in one warehouse doesn't hide 2 in
  // another. Warehouses whose `to_hide` isn't 1 don't count.
  const answer = await run(
    `SELECT stock.color_id, stock.size_id FROM storage AS stock
     JOIN warehouse ON warehouse.id = stock.warehouse_id AND warehouse.to_hide = 1
     WHERE stock.product_id = :productId
     GROUP BY stock.warehouse_id, stock.color_id, stock.size_id, stock.capability, stock.dozen, stock.mantissa
     HAVING SUM(stock.quantity) > 0`,
    { productId },
  );
  const rows = sqlAnswerRows(answer);
  // A colour can come in several rows, one for each size or warehouse, hence the merging. The two
  // lists no longer tell which colour goes with which size.
  return {
    color: uniqueIds(rows.map(row => row.color_id)),
    size: uniqueIds(rows.map(row => row.size_id)),
  };
}

/**
 * Colours are read without the last three columns, so their options have no `sort`, `lockVersion`
 * or `isDefault`.
 */
const columns: Record<ColorSizeKind, string> = {
  color: 'id, color_name, color_no, group_name, to_hide',
  size: 'id, size_name, size_no, group_name, to_hide, sort, lock_version, is_default',
};

/**
 * Conditions of one query need parameter names of their own, because `paramsOf` merges them into
 * one object and a later value would replace an earlier one.
 */
interface Condition {
  sql: string;
  params?: Record<string, unknown>;
}

/**
 * Needs at least one condition that isn't undefined, or the SQL would end in a bare WHERE. Sizes
 * are ordered by the database, colours here, as their order depends on pinyin letters.
 */
async function readOptions(
  run: SqlRunner,
  kind: ColorSizeKind,
  conditions: readonly (Condition | undefined)[],
): Promise<ColorSizeOption[]> {
  const given = conditions.filter(condition => condition !== undefined);
  // The cast makes 9 come before 10 even where the values are held as text.
  const order = kind === 'size' ? ' ORDER BY CAST(sort AS INTEGER) ASC' : '';
  const answer = await run(
    `SELECT ${columns[kind]} FROM ${kind} WHERE ${given.map(({ sql }) => sql).join(' AND ')}${order}`,
    paramsOf(given),
  );
  const options = optionsOf(answer, kind);
  return kind === 'color' ? sortColorOptions(options) : options;
}

/** Null where nothing is bound. */
function paramsOf(conditions: readonly Condition[]): Record<string, unknown> | null {
  // Conditions without parameters add nothing: `Object.assign` skips undefined.
  const params = Object.assign({}, ...conditions.map(condition => condition.params));
  return Object.keys(params).length > 0 ? params : null;
}

/**
 * There are three outcomes: no restriction, only options in use, or those in use together with the
 * deleted ones that are bound.
 */
function validity({
  includeInvalid,
  includeInvalidBoundOnly,
  boundIds = [],
}: Pick<ColorSizeOptionQuery, 'includeInvalid' | 'includeInvalidBoundOnly' | 'boundIds'>): Condition {
  if (includeInvalid && !includeInvalidBoundOnly) return { sql: '1=1' };
  const ids = includeInvalid ? uniqueIds(boundIds) : [];
  // Also the way out when bound ones are asked for but none are given, so that no empty IN list is
  // built.
  if (ids.length === 0) return { sql: 'to_hide = 1' };
  const { placeholders, params } = namedSqlList('boundId', ids);
  // The brackets matter: the pieces are joined with AND, which binds tighter than OR, so without
  // them a bound option would get past the search and the group.
  return { sql: `(to_hide = 1 OR id IN (${placeholders}))`, params };
}

function searchCondition({ kind, searchText = '' }: ColorSizeOptionQuery): Condition | undefined {
  const text = searchText.trim();
  if (text === '') return undefined;
  // Only the name is searched, not the code. The doubled backslash is a single one in the SQL, and
  // marks wildcards that are meant literally.
  return { sql: `${kind}_name LIKE :searchLike ESCAPE '\\'`, params: { searchLike: containing(text) } };
}

function groupCondition(groupName = ''): Condition | undefined {
  const name = groupName.trim();
  if (name === '') return undefined;
  if (name === t('unclassified')) return { sql: "TRIM(group_name) = ''" };
  // The column is trimmed like the name asked for, so a stored ' Red ' is found under 'Red'.
  return { sql: 'TRIM(group_name) = :groupName', params: { groupName: name } };
}

function exclusion(filterIds: readonly string[] = []): Condition | undefined {
  const ids = uniqueIds(filterIds);
  // Undefined makes `readOptions` leave the condition out.
  if (ids.length === 0) return undefined;
  const { placeholders, params } = namedSqlList('filterId', ids);
  return { sql: `id NOT IN (${placeholders})`, params };
}

function optionsOf(answer: unknown, kind: ColorSizeKind): ColorSizeOption[] {
  // Rows without an id vanish here, as `flatMap` flattens the empty list to nothing.
  return sqlAnswerRows(answer).flatMap(row => rowToOption(row, kind) ?? []);
}

function rowToOption(row: Row, kind: ColorSizeKind): ColorSizeOption | undefined {
  const id = trimmedText(row.id);
  if (id === '') return undefined;
  // Empty columns leave no member, so an option with a blank group has no `groupName` at all.
  return {
    id,
    name: textValue(row[`${kind}_name`], id),
    ...present({
      code: textValue(row[`${kind}_no`]),
      groupName: trimmedText(row.group_name),
      toHide: textValue(row.to_hide),
      sort: textValue(row.sort),
      lockVersion: textValue(row.lock_version),
      isDefault: textValue(row.is_default),
    }),
  };
}

/** By letter, Latin names before Chinese ones; what has no letter stays behind them as the database gave it. */
function sortColorOptions(options: readonly ColorSizeOption[]): ColorSizeOption[] {
  const keyed = options.map(option => ({ option, key: colorSortKey(option.name) }));
  const hasLetter = ({ key }: { key: string }) => /^[A-Z]/.test(key);
  // Compares by character code on purpose: `colorSortKey` relies on '~' standing after the
  // letters, which a locale's order needn't respect. Equal keys give 0 and keep their order.
  const lettered = keyed.filter(hasLetter).sort((a, b) => (a.key < b.key ? -1 : Number(a.key > b.key)));
  return [...lettered, ...keyed.filter(entry => !hasLetter(entry))].map(({ option }) => option);
}

/**
 * 'Hot' becomes 'HOT' and '红色' becomes 'H~红色'. As '~' is greater than any capital letter, Chinese
 * names follow the Latin ones of their letter but precede the next letter.
 */
function colorSortKey(name: string): string {
  const isChinese = /^[\u4e00-\u9fa5]/.test(name);
  return (isChinese ? `${getPinyinFirstLetter(name)}~${name}` : name).toUpperCase();
}

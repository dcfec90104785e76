/*
 * Searches products, accessories, cloths, colours and sizes by typed text and answers them as
 * options with id, name and picture. Item searches go through `searchItems`, which cuts one page
 * in an inner query and adds further columns outside it; colours and sizes go through
 * `searchSpecifications`, which joins a product's entries to their names. Both put an exact match
 * first and end in `fetchOptions`, which runs the SQL. Typed text and ids enter the SQL through
 * `quoted`.
 */
import { executeSqlWithProcessor, rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import { buildQuerySql, escapeSqlString, type SqlQuery } from '#/data/sqlBuilders';
import { isFlagSet } from '#/utils/isFlagSet';
import { textOf, trimmedText } from '#/utils/textOf';
import type { AssociationDataSource } from './instockModes';

/** This company's own items, colours and sizes, for the fields that say what a supplier's goods are here. */

export interface AssociationOption {
  id: string;
  value: string;
  /** A product's picture, as `buildAssociationGalleryImageUrl` takes it. */
  fileUrl: string | null;
}

interface AssociationQuery {
  term?: string | null;
  extra?: {
    supplierId?: string | number | null;
    /** Each product belongs to one supplier: only those of this one are offered. */
    productFactoryEnabled?: unknown;
    autocompleteDataSource?: AssociationDataSource;
  };
}

interface Specification {
  /** Which of a product's colours or sizes there are. */
  source: 'product_color' | 'product_size' | 'storage';
  /**
   * Also forms column names: `size` leads to `size.size_name` and `source.size_id`.
   */
  table: 'color' | 'size';
  order: readonly string[];
}

const PAGE_SIZE = 40;
/**
 * Also used behind a table's name, as in `size.to_hide = 1`, so it must stay one condition that
 * begins with the bare column.
 */
const IN_USE = 'to_hide = 1';

/** The cover, else a picture of no colour, else another; the newest of them. */
const productPicture = `(
  SELECT file_url FROM gallery WHERE relation_type = 1 AND relation_id = item.id
  ORDER BY CASE WHEN cover = 1 THEN 0 WHEN COALESCE(target_id, 9) = 0 THEN 1 ELSE 2 END, id DESC LIMIT 1
) AS file_url`;

/**
 * Products are searched when the data source is neither cloth nor accessory; the supplier counts
 * for them alone.
 */
export function getAssociationProductComplete({
  term,
  extra = {},
}: AssociationQuery): Promise<AssociationOption[]> {
  const { supplierId, productFactoryEnabled, autocompleteDataSource } = extra;
  if (autocompleteDataSource === 'cloth') return searchAssociationCloths(term);
  if (autocompleteDataSource === 'accessory') return searchAssociationAccessories(term);
  // A supplier of null or 0 becomes empty text, which lifts the restriction even if the flag is
  // set.
  return searchAssociationProducts(term, supplierId || '', isFlagSet(productFactoryEnabled));
}

export function searchAssociationProducts(
  term: string | null | undefined,
  supplierId: string | number = '',
  onlyOfSupplier = false,
  page = 1,
  pageSize = PAGE_SIZE,
): Promise<AssociationOption[]> {
  const supplier = trimmedText(supplierId);
  const ofSupplier = onlyOfSupplier && supplier !== '' ? [`factory_id = ${quoted(supplier)}`] : [];
  const products = { table: 'product', whereConditions: [IN_USE, ...ofSupplier] };
  return searchItems(products, 'product_no', term, page, pageSize, [productPicture]);
}

/** Each name once. */
export function searchAssociationAccessories(
  term: string | null | undefined,
  page = 1,
  pageSize = PAGE_SIZE,
): Promise<AssociationOption[]> {
  // The id beside a name is that of one of the accessories sharing it.
  const accessories = { table: 'accessory', whereConditions: [IN_USE], groupBy: ['accessory_name'] };
  return searchItems(accessories, 'accessory_name', term, page, pageSize);
}

export function searchAssociationCloths(
  term: string | null | undefined,
  page = 1,
  pageSize = PAGE_SIZE,
): Promise<AssociationOption[]> {
  // Cloths aren't grouped: two of the same name are both offered, the lower id first.
  return searchItems({ table: 'cloth', whereConditions: [IN_USE] }, 'cloth_name', term, page, pageSize);
}

export function searchAssociationProductColors(
  productId: string,
  term?: string | null,
  limit = PAGE_SIZE,
): Promise<AssociationOption[]> {
  const colors = { source: 'product_color', table: 'color', order: ['value'] } as const;
  return searchSpecifications(colors, productId, [], term, limit);
}

/** Those in which the product was in stock in this colour, else all that it comes in. */
export async function searchAssociationProductSizes(
  productId: string,
  colorId = '',
  term?: string | null,
  limit = PAGE_SIZE,
): Promise<AssociationOption[]> {
  // Sizes of one group stay together in their sort order; the name only settles ties.
  const order = ['size.group_name DESC', 'size.sort ASC', 'value ASC'];
  const color = trimmedText(colorId);
  if (color !== '') {
    const ofColor = [`source.color_id = ${quoted(color)}`];
    const stocked = { source: 'storage', table: 'size', order } as const;
    const sizes = await searchSpecifications(stocked, productId, ofColor, term, limit);
    // An empty answer may also mean that the typed text fits no stocked size, so a search still
    // reaches the other sizes the product comes in.
    if (sizes.length > 0) return sizes;
  }
  return searchSpecifications({ source: 'product_size', table: 'size', order }, productId, [], term, limit);
}

/** The very name first, then shorter ones. Further columns are worked out for the page's own rows alone. */
function searchItems(
  items: SqlQuery,
  nameField: string,
  term: string | null | undefined,
  page: number,
  pageSize: number,
  furtherFields: readonly string[] = [],
): Promise<AssociationOption[]> {
  // Size and page are made whole and at least 1: page 3 of 40 starts at offset 80, and page 0 is
  // read as page 1.
  const limit = Math.max(1, Math.floor(pageSize));
  // The id as last key settles ties between equal names; without it, pages could repeat or skip an
  // item.
  const orderBy = [...exactFirst('value', term), 'LENGTH(value) ASC', 'value ASC', 'id ASC'];
  const rows = buildQuerySql({
    ...items,
    selectFields: ['id', `${nameField} AS value`],
    whereConditions: [...(items.whereConditions ?? []), ...holdsTerm(nameField, term)],
    orderBy,
    limit,
    offset: (Math.max(1, Math.floor(page)) - 1) * limit,
  });
  // An inner query's order doesn't bind the outer one, so it is given again. `productPicture`
  // refers to the alias `item`.
  return fetchOptions({
    table: `(${rows})`,
    tableAlias: 'item',
    selectFields: ['id', 'value', ...furtherFields],
    orderBy,
  });
}

/**
 * Grouping by id gives each colour or size once, however many rows of the source name it, as when
 * storage has several for one size. A blank product id is answered without a query.
 */
async function searchSpecifications(
  { source, table, order }: Specification,
  productId: string,
  conditions: readonly string[],
  term: string | null | undefined,
  limit: number,
): Promise<AssociationOption[]> {
  const product = trimmedText(productId);
  if (product === '') return [];
  const name = `${table}.${table}_name`;
  return fetchOptions({
    table: source,
    tableAlias: 'source',
    joins: [{ table, on: `${table}.id = source.${table}_id` }],
    selectFields: [`${table}.id AS id`, `${name} AS value`],
    whereConditions: [
      `source.product_id = ${quoted(product)}`,
      `${table}.${IN_USE}`,
      ...conditions,
      ...holdsTerm(name, term),
    ],
    groupBy: [`${table}.id`],
    orderBy: [...exactFirst('value', term), ...order],
    limit: Math.max(1, Math.floor(limit)),
  });
}

/**
 * Rows without id or name are dropped after the limit was applied, so a page may hold fewer
 * options than its size though more follow.
 */
function fetchOptions(query: SqlQuery): Promise<AssociationOption[]> {
  return executeSqlWithProcessor(buildQuerySql(query), answer =>
    rowsOfAnswer(answer)
      .map(row => ({ id: textOf(row.id), value: textOf(row.value), fileUrl: textOf(row.file_url) || null }))
      .filter(({ id, value }) => id !== '' && value !== ''),
  );
}

/**
 * A list, so that callers can spread it: ' red ' becomes one condition with '%red%', blank text
 * none.
 */
function holdsTerm(field: string, term: string | null | undefined): string[] {
  const text = trimmedText(term);
  return text === '' ? [] : [`${field} LIKE ${quoted(`%${text}%`)}`];
}

/**
 * The comparison gives 1 for the very name and 0 for others, hence DESC.
 */
function exactFirst(field: string, term: string | null | undefined): string[] {
  const text = trimmedText(term);
  return text === '' ? [] : [`${field} = ${quoted(text)} DESC`];
}

/**
 * Takes raw text: escaping it beforehand would escape it twice.
 */
function quoted(text: string): string {
  return `'${escapeSqlString(text)}'`;
}

/*
 * Looks up names, numbers, an image and suppliers by id with SELECTs on the phone's database. The
 * fetch functions build their conditions with isAmong, which quotes the ids and drops repeated
 * ones, and send them through readRows, which turns a failed query into no rows. A caller
 * therefore gets an empty or partial lookup instead of a rejection, and has to cope with ids that
 * are missing.
 */
import { executeSql } from '#/bridge/nativeHelpers';
import { rowsOfAnswer, type SqlRow } from '#/data/executeSqlWithProcessor';
import { escapeSqlString } from '#/data/sqlBuilders';
import { trimmedText } from '#/utils/textOf';
import type { Supplier } from './rfidPriceMap';

/** What the phone's database tells of goods whose tags were read. */

export interface ProductFacts {
  productNo: string;
  productName: string;
  imageFileUrl?: string;
}

export interface SkuFacts {
  colorName: string;
  sizeName: string;
}

/** By product id; empty where the database can't be read. */
export async function fetchProductInfoMap(productIds: readonly string[]): Promise<Map<string, ProductFacts>> {
  // The subquery yields one image at most, the highest cover value first and then the highest id:
  // of image 5 with cover 0 and image 3 with cover 1 it takes 3.
  const sql = `SELECT p.id, p.product_no, p.product_name, (
      SELECT g.file_url FROM gallery AS g WHERE g.relation_type = 1 AND g.relation_id = p.id
      ORDER BY g.cover DESC, g.id DESC LIMIT 1
    ) AS image_file_url FROM product AS p WHERE ${isAmong('p.id', productIds)}`;
  const rows = await readRows(sql, 'product');
  return new Map(
    rows
      .map((row): [string, ProductFacts] => {
        const productNo = trimmedText(row.product_no);
        return [
          trimmedText(row.id),
          {
            productNo,
            productName: trimmedText(row.product_name) || productNo,
            imageFileUrl: trimmedText(row.image_file_url) || undefined,
          },
        ];
      })
      .filter(([id]) => id !== ''),
  );
}

/** The supplier that a product belongs to, by product id; those that belong to none are missing. */
export async function fetchProductSuppliers(productIds: readonly string[]): Promise<Map<string, Supplier>> {
  if (productIds.length === 0) return new Map();
  const sql = `SELECT p.id, s.id AS supplier_id, s.comp_name FROM product AS p
    INNER JOIN company AS s ON s.id = p.factory_id WHERE ${isAmong('p.id', productIds)}`;
  const rows = await readRows(sql, 'supplier');
  return new Map(
    rows.map(row => [
      trimmedText(row.id),
      { supplierId: trimmedText(row.supplier_id), supplierName: trimmedText(row.comp_name) },
    ]),
  );
}

/** The names of a colour and a size. */
export async function fetchSkuInfoMap(
  colorIds: readonly string[],
  sizeIds: readonly string[],
): Promise<(colorId: string, sizeId: string) => SkuFacts | undefined> {
  // Nothing ties a colour to a size here, so the join pairs each with each: 2 colours and 3 sizes
  // give 6 rows. If either list is empty or matches nothing there are no rows at all, and even the
  // known half of a pair is lost.
  const rows = await readRows(
    `SELECT color.id AS color_id, color.color_name, size.id AS size_id, size.size_name FROM color CROSS JOIN size
     WHERE ${isAmong('color.id', colorIds)} AND ${isAmong('size.id', sizeIds)}`,
    'sku',
  );
  const keyOf = (colorId: string, sizeId: string) => `${colorId}#${sizeId}`;
  const facts = new Map(
    rows.map(row => {
      const [colorId, sizeId] = [trimmedText(row.color_id), trimmedText(row.size_id)];
      const colorName = trimmedText(row.color_name) || colorId;
      return [keyOf(colorId, sizeId), { colorName, sizeName: trimmedText(row.size_name) || sizeId }];
    }),
  );
  return (colorId, sizeId) => facts.get(keyOf(colorId, sizeId));
}

/**
 * For p.id the ids '7', '7' and '' give p.id IN ('7'). With no id left the condition is false for
 * every row, so the query stays valid and finds nothing.
 */
function isAmong(column: string, ids: readonly string[]): string {
  const literals = [...new Set(ids)].filter(id => id !== '').map(id => `'${escapeSqlString(id)}'`);
  return literals.length === 0 ? '1 = 0' : `${column} IN (${literals.join(',')})`;
}

/** Lines can do without: they then show the ids. */
async function readRows(sql: string, kind: string): Promise<SqlRow[]> {
  try {
    return rowsOfAnswer(await executeSql(sql));
  } catch (error) {
    console.warn(`[rfidDraftMerge] fetch ${kind} info failed:`, error);
    return [];
  }
}

/*
 * Turns tags with their SKU ids into the names, picture and prior stock to show for them. Tags are
 * normalised and reduced to distinct SKUs, one SQL statement reads these, and the rows are then
 * handed back to the tags through a key of the three ids. Requests and rows build that key with
 * the same function, which is what lets them meet.
 */
import { executeSqlWithProcessor, rowsOfAnswer, type SqlRow } from '#/data/executeSqlWithProcessor';
import { escapeSqlString } from '#/data/sqlBuilders';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import type { EpcSkuIds } from '#/rfid/ResolvedRfidTag';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

/** One colour and size of a product, as the phone's copy of the business database knows it. */
export interface StocktakingSku {
  productId: string;
  productNo: string;
  colorId: string;
  colorName: string;
  sizeId: string;
  sizeName: string;
  /** The stock before the count. */
  beforeQuantity: number;
  imageFileUrl: string | null;
}

export interface ResolvedStocktakingEpc extends StocktakingSku {
  epc: string;
}

interface Tag {
  epc: string;
  skuIds: Partial<EpcSkuIds>;
}

/** One statement for all tags. Those of goods that the database doesn't know are left out. */
export async function resolveStocktakingEpcs(
  tags: readonly Tag[],
  warehouseId = '',
): Promise<ResolvedStocktakingEpc[]> {
  // A tag without an EPC or with one of its three ids blank is dropped here.
  const asked = tags
    .map(({ epc, skuIds }) => ({ epc: normalizedEpc(epc), ids: skuIdsOf(skuIds) }))
    .filter(({ epc, ids }) => epc !== '' && !ids.includes(''));
  // Without any SKU the statement's WITH clause would be empty, which isn't valid SQL.
  if (asked.length === 0) return [];
  // Asking for each SKU once also keeps the stock right: two tags of a SKU with 5 in stock would
  // otherwise join its storage rows twice and sum to 10.
  const requested = new Map(asked.map(({ ids }) => [ids.join(':'), ids]));
  const skus = await executeSqlWithProcessor(skuSql([...requested.values()], warehouseId.trim()), answer => {
    // Else the tags would be taken for those of unknown goods.
    if (!isRecord(answer) || !answer.success) throw new Error('The goods of tags could not be read');
    return new Map(rowsOfAnswer(answer).map(row => [skuIdsOf(row).join(':'), skuOf(row)]));
  });
  // Keeps the order of the tags, and gives several tags of one SKU an entry each.
  return asked.flatMap(({ epc, ids }) => {
    const sku = skus.get(ids.join(':'));
    return sku ? [{ ...sku, epc }] : [];
  });
}

/**
 * The order product, colour, size is part of the key: '5:1:2' is colour 1 in size 2.
 */
function skuIdsOf({ product_id, color_id, size_id }: Partial<Record<keyof EpcSkuIds, unknown>>): string[] {
  return [product_id, color_id, size_id].map(trimmedText);
}

function skuOf(row: SqlRow): StocktakingSku {
  const quantity = Number(row.before_quantity);
  return {
    productId: trimmedText(row.product_id),
    productNo: trimmedText(row.product_no),
    colorId: trimmedText(row.color_id),
    colorName: trimmedText(row.color_name),
    sizeId: trimmedText(row.size_id),
    sizeName: trimmedText(row.size_name),
    beforeQuantity: Number.isFinite(quantity) ? quantity : 0,
    imageFileUrl: trimmedText(row.image_file_url) || null,
  };
}

/** The picture's place is worked out before it sorts: phones' databases know no outer column in an ORDER BY. */
function skuSql(skus: readonly string[][], warehouseId: string): string {
  const requested = skus.map(ids => {
    const [product, color, size] = ids.map(quoted);
    return `SELECT ${product} AS product_id, ${color} AS color_id, ${size} AS size_id`;
  });
  // Belongs to the LEFT JOIN's condition. In a WHERE it would remove SKUs that have no stock in
  // this warehouse, where they should show 0. A blank warehouse sums over all of them.
  const inWarehouse = warehouseId === '' ? '' : ` AND storage.warehouse_id = ${quoted(warehouseId)}`;
  // A picture of the SKU's own colour gets place 0, a cover 1 and one without colour 2; the lowest
  // id decides between equals.
  return `WITH requested_skus AS (${requested.join(' UNION ALL ')})
SELECT p.id AS product_id, p.product_no, c.id AS color_id, c.color_name, s.id AS size_id, s.size_name,
  COALESCE(SUM(storage.quantity), 0) AS before_quantity,
  (SELECT file_url FROM (
    SELECT id, file_url, CASE WHEN target_id = c.id THEN 0 WHEN cover = '1' THEN 1 ELSE 2 END AS place FROM gallery
    WHERE relation_type = 1 AND relation_id = p.id AND TRIM(file_url) <> ''
      AND (target_id = c.id OR cover = '1' OR target_id IS NULL OR target_id = '0')
  ) ORDER BY place, id LIMIT 1) AS image_file_url
FROM requested_skus requested
JOIN product p ON p.id = requested.product_id
JOIN color c ON c.id = requested.color_id
JOIN size s ON s.id = requested.size_id
LEFT JOIN storage ON storage.product_id = p.id AND storage.color_id = c.id AND storage.size_id = s.id${inWarehouse}
GROUP BY p.id, p.product_no, c.id, c.color_name, s.id, s.size_name`;
}

function quoted(text: string): string {
  return `'${escapeSqlString(text)}'`;
}

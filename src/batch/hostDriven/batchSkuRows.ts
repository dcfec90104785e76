/*
 * Lays out the host's lines as flat sku rows by giving the shared row builder two ways to find a
 * picture, one for a product and one for a colour. The finished rows are then adjusted for
 * cartons.
 */
import { pickColorPicUrl } from '#/config/productImageUrls';
import type { PicPath } from '#/store/useAppStore';
import type { BatchCartLine } from '../BatchCartLine';
import type { BatchPermission } from '../batchPermissions';
import { type BatchSkuRow, skuFlatRows } from '../skuRows';
import { pickPicUrl } from './batchLines';

export function buildSkuFlatRows(
  lines: readonly BatchCartLine[],
  permission: BatchPermission,
  baseUrl: string,
  picPath: PicPath,
): BatchSkuRow[] {
  // The callbacks carry the address and paths with them, so the builder needs to pass only a line.
  const rows = skuFlatRows(lines, permission, {
    ofProduct: line => pickPicUrl(line, baseUrl, picPath),
    ofColor: line => pickColorPicUrl(line, baseUrl, picPath),
  });
  // Its one picture stands for cartons of both directions.
  return rows.map(row => (row.type === 'box_group' ? { ...row, isReturn: false } : row));
}

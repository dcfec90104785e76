/*
 * Ties the config lookup to the two picture choosers and hands them to skuFlatRows, which builds
 * the rows and calls back with a line and the group whose pictures may serve it.
 */
import type { ConfigLookup } from '#/config/productImageUrls';
import type { OrderBatchCartLine } from '../BatchCartLine';
import type { BatchPermission } from '../batchPermissions';
import { type BatchSkuRow, skuFlatRows } from '../skuRows';
import { pickColorPicUrl, pickPicUrl } from './batchPictures';

export function buildSkuFlatRows(
  lines: readonly OrderBatchCartLine[],
  permission: BatchPermission,
  getConfigValue: ConfigLookup,
): BatchSkuRow[] {
  return skuFlatRows(lines, permission, {
    ofProduct: (line, group) => pickPicUrl(line, getConfigValue, group),
    ofColor: (line, group) => pickColorPicUrl(line, getConfigValue, group),
  });
}

/*
 * Finds the gallery pictures of items and turns their file names into addresses. The kind of item,
 * read from the store's configuration, decides the way: either one statement fetches the colour
 * pictures of all items, or each item gets its main picture under the key `default`. Both ways
 * answer with maps by trimmed item id. The builders of addresses can also be used alone, on a
 * picture fetched before.
 */
import { pictureUrl } from '#/config/productImageUrls';
import { executeSqlWithProcessor, rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import { buildQuerySql, escapeSqlString } from '#/data/sqlBuilders';
import {
  type AssociationImageSource,
  type FactoryClassId,
  getInstockModeConfig,
} from '#/instock-lookups/instockModes';
import { type PicPath, useAppStore } from '#/store/useAppStore';
import { groupedBy } from '#/utils/groupedBy';
import { textOf, trimmedText } from '#/utils/textOf';
import type { AssociationPicture, ColorImageMap } from './AssociationRow';

/** Pictures of this company's own items. The server root is the API's address without "/api.php". */

export interface AssociationGalleryImage {
  /** A file name, or a whole address. */
  fileUrl: string;
  /** Says in which directory the file lies. */
  relationType: string;
  cover: number;
}

const PRODUCT_PICTURES = '1';

/** The picture that stands for the whole item. */
export async function fetchAssociationProductImage(
  itemId: string,
  factoryClassId?: FactoryClassId,
): Promise<AssociationGalleryImage | null> {
  const id = trimmedText(itemId);
  if (id === '') return null;
  const sql = mainPictureSql(id, imageSource(factoryClassId));
  const [row] = await executeSqlWithProcessor(sql, rowsOfAnswer);
  const fileUrl = textOf(row?.file_url);
  // A row without a file name counts as no picture, just like no row at all.
  if (!row || fileUrl === '') return null;
  return { fileUrl, relationType: textOf(row.relation_type), cover: Number(row.cover) || 0 };
}

/** For each item its pictures by colour; items without any may be missing. */
export async function fetchAssociationProductColorImageMaps(
  itemIds: readonly string[],
  serverRoot: string,
  picPath: PicPath,
  factoryClassId?: FactoryClassId,
): Promise<Record<string, ColorImageMap>> {
  // Trimming comes before the Set, so " 7" and "7" are asked for once. The answer is keyed by the
  // trimmed id, which callers must use to look it up.
  const ids = [...new Set(itemIds.map(trimmedText))].filter(id => id !== '');
  if (ids.length === 0) return {};
  if (!imageSource(factoryClassId).useMainImageForAutoLink) {
    return fetchColorPictures(ids, fileUrl => buildAssociationGalleryImageUrl(fileUrl, serverRoot, picPath));
  }
  const maps = ids.map(async (id): Promise<[string, ColorImageMap]> => {
    const image = await fetchAssociationProductImage(id, factoryClassId);
    const url = buildAssociationProductImageUrl(image, serverRoot, picPath);
    // Here an item without a picture gets an empty map, while the colour query leaves it out.
    return [id, url === null ? {} : { default: url }];
  });
  // One failing request rejects the whole call.
  return Object.fromEntries(await Promise.all(maps));
}

export async function fetchAssociationProductColorImageMap(
  itemId: string,
  ...where: [serverRoot: string, picPath: PicPath, factoryClassId?: FactoryClassId]
): Promise<ColorImageMap> {
  const maps = await fetchAssociationProductColorImageMaps([itemId], ...where);
  // The fallback covers a blank id as well as an item that the colour query found nothing for.
  return maps[trimmedText(itemId)] ?? {};
}

export function buildAssociationGalleryImageUrl(
  fileUrl: string | null | undefined,
  serverRoot: string,
  picPath: PicPath,
  relationType = PRODUCT_PICTURES,
): string | null {
  const file = textOf(fileUrl);
  // A whole address passes unchanged, whatever the case of its scheme; only file names need a
  // directory.
  if (/^(?:https?|file|data):/i.test(file)) return file;
  // A type for which `upload_dir` names no directory is treated as a product picture.
  const relation_type = picPath.upload_dir[relationType] == null ? PRODUCT_PICTURES : relationType;
  return pictureUrl({ file_url: file, relation_type }, serverRoot, picPath);
}

export function buildAssociationProductImageUrl(
  image: AssociationGalleryImage | null,
  serverRoot: string,
  picPath: PicPath,
): string | null {
  // Without an image both values are undefined, and the undefined type brings in the default
  // parameter.
  return buildAssociationGalleryImageUrl(image?.fileUrl, serverRoot, picPath, image?.relationType);
}

/** A supplier's picture: the server keeps a path from its root, a mere name belongs to the company's own pictures. */
export function resolveInstockImageUrl(path: string | null | undefined, serverRoot: string): string | null {
  const text = textOf(path);
  if (text === '') return null;
  return /^(?:https?|file|data):/i.test(text) || !text.includes('/') ? text : serverRoot + text;
}

/** The same as a row keeps it. */
export function buildAssociationProductPic(
  image: AssociationGalleryImage | null,
  serverRoot: string,
  picPath: PicPath,
): AssociationPicture | null {
  const file_url = buildAssociationProductImageUrl(image, serverRoot, picPath);
  return file_url === null ? null : { file_url, pics_path: '', cover: image?.cover ?? 0 };
}

function imageSource(factoryClassId: FactoryClassId | undefined): AssociationImageSource {
  // The store is read at the moment of the call and not subscribed to, so this works outside
  // components, but a later change of configuration reaches only later calls.
  return getInstockModeConfig(factoryClassId, useAppStore.getState().fixConfiguration).associationImage;
}

/**
 * For products the cover wins, then a picture tied to no colour, then one of a colour, the newest
 * first within each rank. Without a cover, id 5 with target 0 therefore beats id 9 with target 12.
 * Other items take their oldest picture.
 */
function mainPictureSql(itemId: string, image: AssociationImageSource): string {
  const isProduct = image.source === 'product_gallery';
  return buildQuerySql({
    table: 'gallery',
    selectFields: ['file_url', 'relation_type', 'cover'],
    whereConditions: [
      `relation_type = ${isProduct ? PRODUCT_PICTURES : image.galleryRelationType}`,
      `relation_id = '${escapeSqlString(itemId)}'`,
    ],
    orderBy: isProduct
      ? [
          `CASE WHEN cover = 1 THEN 0 WHEN COALESCE(target_id, '') IN ('', 0) THEN 1 WHEN target_id > 0 THEN 2 ELSE 3 END`,
          'id DESC',
        ]
      : 'id ASC',
    limit: 1,
  });
}

/** One statement for all products: a document may hold hundreds. */
async function fetchColorPictures(
  productIds: readonly string[],
  urlOf: (fileUrl: string) => string | null,
): Promise<Record<string, ColorImageMap>> {
  const sql = buildQuerySql({
    table: 'gallery',
    selectFields: ['relation_id', 'target_id', 'file_url'],
    whereConditions: [
      `relation_type = ${PRODUCT_PICTURES}`,
      `relation_id IN (${productIds.map(id => `'${escapeSqlString(id)}'`).join(', ')})`,
      'target_id > 0',
      "file_url != ''",
    ],
    // The last one of a colour stays in its map: the cover, else the newest.
    orderBy: 'CASE WHEN cover = 1 THEN 1 ELSE 0 END, id',
  });
  const pictures = await executeSqlWithProcessor(sql, rowsOfAnswer);
  // For a key that occurs twice `Object.fromEntries` keeps the later entry, so the order of the
  // query decides. If picture 3 is the cover of a colour and 8 is not, they arrive as 8, 3 and 3
  // stays; without a cover they arrive as 3, 8 and 8 stays.
  return Object.fromEntries(
    [...groupedBy(pictures, ({ relation_id }) => textOf(relation_id))].map(([productId, own]) => [
      productId,
      Object.fromEntries(
        own.flatMap(({ target_id, file_url }) => {
          const url = urlOf(textOf(file_url));
          // A picture without an address is dropped here, so that it can't displace a usable one
          // of the same colour.
          return url === null ? [] : [[textOf(target_id), url]];
        }),
      ),
    ]),
  );
}

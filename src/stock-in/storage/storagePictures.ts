/*
 * Finds the picture of a stock-in line and builds the address of its small copy. pictureOfRow
 * picks a file and its relation type from a server row; storagePictureUrl later joins the two with
 * the settings, which useStoragePictureUrl takes from the app store. localPicture is a second
 * source, asked by product and colour, and it answers with an empty text when the lookup fails.
 */
import { joinUrlParts } from '#/config/joinUrlParts';
import { firstText, named, recordsOf, type ServerFields } from '#/data/serverValues';
import { type AppSettings, useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { getStorageProductColorPic } from '../storageLookups';

export interface StoragePicture {
  /** An address, a path or a file name. */
  picUrl: string;
  /** Decides about the folder of a file name. */
  picRelationType: string;
}

const PRODUCT_PICTURES = '1';
const pictureFields = ['color_pics', 'pics', 'product_pics', 'product_pic', 'pic', 'brand_pics'];

/** The picture of the line's colour, else the cover, else the first. */
export function pictureOfRow(row: ServerFields): StoragePicture {
  // A field may hold one picture or several. They end up in one list in the order of
  // pictureFields, so the last fallback is the first file of the earliest field that has one.
  const pictures = named(row, ...pictureFields)
    .flatMap(field => recordsOf(isRecord(field) ? [field] : field))
    .filter(({ file_url }) => Boolean(file_url));
  const color = textOf(row.color_id);
  const picture =
    pictures.find(({ target_id }) => color !== '' && textOf(target_id) === color) ??
    pictures.find(({ is_cover }) => textOf(is_cover) === '1') ??
    pictures[0];
  const file = firstText(
    ...named(row, 'picUrl', 'pic_url', 'product_pic_url', 'file_url'),
    picture?.file_url,
  );
  const folder = firstText(...named(row, 'pics_path', 'pic_path'));
  return {
    picUrl: file === '' || folder === '' || isAddress(file) ? file : joinUrlParts([folder, file]),
    picRelationType: firstText(picture?.relation_type, row.relation_type, PRODUCT_PICTURES),
  };
}

/** The address of a picture's small copy; empty when there is none. */
export function storagePictureUrl(
  file: string,
  relationType: string,
  { apiUrl, picPath }: Pick<AppSettings, 'apiUrl' | 'picPath'>,
): string {
  const root = apiUrl.replace('/api.php', '');
  // Comes before the check of the root, so a full address works even without an apiUrl.
  if (isAddress(file)) return file;
  if (file === '' || root === '') return '';
  // Only the last part of the path gets the prefix, and only if it has no size yet: "a/b.jpg"
  // becomes "a/small_b.jpg", while "a/big_b.jpg" stays.
  const small = file.replace(/(^|\/)(?!(?:small|medium|big)_)(?=[^/]+$)/, '$1small_');
  // A file with a slash brings its own folder; only a bare name needs the upload folder below.
  if (file.includes('/')) return file.startsWith('/') ? root + small : `${root}/${small}`;
  const { uploads_path, sys_path, upload_dir } = picPath;
  const folder = upload_dir[relationType] ?? upload_dir[PRODUCT_PICTURES] ?? 'Product/';
  return root + uploads_path + sys_path + folder + small;
}

export function useStoragePictureUrl(file: string, relationType = PRODUCT_PICTURES): string {
  return storagePictureUrl(
    file,
    relationType,
    useAppStore(state => state.settings),
  );
}

/** Of the phone's own gallery. */
export async function localPicture(productId: string, colorId: string): Promise<string> {
  try {
    const [picture] = await getStorageProductColorPic(productId, colorId || '0');
    return textOf(picture?.file_url);
  } catch (error) {
    // The line is as good without it.
    console.warn('[StorageEdit]', error);
    return '';
  }
}

function isAddress(text: string): boolean {
  return /^[a-z][a-z\d+.-]*:\/\//i.test(text);
}

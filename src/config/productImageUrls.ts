/*
 * Turns what records say about their pictures into addresses. The copies differ by a prefix of the
 * file name, as in "small_a.jpg", so another size means another prefix. `resolveProductImageUrl`
 * finds an item's first usable reference and `resolveProductImageFileUrl` puts folder and prefix
 * before it; the folder comes from a lookup passed in or else from the shared configuration.
 * `pictureUrl` and `pickColorPicUrl` go another way: they join the host's directories as given and
 * add no prefix.
 */
import type { PicPath } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';
import {
  AppFixedConfigAccessor,
  type AppFixedConfigSnapshot,
  productPictureFolder,
} from './AppFixedConfigAccessor';
import { joinUrlParts } from './joinUrlParts';

/** The server keeps each picture as it came and in three smaller copies. */
export type ProductImageSize = 'small' | 'medium' | 'big' | 'original';

export type ConfigLookup = (path: string) => unknown;

export interface ProductImageOptions {
  getConfigValue?: ConfigLookup;
  size?: ProductImageSize;
}

const SIZE_PREFIX = /^(?:small|medium|big)_/;
/**
 * The order is the order of preference: the first field with a value is taken.
 */
const fileFields = ['imageFileUrl', 'image_file_url', 'fileUrl', 'file_url', 'picUrl'] as const;

export function resolveProductImageBaseUrl(getConfigValue?: ConfigLookup): string {
  if (!getConfigValue) return AppFixedConfigAccessor.productPicBaseUrl().replace(/\/+$/, '');
  return productPictureFolder(path => trimmedText(getConfigValue(path)));
}

/** A file name, a path or a whole address becomes the address of the wanted copy. */
export function resolveProductImageFileUrl(
  reference: unknown,
  { getConfigValue, size = 'medium' }: ProductImageOptions = {},
): string {
  const text = trimmedText(reference);
  // Whole addresses, also those that begin with "//" or "data:", pass unchanged; a folder before
  // them would break them.
  if (text === '' || /^(?:[a-z][a-z\d+.-]*:\/\/|\/\/|data:|file:)/i.test(text)) return text;
  const base = resolveProductImageBaseUrl(getConfigValue);
  // `joinUrlParts` leaves out empty parts, so without this check the bare file name would pass for
  // an address.
  if (base === '') return '';
  const path = text.replace(/^\/+|\/+$/g, '');
  // "shirt.jpg" becomes "medium_shirt.jpg", but "big_shirt.jpg" stays as it is even if the small
  // copy is wanted, since a second prefix would name no copy.
  const sized = size === 'original' || SIZE_PREFIX.test(path) ? path : `${size}_${path}`;
  return joinUrlParts([base, sized]);
}

export function resolveProductImageUrl(item: unknown, options?: ProductImageOptions): string {
  if (!isRecord(item)) return '';
  const imageUrl = trimmedText(item.imageUrl);
  // Taken as a complete address: neither folder nor size is applied to it.
  if (imageUrl !== '') return String(item.imageUrl);
  const file = trimmedText(fileFields.map(field => item[field]).find(Boolean));
  if (file !== '') return resolveProductImageFileUrl(file, options);
  // A single picture that is not in a list is treated as a list of one.
  const pictures = Array.isArray(item.pics) ? item.pics : [item.pics];
  return resolveProductImageFileUrl(pictures.map(pictureReference).find(Boolean), options);
}

export function resolveProductImageUrlFromFixedConfig(
  item: unknown,
  snapshot?: AppFixedConfigSnapshot | null,
  options?: ProductImageOptions,
): string {
  // The snapshot's lookup replaces one from the options; without a snapshot the shared
  // configuration is read.
  return resolveProductImageUrl(item, { ...options, getConfigValue: snapshot?.objectForNestedKeyPath });
}

/** The address of the big copy, from that of any copy. */
export function productBigImageUrl(url: string | null | undefined): string {
  // The lookahead allows no further slash, so the prefix is changed in the file name and not in a
  // folder called "big_sale".
  return trimmedText(url).replace(/(^|\/)(?:small|medium|big)_(?=[^/]*$)/, '$1big_');
}

/** The address of the picture as it came, from that of any copy. */
export function productOriginalImageUrl(url: string): string {
  const host = url.match(/^(?:https?:)?\/\/[^/?#]*/i)?.[0] ?? '';
  // Addresses of other schemes, such as "data:" or "file:", and paths from the root come back as
  // they are.
  if (host === '' && /^(?:[a-z][a-z\d+.-]*:|\/)/i.test(url)) return url;
  // The query is set aside first, as a slash in it would hide the file name from the pattern
  // below.
  const [path = '', rest = ''] = splitAt(url.slice(host.length), /[?#]/);
  return host + path.replace(/(^|\/)(?:small|medium|big)_(?=[^/]+$)/, '$1') + rest;
}

/** A picture as it came, in the host's directories, whose paths end with their slashes. */
export function pictureUrl(
  picture: Record<string, unknown> | undefined,
  baseUrl: string,
  picPath: PicPath,
): string | null {
  const file = textOf(picture?.file_url);
  if (!picture || file === '') return null;
  // A picture without a relation type lies in directory "1"; a type without an entry adds no
  // directory.
  const directory = picPath.upload_dir[String(picture.relation_type ?? '1')] ?? '';
  return baseUrl + picPath.uploads_path + picPath.sys_path + directory + file;
}

/** The picture that shows the line's colour, else its first. */
export function pickColorPicUrl(
  { pics, color_id }: { pics: readonly Record<string, unknown>[]; color_id: string },
  baseUrl: string,
  picPath: PicPath,
): string | null {
  // With no pictures this is undefined, and `pictureUrl` answers null.
  const picture = pics.find(({ target_id }) => textOf(target_id) === color_id) ?? pics[0];
  return pictureUrl(picture, baseUrl, picPath);
}

/**
 * The mark stays with the second part: "a.jpg?v=2" gives "a.jpg" and "?v=2", so joining the two
 * restores the text.
 */
function splitAt(text: string, mark: RegExp): [string, string] {
  const at = text.search(mark);
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at)];
}

function pictureReference(picture: unknown): string {
  if (typeof picture === 'string' || typeof picture === 'number') return trimmedText(picture);
  if (!isRecord(picture)) return '';
  return trimmedText([...fileFields, 'imageUrl'].map(field => picture[field]).find(Boolean));
}

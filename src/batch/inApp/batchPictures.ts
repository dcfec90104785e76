/*
 * Chooses the picture URL for a line, a whole product or one colour, and gives null where none is
 * found. Each chooser first asks whether the order page already set a file on the raw line, then
 * goes through the pictures of the whole group, so that lines of one product can lend each other
 * theirs. Every candidate ends in resolved(), which turns an empty result into null; the chains of
 * ?? depend on that to move on to the next candidate.
 */
import { type ConfigLookup, resolveProductImageFileUrl } from '#/config/productImageUrls';
import { textOf } from '#/utils/textOf';
import type { BatchPicture, OrderBatchCartLine } from '../BatchCartLine';
import { isCoverFlag, namesCover } from '../pictureRules';

const PRODUCT_DIRECTORY = 'config.upload_dir.1';

/** The whole product's picture: the one that the order page chose for it, where it did. */
export function pickThumbnailUrl(
  line: OrderBatchCartLine,
  getConfigValue: ConfigLookup,
  group: readonly OrderBatchCartLine[],
): string | null {
  // The presence of the key decides, not its value: a key that holds nothing usable gives null and
  // not the picture of pickPicUrl.
  return '__productThumbnailFileUrl' in line.rawValue
    ? resolved(line.rawValue.__productThumbnailFileUrl, getConfigValue)
    : pickPicUrl(line, getConfigValue, group);
}

export function pickPicUrl(
  line: OrderBatchCartLine,
  getConfigValue: ConfigLookup,
  group: readonly OrderBatchCartLine[] = [line],
): string | null {
  if ('__displayImageFileUrl' in line.rawValue) return chosenByOpener(line, getConfigValue);
  const pictures = picturesOf(group);
  const further = pictures.filter(picture => !isProductLevel(picture));
  // A picture of the product itself goes before one of a colour. Among the colour pictures the
  // highest id wins, and the last in the list stands in where none has a numeric id.
  return (
    generalPicture(line, pictures, getConfigValue) ??
    picFileUrl(newest(further) ?? further.at(-1), getConfigValue)
  );
}

export function pickColorPicUrl(
  line: OrderBatchCartLine,
  getConfigValue: ConfigLookup,
  group: readonly OrderBatchCartLine[] = [line],
): string | null {
  if ('__displayImageFileUrl' in line.rawValue) return chosenByOpener(line, getConfigValue);
  const pictures = picturesOf(group);
  const ofColor = pictures.filter(picture => targetOf(picture) === line.color_id);
  // Once the colour has pictures, the answer comes from them alone, even if it is null. The line's
  // own file is asked only when the colour has none.
  if (ofColor.length > 0) return picFileUrl(ofColor.find(isCover) ?? ofColor[0], getConfigValue);
  return resolved(line.image_file_url, getConfigValue) ?? generalPicture(line, pictures, getConfigValue);
}

/** Each kind of picture has an upload directory of its own. */
export function picFileUrl(picture: BatchPicture | undefined, getConfigValue: ConfigLookup): string | null {
  if (!picture) return null;
  const directory = `config.upload_dir.${picture.relation_type ?? '1'}`;
  // The resolver asks for the directory of kind 1, so that question is answered with the directory
  // of the picture's own kind. Kind 3 reads config.upload_dir.3 and falls back to
  // config.upload_dir.1 where that is not set.
  return resolved(picture.file_url ?? picture.fileUrl, path =>
    path === PRODUCT_DIRECTORY ? (getConfigValue(directory) ?? getConfigValue(path)) : getConfigValue(path),
  );
}

function chosenByOpener(line: OrderBatchCartLine, getConfigValue: ConfigLookup): string | null {
  return resolved(line.rawValue.__displayImageFileUrl, getConfigValue);
}

/** Of the product, whatever its colour. */
function generalPicture(
  line: OrderBatchCartLine,
  pictures: readonly BatchPicture[],
  getConfigValue: ConfigLookup,
): string | null {
  const general = pictures.filter(isProductLevel);
  // The || lets an empty product_image_file_url give way to image_url, which ?? would not do.
  return (
    resolved(line.product_image_file_url || line.image_url, getConfigValue) ??
    picFileUrl(general.find(isCover) ?? general[0], getConfigValue)
  );
}

function resolved(file: unknown, getConfigValue: ConfigLookup): string | null {
  return resolveProductImageFileUrl(file, { getConfigValue }) || null;
}

function picturesOf(lines: readonly OrderBatchCartLine[]): BatchPicture[] {
  return lines.flatMap(line => line.pics);
}

function newest(pictures: readonly BatchPicture[]): BatchPicture | undefined {
  let found: BatchPicture | undefined;
  for (const picture of pictures) {
    const id = idOf(picture);
    // Pictures without a numeric id are passed over, and on a tie the earlier stays: of the ids 3,
    // 7, 7 the first 7 is found.
    if (Number.isFinite(id) && !(found && idOf(found) >= id)) found = picture;
  }
  return found;
}

function idOf({ id }: BatchPicture): number {
  // Number('') is 0, so a blank id would otherwise count as a real one.
  return textOf(id).trim() === '' ? Number.NaN : Number(id);
}

function isCover(picture: BatchPicture): boolean {
  return isCoverFlag(picture.is_cover) || isCoverFlag(picture.cover) || namesCover(picture);
}

function isProductLevel(picture: BatchPicture): boolean {
  return ['', '0'].includes(targetOf(picture));
}

/** The colour that a picture shows. */
function targetOf({ target_id, targetId }: BatchPicture): string {
  // Only null or undefined leads on to the second spelling; an empty target_id stays empty and
  // makes the picture one of the product.
  return textOf(target_id ?? targetId);
}

import type { LocalOrderAttachment, OrderAttachment } from '#/order/draft/OrderAttachment';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderType } from '#/order/lines/saleInfo';
import type { PickedPicture } from '#/ui/image/pickPictures';
import {
  copyFile,
  deleteFile,
  documentDirectory,
  downloadFile,
  fileExists,
  makeFolder,
} from '#/utils/deviceFiles';

/**
 * The pictures of an order that isn't saved yet. They lie among the app's own files, since the picker's folder is
 * emptied at times, and a restored order still has to upload them.
 */

export interface OrderAttachmentScope {
  orderType: OrderType;
  kind: 'create' | 'edit';
}

export function orderDraftAttachmentImagesDirectory(scope: OrderAttachmentScope): string {
  return `${scopeDirectory(scope)}/images`;
}

/** `index` is the picture's place among those picked together. */
export async function copyPickerImageToOrderDraftDirectory(
  { path, mime }: Pick<PickedPicture, 'path' | 'mime'>,
  scope: OrderAttachmentScope,
  index: number,
): Promise<LocalOrderAttachment> {
  const source = withoutScheme(path);
  if (source === '') throw new Error('Image path is empty');
  const ending = extensionOf(source);
  // A JPEG that the picker has made still has the ending of its former type.
  const hasFormerEnding = mime === 'image/jpeg' && !/^jpe?g$/i.test(ending);
  const captionName = newFileName(index, hasFormerEnding ? 'jpg' : ending || extensionOfMime(mime));
  const localPath = `${await openDirectory(scope)}/${captionName}`;
  await copyFile(source, localPath);
  return { kind: 'local', localPath, captionName, mime };
}

export async function downloadImageToOrderDraftDirectory(
  fromUrl: string,
  scope: OrderAttachmentScope,
  index: number,
  captionName = '',
): Promise<LocalOrderAttachment> {
  if (fromUrl === '') throw new Error('Image URL is empty');
  const ending = extensionOf(captionName || fromUrl) || 'jpg';
  // A caption may end in a date, or in what a photo was before it became a JPEG; the server's file name tells the type.
  const isType = /^(?:jpe?g|png)$/i.test(ending);
  const fileName = newFileName(index, isType ? ending : extensionOf(fromUrl) || ending);
  const localPath = `${await openDirectory(scope)}/${fileName}`;
  const status = await downloadFile(fromUrl, localPath);
  if (status < 200 || status > 299) throw new Error(`Image download failed (${status})`);
  return { kind: 'local', localPath, captionName: captionName || fileName };
}

export function isOrderDraftAttachmentPath(path: string): boolean {
  return documentDirectory() !== undefined && withoutScheme(path).startsWith(`${rootDirectory()}/`);
}

/** The same draft while all its files are there. */
export async function pruneMissingOrderDraftAttachments(draft: OrderDraft): Promise<OrderDraft> {
  const isThere = await Promise.all(
    draft.attachments.map(
      attachment =>
        attachment.kind === 'server' || fileExists(withoutScheme(attachment.localPath)).catch(() => false),
    ),
  );
  if (!isThere.includes(false)) return draft;
  return { ...draft, attachments: draft.attachments.filter((_, at) => isThere[at]) };
}

export async function removeOrderDraftAttachmentDirectory(scope: OrderAttachmentScope): Promise<void> {
  // What stays behind is in nobody's way.
  await deleteFile(scopeDirectory(scope)).catch(() => {});
}

/** Leaves files alone that aren't an order's own. */
export async function removeOrderDraftAttachmentFile(attachment: OrderAttachment): Promise<void> {
  if (attachment.kind !== 'local' || !isOrderDraftAttachmentPath(attachment.localPath)) return;
  await deleteFile(withoutScheme(attachment.localPath)).catch(() => {});
}

export function withoutScheme(path: string): string {
  return path.replace(/^file:\/\//, '');
}

function rootDirectory(): string {
  const documents = documentDirectory();
  if (!documents) throw new Error('DocumentDirectoryPath is not available');
  return `${documents}/sales-order-draft-attachments`;
}

function scopeDirectory({ orderType, kind }: OrderAttachmentScope): string {
  return `${rootDirectory()}/${encodeURIComponent(orderType.trim() || 'default')}/${kind}`;
}

async function openDirectory(scope: OrderAttachmentScope): Promise<string> {
  const directory = orderDraftAttachmentImagesDirectory(scope);
  // Another picture may just be making it; where it can't be made, the copy fails.
  await makeFolder(directory).catch(() => {});
  return directory;
}

function newFileName(index: number, extension: string): string {
  const random = Math.floor(Math.random() * 100_000);
  return `sale-order-${Date.now()}-${index}-${random}.${extension}`;
}

function extensionOf(path: string): string {
  return path.match(/\.([a-z\d]+)(?:\?.*)?$/i)?.[1] ?? '';
}

function extensionOfMime(mime: string | undefined): string {
  const [, kind = ''] = mime?.match(/^image\/(png|heic|heif|webp)$/) ?? [];
  return kind || 'jpg';
}

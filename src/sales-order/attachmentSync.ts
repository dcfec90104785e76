/*
 * Brings the pictures of a saved sales order in line with what the user removed and added. Uploads
 * are prepared first, then removals are sent, then the new pictures, and the result is the list
 * the order has from then on. A failure while uploading carries that list in its error, so that
 * the next save repeats just what is still open. Failures before the upload are plain errors, and
 * the caller's own list stays valid.
 */
import { failureText } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import { withoutScheme } from '#/order/attachments/draftAttachmentFiles';
import { isActiveAttachment, SALES_ORDER_PICTURE } from '#/order/attachments/orderAttachmentUrl';
import type {
  LocalOrderAttachment,
  OrderAttachment,
  ServerOrderAttachment,
} from '#/order/draft/OrderAttachment';
import { getCurrentTime } from '#/ui/date/timeFormat';
import { generateRandomString } from '#/utils/randomText';
import { textOf, trimmedText } from '#/utils/textOf';
import {
  type AttachmentUploadFile,
  type AttachmentUploadResult,
  uploadAttachments,
} from './uploadAttachments';

type Attachments = readonly OrderAttachment[];

/** The order is saved, but not all its pictures are. */
export class SalesOrderAttachmentSyncError extends Error {
  override name = 'SalesOrderAttachmentSyncError';

  constructor(
    message: string,
    /** What the order has now; the pictures still to be sent are local ones. */
    readonly attachments: Attachments,
  ) {
    super(message);
  }
}

/** Tells the server which pictures the user has removed and added. Gives what the order has then. */
export async function syncSalesOrderAttachmentsAfterSave(
  relationId: string,
  attachments: Attachments,
  apiToken: string,
): Promise<Attachments> {
  const active = attachments.filter(isActiveAttachment);
  // A local picture that was removed before it was sent isn't known to the server, so it is left
  // out here and just falls out of active.
  const removedIds = attachments.flatMap(attachment =>
    attachment.kind === 'server' && attachment.deleted && attachment.galleryId ? [attachment.galleryId] : [],
  );
  const added = active.filter(attachment => attachment.kind === 'local');
  // Comes before the id check, so an order without picture changes needs no relation id.
  if (removedIds.length === 0 && added.length === 0) return active;
  if (relationId === '') throw new Error(t('Image upload failed'));

  // Has to run before the deletion: a picture of an unsupported type throws here, while nothing
  // has been removed on the server yet.
  const files = added.map((attachment, at) => uploadOf(attachment, at, relationId));
  // If the server refuses, this throws and no picture is uploaded.
  await deleteSalesOrderAttachments(removedIds);
  if (files.length === 0) return active;
  const results = await uploadAttachments({ files, apiToken }).catch((error: Error) => {
    // The removed pictures are gone: the next save must not ask for them again.
    throw new SalesOrderAttachmentSyncError(error.message, active);
  });

  // Keyed by the attachment object itself, so the entries of active can be looked up directly.
  // Results are matched to files by position, which relies on uploadAttachments answering in the
  // order of files.
  const saved = new Map<OrderAttachment, ServerOrderAttachment>();
  results.forEach((result, at) => {
    const [attachment, file] = [added[at], files[at]];
    if (result.success && attachment && file) saved.set(attachment, savedPicture(result, file));
  });
  // Keeps the order of the list. With server A and local B and C, where C fails, this gives A, B
  // as a server picture, and C still local.
  const synced = active.map(attachment => saved.get(attachment) ?? attachment);
  // Just the first failure's message is reported, but every failed picture stays local in synced.
  const failure = results.find(result => !result.success);
  if (failure) throw new SalesOrderAttachmentSyncError(failure.message, synced);
  return synced;
}

export async function deleteSalesOrderAttachments(list: readonly string[]): Promise<void> {
  if (list.length === 0) return;
  const answer = await httpClient.post(
    '/AppSyncData/deleteAttachment',
    { list },
    { useFormData: true, timeout: 18_000, showToast: false },
  );
  // The client may hand back an Error as a value, so it is checked here instead of being caught.
  // Any status other than 1 counts as refused.
  if (answer instanceof Error || textOf(answer.status) !== '1') {
    throw new Error(failureText(answer, t('Image upload failed')));
  }
}

function uploadOf(
  { localPath, captionName, mime }: LocalOrderAttachment,
  index: number,
  relationId: string,
): AttachmentUploadFile {
  const path = withoutScheme(localPath);
  // A given mime wins over the file ending.
  const mimeType = mime || mimeTypeOf(path);
  if (mimeType !== 'image/jpeg' && mimeType !== 'image/png') throw new Error(t('Image upload failed'));
  // The random name is sent as file_url too, and savedPicture falls back on it when the answer has
  // no file_url.
  const name = `${generateRandomString(13)}.${mimeType === 'image/png' ? 'png' : 'jpg'}`;
  // Empty parts are skipped, so a trailing slash doesn't give an empty caption.
  const lastSegment = path.split('/').findLast(segment => segment !== '');
  return {
    id: String(index + 1),
    uri: path,
    name,
    mimeType,
    fields: {
      relation_id: relationId,
      relation_type: SALES_ORDER_PICTURE,
      cpation_name: captionName || lastSegment || `${generateRandomString(13)}.jpg`,
      file_url: name,
      to_hide: '1',
      target_id: '0',
      cover: '0',
      upload_date: getCurrentTime(),
    },
  };
}

function mimeTypeOf(path: string): string {
  // photo.JPG gives jpg and so image/jpeg, and jpeg gives the same through the template. Without a
  // dot the whole path is taken as the ending, and uploadOf refuses the resulting type.
  const extension = path.slice(path.lastIndexOf('.') + 1).toLowerCase();
  return extension === 'jpg' ? 'image/jpeg' : `image/${extension}`;
}

function savedPicture(
  { galleryId, response }: AttachmentUploadResult & { success: true },
  { name, fields }: AttachmentUploadFile,
): ServerOrderAttachment {
  // What the server answers comes first, and what was sent fills the gaps. The caption is taken
  // from what was sent in any case.
  return {
    kind: 'server',
    galleryId,
    fileUrl: trimmedText(response.file_url) || name,
    relationId: textOf(response.relation_id) || textOf(fields.relation_id),
    relationType: textOf(response.relation_type) || SALES_ORDER_PICTURE,
    targetId: '0',
    captionName: textOf(fields.cpation_name),
    uploadDate: textOf(response.upload_date) || textOf(fields.upload_date),
  };
}

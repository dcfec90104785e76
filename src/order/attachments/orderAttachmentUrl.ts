import { uploadFolder } from '#/config/AppFixedConfigAccessor';
import { joinUrlParts } from '#/config/joinUrlParts';
import type { OrderAttachment } from '#/order/draft/OrderAttachment';
import type { ConfigReader } from '#/order/lines/configReading';
import { trimmedText } from '#/utils/textOf';

/** The server's relation type for pictures of sales orders. */
export const SALES_ORDER_PICTURE = '3';

/** Where a picture is shown from; empty for a removed one, and while the server's folder is unknown. */
export function orderAttachmentUrl(attachment: OrderAttachment, read: ConfigReader): string {
  if (attachment.kind === 'local') return addressOfPath(attachment.localPath);
  const { deleted, fileUrl } = attachment;
  if (deleted || fileUrl === '') return '';
  if (/^(?:[a-z][a-z\d+.-]*:\/\/|file:|\/)/i.test(fileUrl)) return addressOfPath(fileUrl);
  const folder = uploadFolder(path => trimmedText(read(path)), SALES_ORDER_PICTURE);
  return folder && joinUrlParts([folder, `big_${fileUrl}`]);
}

export function isActiveAttachment(attachment: OrderAttachment): boolean {
  return attachment.kind === 'local' || !attachment.deleted;
}

function addressOfPath(path: string): string {
  return /^\/(?!\/)/.test(path) ? `file://${path}` : path;
}

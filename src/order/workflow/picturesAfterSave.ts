import { isActiveAttachment } from '#/order/attachments/orderAttachmentUrl';
import type { OrderAttachment, ServerOrderAttachment } from '#/order/draft/OrderAttachment';

type Pictures = readonly OrderAttachment[];

/**
 * The pictures that the user has by now, after a save has uploaded what was there at its start. Those are no longer to
 * be sent; one that the user removed meanwhile is on the server and has to go there, too.
 */
export function picturesAfterSave(newest: Pictures, sent: Pictures, saved: Pictures): Pictures {
  const kept = sent.filter(isActiveAttachment);
  if (newest === sent || saved === sent || saved.length !== kept.length) return newest;
  const uploaded = new Map<OrderAttachment, ServerOrderAttachment>();
  for (const [at, picture] of kept.entries()) {
    const now = saved[at];
    if (picture.kind === 'local' && now?.kind === 'server') uploaded.set(picture, now);
  }
  const removed = [...uploaded].filter(([picture]) => !newest.includes(picture));
  return [
    // What this save has removed is gone.
    ...newest.filter(picture => isActiveAttachment(picture) || !sent.includes(picture)),
    ...removed.map(([, now]) => ({ ...now, deleted: true })),
  ].map(picture => uploaded.get(picture) ?? picture);
}

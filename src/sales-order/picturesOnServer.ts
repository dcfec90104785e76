import type { OrderAttachment, ServerOrderAttachment } from '#/order/draft/OrderAttachment';
import { acceptedAnswer, getSalesOrderView } from './salesOrderApi';
import { mapSalesOrderAttachment, normalizeSaleOrderPayload } from './salesOrderResponseMapping';
import { recordsOf } from './serverValues';

type Pictures = readonly OrderAttachment[];

/**
 * The pictures with what the server has of them already. An earlier save may have brought them there without an
 * answer: they must not go up again, and those that the user has removed since then have to go.
 */
export async function withPicturesOnServer(
  orderId: string,
  pictures: Pictures,
  sentBefore: Pictures = [],
): Promise<Pictures> {
  if (![...pictures, ...sentBefore].some(({ kind }) => kind === 'local')) return pictures;
  const unknown = await picturesOf(orderId);
  for (const picture of pictures) if (picture.kind === 'server') unknown.delete(picture.galleryId);

  /** Captions of new pictures are as good as unique; each picture on the server is taken once. */
  function takeUploaded({ captionName }: OrderAttachment): ServerOrderAttachment | undefined {
    const found = [...unknown.values()].find(picture => picture.captionName === captionName);
    if (found) unknown.delete(found.galleryId);
    return found;
  }
  const now = pictures.map(picture => (picture.kind === 'local' && takeUploaded(picture)) || picture);
  const removed = sentBefore.flatMap(picture => {
    const found = picture.kind === 'local' && takeUploaded(picture);
    return found ? [{ ...found, deleted: true }] : [];
  });
  return [...now, ...removed];
}

async function picturesOf(orderId: string): Promise<Map<string, ServerOrderAttachment>> {
  try {
    const order = normalizeSaleOrderPayload(acceptedAnswer(await getSalesOrderView({ id: orderId })));
    const pictures = recordsOf(order.pics).flatMap(row => mapSalesOrderAttachment(row) ?? []);
    return new Map(pictures.map(picture => [picture.galleryId, picture]));
  } catch (error) {
    // At worst a picture is there twice, which is better than not at all.
    console.warn('[submitSalesOrder] pictures on the server:', error);
    return new Map();
  }
}

import { recordsOf } from '#/data/serverValues';
import type { OrderAttachment, ServerOrderAttachment } from '#/order/draft/OrderAttachment';
import { acceptedAnswer, getSalesOrderView } from './salesOrderApi';
import { mapSalesOrderAttachment, normalizeSaleOrderPayload } from './salesOrderResponseMapping';

type Pictures = readonly OrderAttachment[];

/**
 * The pictures with what the server has of them already: an earlier save may have brought them there without an answer,
 * and they must not go up again.
 */
export async function withPicturesOnServer(orderId: string, pictures: Pictures): Promise<Pictures> {
  if (!pictures.some(({ kind }) => kind === 'local')) return pictures;
  const unknown = await picturesOf(orderId);
  for (const picture of pictures) if (picture.kind === 'server') unknown.delete(picture.galleryId);
  return pictures.map(picture => {
    if (picture.kind === 'server') return picture;
    // A caption is as good as unique; where it is not, each picture on the server still stands for one alone.
    const found = [...unknown.values()].find(({ captionName }) => captionName === picture.captionName);
    if (found) unknown.delete(found.galleryId);
    return found ?? picture;
  });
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

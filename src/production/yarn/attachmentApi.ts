import { recordOf, recordsOf } from '#/data/serverValues';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { generateRandomString } from '#/utils/randomText';
import { textOf } from '#/utils/textOf';
import { twoDigits } from '#/utils/twoDigits';
import type { ProductionPicture } from './yarnProduction';

/** All the pictures of a batch travel in one request. */
const UPLOAD_TIMEOUT = 18_000;
const BRAND_PICTURE = '102';

const extensions: Record<string, string> = {
  'image/png': 'png',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'image/bmp': 'bmp',
};

export interface AttachmentUploadRow {
  /** In Base64, without "data:…". */
  data: string;
  /** The server's own spelling. */
  cpation_name: string;
  cover: string;
  id: string;
  /** The name under which the server stores the file. */
  file_url: string;
  production_cover: string;
  relation_id: string;
  relation_type: string;
  target_id: string;
  upload_date: string;
}

export function uploadAttachment(pictures: { list: readonly AttachmentUploadRow[] }): Promise<ApiEnvelope> {
  return httpClient.post('/AppSyncData/uploadAttachment', pictures, { timeout: UPLOAD_TIMEOUT });
}

/** Pictures of a brand that has no id yet; saving it names them by their ids. */
export function brandPictureRows(
  pictures: readonly { base64: string; mime: string }[],
  now = new Date(),
): AttachmentUploadRow[] {
  return pictures.map(({ base64, mime }, at) => {
    const number = String(at + 1);
    const extension = extensions[mime.toLowerCase()] ?? 'jpg';
    return {
      data: base64,
      cpation_name: `image_${number}.${extension}`,
      cover: '0',
      id: number,
      file_url: `${generateRandomString(13)}.${extension}`,
      production_cover: '0',
      relation_id: '0',
      relation_type: BRAND_PICTURE,
      target_id: '0',
      upload_date: localTime(now),
    };
  });
}

/** The pictures of an accepted upload as the server keeps them: its answer has their order. */
export function uploadedPictures(
  answer: ApiEnvelope,
  rows: readonly AttachmentUploadRow[],
): ProductionPicture[] {
  const stored = Array.isArray(answer.list)
    ? recordsOf(answer.list)
    : Object.values(recordOf(answer.list)).map(recordOf);
  return stored.map(({ gallery_id }, at) => ({
    id: textOf(gallery_id),
    file_url: rows[at]?.file_url ?? '',
    relation_type: BRAND_PICTURE,
  }));
}

function localTime(now: Date): string {
  const day = [now.getFullYear(), twoDigits(now.getMonth() + 1), twoDigits(now.getDate())];
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(twoDigits);
  return `${day.join('-')} ${time.join(':')}`;
}

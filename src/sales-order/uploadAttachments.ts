import { failureText, messageText } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import { multipartForm } from '#/network/formEncoding';
import { httpClient } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';

export interface AttachmentUploadFile {
  /** Tells the files of one call apart. */
  id: string;
  /** A local path or "file:" address. */
  uri: string;
  /** What the server calls the file. */
  name: string;
  mimeType: string;
  /** What else the server is to know of the file. */
  fields: Record<string, unknown>;
}

export type AttachmentUploadResult =
  | { id: string; success: true; galleryId: string; response: Record<string, unknown> }
  | { id: string; success: false; message: string };

interface AttachmentUpload {
  files: readonly AttachmentUploadFile[];
  apiToken: string;
  batchSize?: number;
  /** For each request, in milliseconds. */
  timeout?: number;
  /** Further attempts after the first. */
  retryCount?: number;
  signal?: AbortSignal;
  onProgress?: (done: number, total: number) => void;
}

interface BatchAnswer {
  entries: Record<string, unknown>[];
  /** For files of which the entries say nothing. */
  message: string;
  hasExpired?: boolean;
}

/** Sends files a few at a time. One result for each, in their order; only wrong arguments fail the call. */
export async function uploadAttachments(upload: AttachmentUpload): Promise<AttachmentUploadResult[]> {
  const { files, batchSize = 5, signal, onProgress } = upload;
  if (!isValid(upload)) throw new Error('附件上传参数无效');
  const results: AttachmentUploadResult[] = [];
  for (let start = 0; start < files.length; start += batchSize) {
    const batch = files.slice(start, start + batchSize);
    const answer = await uploadBatch(batch, start / batchSize, upload);
    const isLast = answer.hasExpired || signal?.aborted;
    // What the server has taken counts, even where nothing more is to be sent.
    results.push(...(isLast ? files.slice(start) : batch).map(({ id }) => resultOf(id, answer)));
    onProgress?.(results.length, files.length);
    if (isLast) break;
  }
  return results;
}

async function uploadBatch(
  batch: readonly AttachmentUploadFile[],
  index: number,
  { apiToken, timeout = 60_000, retryCount = 3, signal }: AttachmentUpload,
): Promise<BatchAnswer> {
  const list = batch.map(({ id, uri, name, mimeType, fields }) => ({
    id,
    ...fields,
    file: { uri: uri.startsWith('/') ? `file://${uri}` : uri, name, type: mimeType },
  }));
  // The same token each time: the server keeps files only once whose answer was lost.
  const form = multipartForm({ api_token: `${apiToken}_${index}_image`, list }, { isFile: isDescribedFile });
  const fallback = t('Image upload failed');
  let message = fallback;
  for (let attempt = 0; attempt <= retryCount && !signal?.aborted; attempt += 1) {
    const answer: unknown = await httpClient
      .post('/AppSyncData/uploadAttachmentFile', form, { timeout, signal, showToast: false })
      .catch(error => error);
    if (answer instanceof Error || !isRecord(answer)) {
      message = failureText(answer, message);
      continue;
    }
    const entries = Object.values(answer.list ?? {}).filter(isRecord);
    if (answer.status === 1 && entries.length > 0) return { entries, message: fallback };
    if (answer.status !== 1) message = messageText(answer.info) || message;
    if (answer.status === SESSION_EXPIRED) return { entries: [], message, hasExpired: true };
  }
  return { entries: [], message };
}

function resultOf(id: string, { entries, message }: BatchAnswer): AttachmentUploadResult {
  const entry = entries.find(found => textOf(found.id) === id);
  const galleryId = trimmedText(entry?.gallery_id);
  if (entry && textOf(entry.status) === '1' && galleryId !== '') {
    return { id, success: true, galleryId: textOf(entry.gallery_id), response: entry };
  }
  return { id, success: false, message: messageText(entry?.info) || message };
}

function isValid({ files, apiToken, batchSize = 5, timeout = 60_000, retryCount = 3 }: AttachmentUpload) {
  return (
    Number.isInteger(batchSize) &&
    batchSize >= 1 &&
    Number.isInteger(retryCount) &&
    retryCount >= 0 &&
    Number.isFinite(timeout) &&
    timeout > 0 &&
    apiToken !== '' &&
    new Set(files.map(({ id }) => id)).size === files.length &&
    files.every(({ id, uri, name, mimeType }) => id && uri && name && mimeType)
  );
}

/** The phone's forms take a file by its description. */
function isDescribedFile(value: unknown): boolean {
  return isRecord(value) && 'uri' in value;
}

/*
 * Stores, lists and deletes pictures that belong to other records. A picture is split in two: its
 * row in the gallery table, and its bytes, caption and date in a map beside the database. The
 * row's id as a string is the key that joins them, so both halves have to be written and deleted
 * together.
 */
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { keptBeside, now } from './records';
import type { Fields } from './requestBody';

/** What the phone's copy of a picture's row leaves out. */
interface StoredPicture {
  cpation_name: string;
  upload_date: string;
  file: Uint8Array;
}

/**
 * Keyed by gallery id as text; ids from the database must go through String first, or the lookup
 * misses.
 */
const picturesOf = keptBeside((): Map<string, StoredPicture> => new Map());

/** A record's own pictures, such as `pics` of a sales order (relation type 3). */
export function attachmentsOf(server: ServerState, relationType: string, relationId: string) {
  const rows = server.rows(
    'SELECT * FROM gallery WHERE relation_type = :relationType AND relation_id = :relationId ORDER BY id',
    { relationType, relationId },
  );
  return rows.map(row => {
    // A row may have no entry here, if it didn't come through an upload; it is still listed, with
    // the default caption and date.
    const picture = picturesOf(server).get(String(row.id));
    const { cpation_name = '', upload_date = '' } = picture ?? {};
    return {
      gallery_id: String(row.id),
      relation_id: relationId,
      relation_type: relationType,
      target_id: String(row.target_id ?? 0),
      file_url: String(row.file_url),
      cpation_name,
      upload_date,
    };
  });
}

/** The file behind an address under "/uploads/", in whatever size it is asked for. */
export function uploadedPicture(server: ServerState, pathname: string): Uint8Array | undefined {
  // Drops folder and size prefix: "/uploads/small_a.jpg" and "/uploads/a.jpg" both look for
  // "a.jpg", so every size gets the same bytes.
  const name = pathname.slice(pathname.lastIndexOf('/') + 1).replace(/^(?:small|medium|big)_/, '');
  const [row] = server.rows('SELECT id FROM gallery WHERE file_url = :name', { name });
  // Without a matching row the key is the text "undefined", which no upload uses, so the result is
  // undefined.
  return picturesOf(server).get(String(row?.id))?.file;
}

function upload({ body, server }: ActionCall): Answer {
  // The list arrives as an object with a key for each picture; only the values matter, and a
  // missing list gives an empty answer.
  const files = Object.values((body.list ?? {}) as Record<string, Fields>);
  return { list: files.map(file => storePicture(server, file)) };
}

function storePicture(server: ServerState, sent: Fields): Fields {
  const { id, file, relation_id, relation_type, target_id, cover, file_url } = sent;
  // Refuses just this picture, with status 0 and the sender's id; the others in the list are still
  // stored.
  if (!(file instanceof Uint8Array) || file.length === 0) {
    return { id, status: 0, info: 'The picture is empty.' };
  }
  server.run(
    `INSERT INTO gallery (relation_type, relation_id, target_id, cover, file_url)
     VALUES (:relation_type, :relation_id, :target_id, :cover, :file_url)`,
    Object.fromEntries(
      Object.entries({ relation_type, relation_id, target_id, cover, file_url }).map(([name, value]) => [
        name,
        String(value ?? ''),
      ]),
    ),
  );
  // The highest id is taken as that of the row just inserted. This relies on nothing being
  // inserted between the two statements, so they must stay together without an await.
  const [row] = server.rows('SELECT max(id) AS id FROM gallery');
  const gallery_id = String(row?.id);
  const upload_date = String(sent.upload_date || now());
  picturesOf(server).set(gallery_id, { cpation_name: String(sent.cpation_name ?? ''), upload_date, file });
  // `id` is the sender's own, returned so that it can match answer and picture; `gallery_id` is
  // the one given here.
  return { id, status: 1, gallery_id, file_url, relation_id, relation_type, upload_date };
}

function remove({ body, server }: ActionCall): Answer {
  // An id without a row or an entry changes nothing, so deleting twice does no harm.
  for (const id of Object.values((body.list ?? {}) as Record<string, unknown>)) {
    server.run('DELETE FROM gallery WHERE id = :id', { id: String(id) });
    picturesOf(server).delete(String(id));
  }
  return {};
}

export const attachmentActions: Record<string, Action> = {
  '/AppSyncData/uploadAttachmentFile': upload,
  /** The same with pictures in Base64. */
  '/AppSyncData/uploadAttachment'(call) {
    const rows = Object.values((call.body.list ?? {}) as Record<string, Fields>);
    // Replaces the text in `data` with bytes under `file`, the form that upload expects, and
    // leaves the other fields as sent.
    const list = rows.map(({ data, ...row }) => ({ ...row, file: Buffer.from(String(data), 'base64') }));
    return upload({ ...call, body: { list } });
  },
  '/AppSyncData/deleteAttachment': remove,
};

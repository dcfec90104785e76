/*
 * Changes colours, sizes and their links to products in the database. Colours and sizes share
 * their handlers, with the kind naming table, columns and body fields. Most writes raise the
 * record's lock version, and several actions first compare it with the version sent, so that a
 * change made on old data is turned away. Names are checked before an option is stored.
 */
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { refusal } from './records';

type Kind = 'color' | 'size';

/** The phone sent an older state of the record: it has to load the table anew. */
const OUTDATED = { status: -3, info: 'Someone else changed it meanwhile.' };

export const productActions: Record<string, Action> = {
  ...optionActions('color', '/Color'),
  ...optionActions('size', '/Size'),
  '/Size/sort/type/batchSort': ({ body, server }) => {
    const sizes = entriesOf(body.batch_arr) as Record<string, unknown>[];
    // All versions are checked before the first write, so one outdated size leaves the whole order
    // of sizes as it was.
    if (sizes.some(size => isOutdated(server, 'size', size.size_id, size.lock_version))) return OUTDATED;
    for (const { size_id, sort } of sizes) {
      server.run(`UPDATE size SET sort = :sort, ${RAISED_VERSION} WHERE id = :id`, { sort, id: size_id });
    }
    return {};
  },
  '/Product/update': bindOptions,
};

/**
 * Handlers read this when they run, not while the table above is being filled. Reading it directly
 * in optionActions would fail at loading, since the constant isn't set by then.
 */
const RAISED_VERSION = 'lock_version = COALESCE(lock_version, 0) + 1';

function optionActions(kind: Kind, controller: string): Record<string, Action> {
  return {
    [`${controller}/insert`]: ({ body, server }) => {
      const refused = refusedName(server, kind, body);
      if (refused) return refused;
      const [next] = server.rows(`SELECT MAX(id) + 1 AS id FROM ${kind}`);
      // Also makes the code when none was sent: id 7 gets '007'.
      const id = Number(next?.id);
      server.run(
        `INSERT INTO ${kind} (id, ${kind}_name, ${kind}_no, group_name, to_hide, lock_version)
         VALUES (:id, :name, :code, :group_name, 1, 1)`,
        {
          id,
          name: body[`${kind}_name`],
          code: body[`${kind}_no`] || String(id).padStart(3, '0'),
          group_name: body.group_name ?? '',
        },
      );
      // The new id replaces any sort that was sent, while the default mark is taken from the body.
      if (kind === 'size') changeSize(server, id, { ...body, sort: id });
      return { id: String(id) };
    },
    [`${controller}/update`]: call =>
      call.query.type === 'batchGroup' ? changeGroups(kind, call) : changeOption(kind, call),
    [`${controller}/delete`]: ({ query, body, server }) => {
      // Deleting only marks the row with 2, and restoring sets 1 again. The row stays, so its name
      // remains taken. A restore has its id in the query, a deletion in the body.
      const id = query.restore ? query.id : body.id;
      server.run(`UPDATE ${kind} SET to_hide = :to_hide, ${RAISED_VERSION} WHERE id = :id`, {
        to_hide: query.restore ? 1 : 2,
        id,
      });
      return {};
    },
  };
}

function changeOption(kind: Kind, { body, server }: ActionCall): Answer {
  const { id } = body;
  // Without a version in the body the change goes through unchecked.
  if (body.lock_version && isOutdated(server, kind, id, body.lock_version)) return OUTDATED;
  const refused = refusedName(server, kind, body);
  if (refused) return refused;
  // A null code keeps the stored one, but a missing group empties the group.
  server.run(
    `UPDATE ${kind} SET ${kind}_name = :name, group_name = :group_name, ${kind}_no = COALESCE(:code, ${kind}_no),
     ${RAISED_VERSION} WHERE id = :id`,
    { id, name: body[`${kind}_name`], group_name: body.group_name ?? '', code: body[`${kind}_no`] },
  );
  if (kind === 'size') changeSize(server, id, body);
  return {};
}

function changeSize(server: ServerState, id: unknown, { sort, is_default }: Record<string, unknown>): void {
  // Clears the mark on all sizes before the next statement sets it on this one, so that there is a
  // single default. The other way round, none would be left.
  if (is_default === '1') server.run("UPDATE size SET is_default = '2'");
  server.run(
    "UPDATE size SET sort = COALESCE(:sort, sort), is_default = COALESCE(:is_default, is_default, '2') WHERE id = :id",
    { id, sort, is_default },
  );
}

function changeGroups(kind: Kind, { body, server }: ActionCall): Answer {
  for (const group of entriesOf(body.groups) as Record<string, unknown>[]) {
    // An id that occurs in two groups ends up in the later one.
    for (const id of entriesOf(group.batch_ids)) {
      server.run(`UPDATE ${kind} SET group_name = :group_name, ${RAISED_VERSION} WHERE id = :id`, {
        id,
        group_name: group.group_name ?? '',
      });
    }
  }
  return {};
}

function bindOptions({ body, server }: ActionCall): Answer {
  const { id } = body;
  // Here an outdated version is answered as a plain refusal with the same text, not with the
  // status that options use.
  if (isOutdated(server, 'product', id, body.lock_version)) return refusal(OUTDATED.info);
  for (const kind of ['color', 'size'] as const) {
    const change = (sql: string, ids: unknown) => {
      for (const optionId of entriesOf(ids).filter(Boolean)) server.run(sql, { id, optionId });
    };
    const isBound = `product_id = :id AND ${kind}_id = :optionId`;
    // Removals run before additions, so an option in both lists ends up bound.
    change(`DELETE FROM product_${kind} WHERE ${isBound}`, body[`delete_${kind}s`]);
    // Adding an option that is bound already changes nothing, as the condition finds its row. The
    // casts store numbers even if the ids come as text.
    change(
      `INSERT INTO product_${kind} (product_id, ${kind}_id)
       SELECT CAST(:id AS INTEGER), CAST(:optionId AS INTEGER)
       WHERE NOT EXISTS (SELECT 1 FROM product_${kind} WHERE ${isBound})`,
      body[`new_${kind}s`],
    );
  }
  server.run(`UPDATE product SET ${RAISED_VERSION} WHERE id = :id`, { id });
  return {};
}

/** Lists come as records, too: their keys count from 1000. */
function entriesOf(list: unknown): unknown[] {
  // Arrays and records give their values alike; anything else, such as a missing list, counts as
  // empty.
  return typeof list === 'object' && list !== null ? Object.values(list) : [];
}

function refusedName(server: ServerState, kind: Kind, body: Record<string, unknown>): Answer | undefined {
  const name = String(body[`${kind}_name`] ?? '').trim();
  if (name === '') return refusal('The name is missing.');
  const namesakes = server.rows(`SELECT id FROM ${kind} WHERE UPPER(${kind}_name) = UPPER(:name)`, { name });
  // A record may keep its own name, or change its case. A new one has no id, so any namesake stops
  // it.
  const isTaken = namesakes.length > 0 && !namesakes.some(({ id }) => String(id) === String(body.id));
  return isTaken ? refusal(`"${name}" is there already.`) : undefined;
}

function isOutdated(
  server: ServerState,
  table: Kind | 'product',
  id: unknown,
  lockVersion: unknown,
): boolean {
  const [row] = server.rows(`SELECT COALESCE(lock_version, 0) AS held FROM ${table} WHERE id = :id`, { id });
  // A missing version counts as 0 on both sides. An unknown id gives NaN, which equals nothing, so
  // it counts as outdated.
  return Number(row?.held) !== Number(lockVersion || 0);
}

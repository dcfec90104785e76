import { namedSqlList } from '#/data/namedSqlList';
import { escapeSqlString } from '#/data/sqlBuilders';
import { failureText } from '#/network/answers';
import { type ApiEnvelope, type HttpRequestOptions, httpClient } from '#/network/HttpClient';
import type { SqlRunner } from '#/order/lines/currencies';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { uniqueIds } from './colorSizeOptions';
import type {
  ColorSizeKind,
  ColorSizeOption,
  ColorSizeOptionDraft,
  ProductOptionChanges,
} from './productTypes';
import { sqlAnswerRows } from './sqlAnswerRows';

/**
 * Colours, sizes and their groups are changed on the server; the phone's copy follows. Every command fails with the
 * text to show. Once the server has accepted it never fails: who tried again would store the change twice.
 */

/** Asks the host to copy these tables anew, such as `useAppBridge().syncDataWithServer`. */
export type Synchronise = (tables: readonly string[]) => Promise<unknown>;

/** Nobody knows whether the server has done it. */
export class UnansweredCommandError extends Error {
  override name = 'UnansweredCommandError';
}

export interface SavedColorSizeOption {
  id: string;
  name: string;
  code?: string;
}

export interface ColorSizeGroupChange {
  name: string;
  /** Empty: the group is dissolved. */
  showName: string;
}

/** The server counts the entries of a batch from here. */
const FIRST_KEY = 1000;
/** The callers show what is going on themselves. */
const quietly: HttpRequestOptions = { showToast: false, showLoading: false };

const BINDING_TABLES = ['product', 'product_color', 'product_size', 'sync_del'];

const controllers: Record<ColorSizeKind, string> = { color: '/Color', size: '/Size' };

export async function saveColorSizeOption(
  draft: ColorSizeOptionDraft,
  synchronise?: Synchronise,
): Promise<SavedColorSizeOption> {
  const { id, kind, name, code, lockVersion } = draft;
  if (!id) return createColorSizeOption(draft, synchronise);
  const answer = await httpClient.post(
    `${controllers[kind]}/update`,
    { id, ...optionFields(draft), ...(kind === 'size' && lockVersion && { lock_version: lockVersion }) },
    quietly,
  );
  await assertAccepted(answer, [kind], synchronise);
  await bringUpToDate([kind], synchronise);
  return { id, name, code };
}

export async function createColorSizeOption(
  draft: ColorSizeOptionDraft,
  synchronise?: Synchronise,
): Promise<SavedColorSizeOption> {
  const { kind, name, code } = draft;
  const answer = await httpClient.post(`${controllers[kind]}/insert`, optionFields(draft), quietly);
  await assertAccepted(answer, [kind], synchronise);
  await bringUpToDate([kind], synchronise);
  return { id: trimmedText(answer.id), name, code };
}

export const createProductOption = createColorSizeOption;

export async function deleteColorSizeOption(
  kind: ColorSizeKind,
  id: string,
  synchronise?: Synchronise,
): Promise<void> {
  const answer = await httpClient.post(`${controllers[kind]}/delete`, { id }, quietly);
  await assertAccepted(answer, [kind], synchronise);
  await bringUpToDate([kind], synchronise);
}

export async function restoreColorSizeOption(
  kind: ColorSizeKind,
  id: string,
  synchronise?: Synchronise,
): Promise<void> {
  const answer = await httpClient.get(`${controllers[kind]}/delete`, { restore: '1', id }, quietly);
  await assertAccepted(answer, [kind], synchronise);
  await bringUpToDate([kind], synchronise);
}

/** An empty group name takes the options out of every group. */
export async function moveColorSizeOptionsToGroup(
  kind: ColorSizeKind,
  optionIds: readonly string[],
  groupName: string,
  run: SqlRunner,
  synchronise?: Synchronise,
): Promise<void> {
  const ids = uniqueIds(optionIds);
  if (ids.length === 0) return;
  const showName = groupName.trim();
  await postGroups(kind, [{ ids, showName }], synchronise);
  const lockVersion = kind === 'size' ? `, ${RAISED_LOCK_VERSION}` : '';
  await updateLocally(async () => {
    const { placeholders, params } = namedSqlList('optionId', ids);
    await run(`UPDATE ${kind} SET group_name = :groupName${lockVersion} WHERE id IN (${placeholders})`, {
      groupName: showName,
      ...params,
    });
  });
  await bringUpToDate([kind], synchronise);
}

/** Renames, merges (two groups of one name are one) and dissolves groups. */
export async function updateColorSizeGroups(
  kind: ColorSizeKind,
  changes: readonly ColorSizeGroupChange[],
  run: SqlRunner,
  synchronise?: Synchronise,
): Promise<void> {
  const groups: GroupBatch[] = [];
  for (const change of changes) {
    const [name, showName] = [change.name.trim(), change.showName.trim()];
    if (name === '' || name === showName) continue;
    const answer = await run(`SELECT id FROM ${kind} WHERE TRIM(group_name) = :groupName`, {
      groupName: name,
    });
    groups.push({ ids: uniqueIds(sqlAnswerRows(answer).map(({ id }) => id)), showName });
  }
  if (groups.length === 0) return;
  await postGroups(kind, groups, synchronise);
  await updateLocally(async () => {
    for (const { ids, showName } of groups) {
      if (ids.length === 0) continue;
      // By id: after the first of two groups that swap names, both would have the same.
      const { placeholders, params } = namedSqlList('optionId', ids);
      await run(`UPDATE ${kind} SET group_name = :showName WHERE id IN (${placeholders})`, {
        showName,
        ...params,
      });
    }
  });
  await bringUpToDate([kind], synchronise);
}

/** Each entry with its new place in `sort`. */
export async function updateSizeOptionSort(
  entries: readonly Pick<ColorSizeOption, 'id' | 'sort' | 'lockVersion'>[],
  run: SqlRunner,
  synchronise?: Synchronise,
): Promise<void> {
  const sizes = entries
    .map(({ id, sort, lockVersion }) => ({
      size_id: trimmedText(id),
      sort: trimmedText(sort),
      lock_version: trimmedText(lockVersion),
    }))
    .filter(size => size.size_id !== '' && size.sort !== '');
  if (sizes.length === 0) return;
  const answer = await httpClient.post(
    '/Size/sort/type/batchSort',
    { batch_arr: batch(sizes) },
    { ...quietly, usePostHeader: true },
  );
  await assertAccepted(answer, ['size'], synchronise);
  await updateLocally(async () => {
    const { placeholders, params } = namedSqlList(
      'sizeId',
      sizes.map(size => size.size_id),
    );
    // All sizes may have moved: too many values to bind on older phones.
    const cases = sizes
      .map(({ size_id, sort }) => `WHEN id = '${escapeSqlString(size_id)}' THEN '${escapeSqlString(sort)}'`)
      .join(' ');
    await run(
      `UPDATE size SET sort = CASE ${cases} ELSE sort END, ${RAISED_LOCK_VERSION} WHERE id IN (${placeholders})`,
      params,
    );
  });
  await bringUpToDate(['size'], synchronise);
}

/** Which colours and sizes a product comes in. */
export async function bindProductColorSizeOptions({
  productId,
  lockVersion = '',
  changes,
  syncDataWithServer,
}: {
  productId: string;
  lockVersion?: string;
  changes: ProductOptionChanges;
  syncDataWithServer?: Synchronise;
}): Promise<void> {
  const lists = {
    new_colors: uniqueIds(changes.colors.map(({ id }) => id)),
    new_sizes: uniqueIds(changes.sizes.map(({ id }) => id)),
    delete_colors: uniqueIds(changes.removeColorIds),
    delete_sizes: uniqueIds(changes.removeSizeIds),
  };
  if (Object.values(lists).every(ids => ids.length === 0)) return;
  const answer = await httpClient.post(
    '/Product/update',
    { type: 'update_field', id: productId, lock_version: lockVersion, ...lists },
    { ...quietly, usePostHeader: true },
  );
  await assertAccepted(answer, BINDING_TABLES, syncDataWithServer);
  await bringUpToDate(BINDING_TABLES, syncDataWithServer);
}

export const bindProductOptionsToProduct = bindProductColorSizeOptions;

const RAISED_LOCK_VERSION = 'lock_version = CAST(COALESCE(lock_version, 0) AS INTEGER) + 1';

function optionFields({ kind, name, groupName = '', code, isDefault }: ColorSizeOptionDraft) {
  return {
    [`${kind}_name`]: name,
    group_name: groupName,
    ...(code && { [`${kind}_no`]: code }),
    ...(kind === 'size' && isDefault && { is_default: isDefault }),
  };
}

interface GroupBatch {
  ids: readonly string[];
  showName: string;
}

async function postGroups(
  kind: ColorSizeKind,
  groups: readonly GroupBatch[],
  synchronise?: Synchronise,
): Promise<void> {
  const fields = groups.map(({ ids, showName }) => ({ batch_ids: batch(ids), group_name: showName }));
  const answer = await httpClient.post(
    `${controllers[kind]}/update`,
    { groups: batch(fields) },
    { ...quietly, params: { type: 'batchGroup' }, usePostHeader: true },
  );
  await assertAccepted(answer, [kind], synchronise);
}

function batch<Entry>(entries: readonly Entry[]): Record<string, Entry> {
  return Object.fromEntries(entries.map((entry, at) => [FIRST_KEY + at, entry]));
}

/**
 * After a failure the phone's copy is brought up to date: it was older than the server's, or the change is stored and
 * only the answer was lost. The next try would fail again.
 */
async function assertAccepted(
  answer: ApiEnvelope,
  tables: readonly string[],
  synchronise?: Synchronise,
): Promise<void> {
  const isAnswer = isRecord(answer) && !(answer instanceof Error) && answer.status !== undefined;
  if (isAnswer && Number(answer.status) === 1) return;
  await bringUpToDate(tables, synchronise);
  const message = failureText(answer, t('request_failed'));
  throw isAnswer ? new Error(message) : new UnansweredCommandError(message);
}

async function updateLocally(update: () => Promise<void>): Promise<void> {
  try {
    await update();
  } catch (error) {
    console.error('[colorSizeCommands] local update failed:', error);
  }
}

async function bringUpToDate(tables: readonly string[], synchronise?: Synchronise): Promise<void> {
  try {
    await synchronise?.(tables);
  } catch (error) {
    console.error('[colorSizeCommands] synchronisation failed:', error);
  }
}

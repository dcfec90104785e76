/*
 * Keeps a short list of searched keywords for each scope in key-value storage, as a JSON array of
 * texts. Recording, removing and clearing queue up in one promise chain for the whole module, so
 * that no change slips between the reading and the writing of another. Loading stands outside that
 * chain and gives what is stored at that moment. Stored text is checked and tidied when it is
 * read, so a damaged entry gives an empty or shorter list instead of an error.
 */
import { keyValueStorageAdapter } from '#/store/keyValueStorage';
import { percentEncoded } from '#/utils/percentEncoded';

export const productSearchHistoryLimit = 10;

/** One change after the other: each begins with what the one before has left. */
let changes: Promise<unknown> = Promise.resolve();

/** The keywords that found products, newest first. `scope` names the company and the user. */
export async function loadProductSearchHistory(scope?: string): Promise<string[]> {
  return parseProductSearchHistory(await keyValueStorageAdapter.getItemStrict(storageKey(scope)));
}

export async function recordProductSearchHistory(keyword: string, scope?: string): Promise<void> {
  const recorded = keyword.trim();
  if (recorded === '') return;
  await afterOthers(async () => {
    const history = await loadProductSearchHistory(scope);
    // A keyword used again moves to the front in its new spelling: "Blue" recorded over ["red",
    // "blue"] gives ["Blue", "red"]. An eleventh keyword pushes out the oldest.
    await store([recorded, ...without(history, recorded)].slice(0, productSearchHistoryLimit), scope);
  });
}

export async function removeProductSearchHistory(keyword: string, scope?: string): Promise<void> {
  const removed = keyword.trim();
  if (removed === '') return;
  await afterOthers(async () => store(without(await loadProductSearchHistory(scope), removed), scope));
}

export async function clearProductSearchHistory(scope?: string): Promise<void> {
  await afterOthers(() => store([], scope));
}

function afterOthers(change: () => Promise<void>): Promise<void> {
  const own = changes.then(change);
  // The chain goes on after a failure, else one failed write would keep all later changes from
  // running. The caller still gets the failure through `own`.
  changes = own.catch(() => {});
  return own;
}

async function store(history: readonly string[], scope?: string): Promise<void> {
  const key = storageKey(scope);
  // An empty list is kept as no entry; parsing reads null and "[]" alike.
  if (history.length === 0) await keyValueStorageAdapter.removeItem(key);
  else await keyValueStorageAdapter.setItem(key, JSON.stringify(history));
}

function storageKey(scope?: string): string {
  return scope
    ? `business.product.search.history.v2:${percentEncoded(scope)}`
    : 'business.product.search.history.v1';
}

function parseProductSearchHistory(text: string | null): string[] {
  if (!text) return [];
  let stored: unknown;
  try {
    stored = JSON.parse(text);
  } catch (error) {
    console.warn('[productSearchHistory] invalid stored history:', error);
    return [];
  }
  if (!Array.isArray(stored)) return [];
  const history: string[] = [];
  for (const entry of stored) {
    const keyword = typeof entry === 'string' ? entry.trim() : '';
    // An unchanged length means that the keyword is not in the list yet. Of two spellings the
    // first stays, which is the newer one.
    if (keyword !== '' && without(history, keyword).length === history.length) history.push(keyword);
  }
  return history.slice(0, productSearchHistoryLimit);
}

/** Letter case counts for nothing. */
function without(history: readonly string[], keyword: string): string[] {
  return history.filter(entry => entry.toLowerCase() !== keyword.toLowerCase());
}

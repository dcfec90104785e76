/*
 * Creates zustand stores whose updates may be patches or functions on an Immer draft, optionally
 * kept in the app's storage. An update runs through the chosen wrappers, then draftUpdates, then
 * zustand's set; the store's actions and outside calls of setState share that road. With
 * persistence, set is the one of the persist middleware, so a change also reaches jsonStorage. At
 * the start the stored copy is merged under the state in memory.
 */
import { type Draft, produce } from 'immer';
import { create, type StateCreator, type StoreApi, type UseBoundStore } from 'zustand';
import { type PersistOptions, type PersistStorage, persist } from 'zustand/middleware';
import { isRecord } from '#/utils/isRecord';
import { keyValueStorageAdapter } from './keyValueStorage';

/** A new part of the state, or a function that changes a working copy in place. */
export type StoreUpdate<State> = Partial<State> | ((draft: Draft<State>) => unknown);
type Update<State> = (update: StoreUpdate<State>, replace?: boolean) => void;
export type StoreCreator<State> = (update: Update<State>, read: () => State) => State;
type Store<State> = { setState: Update<State> } & UseBoundStore<StoreApi<State>>;

interface StoreOptions {
  /** On unless false: an update that throws is logged and has no effect. */
  enableErrorBoundary?: boolean;
  enablePerformanceMonitor?: boolean;
  enableLogger?: boolean;
  /** Sets `lastUpdated` with each update. */
  enableTimestamp?: boolean;
}

type UpdateWrapper<State> = (update: Update<State>, read: () => State) => Update<State>;
export type StorePersistence<State extends object> = PersistOptions<State, Partial<State>>;

export function createStoreWithMiddleware<State extends object>(
  creator: StoreCreator<State>,
  name?: string,
  persistence?: StorePersistence<State>,
  options: StoreOptions = {},
): Store<State> {
  const wrappers: UpdateWrapper<State>[] = [];
  if (options.enableErrorBoundary !== false) wrappers.push(errorBoundary(name));
  if (options.enablePerformanceMonitor) wrappers.push(performanceMonitor());
  if (options.enableLogger) wrappers.push(logger());
  if (options.enableTimestamp) wrappers.push(timestamp());

  const state: StateCreator<State> = (set, get, store) => {
    // The first wrapper ends up innermost. The error boundary thus sits directly around
    // draftUpdates, and a later wrapper sees no exception from an update that the boundary has
    // caught.
    const update = wrappers.reduce((inner, wrap) => wrap(inner, get), draftUpdates(set));
    // Patches from outside take the same road as actions.
    store.setState = update as StoreApi<State>['setState'];
    return creator(update, get);
  };
  const store = persistence ? create<State>()(persist(state, persistence)) : create<State>()(state);
  return store as Store<State>;
}

/** Keeps the selected part of a store under its name; a failing storage never disturbs the store. */
export function createPersistConfig<State extends object>(
  name: string,
  version = 1,
  selector: (state: State) => Partial<State> = state => state,
): StorePersistence<State> {
  return {
    name,
    version,
    partialize: selector,
    storage: jsonStorage(),
    merge: (stored, current) => mergeNewWins(stored, current),
    // Without a migrate function persist would discard a copy of another version. Here it is taken
    // as it is and left to the merge.
    migrate: stored => stored as Partial<State>,
    onRehydrateStorage: () => (_state, error) => {
      if (error) console.error(`[${name}] 恢复失败:`, error);
      else console.log(`[${name}] 恢复完成`);
    },
  };
}

/** What is in memory wins over what was stored, one level deep. */
export function mergeNewWins<State extends object>(stored: unknown, current: State): State {
  // Takes the stored envelope with its `state` as well as the bare state, which is what persist
  // passes to merge.
  const kept = isRecord(stored) && isRecord(stored.state) ? stored.state : stored;
  if (!isRecord(kept)) return current;
  const merged: Record<string, unknown> = { ...kept, ...current };
  for (const [key, value] of Object.entries(current)) {
    const old = kept[key];
    // Stored { settings: { apiUrl: 'a', keep: 'x' } } and current { settings: { apiUrl: '' } }
    // give { settings: { apiUrl: '', keep: 'x' } }. Deeper records aren't mixed: the current one
    // replaces the stored one.
    if (isRecord(old) && isRecord(value)) merged[key] = { ...old, ...value };
  }
  return merged as State;
}

export function errorBoundary<State>(name = 'Store'): UpdateWrapper<State> {
  return update => (change, replace) => {
    try {
      update(change, replace);
    } catch (error) {
      console.error(`❌ Error in ${name}:`, error);
    }
  };
}

export function performanceMonitor<State>(): UpdateWrapper<State> {
  return update => update;
}

export function logger<State>(): UpdateWrapper<State> {
  return update => update;
}

export function timestamp<State>(): UpdateWrapper<State> {
  return update => (change, replace) => {
    try {
      update(stamped(change), replace);
    } catch (error) {
      console.warn('Timestamp middleware error:', error);
      // Reached when the inner update throws, as it can with the error boundary off. The change
      // then runs a second time without the stamp, and a further exception goes to the caller.
      update(change, replace);
    }
  };
}

export function validator<State>(
  isValid: (state: State) => boolean,
  message = 'Invalid state detected',
): UpdateWrapper<State> {
  // The check comes after the update and merely logs: an invalid state stays in the store.
  return (update, read) => (change, replace) => {
    update(change, replace);
    if (!isValid(read())) console.error(`❌ State validation failed: ${message}`);
  };
}

export const StoreDebugger = {
  logState(): void {},
  checkMemoryUsage(): void {},
  measureUpdate<Result>(run: () => Result): Result {
    return run();
  },
};

function draftUpdates<State>(set: StoreApi<State>['setState']): Update<State> {
  return (update, replace) => {
    // Given a function alone, produce returns a producer that set calls with the state of that
    // moment. A function that changes the draft must not also return a value: draft =>
    // draft.boxes.push('red') returns a number, and Immer throws.
    const next = typeof update === 'function' ? (produce(update) as (state: State) => State) : update;
    if (replace) set(next as State, true);
    else set(next);
  };
}

function stamped<State>(update: StoreUpdate<State>): StoreUpdate<State> {
  const lastUpdated = Date.now();
  if (typeof update !== 'function') return { ...update, lastUpdated };
  // What `update` returns is dropped, so with timestamps a function can change the draft but not
  // replace the state by returning another.
  return draft => {
    update(draft);
    Object.assign(draft as object, { lastUpdated });
  };
}

function jsonStorage<State>(): PersistStorage<State> {
  // The text last written through this storage, to skip equal writes. It starts empty, so the
  // first write goes through.
  let written = '';
  return {
    async getItem(name) {
      try {
        const text = await keyValueStorageAdapter.getItem(name);
        return text === null ? null : JSON.parse(text);
      } catch (error) {
        console.error(`Get item error for ${name}:`, error);
        return null;
      }
    },
    async setItem(name, value) {
      const text = JSON.stringify(value);
      // Most changes of a store leave the kept part as it is.
      if (text === written) return;
      try {
        await keyValueStorageAdapter.setItem(name, text);
        // Noted after the write has succeeded, so that a failed text is tried again at the next
        // change.
        written = text;
      } catch (error) {
        console.error(`Set item error for ${name}:`, error);
      }
    },
    async removeItem(name) {
      try {
        await keyValueStorageAdapter.removeItem(name);
        // Forgotten with the entry; otherwise the same state couldn't be stored again after a
        // removal.
        written = '';
      } catch (error) {
        console.error(`Remove item error for ${name}:`, error);
      }
    },
  };
}

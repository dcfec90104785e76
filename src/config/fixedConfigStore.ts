/*
 * Fetches the configuration and the user's rights from the host, joins them into one tree and
 * hands it out as snapshots. `refresh` lets one load run at a time, `load` fetches and sets the
 * timer for a retry, and `change` is where a new snapshot replaces the old one and the subscribers
 * are told. Login and logout go through `clear`, which outdates the load under way, so its late
 * answer is dropped instead of reaching the next account.
 */
import { getAppConfig, getAppFixedConfig } from '#/bridge/appChannels';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import type { AppFixedConfigSnapshot } from './AppFixedConfigAccessor';
import { type ConfigTree, isSwitchedOn, reuseUnchanged, valueAtPath } from './configPaths';

/**
 * Indexed by the retries made so far: the first failure waits 500 ms, the second 1500 ms, and the
 * third finds no entry and gives up.
 */
const RETRY_DELAYS = [500, 1500];
const STATE_FIELDS = ['rawData', 'loading', 'loadFailed', 'version'] as const;

/** Loads the host's configuration and keeps it until the next logout. */
export function createFixedConfigStore(publish: (snapshot: AppFixedConfigSnapshot) => void) {
  const listeners = new Set<() => void>();
  /** A login or logout outdates what is under way: it belongs to the former account. */
  const session = latestOnly();
  // Whoever calls `refresh` during a load gets this same promise.
  let running: Promise<void> | null = null;
  let tried = false;
  let reloadQueued = false;
  let retries = 0;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  let snapshot = createSnapshot({ loading: false, loadFailed: false, version: 0 });

  function createSnapshot(
    state: Pick<AppFixedConfigSnapshot, (typeof STATE_FIELDS)[number]>,
  ): AppFixedConfigSnapshot {
    return {
      ...state,
      refresh,
      ensureLoaded,
      // The lookups read the tree of their own snapshot, so a snapshot still held after a change
      // keeps giving its old answers.
      objectForNestedKeyPath: path => valueAtPath(state.rawData, path),
      boolValueForNestedKeyPath: (path, expected) => isSwitchedOn(valueAtPath(state.rawData, path), expected),
    };
  }

  function change(state: Partial<AppFixedConfigSnapshot>) {
    const next = { ...snapshot, ...state };
    // Without this check, the `loading: false` after a finished load would tell the subscribers
    // twice.
    if (STATE_FIELDS.every(field => Object.is(next[field], snapshot[field]))) return;
    snapshot = createSnapshot(next);
    publish(snapshot);
    // The copy lets a listener unsubscribe, or add another, while the round is under way.
    for (const listener of [...listeners]) listener();
  }

  function refresh(): Promise<void> {
    if (running) return running;
    tried = true;
    clearTimeout(retryTimer);
    const isCurrent = session.next();
    running = load(isCurrent).finally(() => {
      // After a logout `running` may already belong to the next account's load and must not be
      // cleared here.
      if (!isCurrent()) return;
      running = null;
      change({ loading: false });
      if (!reloadQueued) return;
      reloadQueued = false;
      void refresh();
    });
    // With a tree in hand `loading` stays false, so a refresh leaves the present data on show.
    change({ loadFailed: false, loading: snapshot.rawData === undefined });
    return running;
  }

  async function load(isCurrent: () => boolean): Promise<void> {
    try {
      const [configuration, permissions] = await Promise.all([
        getAppFixedConfig(),
        // The host may know no permissions; the rest still counts.
        getAppConfig(['purview']).catch(() => null),
      ]);
      if (!isCurrent()) return;
      const tree = readTree(configuration, permissions);
      retries = 0;
      // The version rises even if the tree turns out to be the same object, so a finished load is
      // published in either case.
      change({
        rawData: reuseUnchanged(snapshot.rawData, tree) as ConfigTree,
        version: snapshot.version + 1,
        loading: false,
      });
    } catch (error) {
      if (!isCurrent()) return;
      console.warn('[AppFixedConfig] refresh failed:', error);
      const delay = RETRY_DELAYS[retries];
      if (delay === undefined) {
        change({ loadFailed: snapshot.rawData === undefined, loading: false });
        return;
      }
      retries += 1;
      // The error ends here, so those who wait for `refresh` go on after this attempt and not
      // after the retries.
      retryTimer = setTimeout(refresh, delay);
    }
  }

  async function ensureLoaded(): Promise<void> {
    if (snapshot.rawData) return;
    // Joins a load under way or starts the first one; once a load has been tried and has ended
    // without data, this returns at once.
    if (running || !tried) await refresh();
  }

  function clear() {
    session.cancel();
    clearTimeout(retryTimer);
    running = null;
    tried = false;
    reloadQueued = false;
    retries = 0;
    change({ rawData: undefined, loading: false, loadFailed: false, version: snapshot.version + 1 });
  }

  return {
    current: () => snapshot,
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    logout: clear,
    login() {
      clear();
      void refresh();
    },
    /** However many notices come during a load, one further load follows it. */
    reload() {
      if (running) reloadQueued = true;
      else void refresh();
    },
    // Unlike a logout, this keeps the last snapshot and tells no subscriber.
    stop() {
      session.cancel();
      running = null;
      clearTimeout(retryTimer);
    },
  };
}

export type FixedConfigStore = ReturnType<typeof createFixedConfigStore>;

function readTree(configuration: unknown, permissions: unknown): ConfigTree {
  const tree = unwrap(configuration);
  // An empty `config` counts as a failed load, so that it is retried and does not replace a good
  // tree.
  if (!isRecord(tree.config) || Object.keys(tree.config).length === 0) {
    throw new Error('Native fixed config is unavailable');
  }
  const { purview } = unwrap(permissions);
  return isRecord(purview) ? { ...tree, purview } : tree;
}

/** Some hosts wrap their answer as `data` or `result`. */
function unwrap(answer: unknown): ConfigTree {
  // An answer that is no record, such as the null of refused permissions, becomes an empty tree
  // and adds no `purview`.
  if (!isRecord(answer)) return {};
  if (isRecord(answer.data)) return answer.data;
  return isRecord(answer.result) ? answer.result : answer;
}

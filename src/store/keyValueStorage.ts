/*
 * Opens the app's one MMKV store and puts two layers on it. The adapter handles texts and sends
 * its operations through orNothing, which logs and answers a fallback, or orFailure, which logs
 * and throws again. simpleStorage stores values of other kinds on top of the adapter as JSON. MMKV
 * works synchronously; the async methods turn an exception into a rejected promise.
 */
import { Platform } from 'react-native';
import { createMMKV } from 'react-native-mmkv';

export const APP_STORAGE_ID = 'app-rn-storage';
/** Seven characters, set when the bundle is built. Another key can't read what this one has stored. */
export const APP_STORAGE_ENCRYPTION_KEY = process.env.APP_STORAGE_ENCRYPTION_KEY;

const STORAGE_TYPE = 'mmkv';

/** Everything that the app keeps on the device. A browser's storage knows no encryption. */
export const appKeyValueStorage = createMMKV({
  id: APP_STORAGE_ID,
  encryptionKey: Platform.OS === 'web' ? undefined : APP_STORAGE_ENCRYPTION_KEY,
});

/** Reads and writes texts. A failed read is nothing stored; a failed write reaches the caller. */
export class KeyValueStorageAdapter {
  async getItem(key: string): Promise<string | null> {
    return orNothing('getItem', null, () => read(key));
  }

  /**
   * For callers that must tell a failed read from a missing key, which getItem answers alike with
   * null.
   */
  async getItemStrict(key: string): Promise<string | null> {
    return orFailure('getItemStrict', () => read(key));
  }

  async setItem(key: string, text: string): Promise<void> {
    orFailure('setItem', () => appKeyValueStorage.set(key, text));
  }

  async removeItem(key: string): Promise<void> {
    orFailure('removeItem', () => appKeyValueStorage.remove(key));
  }

  async getAllKeys(): Promise<string[]> {
    return orNothing('getAllKeys', [], () => appKeyValueStorage.getAllKeys());
  }

  async getMany(keys: readonly string[]): Promise<Record<string, string | null>> {
    // Built beforehand, so that a failure still answers each asked key. One failing read makes the
    // whole result null, including keys that were already read.
    const nothing = Object.fromEntries(keys.map(key => [key, null]));
    return orNothing('getMany', nothing, () => Object.fromEntries(keys.map(key => [key, read(key)])));
  }

  /** Entries before a failing one stay written. */
  async setMany(entries: Record<string, string>): Promise<void> {
    orFailure('setMany', () => {
      for (const [key, text] of Object.entries(entries)) appKeyValueStorage.set(key, text);
    });
  }

  /**
   * As with setMany, there is no way back: keys before a failing one stay removed.
   */
  async removeMany(keys: readonly string[]): Promise<void> {
    orFailure('removeMany', () => {
      for (const key of keys) appKeyValueStorage.remove(key);
    });
  }

  async clear(): Promise<void> {
    orFailure('clear', () => appKeyValueStorage.clearAll());
  }

  getStorageInfo() {
    return { type: STORAGE_TYPE, storageId: APP_STORAGE_ID, isInitialized: true };
  }

  async getStorageStats() {
    const kind = { type: STORAGE_TYPE, storageId: APP_STORAGE_ID };
    try {
      const keys = appKeyValueStorage.getAllKeys();
      return { totalKeys: keys.length, totalSize: appKeyValueStorage.byteSize, keys, ...kind };
    } catch (error) {
      // The statistics fall back to zeros and an empty list, so a caller can't tell a failure from
      // an empty store.
      console.error('获取存储统计失败:', error);
      return { totalKeys: 0, totalSize: 0, keys: [], ...kind };
    }
  }
}

export const keyValueStorageAdapter = new KeyValueStorageAdapter();

/** For values of any kind: a text as it is, anything else as JSON. */
export const simpleStorage = {
  async setStorage(key: string, value: unknown): Promise<void> {
    await logged('setStorage', () =>
      keyValueStorageAdapter.setItem(key, typeof value === 'string' ? value : JSON.stringify(value)),
    );
  },

  async getStorage(key: string): Promise<unknown> {
    let text: string | null;
    try {
      // The strict read lets a failure be logged under this name too, instead of passing for a
      // missing key.
      text = await keyValueStorageAdapter.getItemStrict(key);
    } catch (error) {
      console.error('getStorage 失败:', error);
      return null;
    }
    if (text === null) return null;
    try {
      // A stored text that happens to be valid JSON changes its kind here: 'true' returns as a
      // boolean. Callers that need the exact text should read through the adapter.
      return JSON.parse(text);
    } catch {
      // It was stored as a text.
      return text;
    }
  },

  async removeStorage(key: string): Promise<void> {
    await logged('removeStorage', () => keyValueStorageAdapter.removeItem(key));
  },

  async clearStorage(): Promise<void> {
    await logged('clearStorage', () => keyValueStorageAdapter.clear());
  },

  async getStorageKeys(): Promise<string[]> {
    try {
      return appKeyValueStorage.getAllKeys();
    } catch (error) {
      console.error('getStorageKeys 失败:', error);
      return [];
    }
  },

  // Answers with the adapter's statistics, as a promise, and not with its getStorageInfo.
  getStorageInfo: () => keyValueStorageAdapter.getStorageStats(),
};

function read(key: string): string | null {
  // An empty text stays an empty text; a missing key alone becomes null.
  return appKeyValueStorage.getString(key) ?? null;
}

/**
 * `run` has to be synchronous: a promise that rejects later would slip past this try. The same
 * holds for orFailure.
 */
function orNothing<Value>(operation: string, nothing: Value, run: () => Value): Value {
  try {
    return run();
  } catch (error) {
    console.error(`[KeyValueStorageAdapter] ${operation}:`, error);
    return nothing;
  }
}

function orFailure<Value>(operation: string, run: () => Value): Value {
  try {
    return run();
  } catch (error) {
    console.error(`[KeyValueStorageAdapter] ${operation}:`, error);
    throw error;
  }
}

async function logged(operation: string, run: () => Promise<void>): Promise<void> {
  try {
    // The await is what brings a rejection into the catch. The error is thrown again, so callers
    // still learn of a failed write.
    await run();
  } catch (error) {
    console.error(`${operation} 失败:`, error);
    throw error;
  }
}

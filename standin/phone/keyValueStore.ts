/*
 * Keeps the app's key-value data in memory, one map for each store id. The app reaches `open`
 * through `createMMKV`, and the object it gets back reads and writes the map of that id directly.
 * Maps live in the closure of `keyValueStores`, so calling that function again begins with no
 * data.
 */
import type { AnyFunction } from './realm';

type Value = string | number | boolean;

interface StoreSettings {
  id: string;
  encryptionKey?: string;
}

/** The app's key-value store, which lasts as long as this phone. */
export function keyValueStores(): Record<string, AnyFunction> {
  const stores = new Map<string, Map<string, Value>>();

  function open({ id, encryptionKey = '' }: StoreSettings): object {
    // The length is checked before the map is made: 16 characters pass, 17 throw and leave no
    // store behind.
    if (encryptionKey.length > 16) throw new Error('The key may have 16 characters');
    // Opening an id a second time finds the same map, so both objects see each other's values;
    // listeners belong to the object they were added to.
    const values = stores.get(id) ?? new Map<string, Value>();
    stores.set(id, values);
    const listeners = new Set<(key: string) => void>();
    const changed = (key: string) => {
      // Walks a copy, so a listener added during the round first hears of the next change.
      for (const listener of [...listeners]) listener(key);
    };
    const reader = (type: string) => (key: string) => {
      const value = values.get(key);
      // A value of another type reads as missing: after `set('a', 5)`, `getNumber` gives 5 and
      // `getString` undefined. Comparing types lets 0 and false through as values.
      return typeof value === type ? value : undefined;
    };
    return {
      id,
      getString: reader('string'),
      getNumber: reader('number'),
      getBoolean: reader('boolean'),
      getAllKeys: () => [...values.keys()],
      clearAll: () => values.clear(),
      set(key: string, value: Value) {
        values.set(key, value);
        changed(key);
      },
      remove(key: string) {
        const wasThere = values.delete(key);
        // Listeners are told even if the key wasn't there; the result tells the two cases apart.
        changed(key);
        return wasThere;
      },
      addOnValueChangedListener(listener: (key: string) => void) {
        listeners.add(listener);
        return { remove: () => listeners.delete(listener) };
      },
    };
  }

  return {
    MMKVFactory: () => ({ initializeMMKV() {}, createMMKV: open }),
    MMKVPlatformContext: () => ({ getBaseDirectory: () => '/data', getAppGroupDirectory() {} }),
  };
}

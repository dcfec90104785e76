import type { AnyFunction, Fields, Realm } from './realm';
import type { Tasks } from './tasks';

/**
 * The way between the app and the native modules: data goes over as copies, promises and callbacks answer in a task of
 * their own.
 */
export function createBridge({ realm, tasks }: { realm: Realm; tasks: Tasks }) {
  let waiting = 0;

  function fromApp(value: unknown): unknown {
    if (typeof value === 'function') {
      return (...args: unknown[]) => tasks.add(() => value(...args.map(realm.copy)));
    }
    if (Array.isArray(value)) return Array.from(value, fromApp);
    if (typeof value !== 'object' || value === null) return value;
    return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, fromApp(field)]));
  }

  function toApp(value: unknown): unknown {
    if (value instanceof Promise) return promiseOf(value);
    // A subscription.
    if (typeof (value as Fields | undefined)?.remove === 'function') return value;
    return realm.copy(value);
  }

  function promiseOf(answer: Promise<unknown>): object {
    waiting += 1;
    const follow = (resolve: (value: unknown) => void, reject: (error: unknown) => void) => {
      const settle = (end: () => void) => {
        waiting -= 1;
        tasks.add(end);
      };
      answer.then(
        value => settle(() => resolve(realm.copy(value))),
        error => settle(() => reject(realm.copyError(error))),
      );
    };
    return new realm.global.Promise(follow);
  }

  return {
    /** What the app sees of a native module. */
    offer(methods: Record<string, AnyFunction | undefined>): Record<string, AnyFunction> {
      // Most modules are asked for these, which only count listeners.
      const offered: Record<string, AnyFunction> = { addListener() {}, removeListeners() {} };
      for (const [name, method] of Object.entries(methods)) {
        offered[name] = (...args) => toApp(method?.(...args.map(fromApp)));
      }
      return realm.guard(offered);
    },
    /** How many promises of native modules are still open. */
    waiting: () => waiting,
  };
}

/** Methods that do nothing a test could see. */
export function silent(...names: string[]): Record<string, AnyFunction> {
  return Object.fromEntries(names.map(name => [name, () => {}]));
}

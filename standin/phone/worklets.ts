/*
 * Runs worklets in a realm of their own and offers both realms the module proxy through which
 * values and calls cross. The proxy's create functions pack values into holders, and its schedule
 * and run functions unpack them on the side where they are needed. Calls between the sides are
 * queued as tasks, except runOnUISync, which answers at once. Before any of this can work,
 * `install` has to put the proxy on both globals, and the unpackers have to be loaded, since
 * worklets and remote functions are built by them.
 */
import { type AnyFunction, createRealm, type Fields, type Realm } from './realm';
import type { Tasks } from './tasks';
import { createWorkletValues } from './workletValues';

interface Settings {
  app: Realm;
  tasks: Tasks;
  onError: (error: unknown) => void;
}

/**
 * The second script engine, in which worklets run beside the app. Values reach it only as copies: a worklet that uses
 * what it hasn't captured fails as on a phone.
 */
export function createWorklets({ app, tasks, onError }: Settings) {
  const ui = createRealm('worklets');
  const values = createWorkletValues({ app, ui });
  const { inside, packed, packedArray, packedFields, packWorklet, plain, retained, unpack } = values;

  /** Tasks of the second engine; what fails there doesn't reach the app. */
  function inUi(run: () => void): void {
    // The current realm is the worklets' while this runs, so holders made by a worklet are created
    // there.
    inside(ui, () => {
      try {
        run();
      } catch (error) {
        onError(error);
      }
    });
  }

  function runOnUi(worklet: object): unknown {
    // The worklet hands back a packed result, which is then unpacked for the app. Errors aren't
    // caught here, so unlike in inUi they reach the caller.
    const result = inside(ui, () => (unpack(worklet, ui) as AnyFunction)());
    return unpack(result, app);
  }

  const proxy = app.guard<Record<string, AnyFunction>>({
    /** Each unpacker comes with its place and its source map. */
    loadUnpackersWithCode(...given: string[]) {
      inside(ui, () => {
        // Steps over place and source map: of six strings, those at 0 and 3 are evaluated, and
        // each must yield a function, which is called at once.
        for (let at = 0; at < given.length; at += 3) (ui.evaluate(given[at] ?? '') as AnyFunction)();
      });
    },
    createSerializableString: plain,
    createSerializableNumber: plain,
    createSerializableBoolean: plain,
    // Takes no argument on purpose of the result: whatever the caller passes, the value stays
    // undefined.
    createSerializableUndefined: () => plain(),
    createSerializableNull: () => plain(null),
    createSerializableHostObject: plain,
    createSerializableObject(fields: Fields, isRetained: boolean, source?: object) {
      // Retaining matters only to the worklets' realm, where one copy is then reused; the app gets
      // a new copy on each unpacking.
      const make = packedFields(fields, source);
      return packed(isRetained ? retained(make) : make);
    },
    createSerializableArray: (items: unknown[], isRetained: boolean) =>
      packed(isRetained ? retained(packedArray(items)) : packedArray(items)),
    createSerializableMap: (keys: unknown[], values: unknown[]) =>
      packed(realm => {
        // Keys and values pair up by index. The Map comes from the target realm's global, so that
        // `instanceof Map` holds there.
        const entries = keys.map((key, at) => [unpack(key, realm), unpack(values[at], realm)]);
        return new realm.global.Map(entries);
      }),
    createSerializableSet: (values: unknown[]) =>
      packed(realm => new realm.global.Set(values.map(value => unpack(value, realm)))),
    createSerializableRegExp: (pattern: string, flags: string) =>
      packed(realm => new realm.global.RegExp(pattern, flags)),
    // Name and stack are written over those of the new Error, whose own stack would point here.
    createSerializableError: (name: string, message: string, stack: string) =>
      packed(realm => Object.assign(new realm.global.Error(message), { name, stack })),
    createSerializableNonWorkletFunction: values.packFunction,
    createSerializableWorklet: packWorklet,
    /** What a worklet hands out: an object's packed fields, or a value that needs no packing. */
    createSerializableLEGACY(value: Fields | undefined, source?: object) {
      if (typeof value !== 'object') return plain(value);
      // The hash is what marks an object as a worklet; others travel field by field, and their
      // fields must be packed already.
      return value.__workletHash ? packWorklet(value) : packed(packedFields(value, source));
    },
    createShareable: values.packShared,
    createSynchronizable: values.packSynchronized,
    synchronizableGetDirty: values.readSynchronized,
    synchronizableGetBlocking: values.readSynchronized,
    synchronizableSetDirty: values.writeSynchronized,
    synchronizableSetBlocking: values.writeSynchronized,
    synchronizableLock() {},
    synchronizableUnlock() {},
    scheduleOnRN(fn: object, args = packed(packedArray([]))) {
      // Checked before queueing, so the error arises in the worklet that made the call and not in
      // a later task of the app.
      if (!values.isPacked(fn))
        throw new Error("A worklet called a function of its own as if it were the app's");
      // Function and arguments are unpacked only when the task runs, in the app's realm.
      tasks.add(() => (unpack(fn, app) as AnyFunction)(...(unpack(args, app) as unknown[])));
    },
    scheduleOnUI(worklets: object, args: object) {
      tasks.add(() => {
        // Everything is unpacked before the first worklet runs; the argument list at index 1
        // belongs to the worklet at index 1.
        const given = inside(ui, () => unpack(args, ui)) as unknown[][];
        const all = inside(ui, () => unpack(worklets, ui)) as AnyFunction[];
        // Each worklet has its own inUi, so one that throws doesn't keep the next from running.
        for (const [at, worklet] of all.entries()) inUi(() => worklet(...(given[at] ?? [])));
      });
    },
    runOnUISync: runOnUi,
    reportFatalErrorOnJS: (message: string, stack: string) => onError({ message, stack }),
    getUIRuntimeHolder: () => ({}),
    getUISchedulerHolder: () => ({}),
  });

  return {
    ui,
    inUi,
    // For native callers that hold a packed worklet and want the function itself; calling it
    // belongs inside inUi, so that errors go to onError.
    unpackForUi: (value: object) => unpack(value, ui) as AnyFunction,
    install(): boolean {
      app.global.__workletsModuleProxy = proxy;
      // The worklets' realm gets the names that code there looks up, with the same proxy as the
      // app and the clock of the tasks.
      Object.assign(ui.global, {
        global: ui.global,
        _WORKLET: true,
        __RUNTIME_KIND: 2,
        __RUNTIME_NAME: 'UI',
        __DEV__: false,
        __workletsModuleProxy: proxy,
        _toString: String,
        performance: { now: tasks.now },
        // Nothing to drain: jobs enqueued below go to the host's own microtask queue.
        __drainMicrotasks() {},
        // A frame comes 16 after the request, and draw gets the time at which it runs, not the
        // time of the request.
        __nativeRequestAnimationFrame: (draw: AnyFunction) =>
          tasks.after(16, () => inUi(() => draw(tasks.now()))),
        HermesInternal: { enqueueJob: (job: AnyFunction) => queueMicrotask(() => inUi(job)) },
        _createSerializableString: plain,
        _createSerializableNumber: plain,
        _createSerializableBoolean: plain,
        _createSerializableBigInt: plain,
        _createSerializableUndefined: () => plain(),
        _createSerializableNull: () => plain(null),
        _createSerializableHostObject: plain,
        _createSerializableArray: (items: unknown[]) => packed(packedArray(items)),
        _createSerializableWorklet: packWorklet,
        // The value is a holder already; the new one passes unpacking on to it, so both lead to
        // the same state.
        _createSerializableSynchronizable: (value: object) => packed(realm => unpack(value, realm)),
      });
      return true;
    },
  };
}

export type Worklets = ReturnType<typeof createWorklets>;

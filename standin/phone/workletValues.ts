/*
 * Packs values into empty holder objects and makes them anew in whichever realm unpacks them. A
 * weak map ties each holder to its maker, a function that takes the target realm; makers for
 * containers unpack their contents in turn. The current realm, switched by `inside`, decides where
 * new holders are created and where synchronized values are read. Shared and synchronized values
 * keep their state in closures here, so holders in both realms lead to the same state.
 */
import { nodeOf, wrapNode } from './nativeView';
import type { AnyFunction, Fields, Realm } from './realm';

/** Makes a value anew in a realm. */
type Unpack = (realm: Realm) => unknown;

/**
 * Values on their way between the app and its worklets: each is an object without content, whose maker stands here, and
 * reaches the other side as a copy by the package's own unpackers.
 */
export function createWorkletValues({ app, ui }: { app: Realm; ui: Realm }) {
  let current = app;

  // Restores the earlier realm even after an error, so calls may nest. It covers synchronous work
  // only: what runs after an await sees the restored realm.
  function inside<Result>(realm: Realm, run: () => Result): Result {
    const before = current;
    current = realm;
    try {
      return run();
    } finally {
      current = before;
    }
  }

  const makers = new WeakMap<object, Unpack>();
  function packed(
    make: Unpack,
    holder: object = Object.assign(current.object(), { __serializableRef: true }),
  ): object {
    makers.set(holder, make);
    return holder;
  }

  function unpack(value: unknown, realm: Realm): unknown {
    // A primitive is never a key of a weak map, so a bare number or string ends in the error
    // below, too.
    const make = makers.get(value as object);
    if (!make) throw new Error(`Worklets got what isn't serialized: ${String(value)}`);
    return make(realm);
  }

  /** Made once for the worklets, which then share it. */
  function retained(make: Unpack): Unpack {
    // Boxed, so that a value of undefined also counts as made and isn't made again.
    let kept: { value: unknown } | undefined;
    return realm => {
      if (realm !== ui) return make(realm);
      kept ??= { value: make(realm) };
      return kept.value;
    };
  }

  const plain = (value?: unknown) => packed(() => value);

  function packedFields(fields: Fields, source?: object): Unpack {
    // The list of fields is fixed at packing; a field added to the object later doesn't travel.
    const entries = Object.entries(fields);
    return realm => {
      const made = realm.object();
      for (const [name, value] of entries) made[name] = unpack(value, realm);
      // If the source wraps a shadow node, the copy wraps that node as well and can stand for the
      // view on the other side.
      const node = nodeOf(source);
      return node ? wrapNode(made, node) : made;
    };
  }

  function packedArray(items: Iterable<unknown>): Unpack {
    const all = [...items];
    return realm => {
      const made = realm.array();
      for (const item of all) made.push(unpack(item, realm));
      return made;
    };
  }

  function packWorklet(fields: Fields): object {
    const make = packedFields(fields);
    return packed(retained(realm => call(realm, '__valueUnpacker', make(realm))));
  }

  function packFunction(fn: AnyFunction, name = fn.name): object {
    // A function of the native side works everywhere.
    if (isNative(fn)) return plain(fn);
    const make: Unpack = realm =>
      realm === app ? fn : packed(make, call(realm, '__remoteFunctionUnpacker', name) as object);
    return packed(make);
  }

  const call = (realm: Realm, name: string, ...args: unknown[]) =>
    (realm.global[name] as AnyFunction)(...args);

  /** A value that both sides read and write. */
  const synchronized = new WeakMap<object, { value: unknown }>();
  function packSynchronized(value: unknown, isFixed: boolean): object {
    // Every holder made for this value points at this one object, which is how a write on one side
    // shows on the other.
    const state = { value };
    const hold = (holder: object) => {
      synchronized.set(holder, state);
      return packed(make, holder);
    };
    const make: Unpack = realm => call(realm, '__synchronizableUnpacker', hold(realm.object()), isFixed);
    return hold(current.object());
  }

  const readSynchronized = (holder: object) => {
    // A packed value is unpacked for the realm that reads; anything else is returned as it is.
    const value = synchronized.get(holder)?.value;
    return makers.has(value as object) ? unpack(value, current) : value;
  };
  const writeSynchronized = (holder: object, value: unknown) => {
    const state = synchronized.get(holder);
    if (state) state.value = value;
  };

  /** A value that lives with the worklets; the app has a handle of it. */
  function packShared(
    hostId: number,
    initial: object,
    atOnce: boolean,
    forHost: object,
    forGuest: object,
  ): object {
    // Built at most once, in the worklets' realm: at creation with `atOnce`, otherwise when first
    // unpacked there. The app's side gets a guest handle with the id and a way back to this host.
    let host: { value: unknown } | undefined;
    const hostValue = () => {
      host ??= { value: call(ui, '__shareableHostUnpacker', unpack(initial, ui), unpack(forHost, ui)) };
      return host.value;
    };
    const make: Unpack = realm =>
      realm === ui
        ? hostValue()
        : call(realm, '__shareableGuestUnpacker', hostId, packed(make), unpack(forGuest, realm));
    if (atOnce) inside(ui, hostValue);
    return packed(make);
  }

  return {
    inside,
    plain,
    packed,
    unpack,
    retained,
    packedFields,
    packedArray,
    packWorklet,
    packFunction,
    packSynchronized,
    readSynchronized,
    writeSynchronized,
    packShared,
    isPacked: (value: object) => makers.has(value),
  };
}

/**
 * Tests against the Function of this module's own context; a function made in a realm with its own
 * globals fails it.
 */
const isNative = (fn: unknown) => fn instanceof Function;

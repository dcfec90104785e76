/*
 * Connects the app's worklets with the views, past React. `install` puts a proxy on the app's
 * global, through which handlers are registered, and functions on the UI realm's global, through
 * which worklets write properties into views. In the other direction `tell` takes an event of a
 * view and runs the handlers that match it in the UI realm. A write only marks its root as
 * touched; the flush then turns the marks into layout tasks.
 */
import { type NativeView, nodeOf } from './nativeView';
import type { AnyFunction, Fields } from './realm';
import type { Tasks } from './tasks';
import type { ViewTree } from './viewTree';
import type { Worklets } from './worklets';

interface Settings {
  app: { global: Fields };
  worklets: Worklets;
  tasks: Tasks;
  tree: ViewTree;
}

interface Update {
  shadowNodeWrapper: object;
  updates: Fields;
}

/** Lets worklets hear the events of views, and set their properties without React. */
export function createReanimated({ app, worklets, tasks, tree }: Settings) {
  const { ui, inUi } = worklets;
  const handlers = new Map<number, { handler: object; name: string; tag: number }>();
  const touched = new Set<number>();
  let lastHandler = 0;

  /** What the package asks for besides has to do with CSS animations and sensors, which the app doesn't use. */
  const proxy: Fields = {
    registerEventHandler(handler: object, name: string, tag: number) {
      lastHandler += 1;
      handlers.set(lastHandler, { handler, name, tag });
      return lastHandler;
    },
    unregisterEventHandler: (id: number) => handlers.delete(id),
    getStaticFeatureFlag: () => false,
  };

  return {
    install(): boolean {
      app.global.__reanimatedModuleProxy = new Proxy(proxy, {
        // A name that isn't in `proxy` gives a function that does nothing, so the package can call
        // it without a check.
        get: (known, name) => known[String(name)] ?? (() => {}),
      });
      Object.assign(ui.global, {
        _REANIMATED_IS_REDUCED_MOTION: false,
        _getAnimationTimestamp: tasks.now,
        _updateProps(operations: Update[]) {
          for (const { shadowNodeWrapper, updates } of operations) {
            const view = nodeOf(shadowNodeWrapper)?.view;
            if (!view) throw new Error('A worklet animates what is no view');
            Object.assign(view.animated, updates);
            touched.add(view.rootTag);
          }
        },
        _maybeFlushUIUpdatesQueue() {
          // However many updates a root has had, it is laid out once per flush: three animated
          // views under root 11 leave one entry in the set.
          for (const rootTag of touched) tasks.add(() => tree.layOutRoot(rootTag));
          touched.clear();
        },
      });
      return true;
    },
    /** An event that worklets may listen to. */
    tell({ tag }: NativeView, name: string, payload: object): void {
      for (const one of handlers.values()) {
        // A handler registered with tag -1 hears the event from every view.
        if (one.name !== name || (one.tag !== -1 && one.tag !== tag)) continue;
        // Each handler gets a copy of its own, since adding `eventName` to the payload itself
        // would change the object that scrolling goes on to send to React.
        const event = Object.assign(ui.copy(payload), { eventName: name });
        inUi(() => (worklets.unpackForUi(one.handler) as AnyFunction)(tasks.now(), event));
      }
    },
  };
}

export type WorkletEvents = Pick<ReturnType<typeof createReanimated>, 'tell'>;

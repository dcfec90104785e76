import type { NativeView } from './nativeView';
import type { Fields, Realm } from './realm';
import type { Tasks } from './tasks';

/** How urgent React takes what an event changes; as React Native numbers it. */
export const priority = { default: 0, discrete: 1, continuous: 2, idle: 3 };

interface ViewEvent {
  view: NativeView;
  type: string;
  payload: Fields;
  priority: number;
}

export type Dispatch = (instance: unknown, type: string, payload: Fields) => void;

/** The events of views, on their way to React: those of one moment arrive in one task. */
export function createViewEvents({ realm, tasks }: { realm: Realm; tasks: Tasks }) {
  let dispatch: Dispatch = () => {};
  let batch: ViewEvent[] = [];
  let current = priority.default;

  function deliver(): void {
    const events = batch;
    batch = [];
    for (const event of events) {
      if (event.view.isGone) continue;
      current = event.priority;
      try {
        dispatch(event.view.instance, event.type, realm.copy(event.payload));
      } finally {
        current = priority.default;
      }
    }
  }

  return {
    send(view: NativeView, type: string, payload: Fields = {}, urgency = priority.discrete): void {
      if (batch.length === 0) tasks.add(deliver);
      batch.push({
        view,
        type,
        payload: { timeStamp: tasks.now(), ...payload, target: view.tag },
        priority: urgency,
      });
    },
    handleWith(handler: Dispatch): void {
      dispatch = handler;
    },
    currentPriority: () => current,
  };
}

export type ViewEvents = ReturnType<typeof createViewEvents>;

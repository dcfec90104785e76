/*
 * Plays the native side of animations by jumping to the final value once the time is over. Values
 * are kept by node tag and running animations by their own id, each with a timer in the shared
 * `tasks`. When a timer fires, the value is set, listeners of that node hear of it, and the
 * callback of the animation is told; `isRunning` lets others wait for that moment.
 */
import { silent } from './bridge';
import type { AnyFunction, Fields } from './realm';
import type { Tasks } from './tasks';

/** A frame of the screen. */
const FRAME = 16;
/**
 * In milliseconds, for an animation that comes without frames.
 */
const SPRING = 300;

interface AnimationConfig {
  toValue?: number;
  /** One value for each frame. */
  frames?: number[];
  /** -1 goes on for ever. */
  iterations?: number;
}

interface Settings {
  tasks: Tasks;
  emit: (event: string, payload: unknown) => void;
}

/** Animations of the native side: nothing is seen on their way, and they end when they should. */
export function createAnimations({ tasks, emit }: Settings) {
  const values = new Map<number, number>();
  // Tags of the nodes whose changes the app wants to hear; a change of another node is stored
  // without an event.
  const heard = new Set<number>();
  const running = new Map<number, { end: AnyFunction; timer: number }>();

  function setValue(tag: number, value: number): void {
    values.set(tag, value);
    if (heard.has(tag)) emit('onAnimatedValueUpdate', { tag, value, offset: 0 });
  }

  const module: Record<string, AnyFunction> = {
    ...silent(
      'startOperationBatch',
      'finishOperationBatch',
      'updateAnimatedNodeConfig',
      'connectAnimatedNodes',
      'disconnectAnimatedNodes',
      'connectAnimatedNodeToView',
      'disconnectAnimatedNodeFromView',
      'restoreDefaultValues',
      'addAnimatedEventToView',
      'removeAnimatedEventFromView',
      'setAnimatedNodeOffset',
      'flattenAnimatedNodeOffset',
      'extractAnimatedNodeOffset',
    ),
    // Nodes without a number of their own get no entry, and `getValue` answers 0 for them.
    createAnimatedNode(tag: number, { value }: Fields) {
      if (typeof value === 'number') values.set(tag, value);
    },
    dropAnimatedNode: (tag: number) => values.delete(tag),
    getValue: (tag: number, tell: AnyFunction) => tell(values.get(tag) ?? 0),
    setAnimatedNodeValue: setValue,
    startListeningToAnimatedNodeValue: (tag: number) => heard.add(tag),
    stopListeningToAnimatedNodeValue: (tag: number) => heard.delete(tag),
    startAnimatingNode(id: number, tag: number, config: AnimationConfig, end: AnyFunction) {
      // An endless animation is never entered as running, else `isRunning` would stay true until
      // somebody stopped it. Its callback isn't called.
      if (config.iterations === -1) return;
      const value = config.toValue ?? config.frames?.at(-1) ?? 0;
      // Ten frames take 160 ms.
      const timer = tasks.after(config.frames ? config.frames.length * FRAME : SPRING, () => {
        // Removed before the callback is told, so that a late stop finds nothing and the end is
        // told once.
        running.delete(id);
        setValue(tag, value);
        end({ finished: true, value, offset: 0 });
      });
      running.set(id, { end, timer });
    },
    // Leaves the value as it was before the animation. An id that is unknown or has ended is
    // passed over.
    stopAnimation(id: number) {
      const animation = running.get(id);
      if (!animation) return;
      running.delete(id);
      tasks.cancel(animation.timer);
      animation.end({ finished: false });
    },
  };
  return { module, isRunning: () => running.size > 0 };
}

import type { Keyboard } from './keyboard';
import { eachNode, isField, isWithin, type NativeView, type ShadowNode } from './nativeView';
import type { Fields } from './realm';
import type { Tasks } from './tasks';
import type { TextFields } from './textFields';
import type { ViewEvents } from './viewEvents';
import type { ViewTree } from './viewTree';

/** How long a finger stays. */
const TAP = 60;

interface Settings {
  tree: ViewTree;
  events: ViewEvents;
  tasks: Tasks;
  fields: TextFields;
  keyboard: Keyboard;
}

export function createTouches({ tree, events, tasks, fields, keyboard }: Settings) {
  function send(type: string, view: NativeView, x: number, y: number): void {
    const touch = {
      locationX: x - view.place.x,
      locationY: y - view.place.y,
      pageX: x,
      pageY: y,
      screenX: x,
      screenY: y,
      identifier: 0,
      target: view.tag,
      timestamp: tasks.now(),
      force: 1,
    };
    const touches = type === 'topTouchEnd' ? [] : [touch];
    events.send(view, type, { ...touch, changedTouches: [touch], touches, targetTouches: touches });
  }

  return {
    /** Whether a touch there is for this view, for what lies in it, or for what it is a part of. */
    isReached(rootTag: number, tag: number, x: number, y: number): boolean {
      const target = keyboard.covers(y) ? undefined : targetIn(inFront(tree.nodesOf(rootTag)), x, y);
      const view = tree.find(tag);
      return target !== undefined && view !== undefined && (isWithin(target, view) || isWithin(view, target));
    },
    /** Ends once the finger is gone. */
    tap(rootTag: number, x: number, y: number): Promise<void> {
      if (keyboard.covers(y)) throw new Error('The keyboard lies there');
      const view = targetIn(inFront(tree.nodesOf(rootTag)), x, y);
      if (!view) return Promise.resolve();
      send('topTouchStart', view, x, y);
      return new Promise(resolve => {
        tasks.after(TAP, () => {
          send('topTouchEnd', view, x, y);
          if (isField(view)) fields.touch(view);
          resolve();
        });
      });
    },
  };
}

/** A modal lies over all else, and takes all touches. */
function inFront(nodes: readonly ShadowNode[]): readonly ShadowNode[] {
  const modal = [...eachNode(nodes)].findLast(({ view }) => view.kind === 'RCTModalHostView');
  return modal?.children ?? nodes;
}

/** The view that Android gives a touch: the upper ones first, and within a view what it holds. */
function targetIn(nodes: readonly ShadowNode[], x: number, y: number): NativeView | undefined {
  const zIndex = ({ props }: ShadowNode) => Number(props.zIndex ?? 0);
  // Of equal ones the later lies above.
  for (const node of nodes.toSorted((one, other) => zIndex(one) - zIndex(other)).reverse()) {
    const found = targetAt(node, x, y);
    if (found) return found;
  }
  return undefined;
}

function targetAt({ view, props, children }: ShadowNode, x: number, y: number): NativeView | undefined {
  const { pointerEvents, overflow } = props;
  if (!view.frame || props.display === 'none' || pointerEvents === 'none') return undefined;
  const slop = (side: string) =>
    typeof props.hitSlop === 'number' ? props.hitSlop : Number((props.hitSlop as Fields)?.[side] ?? 0);
  const isInside =
    x >= view.place.x - slop('left') &&
    x < view.place.x + view.frame.width + slop('right') &&
    y >= view.place.y - slop('top') &&
    y < view.place.y + view.frame.height + slop('bottom');
  if (!isInside && (overflow === 'hidden' || overflow === 'scroll')) return undefined;
  const isLeaf = view.kind === 'RCTText' || isField(view);
  const inner = isLeaf || pointerEvents === 'box-only' ? undefined : targetIn(children, x, y);
  return inner ?? (isInside && pointerEvents !== 'box-none' ? view : undefined);
}

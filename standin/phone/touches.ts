import type { Keyboard } from './keyboard';
import { nativeTree } from './nativeTree';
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
      const nodes = inFront(tree.nodesOf(rootTag));
      const view = targetIn(nodes, x, y);
      const field = androidTargetIn(nodes, x, y);
      if (!view) return Promise.resolve();
      send('topTouchStart', view, x, y);
      return new Promise(resolve => {
        tasks.after(TAP, () => {
          send('topTouchEnd', view, x, y);
          if (field && isField(field)) fields.touch(field);
          resolve();
        });
      });
    },
  };
}

/** A modal lies over all else, and takes all touches. */
function inFront(nodes: readonly ShadowNode[]): readonly ShadowNode[] {
  const modal = [...eachNode(nodes)].findLast(({ view }) => view.kind === 'RCTModalHostView');
  return nativeTree(modal?.children ?? nodes);
}

/** The view that React Native gives a touch: what is drawn last, and within a view what it holds. */
function targetIn(nodes: readonly ShadowNode[], x: number, y: number): NativeView | undefined {
  for (const node of nodes.toReversed()) {
    const found = targetAt(node, x, y);
    if (found) return found;
  }
  return undefined;
}

function targetAt({ view, props, children }: ShadowNode, x: number, y: number): NativeView | undefined {
  const { overflow } = props;
  // A field that can't be edited leaves its touches to what it lies in.
  const pointerEvents = props.editable === false ? 'box-none' : props.pointerEvents;
  if (!view.frame || props.display === 'none' || pointerEvents === 'none') return undefined;
  const isInside = isAt(view, x, y, props.hitSlop);
  if (!isInside && (overflow === 'hidden' || overflow === 'scroll')) return undefined;
  const isLeaf = view.kind === 'RCTText' || isField(view);
  const inner = isLeaf || pointerEvents === 'box-only' ? undefined : targetIn(children, x, y);
  return inner ?? (isInside && pointerEvents !== 'box-none' ? view : undefined);
}

/**
 * The view that Android itself gives a touch, as a field needs it for its focus: what stands highest, whatever is drawn
 * last, and nothing that reaches beyond the view around it.
 */
function androidTargetIn(nodes: readonly ShadowNode[], x: number, y: number): NativeView | undefined {
  const elevation = ({ props }: ShadowNode) => Number(props.elevation ?? 0);
  for (const node of nodes.toSorted((one, other) => elevation(one) - elevation(other)).reverse()) {
    const found = androidTargetAt(node, x, y);
    if (found) return found;
  }
  return undefined;
}

function androidTargetAt(
  { view, props, children }: ShadowNode,
  x: number,
  y: number,
): NativeView | undefined {
  const { pointerEvents = 'auto' } = props;
  if (props.display === 'none' || pointerEvents === 'none' || !isAt(view, x, y)) return undefined;
  const inner = pointerEvents === 'box-only' ? undefined : androidTargetIn(children, x, y);
  // Texts and pictures leave it to what lies beneath.
  const takesTouches = pointerEvents !== 'box-none' && !/Text$|Image/.test(view.kind);
  return inner ?? (takesTouches ? view : undefined);
}

function isAt({ frame, place }: NativeView, x: number, y: number, hitSlop?: unknown): boolean {
  if (!frame) return false;
  const slop = (side: string) =>
    typeof hitSlop === 'number' ? hitSlop : Number((hitSlop as Fields | undefined)?.[side] ?? 0);
  return (
    x >= place.x - slop('left') &&
    x < place.x + frame.width + slop('right') &&
    y >= place.y - slop('top') &&
    y < place.y + frame.height + slop('bottom')
  );
}

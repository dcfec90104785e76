/*
 * Holds the current nodes of each root and turns them into frames and places on the screen. A
 * redraw stores the new nodes, lays them out, and then marks the views that dropped out as gone.
 * Layout writes its results onto the views, which outlive the nodes, and queues layout events for
 * those whose frame changed. Other parts listen for finished layouts and for views that are gone.
 */
import type { createLayout } from './layout';
import { eachNode, type Frame, type NativeView, type ShadowNode } from './nativeView';
import { screen } from './screen';
import { priority, type ViewEvents } from './viewEvents';

interface Settings {
  layOut: Awaited<ReturnType<typeof createLayout>>;
  events: ViewEvents;
}

/** What each of the app's roots shows, and where. */
export function createViewTree({ layOut, events }: Settings) {
  const roots = new Map<number, readonly ShadowNode[]>();
  const layoutListeners: ((nodes: readonly ShadowNode[]) => void)[] = [];
  const goneListeners: ((view: NativeView) => void)[] = [];

  function layOutRoot(rootTag: number): void {
    const nodes = roots.get(rootTag) ?? [];
    const frames = layOut(nodes);
    const moved: NativeView[] = [];
    for (const node of eachNode(nodes)) {
      // A parent must come before its children in this walk: placeOf adds to the parent's place,
      // which has to be the new one by then.
      const { view } = node;
      view.node = node;
      for (const child of node.children) child.view.parent = view;
      const frame = frames.get(view);
      if (!frame) continue;
      // Compared before the frame is overwritten. Only the frame counts, so scrolling or a
      // transform alone sends no layout event.
      if (!isSame(view.frame, frame)) moved.push(view);
      view.frame = frame;
      view.place = placeOf(view, frame);
    }
    // What lies within a view learns of its place before that view does.
    for (const view of moved.reverse()) {
      if (view.node.props.onLayout) events.send(view, 'topLayout', { layout: view.frame }, priority.default);
    }
    for (const listener of layoutListeners) listener(nodes);
  }

  return {
    layOutRoot,
    nodesOf: (rootTag: number) => roots.get(rootTag) ?? [],
    find(tag: number): NativeView | undefined {
      const nodes = [...roots.values()].flatMap(root => [...eachNode(root)]);
      return nodes.find(({ view }) => view.tag === tag)?.view;
    },
    /** React has drawn the root anew. */
    show(rootTag: number, nodes: readonly ShadowNode[]): void {
      const before = roots.get(rootTag) ?? [];
      // Stored first, because layOutRoot reads the nodes from this map.
      roots.set(rootTag, nodes);
      layOutRoot(rootTag);
      // An emptied root is dropped only after its layout, so the layout listeners still hear of
      // the empty list.
      if (nodes.length === 0) roots.delete(rootTag);
      // Compares views rather than nodes, as a clone is a new node with the same view.
      const views = new Set(Array.from(eachNode(nodes), node => node.view));
      for (const { view } of eachNode(before)) {
        if (views.has(view)) continue;
        // Set before the listeners run; events still waiting for this view are then skipped on
        // delivery.
        view.isGone = true;
        for (const listener of goneListeners) listener(view);
      }
    },
    onLayout: (listener: (nodes: readonly ShadowNode[]) => void) => layoutListeners.push(listener),
    onGone: (listener: (view: NativeView) => void) => goneListeners.push(listener),
  };
}

export type ViewTree = ReturnType<typeof createViewTree>;

interface Transform {
  translateX?: number | string;
  translateY?: number | string;
}

/**
 * A frame at y 50, in a parent placed at 200 and scrolled by 30, lies at 220. A modal starts again
 * at the top left, whatever its parent.
 */
function placeOf({ kind, parent, node, animated }: NativeView, frame: Frame): { x: number; y: number } {
  if (kind === 'RCTModalHostView') return { x: 0, y: 0 };
  let { x, y } = frame;
  if (parent) {
    x += parent.place.x - parent.scroll.x;
    y += parent.place.y - parent.scroll.y;
  }
  // Of the app's own animations only small views take their place at once: pages on their way count as arrived.
  const isSmall = frame.width < screen.width / 2;
  // A transform from an animation replaces the one in the props, and counts for views of any
  // width.
  const moves = animated.transform ?? (isSmall ? node.props.transform : undefined);
  for (const { translateX, translateY } of Array.isArray(moves) ? (moves as Transform[]) : []) {
    x += inPoints(translateX, frame.width);
    y += inPoints(translateY, frame.height);
  }
  return { x, y };
}

/**
 * A text is a percentage of the view's own side: "50%" of 80 is 40. A missing length moves
 * nothing.
 */
function inPoints(length: number | string | undefined, whole: number): number {
  return typeof length === 'string' ? (Number.parseFloat(length) * whole) / 100 : (length ?? 0);
}

/**
 * Without an earlier frame this is false, so a view's first layout counts as a change.
 */
function isSame(one: Frame | undefined, other: Frame): boolean {
  return one?.x === other.x && one.y === other.y && one.width === other.width && one.height === other.height;
}

/*
 * Keeps the shadow nodes React draws with and answers questions about where their views lie. React
 * holds wrappers only, which are turned back into nodes on each call; a clone is a new node around
 * the same view, so what the view knows outlives a redraw. Nodes gather in a child set until
 * completeRoot hands them to the view tree, which lays them out and fills in frame, place and
 * parent. The DOM module reads those fields, so its answers hold only after a layout.
 */
import { isWithin, type NativeView, nodeOf, type ShadowNode, wrapNode } from './nativeView';
import type { AnyFunction, Fields, Realm } from './realm';
import { screen } from './screen';
import { type Dispatch, priority, type ViewEvents } from './viewEvents';
import type { ViewTree } from './viewTree';

const CONTAINS = 8;
const CONTAINED_BY = 16;

type Command = (view: NativeView, name: string, args: readonly unknown[]) => void;

interface Settings {
  realm: Realm;
  tree: ViewTree;
  events: ViewEvents;
  command: Command;
}

/** What React draws with: it makes nodes, hands over a root's whole tree, and asks for places. */
export function createUiManager({ realm, tree, events, command }: Settings) {
  // Each call makes a new wrapper, so two wrappers may stand for one node; compare views, not
  // wrappers.
  const wrap = (node: ShadowNode) => wrapNode(realm.object(), node);
  // New props go over the old ones, so a prop that isn't named keeps its value. Without new
  // children the old list is copied, since appendChild changes a list in place and would otherwise
  // alter the node that was cloned.
  const changed = (wrapper: object, props: Fields, children?: object[]) => {
    const node = known(wrapper);
    return wrap({
      view: node.view,
      props: { ...node.props, ...props },
      children: children?.map(child => known(child)) ?? [...node.children],
    });
  };

  return realm.guard({
    createNode(tag: number, kind: string, rootTag: number, props: Fields | null, instance: unknown): object {
      // Node and view point at each other, so the node starts without its view and gets it below;
      // the cast covers that gap.
      const node = { props: { ...props }, children: [] } as unknown as ShadowNode;
      // A contentOffset of { y: 40 } gives { x: 0, y: 40 }; without one, scrolling starts at zero.
      const scroll = { x: 0, y: 0, ...(props?.contentOffset as object) };
      const place = { x: 0, y: 0 };
      node.view = { tag, kind, rootTag, instance, node, place, scroll, animated: {}, isGone: false };
      return wrap(node);
    },
    cloneNode: (node: object) => changed(node, {}),
    cloneNodeWithNewChildren: (node: object, children: object[] = []) => changed(node, {}, children),
    cloneNodeWithNewProps: (node: object, props: Fields) => changed(node, props),
    /** The children stand between the two others, or are absent. */
    cloneNodeWithNewChildrenAndProps: (node: object, ...rest: [Fields] | [object[], Fields]) =>
      rest.length === 2 ? changed(node, rest[1], rest[0]) : changed(node, rest[0], []),
    appendChild(parent: object, child: object): object {
      known(parent).children.push(known(child));
      return child;
    },
    createChildSet: () => realm.array(),
    appendChildToSet: (set: object[], child: object) => set.push(child),
    completeRoot: (rootTag: number, set: object[]) => tree.show(rootTag, set.map(known)),
    registerEventHandler: (handler: Dispatch) => events.handleWith(handler),
    dispatchCommand: (node: object, name: string, args: unknown[]) => command(known(node).view, name, args),
    findShadowNodeByTag_DEPRECATED(tag: number): object | null {
      // The tree finds the view, and its node is the one from the latest layout, which may be
      // newer than a wrapper React still holds.
      const view = tree.find(tag);
      return view ? wrap(view.node) : null;
    },
    setIsJSResponder() {},
    sendAccessibilityEvent() {},
    configureNextLayoutAnimation() {},
    unstable_DefaultEventPriority: priority.default,
    unstable_DiscreteEventPriority: priority.discrete,
    unstable_ContinuousEventPriority: priority.continuous,
    unstable_IdleEventPriority: priority.idle,
    unstable_getCurrentEventPriority: events.currentPriority,
  });
}

/**
 * Drawing with a foreign object throws here, whereas the questions of the DOM module use a lookup
 * that yields undefined and then answer with zeros, nothing or fail.
 */
function known(wrapper: object): ShadowNode {
  const node = nodeOf(wrapper);
  if (!node) throw new Error('This is no view of the UI manager');
  return node;
}

/** The native module that answers a view's own questions, such as `measure`. */
export function domModule(): Record<string, AnyFunction> {
  const viewOf = (wrapper: object) => nodeOf(wrapper)?.view;
  return {
    /** The last two count from the app's top, as touches and the keyboard do. */
    measure(node: object, tell: AnyFunction) {
      const view = viewOf(node);
      // Before its first layout a view has no frame, and the callback still gets its answer, all
      // zeros.
      if (!view?.frame) return tell(0, 0, 0, 0, 0, 0);
      const { x, y, width, height } = view.frame;
      tell(x, y, width, height, view.place.x, view.place.y);
    },
    /** A window begins below the status bar, although the app also draws beneath it; a modal has a window of its own. */
    measureInWindow(node: object, tell: AnyFunction) {
      const view = viewOf(node);
      if (!view?.frame) return tell(0, 0, 0, 0);
      // With a status bar 24 high, a view placed at y 100 is told as 76, but as 100 within a
      // modal.
      const top = isInModal(view) ? 0 : screen.statusBar;
      tell(view.place.x, view.place.y - top, view.frame.width, view.frame.height);
    },
    /** Neither scrolling nor movements count here. */
    measureLayout(node: object, relativeTo: object, fail: AnyFunction, tell: AnyFunction) {
      const view = viewOf(node);
      const other = viewOf(relativeTo);
      if (!view?.frame || !other?.frame) return fail();
      // Both are summed up to the root, so shared ancestors cancel out: 130 for the view and 100
      // for the other gives 30.
      const [from, to] = [laidOutAt(other), laidOutAt(view)];
      tell(to.x - from.x, to.y - from.y, view.frame.width, view.frame.height);
    },
    /** As the web has it, but tells only which of the two lies in the other. */
    compareDocumentPosition(node: object, other: object): number {
      const [view, compared] = [viewOf(node), viewOf(other)];
      if (!view || !compared || view === compared) return 0;
      if (isWithin(compared, view)) return CONTAINED_BY;
      return isWithin(view, compared) ? CONTAINS : 0;
    },
    setNativeProps(node: object, props: Fields) {
      // Writes into the node in place, without a new layout; clones made from that node carry the
      // change on. For an unknown wrapper the props land in an object nobody keeps.
      Object.assign(viewOf(node)?.node.props ?? {}, props);
    },
    linkRootNode: () => null,
  };
}

/**
 * Climbs from the view itself to the root, by the parents that the layout has set.
 */
function isInModal(view: NativeView | undefined): boolean {
  return view !== undefined && (view.kind === 'RCTModalHostView' || isInModal(view.parent));
}

/**
 * Adds up frames alone; an ancestor without a frame counts as zero.
 */
function laidOutAt({ frame, parent }: NativeView): { x: number; y: number } {
  const from = parent ? laidOutAt(parent) : { x: 0, y: 0 };
  return { x: from.x + (frame?.x ?? 0), y: from.y + (frame?.y ?? 0) };
}

/*
 * Moves the content of scroll views and tells of it. A command sets a clamped offset, lays out the
 * root anew, and sends the event first to worklets and then to React. After each layout
 * `keepWithin` looks for views whose content has shrunk and pulls them back the same way.
 */
import { eachNode, isScrollView, type NativeView, type ShadowNode } from './nativeView';
import type { WorkletEvents } from './reanimated';
import type { Tasks } from './tasks';
import { priority, type ViewEvents } from './viewEvents';
import type { ViewTree } from './viewTree';

interface Settings {
  tree: ViewTree;
  events: ViewEvents;
  workletEvents: WorkletEvents;
  tasks: Tasks;
}

export function createScrolling({ tree, events, workletEvents, tasks }: Settings) {
  /** How far the content reaches beyond the view. */
  function room({ frame, node }: NativeView): { x: number; y: number } {
    // The first child counts as the whole content. Content 1000 high in a view of 600 leaves 400
    // to scroll; without a frame on either side there is no room.
    const content = node.children[0]?.view.frame;
    if (!frame || !content) return { x: 0, y: 0 };
    return { x: Math.max(0, content.width - frame.width), y: Math.max(0, content.height - frame.height) };
  }

  function scrollTo(view: NativeView, x: number, y: number): void {
    const most = room(view);
    // With room for 400, a `y` of 900 becomes 400 and -20 becomes 0. This is also how
    // `scrollToEnd` can ask for the largest number there is.
    view.scroll = { x: Math.max(0, Math.min(x, most.x)), y: Math.max(0, Math.min(y, most.y)) };
    tree.layOutRoot(view.rootTag);
    const size = { width: view.frame?.width ?? 0, height: view.frame?.height ?? 0 };
    const event = {
      contentOffset: view.scroll,
      contentInset: { top: 0, left: 0, bottom: 0, right: 0 },
      contentSize: { width: size.width + most.x, height: size.height + most.y },
      layoutMeasurement: size,
      zoomScale: 1,
      velocity: { x: 0, y: 0 },
      responderIgnoreScroll: true,
    };
    workletEvents.tell(view, 'onScroll', event);
    events.send(view, 'topScroll', event, priority.continuous);
    events.send(view, 'topMomentumScrollEnd', event, priority.continuous);
  }

  /** A list that has become shorter goes back to its end. */
  function keepWithin(nodes: readonly ShadowNode[]): void {
    for (const { view } of eachNode(nodes)) {
      // Half a point of excess is let through, so rounding in the layout doesn't set off a scroll.
      if (!isScrollView(view) || view.scroll.y <= room(view).y + 0.5) continue;
      view.scroll = { ...view.scroll, y: room(view).y };
      // The offset is right at once, but layout and events wait for a task, by which time the view
      // may be gone.
      tasks.add(() => {
        if (!view.isGone) scrollTo(view, view.scroll.x, view.scroll.y);
      });
    }
  }
  tree.onLayout(keepWithin);

  return {
    command(view: NativeView, name: string, args: readonly unknown[]): void {
      // Arguments after the first two are ignored, so a scroll arrives in one step.
      const [x, y] = args.map(Number);
      if (name === 'scrollTo') scrollTo(view, x ?? 0, y ?? 0);
      else if (name === 'scrollToEnd') scrollTo(view, Number.MAX_VALUE, Number.MAX_VALUE);
    },
  };
}

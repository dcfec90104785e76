/*
 * Turns the tree of shadow nodes into plain data in two ways. `seenViews` gives a flat list, in
 * the order of the tree, for finding and touching things; `drawingOf` keeps the nesting and all
 * properties, for drawing. Both ask `textInField` for the text of a field, because what the user
 * typed is held there and not in React's properties.
 */
import { eachNode, isField, type NativeView, type ShadowNode, textOf } from './nativeView';
import type { DrawnView, SeenView } from './Phone';
import type { Fields } from './realm';

/**
 * An empty string counts as absent, just as `null` does.
 */
const optional = (value: unknown) => (value ? String(value) : undefined);

/** What a user could see or touch, and what a test may look for. */
export function seenViews(
  nodes: readonly ShadowNode[],
  textInField: (view: NativeView) => string,
): SeenView[] {
  const seen: SeenView[] = [];
  for (const node of eachNode(nodes)) {
    const { view, props } = node;
    // A view that hasn't been laid out is left out here, whereas `drawingOf` gives it an empty
    // box.
    if (!view.frame) continue;
    seen.push({
      tag: view.tag,
      text: isField(view) ? textInField(view) : view.kind === 'RCTText' ? textOf(node) : '',
      placeholder: optional(props.placeholder),
      label: optional(props.accessibilityLabel),
      testID: optional(props.testID),
      x: view.place.x,
      y: view.place.y,
      width: view.frame.width,
      height: view.frame.height,
    });
  }
  return seen;
}

export function drawingOf(
  nodes: readonly ShadowNode[],
  textInField: (view: NativeView) => string,
): DrawnView[] {
  return nodes.map(({ view, props, children }) => {
    // What worklets have set wins over what React has drawn.
    const drawn: Fields = { ...props, ...view.animated };
    if (isField(view)) drawn.text = textInField(view);
    return {
      kind: view.kind,
      ...(view.frame ?? { x: 0, y: 0, width: 0, height: 0 }),
      scroll: view.scroll,
      props: drawn,
      children: drawingOf(children, textInField),
    };
  });
}

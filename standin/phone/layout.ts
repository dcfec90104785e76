/*
 * Turns a tree of shadow nodes into a frame for each view that Yoga places. `build` mirrors the
 * tree in Yoga nodes, handing each style property to its setter from `stylesOf` and giving texts
 * and fields a function that measures them. `layOut` then calculates from the screen's size, reads
 * the results and frees the Yoga nodes, so nothing but the configuration and the setters outlives
 * a call. Last, views with `display: 'contents'` get a frame drawn around their children, whose
 * own frames are shifted to match.
 */
import { loadYoga, type Node as YogaNode } from 'yoga-layout/load';
import { eachNode, type Frame, isField, type NativeView, type ShadowNode, textOf } from './nativeView';
import type { Fields } from './realm';
import { screen } from './screen';
import { type TextStyle, textSize } from './textSize';

/**
 * The `never` lets setters with different value types share one record; the caller has to cast,
 * and nothing checks the value.
 */
type Apply = (node: YogaNode, value: never) => void;

/** The padding that Android's theme gives a field wherever the app's style is silent. */
const fieldPadding = { Left: 4, Right: 4, Top: 10, Bottom: 11 };

/** Places views as React Native does it, by Yoga. */
export async function createLayout() {
  const yoga = await loadYoga();
  const config = yoga.Config.create();
  // Without web defaults a container is a column and its children don't shrink, as React Native
  // styles expect.
  config.setUseWebDefaults(false);
  config.setErrata(yoga.ERRATA_ALL);
  // Yoga rounds places and sizes to whole physical pixels: at a scale of 2, to halves of a unit.
  config.setPointScaleFactor(screen.scale);
  const apply = stylesOf(yoga);

  function build(node: ShadowNode, built: Map<ShadowNode, YogaNode>): YogaNode {
    const one = yoga.Node.createWithConfig(config);
    // Registered before its children, though the order doesn't matter to the frames; the nodes
    // inside a text never get here and so have no frame.
    built.set(node, one);
    const { view, props, children } = node;
    // Later spreads win: a worklet's value beats the native side's, which beats the app's style. A
    // null from a worklet hides the app's value and is then skipped, which leaves Yoga's default.
    for (const [name, value] of Object.entries({ ...props, ...nativeStyle(node), ...view.animated })) {
      if (value !== null && value !== undefined) apply[name]?.(one, value as never);
    }
    const text = measuredText(node);
    if (text) {
      // Yoga allows a measure function only on a node without children, so a text is a leaf and
      // its nested texts are measured as part of it.
      one.setMeasureFunc((width, mode) => {
        // Without a limit Yoga passes no usable width, so the text may run on endlessly. With an
        // exact width that width is the answer, however short the text: 80 wide in a box of
        // exactly 200 gives 200. Otherwise the text's own size counts.
        const limit = mode === yoga.MEASURE_MODE_UNDEFINED ? Number.POSITIVE_INFINITY : width;
        const size = textSize(text.text, limit, text);
        return mode === yoga.MEASURE_MODE_EXACTLY ? { ...size, width } : size;
      });
    } else {
      for (const [at, child] of children.entries()) one.insertChild(build(child, built), at);
    }
    return one;
  }

  /** Each view's place within its parent. */
  return function layOut(children: readonly ShadowNode[]): Map<NativeView, Frame> {
    // Stands for the screen and isn't in `built`, so it gets no frame; the outermost views are
    // placed relative to it.
    const root = yoga.Node.createWithConfig(config);
    root.setWidth(screen.width);
    root.setHeight(screen.height);
    const built = new Map<ShadowNode, YogaNode>();
    for (const [at, child] of children.entries()) root.insertChild(build(child, built), at);
    root.calculateLayout(screen.width, screen.height, yoga.DIRECTION_LTR);
    const frames = new Map<NativeView, Frame>();
    for (const [{ view }, one] of built) {
      const { left, top, width, height } = one.getComputedLayout();
      frames.set(view, { x: left, y: top, width, height });
    }
    // Yoga's nodes lie in WebAssembly memory, which the garbage collector doesn't clear. They may
    // go only now that each layout has been copied into a frame.
    root.freeRecursive();
    // `eachNode` gives parents first, so the reverse order comes to inner views first. Where one
    // such view lies in another, the inner frame has to be ready before the outer one is measured
    // from it.
    for (const node of [...eachNode(children)].reverse()) {
      if (node.props.display === 'contents') encloseChildren(node, frames);
    }
    return frames;
  };
}

/** A gesture detector, which has no place of its own, takes that of its children. */
function encloseChildren({ view, children }: ShadowNode, frames: Map<NativeView, Frame>): void {
  // Children without a frame are dropped here, such as those inside a text.
  const inner = children.flatMap(child => frames.get(child.view) ?? []);
  // With nothing to enclose the view keeps the frame that Yoga gave it; the minimum of an empty
  // list would be Infinity.
  if (inner.length === 0) return;
  const x = Math.min(...inner.map(frame => frame.x));
  const y = Math.min(...inner.map(frame => frame.y));
  const right = Math.max(...inner.map(frame => frame.x + frame.width));
  const bottom = Math.max(...inner.map(frame => frame.y + frame.height));
  // Children at x 10 (20 wide) and x 40 (10 wide) give the view x 10 and width 40.
  frames.set(view, { x, y, width: right - x, height: bottom - y });
  for (const frame of inner) {
    // Yoga placed the children as if this view weren't there. Now that it has a place, theirs must
    // count from it, or the offset would be added twice: 10 and 40 become 0 and 30. The frames are
    // changed in place, in the map.
    frame.x -= x;
    frame.y -= y;
  }
}

/** What the native side adds to a view's own style. */
function nativeStyle({ view, props }: ShadowNode): Fields {
  if (view.kind === 'RCTModalHostView') {
    // A modal covers the screen whatever its style says, and being absolute it takes no room from
    // its siblings.
    return { position: 'absolute', left: 0, top: 0, width: screen.width, height: screen.height };
  }
  if (view.kind === 'RNCSafeAreaView') {
    // An edge that isn't named counts as off and leaves the app's padding as it is.
    const { top = 'off', bottom = 'off' } = (props.edges ?? {}) as { top?: string; bottom?: string };
    return {
      ...(top !== 'off' && { paddingTop: paddingFor(top, screen.statusBar, props.paddingTop) }),
      ...(bottom !== 'off' && {
        paddingBottom: paddingFor(bottom, screen.navigationBar, props.paddingBottom),
      }),
    };
  }
  if (!isField(view)) return {};
  // Sides may be set by several names, and a padding of 0 counts as set.
  const isSet = (...sides: string[]) => sides.some(side => props[`padding${side}`] != null);
  const style: Fields = {};
  for (const [side, padding] of Object.entries(fieldPadding)) {
    const isAcross = side === 'Left' || side === 'Right';
    const others = isAcross ? ['Horizontal', side === 'Left' ? 'Start' : 'End'] : ['Vertical'];
    // Yoga prefers a single side to `paddingHorizontal` or `padding`, so a default added beside
    // those would override the app. With `paddingHorizontal: 8` only Top 10 and Bottom 11 are
    // added. Start stands for Left because the layout runs left to right.
    if (!isSet('', side, ...others)) style[`padding${side}`] = padding;
  }
  return style;
}

function paddingFor(edge: string, bar: number, padding: unknown): number {
  const own = Number(padding ?? 0);
  // With a bar of 24 and a padding of 10, `maximum` gives 24 and other modes 34.
  return edge === 'maximum' ? Math.max(bar, own) : bar + own;
}

/**
 * Undefined means that the node is no text, and `build` then goes on to its children.
 */
function measuredText(node: ShadowNode): (TextStyle & { text: string }) | undefined {
  const { view, props } = node;
  const lineHeight = props.lineHeight as number | undefined;
  if (view.kind === 'RCTText') {
    const lines = props.numberOfLines as number | undefined;
    return { text: textOf(node), size: sizeOf(node), weight: weightOf(node), lineHeight, lines };
  }
  if (!isField(view)) return undefined;
  // An empty field is measured by its placeholder, and without one by a space, so there is always
  // something to measure.
  const text = String(props.text || props.placeholder || ' ');
  return { text, size: sizeOf(node), weight: 400, lineHeight, lines: props.multiline ? undefined : 1 };
}

/** A text that has no size of its own is as large as the first one in it. */
function sizeOf({ props, children: [first] }: ShadowNode): number {
  // Follows first children only, down to the first size found; 14 if there is none. A size of 0
  // counts as none.
  return Number(props.fontSize) || (first ? sizeOf(first) : 14);
}

function weightOf({ props, children: [first] }: ShadowNode): number {
  // `Number('bold')` would be NaN, so the word needs its own case; '600' converts by itself.
  if (props.fontWeight === 'bold') return 700;
  return Number(props.fontWeight) || (first ? weightOf(first) : 400);
}

type Yoga = Awaited<ReturnType<typeof loadYoga>>;

/** How each property of a style is told to Yoga; what isn't here has nothing to do with places. */
function stylesOf(yoga: Yoga): Record<string, Apply> {
  const named =
    <Value>(values: Record<string, Value>, set: (node: YogaNode, value: Value) => void): Apply =>
    (node, name) => {
      const value = values[name];
      // A name that isn't listed, such as `relative`, leaves Yoga's default, which holds because
      // each layout starts with new nodes.
      if (value !== undefined) set(node, value);
    };
  const align = {
    auto: yoga.ALIGN_AUTO,
    'flex-start': yoga.ALIGN_FLEX_START,
    center: yoga.ALIGN_CENTER,
    'flex-end': yoga.ALIGN_FLEX_END,
    stretch: yoga.ALIGN_STRETCH,
    // Yoga can't ask a text here where its first line stands.
    baseline: yoga.ALIGN_FLEX_START,
    'space-between': yoga.ALIGN_SPACE_BETWEEN,
    'space-around': yoga.ALIGN_SPACE_AROUND,
    'space-evenly': yoga.ALIGN_SPACE_EVENLY,
  };
  // Lengths pass through as they come, so numbers and percentages such as '50%' both reach Yoga.
  const apply: Record<string, Apply> = {
    flex: (node, value) => node.setFlex(value),
    flexGrow: (node, value) => node.setFlexGrow(value),
    flexShrink: (node, value) => node.setFlexShrink(value),
    flexBasis: (node, value) => node.setFlexBasis(value),
    width: (node, value) => node.setWidth(value),
    height: (node, value) => node.setHeight(value),
    minWidth: (node, value) => node.setMinWidth(value),
    minHeight: (node, value) => node.setMinHeight(value),
    maxWidth: (node, value) => node.setMaxWidth(value),
    maxHeight: (node, value) => node.setMaxHeight(value),
    aspectRatio: (node, value) => node.setAspectRatio(Number(value)),
    gap: (node, value) => node.setGap(yoga.GUTTER_ALL, value),
    rowGap: (node, value) => node.setGap(yoga.GUTTER_ROW, value),
    columnGap: (node, value) => node.setGap(yoga.GUTTER_COLUMN, value),
    flexDirection: named(
      {
        row: yoga.FLEX_DIRECTION_ROW,
        column: yoga.FLEX_DIRECTION_COLUMN,
        'row-reverse': yoga.FLEX_DIRECTION_ROW_REVERSE,
        'column-reverse': yoga.FLEX_DIRECTION_COLUMN_REVERSE,
      },
      (node, value) => node.setFlexDirection(value),
    ),
    flexWrap: named(
      { nowrap: yoga.WRAP_NO_WRAP, wrap: yoga.WRAP_WRAP, 'wrap-reverse': yoga.WRAP_WRAP_REVERSE },
      (node, value) => node.setFlexWrap(value),
    ),
    justifyContent: named(
      {
        'flex-start': yoga.JUSTIFY_FLEX_START,
        center: yoga.JUSTIFY_CENTER,
        'flex-end': yoga.JUSTIFY_FLEX_END,
        'space-between': yoga.JUSTIFY_SPACE_BETWEEN,
        'space-around': yoga.JUSTIFY_SPACE_AROUND,
        'space-evenly': yoga.JUSTIFY_SPACE_EVENLY,
      },
      (node, value) => node.setJustifyContent(value),
    ),
    alignItems: named(align, (node, value) => node.setAlignItems(value)),
    alignSelf: named(align, (node, value) => node.setAlignSelf(value)),
    alignContent: named(align, (node, value) => node.setAlignContent(value)),
    position: named(
      { absolute: yoga.POSITION_TYPE_ABSOLUTE, static: yoga.POSITION_TYPE_STATIC },
      (node, value) => node.setPositionType(value),
    ),
    display: named({ none: yoga.DISPLAY_NONE, contents: yoga.DISPLAY_CONTENTS }, (node, value) =>
      node.setDisplay(value),
    ),
    overflow: named({ hidden: yoga.OVERFLOW_HIDDEN, scroll: yoga.OVERFLOW_SCROLL }, (node, value) =>
      node.setOverflow(value),
    ),
  };
  const edges = {
    '': yoga.EDGE_ALL,
    Top: yoga.EDGE_TOP,
    Left: yoga.EDGE_LEFT,
    Right: yoga.EDGE_RIGHT,
    Bottom: yoga.EDGE_BOTTOM,
    Horizontal: yoga.EDGE_HORIZONTAL,
    Vertical: yoga.EDGE_VERTICAL,
    Start: yoga.EDGE_START,
    End: yoga.EDGE_END,
  };
  for (const [side, edge] of Object.entries(edges)) {
    // Top, for instance, yields `marginTop`, `paddingTop` and `borderTopWidth`; the empty side
    // yields `margin`, `padding` and `borderWidth`.
    apply[`margin${side}`] = (node, value) => node.setMargin(edge, value);
    apply[`padding${side}`] = (node, value) => node.setPadding(edge, value);
    apply[`border${side}Width`] = (node, value) => node.setBorder(edge, value);
  }
  for (const side of ['Top', 'Left', 'Right', 'Bottom', 'Start', 'End'] as const) {
    apply[side.toLowerCase()] = (node, value) => {
      // An edge that was never set is already automatic, so 'auto' needs no call.
      if (value !== 'auto') node.setPosition(edges[side], value);
    };
  }
  return apply;
}

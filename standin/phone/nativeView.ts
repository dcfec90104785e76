import type { Fields } from './realm';

export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A view through all its drawings. */
export interface NativeView {
  tag: number;
  kind: string;
  rootTag: number;
  /** React's end of it, to which its events go. */
  instance: unknown;
  /** As it was drawn last. */
  node: ShadowNode;
  parent?: NativeView;
  /** Within its parent; not before it was laid out. */
  frame?: Frame;
  /** Where it is on the screen. */
  place: { x: number; y: number };
  scroll: { x: number; y: number };
  /** What worklets have set upon its properties. */
  animated: Fields;
  isGone: boolean;
}

/** A view in one drawing; React makes a new one for each change. */
export interface ShadowNode {
  view: NativeView;
  props: Fields;
  children: ShadowNode[];
}

/** React holds empty objects: what they stand for is native. */
const nodes = new WeakMap<object, ShadowNode>();

export function wrapNode(wrapper: object, node: ShadowNode): object {
  nodes.set(wrapper, node);
  return wrapper;
}

export function nodeOf(wrapper: unknown): ShadowNode | undefined {
  return nodes.get(wrapper as object);
}

export function textOf({ view, props, children }: ShadowNode): string {
  return view.kind === 'RCTRawText' ? String(props.text ?? '') : children.map(textOf).join('');
}

type OfKind = Pick<NativeView, 'kind'>;
export const isField = ({ kind }: OfKind) => kind === 'AndroidTextInput';
export const isScrollView = ({ kind }: OfKind) => kind.endsWith('ScrollView');

/** Also true of the view itself. */
export function isWithin(view: NativeView | undefined, outer: NativeView): boolean {
  return view !== undefined && (view === outer || isWithin(view.parent, outer));
}

/** All of them, each before what lies in it. */
export function* eachNode(from: readonly ShadowNode[]): Generator<ShadowNode> {
  for (const node of from) {
    yield node;
    yield* eachNode(node.children);
  }
}

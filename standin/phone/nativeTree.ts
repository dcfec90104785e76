import type { ShadowNode } from './nativeView';
import type { Fields } from './realm';

/** A view that sets one of them is Android's parent of what lies in it, or is drawn at least. */
const holding = [
  'accessibilityElementsHidden',
  'accessibilityViewIsModal',
  'accessible',
  'elevation',
  'filter',
  'nativeID',
  'removeClippedSubviews',
  'shadowColor',
  'transform',
];
const drawing = ['boxShadow', 'focusable', 'outlineWidth', 'testID'];

/**
 * What Android gets of the views that React draws, the lowest first. React Native leaves out those that draw nothing;
 * what lies in a view that needn't hold it stands beside it.
 */
export function nativeTree(nodes: readonly ShadowNode[], keepsAll = false): ShadowNode[] {
  const zIndex = ({ props }: ShadowNode) => Number(props.zIndex ?? 0);
  return nodes
    .flatMap(node => {
      const children = nativeTree(node.children, node.props.collapsableChildren === false);
      if (keepsAll || holdsChildren(node)) return [{ ...node, children }];
      return isDrawn(node.props) ? [{ ...node, children: [] }, ...children] : children;
    })
    .sort((one, other) => zIndex(one) - zIndex(other));
}

function holdsChildren({ view, props }: ShadowNode): boolean {
  return (
    view.kind !== 'RCTView' ||
    holding.some(name => props[name]) ||
    props.collapsable === false ||
    props.zIndex != null ||
    Number(props.opacity ?? 1) !== 1 ||
    /^(none|box-only)$/.test(String(props.pointerEvents)) ||
    /^(hidden|scroll)$/.test(String(props.overflow)) ||
    (props.importantForAccessibility ?? 'auto') !== 'auto' ||
    props.display === 'none' ||
    Object.keys(props).some(name => props[name] && /^on.*(Touch|Responder|Pointer|Click)/.test(name))
  );
}

function isDrawn(props: Fields): boolean {
  const hasColor = Number(props.backgroundColor ?? 0) >>> 24 > 0;
  return (
    hasColor ||
    drawing.some(name => props[name]) ||
    Object.keys(props).some(name => /^border\w*Width$/.test(name) && props[name] != null)
  );
}

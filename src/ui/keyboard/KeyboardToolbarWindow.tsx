import {
  createContext,
  Fragment,
  type ReactNode,
  useContext,
  useId,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { createToolbarLayer, type KeyboardToolbarBounds, type ToolbarLayerStore } from './toolbarLayer';

const ToolbarLayerContext = createContext<ToolbarLayerStore | null>(null);

/** Holds the layer over the whole app in which the toolbar of the focused input is drawn. */
export function KeyboardToolbarWindow({ children }: { children: ReactNode }) {
  const [layer] = useState(createToolbarLayer);
  return (
    <ToolbarLayerContext value={layer}>
      <View style={styles.window} collapsable={false}>
        {children}
        <ToolbarOverlay layer={layer} />
      </View>
    </ToolbarLayerContext>
  );
}

interface PortalProps {
  focused: boolean;
  height: number;
  top: number | null | undefined;
  keyboardHeight: number | null | undefined;
  children: ReactNode;
}

/** Hands a toolbar to the window's layer; without a window it is drawn in place. */
export function KeyboardToolbarPortal({ focused, height, top, keyboardHeight, children }: PortalProps) {
  const layer = useContext(ToolbarLayerContext);
  const owner = useId();

  // Before the frame is drawn, so that toolbar and keyboard move together.
  useLayoutEffect(() => {
    const isComplete = focused && height > 0 && top != null && keyboardHeight != null && keyboardHeight > 0;
    layer?.fill(
      { owner, content: children, bounds: isComplete ? { height, top, keyboardHeight } : undefined },
      focused,
    );
  }, [layer, owner, focused, height, top, keyboardHeight, children]);
  useLayoutEffect(() => () => layer?.leave(owner), [layer, owner]);

  return layer ? null : children;
}

/** The bounds of the toolbar that is showing, if one is. */
export function useKeyboardToolbarBounds(): KeyboardToolbarBounds | undefined {
  const layer = useContext(ToolbarLayerContext) ?? noLayer;
  return useSyncExternalStore(layer.subscribe, layer.bounds);
}

const noLayer = createToolbarLayer();

/** Alone in following the layer's content, so that a toolbar never redraws the app below. */
function ToolbarOverlay({ layer }: { layer: ToolbarLayerStore }) {
  const current = useSyncExternalStore(layer.subscribe, layer.current);
  if (!current) return null;
  return (
    <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
      <Fragment key={current.owner}>{current.content}</Fragment>
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 } });

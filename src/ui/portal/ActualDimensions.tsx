import { createContext, type ReactNode, useContext, useState } from 'react';
import { Dimensions, type LayoutChangeEvent, StyleSheet, View } from 'react-native';

export const SHORT_SCREEN_HEIGHT_THRESHOLD = 750;

/** Of the whole display, not the window. */
export const IS_SHORT_SCREEN = Dimensions.get('screen').height < SHORT_SCREEN_HEIGHT_THRESHOLD;

const SMALLEST_LAYOUT = 10;
const TOLERANCE = 1;

interface Size {
  width: number;
  height: number;
}

export interface ActualDimensionsRecord extends Size {
  /** The height already ends above the system navigation area. */
  excludesBottomInset: boolean;
}

const ActualDimensionsContext = createContext<ActualDimensionsRecord | null>(null);

interface Props {
  children: ReactNode;
  /** The largest height to publish. */
  bottomSafeAreaHeight?: number;
}

/** Publishes the usable size of the root view, measured once: a keyboard or a rotation doesn't change it. */
export function ActualDimensionsProvider({ children, bottomSafeAreaHeight }: Props) {
  const [window] = useState<Size>(() => Dimensions.get('window'));
  const [measured, setMeasured] = useState<Size>();

  function takeFirstRealLayout(event: LayoutChangeEvent) {
    const { width, height } = event.nativeEvent.layout;
    if (isActualSize({ width, height }, window)) setMeasured({ width, height });
  }

  const { width, height } = measured ?? window;
  const excludesBottomInset = bottomSafeAreaHeight != null;
  const dimensions = {
    width,
    height: excludesBottomInset ? Math.min(height, bottomSafeAreaHeight) : height,
    excludesBottomInset,
  };

  return (
    <ActualDimensionsContext value={dimensions}>
      <View style={styles.fill} onLayout={measured ? undefined : takeFirstRealLayout}>
        {children}
      </View>
    </ActualDimensionsContext>
  );
}

export function useActualDimensions(): ActualDimensionsRecord {
  const dimensions = useContext(ActualDimensionsContext);
  if (!dimensions) throw new Error('useDimensions hook must be used inside provider');
  return dimensions;
}

/** Not a collapsed view, not one that a keyboard has shrunk, and not what the window said anyway. */
function isActualSize(layout: Size, window: Size): boolean {
  if (layout.width < SMALLEST_LAYOUT || layout.height < SMALLEST_LAYOUT) return false;
  if (layout.height < window.height - TOLERANCE) return false;
  return (
    Math.abs(layout.width - window.width) > TOLERANCE || Math.abs(layout.height - window.height) > TOLERANCE
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

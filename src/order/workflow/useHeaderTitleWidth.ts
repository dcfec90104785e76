import { useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';
import { HEADER_HORIZONTAL_PADDING } from '#/ui/header/navigationHeader';

const SIDE_MARGIN = 8;

/** The room for a title in the middle of the bar: the wider side is kept free on both sides. */
export function useHeaderTitleWidth() {
  const window = useWindowDimensions();
  const [left, setLeft] = useState(0);
  const [right, setRight] = useState(0);
  return {
    titleWidth: Math.max(0, window.width - 2 * Math.max(left, right) - 2 * SIDE_MARGIN),
    onLeftLayout: ({ nativeEvent }: LayoutChangeEvent) => setLeft(nativeEvent.layout.width),
    onRightLayout: ({ nativeEvent }: LayoutChangeEvent) =>
      setRight(nativeEvent.layout.width + HEADER_HORIZONTAL_PADDING),
  };
}

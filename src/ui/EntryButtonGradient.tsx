/*
 * Fills its parent with a diagonal gradient drawn as SVG, in one of two colour pairs. It takes no
 * touches, so the button it lies in still gets them.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';

const colors = {
  idle: ['#F1F6FE', '#E6F0FF'],
  active: ['#40C995', '#22B275'],
} as const;

interface Props {
  /** Green: what the button started is running. */
  active?: boolean;
}

/** The fill of a button with which products are entered. */
export function EntryButtonGradient({ active = false }: Props) {
  // The fill refers to the gradient by id, so each instance needs its own.
  const id = useId();
  const [start, end] = active ? colors.active : colors.idle;
  return (
    <View testID="order-product-entry-gradient" pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
            <Stop offset="0" stopColor={start} />
            <Stop offset="1" stopColor={end} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id})`} />
      </Svg>
    </View>
  );
}

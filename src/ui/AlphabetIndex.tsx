/*
 * Draws a column of items and turns the place of a finger on it into the item at that height. The
 * rail alone handles touches: the start of a touch measures where the rail stands, and that place,
 * with the height from the layout, serves the moves that follow. Nothing is remembered of the last
 * item told, so the same one is reported again while the finger moves within it.
 */
import { useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Text } from './Text';
import { normalColors } from './theme';

const MANY_LETTERS = 20;

interface Props {
  /**
   * Also the React keys, so no item may occur twice.
   */
  items: readonly string[];
  activeItem?: string;
  onItemPress: (item: string) => void;
  visible?: boolean;
  labelOf?: (item: string) => string;
  testID?: string;
  style?: StyleProp<ViewStyle>;
  itemStyle?: StyleProp<ViewStyle>;
  activeItemStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  activeTextStyle?: StyleProp<TextStyle>;
}

/** The rail of letters beside a long list. A finger that moves over it tells every letter that it meets. */
export function AlphabetIndex({
  items,
  activeItem,
  onItemPress,
  visible = true,
  labelOf,
  testID,
  ...looks
}: Props) {
  const rail = useRef<View>(null);
  const [height, setHeight] = useState(0);
  /** Where the rail stands on the page: places within the touched view would jump from letter to letter. */
  const top = useRef(0);
  if (!visible || items.length === 0) return null;

  // With 26 items on a rail 260 high whose top is at 100, a finger at 150 gives 5, the sixth item.
  // Places above or below the rail are held to the first or last one; before the layout is known
  // the first is told.
  const tellLetterAt = (pageY: number) => {
    const at = height > 0 ? Math.floor(((pageY - top.current) / height) * items.length) : 0;
    const item = items[Math.min(items.length - 1, Math.max(0, at))];
    if (item !== undefined) onItemPress(item);
  };
  // The measurement answers through a callback, so pageY is taken from the event beforehand.
  const begin = ({ nativeEvent: { pageY } }: GestureResponderEvent) => {
    rail.current?.measure((_x, _y, _width, _height, _pageX, railTop) => {
      top.current = railTop ?? 0;
      tellLetterAt(pageY);
    });
  };

  // Claims the touch in the capture phase and refuses requests to yield it, so that a scrolling
  // list around it doesn't take over the drag.
  return (
    <View
      ref={rail}
      testID={testID}
      accessibilityRole="adjustable"
      onLayout={event => setHeight(event.nativeEvent.layout.height)}
      onStartShouldSetResponderCapture={() => true}
      onMoveShouldSetResponderCapture={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={begin}
      onResponderMove={event => tellLetterAt(event.nativeEvent.pageY)}
      style={[styles.rail, looks.style]}
    >
      {items.map(item => {
        const isActive = item === activeItem;
        return (
          <View
            key={item}
            accessibilityLabel={labelOf?.(item)}
            pointerEvents="none"
            style={[styles.cell, looks.itemStyle, isActive && looks.activeItemStyle]}
          >
            <Text
              style={[
                styles.letter,
                items.length > MANY_LETTERS && styles.small,
                looks.textStyle,
                isActive && styles.active,
                isActive && looks.activeTextStyle,
              ]}
            >
              {item}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  rail: { minWidth: 28, borderRadius: 14 },
  cell: { minWidth: 50, minHeight: 20, alignItems: 'flex-end', justifyContent: 'center', paddingRight: 6 },
  letter: { fontSize: 13, color: normalColors.grayText },
  small: { fontSize: 10 },
  active: { color: normalColors.themePrimary },
});

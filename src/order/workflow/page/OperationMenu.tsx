/*
 * Shows a row of order operations that slides and fades in on mount and out again on closing. The
 * parent mounts it to open it and can unmount it in onClosed, which comes only after the closing
 * motion has finished. One shared value, presence, drives both motions, and isLeaving blocks
 * touches during the second.
 */
import { useEffect, useState } from 'react';
import { ScrollView } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { OperationMenuTopShadow } from './OperationMenuTopShadow';
import { OperationToggleIcon } from './OperationToggleIcon';
import { orderPageStyles } from './orderPageStyles';

const DURATION = 250;

export interface OrderOperation {
  key: string;
  title: string;
  danger?: boolean;
  onPress: () => void;
}

interface Props {
  /**
   * Also the distance of the slide: at presence 0 the row sits one full height below its place.
   */
  height: number;
  operations: readonly OrderOperation[];
  onDrag: () => void;
  /** It has left the screen. */
  onClosed: () => void;
}

/** Slides up over the footer. */
export function OperationMenu({ height, operations, onDrag, onClosed }: Props) {
  // Runs from 0, gone, to 1, fully shown. At 0.25 and a height of 60, the opacity is 0.25 and the
  // row is 45 too low.
  const presence = useSharedValue(0);
  const [isLeaving, setLeaving] = useState(false);
  useEffect(() => {
    presence.set(withTiming(1, { duration: DURATION, easing: Easing.out(Easing.cubic) }));
  }, [presence]);
  const style = useAnimatedStyle(() => ({
    opacity: presence.get(),
    transform: [{ translateY: (1 - presence.get()) * height }],
  }));

  function close() {
    setLeaving(true);
    const motion = { duration: DURATION, easing: Easing.in(Easing.cubic) };
    presence.set(
      withTiming(0, motion, finished => {
        'worklet';
        // This callback runs on the UI thread, so onClosed has to be scheduled onto the JavaScript
        // thread. finished is false for a motion that was cut short, and then the parent isn't
        // told.
        if (finished) scheduleOnRN(onClosed);
      }),
    );
  }

  return (
    <Animated.View
      // A second tap must not open a second screen.
      pointerEvents={isLeaving ? 'none' : 'auto'}
      style={[orderPageStyles.operationRow, style]}
    >
      <OperationMenuTopShadow />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="sales-order-collapse-operation-menu"
        onPress={close}
        style={({ pressed }) => [orderPageStyles.operationCollapse, pressed && orderPageStyles.pressed]}
      >
        <OperationToggleIcon direction="down" />
      </Pressable>
      <ScrollView
        horizontal={true}
        alwaysBounceHorizontal={true}
        showsHorizontalScrollIndicator={false}
        onScrollBeginDrag={onDrag}
        contentContainerStyle={orderPageStyles.operationScrollContent}
      >
        {operations.map(({ key, title, danger = false, onPress }) => (
          <Pressable
            key={key}
            accessibilityRole="button"
            accessibilityLabel={`sales-order-operation-${key}`}
            onPress={() => {
              // The operation starts at once, while the menu is still sliding out; a dialog it
              // opens doesn't wait for the 250 ms to pass.
              close();
              onPress();
            }}
            style={({ pressed }) => [
              orderPageStyles.operationItem,
              danger && orderPageStyles.operationItemDanger,
              pressed && orderPageStyles.pressed,
            ]}
          >
            <Text
              numberOfLines={2}
              adjustsFontSizeToFit={true}
              minimumFontScale={0.6}
              style={[orderPageStyles.operationItemText, danger && orderPageStyles.operationItemTextDanger]}
            >
              {title}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </Animated.View>
  );
}

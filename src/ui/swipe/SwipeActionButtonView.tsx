import { isValidElement, type ReactNode, useState } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { Text } from '../Text';
import { normalColors } from '../theme';

export interface SwipeActionButton {
  text: string | ReactNode;
  onPress?: () => unknown;
  disabled?: boolean;
  backgroundColor?: string;
  color?: string;
  style?: StyleProp<TextStyle>;
}

interface Props {
  side: 'left' | 'right';
  button: SwipeActionButton;
  paneWidth: number;
  progress: SharedValue<number>;
  buttonStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** After the action, whatever came of it. */
  onDone?: () => void;
}

/** Slides in from the row's end while the row opens. */
export function SwipeActionButtonView({
  side,
  button,
  paneWidth,
  progress,
  buttonStyle,
  textStyle,
  onDone,
}: Props) {
  const [place, setPlace] = useState({ x: 0, width: 0 });
  const [isRunning, setRunning] = useState(false);
  const isMeasured = paneWidth > 0 && place.width > 0;
  const closedOffset = side === 'left' ? -place.width : paneWidth - place.x;
  const slideStyle = useAnimatedStyle(() => {
    const open = Math.min(1, Math.max(0, progress.get()));
    return { transform: [{ translateX: closedOffset * (1 - open) }] };
  });
  const { text, onPress, backgroundColor, color, style } = button;
  const isDisabled = button.disabled === true || isRunning;

  const press = () => {
    setRunning(true);
    return runThen(onPress, () => {
      onDone?.();
      setRunning(false);
    });
  };

  return (
    <Animated.View
      onLayout={event => setPlace(event.nativeEvent.layout)}
      style={[isMeasured ? styles.visible : styles.hidden, slideStyle]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={typeof text === 'string' ? text : undefined}
        accessibilityState={{ busy: isRunning, disabled: isDisabled }}
        disabled={isDisabled}
        onPress={press}
        style={({ pressed }) => [
          styles.frame,
          buttonStyle,
          backgroundColor ? { backgroundColor } : null,
          pressed && styles.pressed,
        ]}
      >
        {isValidElement(text) ? (
          text
        ) : (
          <Text style={[styles.label, textStyle, style, color ? { color } : null]}>{text}</Text>
        )}
      </Pressable>
    </Animated.View>
  );
}

async function runThen(action: (() => unknown) | undefined, done: () => void): Promise<void> {
  try {
    await action?.();
  } finally {
    done();
  }
}

const styles = StyleSheet.create({
  hidden: { opacity: 0 },
  visible: { opacity: 1 },
  frame: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.8 },
  label: { padding: 10, color: normalColors.white, fontSize: 14, backgroundColor: 'transparent' },
});

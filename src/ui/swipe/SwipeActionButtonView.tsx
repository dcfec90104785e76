/*
 * Draws one button that slides in step with a row being opened and holds off further presses while
 * its action runs. The button's own layout and the pane's width give the distance it must travel,
 * and the shared progress value decides how much of that distance is left. A press goes through
 * `runThen`, which waits for the action and then reports back whether it succeeded or failed.
 */
import { useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { normalColors } from '../theme';
import { SwipeButton, type SwipeButtonLook } from './SwipeButton';

export interface SwipeActionButton extends Omit<SwipeButtonLook, 'numberOfLines'> {
  onPress?: () => unknown;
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
  // Hidden until both widths are known, because the closed offset can't be right before then.
  const isMeasured = paneWidth > 0 && place.width > 0;
  // At progress 0 a right-hand button starts at the pane's right edge: in a pane of 180, a button
  // at x 90 is shifted by 90, and at progress 0.5 by 45. A left-hand button is shifted left by its
  // own width.
  const closedOffset = side === 'left' ? -place.width : paneWidth - place.x;
  const slideStyle = useAnimatedStyle(() => {
    const open = Math.min(1, Math.max(0, progress.get()));
    return { transform: [{ translateX: closedOffset * (1 - open) }] };
  });

  const press = () => {
    setRunning(true);
    return runThen(button.onPress, () => {
      onDone?.();
      setRunning(false);
    });
  };

  return (
    <Animated.View
      onLayout={event => setPlace(event.nativeEvent.layout)}
      style={[isMeasured ? styles.visible : styles.hidden, slideStyle]}
    >
      <SwipeButton
        button={button}
        isBusy={isRunning}
        onPress={press}
        frameStyle={[styles.frame, buttonStyle]}
        labelStyle={[styles.label, textStyle]}
      />
    </Animated.View>
  );
}

/** A failed action is told by whoever hears of unhandled failures. */
async function runThen(action: (() => unknown) | undefined, done: () => void): Promise<void> {
  try {
    // Awaiting inside `try` covers a missing action, a plain return value, a promise and a
    // synchronous throw alike. An error still rejects the returned promise after `done` has run.
    await action?.();
  } finally {
    done();
  }
}

const styles = StyleSheet.create({
  hidden: { opacity: 0 },
  visible: { opacity: 1 },
  frame: { flex: 1 },
  label: { padding: 10, color: normalColors.white, fontSize: 14, backgroundColor: 'transparent' },
});

/*
 * Renders a pressable button from a description of its look plus the styles of the row that holds
 * it. The caller owns the busy state: while it is set, presses are blocked and the optional sign
 * is drawn before the label. Colours given with the button come after the caller's styles in the
 * style arrays, so they win.
 */
import type { ReactElement, ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';

/**
 * `color`, `style` and `numberOfLines` reach only a text label. A view given as `text` is drawn as
 * it is and has to bring its own styling.
 */
export interface SwipeButtonLook {
  /** A label, or a view in its place. */
  text: string | ReactElement;
  /** The label itself when absent. */
  accessibilityLabel?: string;
  disabled?: boolean;
  backgroundColor?: string;
  color?: string;
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
}

interface Props {
  button: SwipeButtonLook;
  isBusy: boolean;
  onPress: () => unknown;
  frameStyle: StyleProp<ViewStyle>;
  labelStyle: StyleProp<TextStyle>;
  /** Stands before the label. */
  busySign?: ReactNode;
}

/** What the buttons under every kind of swipe row have in common. */
export function SwipeButton({ button, isBusy, onPress, frameStyle, labelStyle, busySign }: Props) {
  // The label for screen readers falls back to `text`, which may be a view, so it is passed on
  // only when it turns out to be a string.
  const {
    text,
    accessibilityLabel = text,
    disabled = false,
    backgroundColor,
    color,
    numberOfLines,
    style,
  } = button;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={typeof accessibilityLabel === 'string' ? accessibilityLabel : undefined}
      aria-busy={isBusy}
      disabled={disabled || isBusy}
      onPress={onPress}
      style={({ pressed }) => [
        styles.frame,
        frameStyle,
        backgroundColor ? { backgroundColor } : null,
        pressed && styles.pressed,
      ]}
    >
      {isBusy && busySign}
      {typeof text === 'string' ? (
        <Text numberOfLines={numberOfLines} style={[labelStyle, style, color ? { color } : null]}>
          {text}
        </Text>
      ) : (
        text
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  frame: { alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.8 },
});

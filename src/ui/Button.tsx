/*
 * Draws a pressable button, filled or outlined, that shows its text or a spinner. One colour gives
 * the look: it fills the button and its edge, or colours edge and text when outlined.
 */
import type { Ref } from 'react';
import {
  ActivityIndicator,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  type View,
  type ViewStyle,
} from 'react-native';
import { Pressable } from './Pressable';
import { Text } from './Text';
import { normalColors } from './theme';

interface Props {
  ref?: Ref<View>;
  text: string;
  onPress: () => unknown;
  /** Drawn faint; takes no press. */
  disabled?: boolean;
  /** A spinner in place of the text; takes no press. */
  isBusy?: boolean;
  /** A white button with a coloured edge and text. */
  outlined?: boolean;
  color?: string;
  /** For size, corners and place. */
  style?: StyleProp<ViewStyle>;
  /**
   * Applies to the text alone; the spinner keeps the colour derived from the variant.
   */
  textStyle?: StyleProp<TextStyle>;
  testID?: string;
}

export function Button({
  ref,
  text,
  onPress,
  disabled = false,
  isBusy = false,
  outlined = false,
  color = normalColors.themePrimary,
  style,
  textStyle,
  testID,
}: Props) {
  const textColor = outlined ? color : normalColors.white;
  // Busy and disabled both block presses, but only disabled fades the button. The label stays the
  // text while the spinner is shown. The caller's style comes after the colours and may replace
  // them; the pressed and disabled looks come last.
  return (
    <Pressable
      ref={ref}
      accessibilityRole="button"
      accessibilityLabel={text}
      accessibilityState={{ disabled: disabled || isBusy, busy: isBusy }}
      disabled={disabled || isBusy}
      testID={testID}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { borderColor: color, backgroundColor: outlined ? normalColors.white : color },
        style,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      {isBusy ? (
        <ActivityIndicator color={textColor} />
      ) : (
        <Text style={[styles.text, { color: textColor }, textStyle]}>{text}</Text>
      )}
    </Pressable>
  );
}

/**
 * The edge is there in both variants, so outlining doesn't change the size.
 */
const styles = StyleSheet.create({
  button: {
    minHeight: 40,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 4,
  },
  text: { fontSize: 16, textAlign: 'center' },
  pressed: { opacity: 0.75 },
  disabled: { opacity: 0.4 },
});

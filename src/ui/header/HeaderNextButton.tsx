/*
 * Draws a header's text action, which can be disabled or busy. Both states block presses and are
 * reported to screen readers, but only `disabled` fades the button. While busy the label turns
 * transparent under the spinner and still holds the button's width.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalStyles } from '../theme';
import { HEADER_ACTION_HEIGHT, HEADER_HORIZONTAL_PADDING } from './navigationHeader';

interface Props {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  /** A spinner in place of the label; takes no press. */
  isBusy?: boolean;
}

/** The action at the header's right, such as saving. Its touch area runs to the screen's edge. */
export function HeaderNextButton({ label, onPress, disabled = false, isBusy = false }: Props) {
  // A label of up to 5 characters keeps the theme's look, 6 or 7 get the small text, and from 8 on
  // the side padding shrinks too.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled: disabled || isBusy, busy: isBusy }}
      disabled={disabled || isBusy}
      // The page's first field begins right below.
      hitSlop={{ top: 10, left: 10, right: 10 }}
      onPress={onPress}
      style={({ pressed }) => [styles.area, pressed && styles.pressed, disabled && styles.disabled]}
    >
      <View pointerEvents="none" style={[normalStyles.saveButton, label.length > 7 && styles.narrow]}>
        <Text
          numberOfLines={1}
          style={[
            normalStyles.saveButtonText,
            label.length > 5 && normalStyles.smallText,
            isBusy && styles.hidden,
          ]}
        >
          {label}
        </Text>
        {isBusy && (
          <ActivityIndicator color={normalStyles.saveButtonText.color} style={StyleSheet.absoluteFill} />
        )}
      </View>
    </Pressable>
  );
}

/**
 * In `area` the negative margin cancels an equal padding of the bar, and its own padding puts the
 * label back in place, so only the touch area grows.
 */
const styles = StyleSheet.create({
  area: {
    height: HEADER_ACTION_HEIGHT,
    justifyContent: 'center',
    marginRight: -HEADER_HORIZONTAL_PADDING,
    paddingRight: HEADER_HORIZONTAL_PADDING,
  },
  narrow: { paddingHorizontal: 4 },
  hidden: { opacity: 0 },
  pressed: { opacity: 0.75 },
  disabled: { opacity: 0.6 },
});

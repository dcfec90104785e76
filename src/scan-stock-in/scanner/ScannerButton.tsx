/*
 * Draws an icon button of 38 by 38 that the caller places with its style and that fades while
 * pressed.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Pressable } from '#/ui/Pressable';

interface Props {
  label: string;
  onPress: () => void;
  /** For its place. */
  style: StyleProp<ViewStyle>;
  /** The icon. */
  children: ReactNode;
}

/** One of the icons at the top, which stand close together. */
export function ScannerButton({ label, onPress, style, children }: Props) {
  // The touch area grows by 10 above and below but only 2 sideways, to 42 wide. Buttons placed 42
  // apart, such as those at 10 and 52, thus meet without overlapping.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={{ top: 10, bottom: 10, left: 2, right: 2 }}
      onPress={onPress}
      style={({ pressed }) => [styles.button, style, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { position: 'absolute', width: 38, height: 38, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
});

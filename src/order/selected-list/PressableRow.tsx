/*
 * Wraps the content of a row in a button if there is something to press, and in a plain view
 * otherwise, so callers can pass an optional handler straight through.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { orderSelectedProductsStyles } from './selectedProductsStyles';

interface Props {
  accessibilityLabel: string;
  /** Without it this is a plain view. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function PressableRow({ accessibilityLabel, onPress, style, children }: Props) {
  // Label, button role and pressed style are left out here, so a row without a handler can't be
  // found by its label.
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={({ pressed }) => [style, pressed && orderSelectedProductsStyles.pressed]}
    >
      {children}
    </Pressable>
  );
}

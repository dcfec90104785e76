import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { batchRowStyles } from './batchRowStyles';

interface Props {
  checked: boolean;
  disabled: boolean;
  onPress: () => void;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A press anywhere on it chooses it. */
export function SelectableRow({ checked, disabled, onPress, style, children }: Props) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      aria-checked={checked}
      disabled={disabled}
      // Low rows are ticked one after the other.
      kind="batch row"
      onPress={onPress}
      style={({ pressed }) => [style, pressed && batchRowStyles.pressed]}
    >
      {children}
    </Pressable>
  );
}

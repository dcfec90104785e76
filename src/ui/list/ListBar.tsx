/*
 * Draws a row with an icon button at either end and the caller's content between them. Both
 * buttons go through `IconButton`, which puts the keyboard away before it runs the caller's
 * action.
 */
import type { ReactNode } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { FilterIcon } from '../icons/FilterIcon';
import { ResetIcon } from '../icons/ResetIcon';
import { Pressable } from '../Pressable';
import { normalColors } from '../theme';

interface BarButton {
  /**
   * Read out by screen readers, as the button itself shows only an icon.
   */
  label: string;
  isFilled?: boolean;
  onPress: () => void;
}

interface Props {
  reset: BarButton;
  filter: BarButton;
  /**
   * The buttons take the full height of the bar, so this also sets how tall their touch area is.
   */
  height?: number;
  /** What the list is searched by; it fills the room between the buttons. */
  children: ReactNode;
}

/** Above a list: shows everything again, searches, opens the filter. */
export function ListBar({ reset, filter, height = 52, children }: Props) {
  return (
    <View style={[styles.bar, { height }]}>
      <IconButton {...reset}>
        <ResetIcon filled={reset.isFilled} />
      </IconButton>
      {children}
      <IconButton {...filter}>
        <FilterIcon filled={filter.isFilled} />
      </IconButton>
    </View>
  );
}

/**
 * `isFilled` arrives with the spread props but is not read here; `ListBar` hands it to the icon.
 */
function IconButton({ label, onPress, children }: BarButton & { children: ReactNode }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => {
        Keyboard.dismiss();
        onPress();
      }}
      style={styles.button}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  button: { width: 48, height: '100%', alignItems: 'center', justifyContent: 'center' },
});

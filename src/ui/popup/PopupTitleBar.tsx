import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

interface BarAction {
  text: string;
  /** The text itself when absent. */
  label?: string;
  onPress: () => unknown;
  /** Drawn faint; takes no press. */
  disabled?: boolean;
  /** A spinner in place of the text; takes no press. */
  isBusy?: boolean;
}

interface Props {
  title: string;
  /** Drawn in place of the title. */
  children?: ReactNode;
  left?: BarAction;
  right?: BarAction;
  style?: StyleProp<ViewStyle>;
}

/** The blue bar at a popup's top: a text to press at either side, the title in the middle. */
export function PopupTitleBar({ title, children, left, right, style }: Props) {
  return (
    <View style={[styles.bar, style]}>
      <View style={styles.side}>{left && <ActionText {...left} />}</View>
      {children ?? (
        <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
      )}
      <View style={[styles.side, styles.right]}>{right && <ActionText {...right} />}</View>
    </View>
  );
}

function ActionText({ text, label = text, onPress, disabled = false, isBusy = false }: BarAction) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled: disabled || isBusy, busy: isBusy }}
      disabled={disabled || isBusy}
      hitSlop={12}
      onPress={onPress}
      style={({ pressed }) => (pressed || disabled) && styles.faint}
    >
      {isBusy ? (
        <ActivityIndicator color={normalColors.white} />
      ) : (
        <Text numberOfLines={1} style={styles.action}>
          {text}
        </Text>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    backgroundColor: normalColors.themePrimary,
  },
  /** Equal sides keep the title in the middle. */
  side: { flex: 1, minWidth: 44, alignItems: 'flex-start' },
  right: { alignItems: 'flex-end' },
  title: { flexShrink: 1, fontSize: 16, textAlign: 'center', color: normalColors.white },
  action: { fontSize: 15, color: normalColors.white },
  faint: { opacity: 0.5 },
});

import { type ReactNode, useState } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Text } from '../Text';
import { normalColors } from '../theme';

export interface DropdownAction {
  key: string;
  label: string;
  icon?: ReactNode;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export type DropdownPlacement = 'bottom' | 'top' | 'left' | 'right';

interface Props {
  actions: readonly DropdownAction[];
  /** The key of the current choice. */
  modelValue?: string;
  /** What opens the menu. */
  children?: ReactNode;
  onSelect: (action: DropdownAction) => void;
  placement?: DropdownPlacement;
  disabled?: boolean;
  dropdownStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  triggerStyle?: StyleProp<ViewStyle>;
  /** Drawn at the right end of the chosen entry. */
  selectedIndicator?: ReactNode;
  animationDuration?: number;
  accessibilityLabel?: string;
}

const SLIDE = 10;

/** A short menu beside whatever opens it. */
export function CustomDropdown({
  actions,
  modelValue,
  children,
  onSelect,
  placement = 'bottom',
  disabled = false,
  dropdownStyle,
  containerStyle,
  triggerStyle,
  selectedIndicator,
  animationDuration = 200,
  accessibilityLabel,
}: Props) {
  const [exists, setExists] = useState(false);
  const progress = useSharedValue(0);
  const slideFrom = placement === 'top' ? SLIDE : -SLIDE;
  const menuStyle = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: slideFrom * (1 - progress.get()) }],
  }));
  const timing = { duration: animationDuration, easing: Easing.inOut(Easing.ease) };

  function open() {
    setExists(true);
    progress.set(0);
    progress.set(withTiming(1, timing));
  }

  function close() {
    progress.set(
      withTiming(0, timing, finished => {
        if (finished) scheduleOnRN(setExists, false);
      }),
    );
  }

  return (
    <View style={[styles.container, exists && styles.raised, containerStyle]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ disabled, expanded: exists }}
        disabled={disabled}
        onPress={exists ? close : open}
        style={({ pressed }) => [triggerStyle, pressed && styles.pressed]}
      >
        {children}
      </Pressable>
      {exists && (
        <>
          <Pressable accessible={false} onPress={close} style={styles.backdrop} />
          <Animated.View
            accessibilityRole="menu"
            style={[styles.menu, menuPlaces[placement], dropdownStyle, menuStyle]}
          >
            {actions.map((action, at) => (
              <MenuEntry
                key={action.key}
                action={action}
                chosen={action.key === modelValue}
                last={at === actions.length - 1}
                indicator={selectedIndicator}
                onPress={() => {
                  close();
                  onSelect(action);
                }}
              />
            ))}
          </Animated.View>
        </>
      )}
    </View>
  );
}

interface EntryProps {
  action: DropdownAction;
  chosen: boolean;
  last: boolean;
  indicator: ReactNode;
  onPress: () => void;
}

function MenuEntry({ action, chosen, last, indicator, onPress }: EntryProps) {
  const { label, icon, disabled } = action;
  return (
    <Pressable
      accessibilityRole="menuitem"
      accessibilityState={{ selected: chosen, disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.entry,
        action.style,
        chosen && styles.chosenEntry,
        disabled && styles.disabledEntry,
        last && styles.lastEntry,
        pressed && styles.pressed,
      ]}
    >
      {icon}
      <Text style={[styles.label, chosen && styles.chosenLabel, disabled && styles.disabledLabel]}>
        {label}
      </Text>
      {chosen && indicator}
    </Pressable>
  );
}

/** Far enough to reach the window's edges from anywhere. */
const EVERYWHERE = -10_000;

const styles = StyleSheet.create({
  container: { position: 'relative', justifyContent: 'center' },
  raised: { zIndex: 1000 },
  pressed: { opacity: 0.7 },
  backdrop: {
    position: 'absolute',
    top: EVERYWHERE,
    right: EVERYWHERE,
    bottom: EVERYWHERE,
    left: EVERYWHERE,
    zIndex: 999,
  },
  menu: {
    position: 'absolute',
    zIndex: 1000,
    minWidth: 120,
    maxWidth: 250,
    borderWidth: 1,
    borderColor: '#e8e8e8',
    borderRadius: 8,
    backgroundColor: normalColors.white,
    boxShadow: '0 4px 8px rgba(0, 0, 0, 0.15)',
    elevation: 8,
  },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: '#f0f0f0',
  },
  lastEntry: { borderBottomWidth: 0 },
  chosenEntry: { backgroundColor: '#f6f6f6' },
  disabledEntry: { backgroundColor: '#fafafa' },
  label: { flex: 1, fontSize: 14, color: '#333' },
  chosenLabel: { color: '#1890ff', fontWeight: '500' },
  disabledLabel: { color: '#bbb' },
});

const menuPlaces = StyleSheet.create({
  bottom: { top: '100%', right: 0, marginTop: 5 },
  top: { bottom: '100%', right: 0, marginBottom: 5 },
  left: { right: '100%', top: 0, marginRight: 5 },
  right: { left: '100%', top: 0, marginLeft: 5 },
});

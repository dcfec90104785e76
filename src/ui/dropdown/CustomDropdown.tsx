/*
 * Opens a menu of actions beside its trigger and animates it in and out. The trigger component
 * holds a phase that runs from closed to open to closing and back, and the menu is mounted in the
 * middle two. A second tap on the trigger, a chosen entry or a close request from the floating
 * layer only moves the phase to closing; the end of the exit animation moves it to closed, which
 * unmounts the menu.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { FloatOver } from '../anchored/FloatOver';
import type { PlaceBeside } from '../anchored/placeBeside';
import type { AnchorRef } from '../anchored/useAnchorFrame';
import type { Frame } from '../inputpanel/panelPlacement';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

export interface DropdownAction {
  /**
   * Serves as the React key and is compared with modelValue, so it has to be unique within a menu.
   */
  key: string;
  label: string;
  icon?: ReactNode;
  /**
   * A disabled entry can't be pressed but stays in the list and counts towards the room the menu
   * asks for.
   */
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

/**
 * How far the menu travels while it fades in or out.
 */
const SLIDE = 10;
const GAP = 5;
/**
 * Assumed, not measured: a menu of 5 actions asks for 5 * 43 = 215. Change it together with the
 * entry's padding, border and font size.
 */
const ENTRY_HEIGHT = 43;

/** A short menu beside whatever opens it. */
export function CustomDropdown({
  children,
  disabled = false,
  containerStyle,
  triggerStyle,
  accessibilityLabel,
  ...menu
}: Props) {
  const container = useRef<View>(null);
  // The closing phase keeps the menu mounted for its exit animation; going straight to closed
  // would make it vanish at once.
  const [phase, setPhase] = useState<'closed' | 'open' | 'closing'>('closed');
  const isShown = phase !== 'closed';
  // collapsable={false} keeps a native view behind the ref on Android, where a plain layout view
  // may be flattened away and then can't serve as the anchor.
  return (
    <View ref={container} collapsable={false} style={[styles.container, containerStyle]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ disabled, expanded: isShown }}
        disabled={disabled}
        onPress={() => setPhase(isShown ? 'closing' : 'open')}
        style={({ pressed }) => [triggerStyle, pressed && styles.pressed]}
      >
        {children}
      </Pressable>
      {isShown && (
        <Menu
          {...menu}
          anchorRef={container}
          isClosing={phase === 'closing'}
          onClose={() => setPhase('closing')}
          onClosed={() => setPhase('closed')}
        />
      )}
    </View>
  );
}

interface MenuProps extends Omit<Props, 'children' | 'disabled' | 'containerStyle' | 'triggerStyle'> {
  anchorRef: AnchorRef;
  isClosing: boolean;
  onClose: () => void;
  onClosed: () => void;
}

function Menu({ actions, placement = 'bottom', animationDuration = 200, isClosing, ...props }: MenuProps) {
  const { modelValue, onSelect, onClose, onClosed } = props;
  const progress = useSharedValue(0);
  // A menu above its trigger starts 10 lower and rises into place. The other placements, left and
  // right included, start 10 higher and come down.
  const slideFrom = placement === 'top' ? SLIDE : -SLIDE;
  const motion = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: slideFrom * (1 - progress.get()) }],
  }));
  // As an effect event it reads the latest duration, flag and callback, yet a change of duration
  // or callback doesn't restart the animation.
  const move = useEffectEvent(() => {
    const timing = { duration: animationDuration, easing: Easing.inOut(Easing.ease) };
    progress.set(
      withTiming(isClosing ? 0 : 1, timing, finished => {
        // finished is false when another animation takes over, so an interrupted one reports
        // nothing. This callback runs on the UI thread, hence the hop to the React Native thread
        // for the state change.
        if (finished && isClosing) scheduleOnRN(onClosed);
      }),
    );
  });
  useEffect(() => {
    // Ties the effect visibly to its dependency; move reads the flag itself.
    void isClosing;
    move();
  }, [isClosing]);

  return (
    <FloatOver
      anchorRef={props.anchorRef}
      place={trigger => ({ ...menuPlace(placement, trigger), neededRoom: actions.length * ENTRY_HEIGHT })}
      onRequestClose={onClose}
      closesOnTouch={!isClosing}
    >
      <Animated.View accessibilityRole="menu" style={[styles.menu, props.dropdownStyle, motion]}>
        <ScrollView keyboardShouldPersistTaps="handled" bounces={false} style={styles.entries}>
          {actions.map((action, at) => (
            <MenuEntry
              key={action.key}
              action={action}
              chosen={action.key === modelValue}
              last={at === actions.length - 1}
              indicator={props.selectedIndicator}
              onPress={() => {
                // Closing is requested first, so it is already queued if onSelect throws or opens
                // something else.
                onClose();
                onSelect(action);
              }}
            />
          ))}
        </ScrollView>
      </Animated.View>
    </FloatOver>
  );
}

/**
 * Turns the trigger's size into offsets. A trigger 40 high gives { top: 45, right: 0 } for
 * 'bottom'; one 100 wide gives { top: 0, right: 105 } for 'left'.
 */
function menuPlace(placement: DropdownPlacement, { width, height }: Frame): PlaceBeside {
  switch (placement) {
    case 'bottom':
      return { top: height + GAP, right: 0 };
    case 'top':
      return { bottom: height + GAP, right: 0 };
    case 'left':
      return { top: 0, right: width + GAP };
    case 'right':
      return { top: 0, left: width + GAP };
    // The type admits no further placement, so this serves only values from unchecked code, which
    // get no offsets.
    default:
      return {};
  }
}

interface EntryProps {
  action: DropdownAction;
  chosen: boolean;
  /**
   * Drops the entry's bottom border, as the menu's own border follows directly.
   */
  last: boolean;
  indicator: ReactNode;
  onPress: () => void;
}

/**
 * Later styles win: the chosen and disabled backgrounds override one set by the action, and the
 * disabled background overrides the chosen one.
 */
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

/**
 * Menu and scroll view may both shrink below their content, which lets a long list scroll when
 * room is short. The label grows, and that pushes the indicator to the right end.
 */
const styles = StyleSheet.create({
  container: { position: 'relative', justifyContent: 'center' },
  pressed: { opacity: 0.7 },
  menu: {
    flexShrink: 1,
    minWidth: 120,
    maxWidth: 250,
    borderWidth: 1,
    borderColor: '#e8e8e8',
    borderRadius: 8,
    backgroundColor: normalColors.white,
    boxShadow: '0 4px 8px rgba(0, 0, 0, 0.15)',
    elevation: 8,
  },
  entries: { flexGrow: 0, flexShrink: 1, borderRadius: 8 },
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
  label: { flexGrow: 1, flexShrink: 1, fontSize: 14, color: '#333' },
  chosenLabel: { color: '#1890ff', fontWeight: '500' },
  disabledLabel: { color: '#bbb' },
});

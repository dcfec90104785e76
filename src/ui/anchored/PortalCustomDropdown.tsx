/*
 * Makes its children a button that opens a list of actions in a floating panel. It keeps only
 * whether the list is open; the chosen action is the owner's affair, coming in as `modelValue` and
 * going out through `onSelect`. The trigger toggles the list, a row closes it and reports, and a
 * request to close from the panel reports nothing. The panel is anchored to the trigger itself,
 * not to the container around it.
 */
import { type ReactNode, useRef, useState } from 'react';
import { Text as NativeText, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Pressable } from '../Pressable';
import { normalColors } from '../theme';
import type { DropdownLayoutOptions } from './dropdownLayout';
import { PortalAnchoredDropdown } from './PortalAnchoredDropdown';

export interface PortalCustomDropdownAction {
  /**
   * Must differ between actions even as text: it is also the React key, where 3 and "3" are the
   * same.
   */
  key: string | number;
  label: string;
  icon?: ReactNode;
  /**
   * The row stays in the list, greyed, and cannot reach `onSelect`.
   */
  disabled?: boolean;
  /**
   * Lies beneath the looks for chosen, disabled and pressed rows, which win where they set the
   * same property.
   */
  style?: StyleProp<ViewStyle>;
}

/**
 * The type parameter gives `onSelect` the caller's own action type, so further fields can be read
 * without a cast.
 */
interface Props<Action extends PortalCustomDropdownAction> {
  actions: readonly Action[];
  /** The key of the chosen action; 3 is not "3". */
  modelValue?: string | number;
  onSelect: (action: Action) => void;
  /** What opens the menu. */
  children?: ReactNode;
  placement?: DropdownLayoutOptions['placement'];
  /**
   * Defaults to `right` here, although the panel's own default is `left`.
   */
  align?: DropdownLayoutOptions['align'];
  disabled?: boolean;
  matchTriggerWidth?: boolean;
  dropdownWidth?: number;
  maxDropdownHeight?: number;
  /** Drawn at the end of the chosen row. */
  selectedIndicator?: ReactNode;
  dropdownStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  triggerStyle?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
}

/** A menu of actions above everything on the screen. */
export function PortalCustomDropdown<Action extends PortalCustomDropdownAction>({
  actions,
  modelValue,
  onSelect,
  children,
  placement = 'bottom',
  align = 'right',
  disabled = false,
  matchTriggerWidth = true,
  dropdownWidth,
  maxDropdownHeight = 320,
  selectedIndicator,
  dropdownStyle,
  containerStyle,
  triggerStyle,
  accessibilityLabel,
}: Props<Action>) {
  // Needs a real native view to measure. `collapsable={false}` on the trigger keeps Android from
  // flattening it away.
  const trigger = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={containerStyle}>
      <Pressable
        ref={trigger}
        collapsable={false}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ disabled, expanded: isOpen }}
        disabled={disabled}
        hitSlop={4}
        onPress={() => setOpen(!isOpen)}
        style={({ pressed }) => [triggerStyle, pressed && styles.pressed]}
      >
        {children}
      </Pressable>
      <PortalAnchoredDropdown
        visible={isOpen}
        anchorRef={trigger}
        align={align}
        placement={placement}
        offsetY={5}
        width={dropdownWidth}
        maxHeight={maxDropdownHeight}
        matchAnchorWidth={matchTriggerWidth}
        style={[styles.menu, dropdownStyle]}
        onRequestClose={() => setOpen(false)}
      >
        {actions.map((action, at) => {
          // Without a `modelValue` no key is equal to it, and no row is marked.
          const isChosen = action.key === modelValue;
          return (
            <Pressable
              key={action.key}
              accessibilityRole="button"
              accessibilityState={{ selected: isChosen, disabled: action.disabled }}
              disabled={action.disabled}
              onPress={() => {
                // Queued before the owner is told, so the menu closes even if `onSelect` throws.
                // React handles updates from one press together, so the list closes in the same
                // render that shows what the owner changed.
                setOpen(false);
                onSelect(action);
              }}
              style={({ pressed }) => [
                styles.row,
                action.style,
                isChosen && styles.chosenRow,
                action.disabled && styles.disabledRow,
                at === actions.length - 1 && styles.lastRow,
                pressed && styles.pressed,
              ]}
            >
              {action.icon}
              <NativeText
                numberOfLines={1}
                style={[
                  styles.label,
                  isChosen && styles.chosenLabel,
                  action.disabled && styles.disabledLabel,
                ]}
              >
                {action.label}
              </NativeText>
              {isChosen && selectedIndicator}
            </Pressable>
          );
        })}
      </PortalAnchoredDropdown>
    </View>
  );
}

/**
 * Later styles win in a row: one both chosen and disabled gets the disabled background and grey
 * text, but keeps the weight of 500. The last row drops its line, as the panel's border follows.
 */
const styles = StyleSheet.create({
  pressed: { opacity: 0.72 },
  menu: { borderRadius: 8, borderColor: '#e8e8e8', boxShadow: '0 4px 8px rgba(0, 0, 0, 0.15)' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderBottomColor: '#f0f0f0',
    backgroundColor: normalColors.white,
  },
  chosenRow: { backgroundColor: '#f6f6f6' },
  disabledRow: { backgroundColor: '#fafafa' },
  lastRow: { borderBottomWidth: 0 },
  label: { flexShrink: 1, fontSize: 14, color: '#333' },
  chosenLabel: { color: '#1890ff', fontWeight: '500' },
  disabledLabel: { color: '#bbb' },
});

/*
 * Shows a pressable field that looks like a text input, and a keypad beside it in a modal.
 * Pressing the field measures it first and then opens the modal, where `placeKeypad` turns the
 * frame and the keypad's height into a position. A key goes from `latest` through
 * `applyNumericKey` to the field's own state and to `onChangeText`. After each draw `latest` is
 * set back to the drawn value, so the owner has the last word on what is confirmed.
 */
import { type ReactNode, useEffect, useReducer, useRef, useState } from 'react';
import {
  Modal,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { UnseenLayer } from '../anchored/UnseenLayer';
import { measureView } from '../anchored/useAnchorFrame';
import type { Frame } from '../inputpanel/panelPlacement';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { applyNumericKey } from './applyNumericKey';
import { CARET, type KeypadPlacement, placeKeypad } from './keypadPlacement';
import { NumericKeypad } from './NumericKeypad';

interface Props {
  /** Given: the owner holds the value. */
  value?: string;
  /**
   * Read on mounting, and shown while `value` is undefined.
   */
  defaultValue?: string;
  onChangeText?: (text: string) => void;
  /**
   * Left out, it is 2; 1.9 counts as 1, and a negative number as 0, which also takes the point key
   * away.
   */
  decimalPlaces?: number;
  placeholder?: string;
  placement?: KeypadPlacement;
  suffix?: ReactNode;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  pseudoInputStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  placeholderTextColor?: string;
  cursorColor?: string;
  /**
   * Gets the text as it stands: "12." keeps its point.
   */
  onConfirm?: (text: string) => void;
  confirmButtonText?: string;
  testID?: string;
  /** The first key replaces the value. */
  selectAllOnFocus?: boolean;
}

/**
 * Places the keypad until it has reported a height of its own.
 */
const UNMEASURED_HEIGHT = 176;

/** A number field with a keypad of its own beside it; the phone's keyboard stays closed. */
export function PseudoNumericInput(props: Props) {
  const { placement = 'top', disabled = false, onChangeText, onConfirm } = props;
  const maxDecimalPlaces = Math.max(0, Math.trunc(props.decimalPlaces ?? 2));
  const window = useWindowDimensions();
  const field = useRef<View>(null);
  const [frame, setFrame] = useState<Frame>();
  const [open, setOpen] = useState(false);
  const [keypadHeight, setKeypadHeight] = useState(UNMEASURED_HEIGHT);
  const [ownValue, setOwnValue] = useState(props.defaultValue ?? '');
  const value = props.value ?? ownValue;
  /** Ahead of the drawn value: quick presses build on each other. */
  const latest = useRef(value);
  // Set on opening and cleared by the first key or by closing. Nothing drawn depends on it, so a
  // ref will do.
  const selected = useRef(false);
  // Needed when an owner refuses the same key twice. With "5" held, 7 sets the own value to "57";
  // a second 7 sets "57" again, which alone need not draw anew, and `latest` would stay at "57"
  // and be confirmed.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // After each key the field is drawn anew: a text that the owner refused is taken back here.
  useEffect(() => {
    // Without a dependency list this also runs when `value` is unchanged, which is just the case
    // of a refused key.
    latest.current = value;
  });

  // Hands back the frame so that opening can depend on it; when measuring fails, the last frame
  // stays.
  async function measure() {
    const measured = await measureView(field.current);
    if (measured) setFrame(measured);
    return measured;
  }

  function openKeypad() {
    // An empty field has nothing to replace, so its first key is an ordinary one.
    selected.current = props.selectAllOnFocus === true && latest.current !== '';
    requestAnimationFrame(async () => {
      if (await measure()) setOpen(true);
    });
  }

  const { width, height } = window;
  // A new window size, as after turning the phone, can move the field under an open keypad.
  useEffect(() => {
    if (open) void measure();
  }, [open, width, height]);

  // Closing takes no key back: the changes have already gone out through `onChangeText`. Without
  // the confirm key, `onConfirm` is not called.
  function close() {
    selected.current = false;
    setOpen(false);
  }

  function press(key: string) {
    // Starts from the ref, since `value` lags until the next draw: quick presses of 1 and 2 in an
    // empty field give "12", not "2". While the whole value is selected the base is empty, so
    // delete clears the field.
    const base = selected.current ? '' : latest.current;
    selected.current = false;
    const next = applyNumericKey(base, key, { maxDecimalPlaces });
    // Nothing is reported for a key that can't follow, nor for one that changes nothing, such as
    // delete in an empty field.
    if (next === undefined || next === latest.current) return;
    latest.current = next;
    setOwnValue(next);
    onChangeText?.(next);
    redraw();
  }

  // Worked out on each render, so a newly reported height moves the keypad without measuring the
  // field again.
  const placed = frame && placeKeypad(frame, keypadHeight, window, placement);
  return (
    <View style={props.style}>
      <Pressable
        ref={field}
        testID={props.testID}
        accessibilityRole="button"
        accessibilityLabel={value || (props.placeholder ?? '请输入')}
        accessibilityState={{ disabled, expanded: open }}
        disabled={disabled}
        onPress={openKeypad}
        style={({ pressed }) => [
          styles.field,
          props.pseudoInputStyle,
          (open || pressed) && styles.focused,
          disabled && styles.disabled,
        ]}
      >
        {value === '' && open && <Cursor color={props.cursorColor} />}
        <Text
          numberOfLines={1}
          style={[
            styles.text,
            props.textStyle,
            value === '' && { color: props.placeholderTextColor ?? '#aaa' },
          ]}
        >
          {value || (props.placeholder ?? '请输入')}
        </Text>
        {value !== '' && open && <Cursor color={props.cursorColor} />}
        {props.suffix}
      </Pressable>
      <Modal
        transparent={true}
        statusBarTranslucent={true}
        animationType="fade"
        visible={open}
        onRequestClose={close}
      >
        <UnseenLayer onPress={close} />
        {placed && (
          <View
            style={[
              styles.popup,
              { left: placed.left, top: placed.top, width: placed.width },
              popupDirections[placed.caret ?? 'none'],
            ]}
          >
            <NumericKeypad
              decimalAllowed={maxDecimalPlaces > 0}
              confirmText={props.confirmButtonText ?? '确定'}
              openSide={placed.caret}
              onKey={press}
              onConfirm={() => {
                // The ref also holds a key pressed just before, even if it is not drawn yet.
                onConfirm?.(latest.current);
                close();
              }}
              onHeight={next => {
                // A height of 0 would put the keypad in the wrong place, so the last real one is
                // kept.
                if (next > 0) setKeypadHeight(next);
              }}
            />
            {placed.caret && <View style={[styles.caret, caretStyles[placed.caret]]} />}
          </View>
        )}
      </Modal>
    </View>
  );
}

function Cursor({ color = '#111' }: { color?: string }) {
  const opacity = useSharedValue(1);
  const blinkStyle = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  useEffect(() => {
    // Fades out in 520 ms and back in as long again: -1 repeats without end, and `true` reverses
    // each run instead of jumping back to full.
    opacity.set(withRepeat(withTiming(0, { duration: 520, easing: Easing.linear }), -1, true));
    // The repeat doesn't end by itself, so it is stopped on unmounting.
    return () => cancelAnimation(opacity);
  }, [opacity]);
  return <Animated.View style={[styles.cursor, { backgroundColor: color }, blinkStyle]} />;
}

const styles = StyleSheet.create({
  field: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: '#d9d9d9',
    backgroundColor: normalColors.white,
  },
  focused: { borderColor: normalColors.themePrimary },
  disabled: { opacity: 0.5 },
  text: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  cursor: { width: 1.5, height: 18, marginHorizontal: 1 },
  popup: { position: 'absolute' },
  caret: { width: 0, height: 0, borderColor: 'transparent' },
});

/** The caret stands on its side of the keypad. */
const popupDirections = StyleSheet.create({
  none: {},
  bottom: { flexDirection: 'column', alignItems: 'stretch' },
  top: { flexDirection: 'column-reverse', alignItems: 'stretch' },
  right: { flexDirection: 'row', alignItems: 'center' },
  left: { flexDirection: 'row-reverse', alignItems: 'center' },
});

/**
 * Triangles made of borders on a box without size: for `bottom`, the white top border between two
 * transparent sides points down, 24 wide and 12 high. These must follow `styles.caret`, whose
 * transparent colour they override on one side.
 */
const caretStyles = StyleSheet.create({
  bottom: {
    alignSelf: 'center',
    borderLeftWidth: CARET,
    borderRightWidth: CARET,
    borderTopWidth: CARET,
    borderTopColor: normalColors.white,
  },
  top: {
    alignSelf: 'center',
    borderLeftWidth: CARET,
    borderRightWidth: CARET,
    borderBottomWidth: CARET,
    borderBottomColor: normalColors.white,
  },
  right: {
    borderTopWidth: CARET,
    borderBottomWidth: CARET,
    borderLeftWidth: CARET,
    borderLeftColor: normalColors.white,
  },
  left: {
    borderTopWidth: CARET,
    borderBottomWidth: CARET,
    borderRightWidth: CARET,
    borderRightColor: normalColors.white,
  },
});

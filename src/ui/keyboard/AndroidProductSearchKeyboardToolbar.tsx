/*
 * Draws a bar with two buttons on the keyboard, in one of two ways chosen at mount. With the
 * host's native view, its events tell where the keyboard is, and a layout switch hides the
 * keyboard, waits for the host to report it hidden, then sets the new type and shows it again.
 * Without that view the bar follows React Native's keyboard events and changes the type directly.
 * Both ways pass the bar and its measured place to KeyboardToolbarPortal and store the chosen type
 * for later reads.
 */
import { type ComponentType, type ReactNode, type Ref, useEffect, useRef, useState } from 'react';
import {
  findNodeHandle,
  Keyboard,
  type KeyboardMetrics,
  type NativeSyntheticEvent,
  Platform,
  requireNativeComponent,
  StyleSheet,
  TextInput,
  UIManager,
  View,
  type ViewProps,
} from 'react-native';
import { RectButton } from 'react-native-gesture-handler';
import { measurePlace } from '../anchored/useAnchorFrame';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { KeyboardToolbarPortal } from './KeyboardToolbarWindow';
import {
  getAndroidProductSearchKeyboardType,
  type ProductSearchKeyboardType,
  storeProductSearchKeyboardType,
} from './productSearchKeyboard';
import type { NativeInput } from './useInputKeyboard';

const VIEW_NAME = 'QXProductSearchKeyboardToolbar';
const FIRST_NATIVE_API_LEVEL = 30;
/** How long the host may take to hide the keyboard before a switch is given up. */
const SWITCH_TIMEOUT = 1000;
const RIPPLE = 'rgba(34, 136, 254, 0.12)';

interface Props {
  enabled: boolean;
  input: NativeInput | null;
  onDone: () => void;
}

interface KeyboardPlace {
  top: number;
  height: number;
}

interface VisibilityEvent {
  visible: boolean;
  keyboardTop?: number;
  keyboardHeight?: number;
}

interface HostToolbarProps extends ViewProps {
  ref?: Ref<View>;
  searchFocused: boolean;
  onKeyboardVisibilitySettled: (event: NativeSyntheticEvent<VisibilityEvent>) => void;
}

/**
 * Keeps the input it was asked for, so that a late report isn't applied to another field.
 */
interface PendingSwitch {
  input: NativeInput;
  type: ProductSearchKeyboardType;
  timer: ReturnType<typeof setTimeout>;
}

/** The host's view where it offers one: it alone can reopen the keyboard with another layout. */
let hostToolbar: ComponentType<HostToolbarProps> | undefined;

function findHostToolbar(): ComponentType<HostToolbarProps> | undefined {
  if (Platform.OS !== 'android' || Number(Platform.Version) < FIRST_NATIVE_API_LEVEL) return undefined;
  if (!UIManager.hasViewManagerConfig(VIEW_NAME)) return undefined;
  // Kept for later mounts: React Native throws when the same native view name is registered twice.
  hostToolbar ??= requireNativeComponent<HostToolbarProps>(VIEW_NAME) as ComponentType<HostToolbarProps>;
  return hostToolbar;
}

/** Switches between number pad and full keyboard, and ends the entry. */
export function AndroidProductSearchKeyboardToolbar({ enabled, input, onDone }: Props) {
  const t = useTranslate();
  // Looked up on mount only, so a mounted toolbar can't change from one way of drawing to the
  // other.
  const [HostToolbar] = useState(findHostToolbar);
  const [keyboard, setKeyboard] = useState<KeyboardPlace | null>(() =>
    HostToolbar ? null : placeOf(Keyboard.metrics()),
  );
  const [size, setSize] = useState<{ height: number; top?: number }>({ height: 0 });
  const view = useRef<View>(null);
  const pending = useRef<PendingSwitch>(undefined);
  /** As the host last reported it. */
  const keyboardShown = useRef<boolean>(undefined);

  // A field that is focused already gets the stored type here, as another field may have changed
  // it. The cleanup gives up a pending switch when the input changes or the toolbar is disabled or
  // unmounted, so its timer doesn't outlive it.
  useEffect(() => {
    if (!enabled) keyboardShown.current = undefined;
    else if (input && isFocused(input)) setKeyboardType(input, getAndroidProductSearchKeyboardType());
    return () => dropSwitch(pending);
  }, [enabled, input]);

  useEffect(() => {
    if (HostToolbar) return;
    const shown = Keyboard.addListener('keyboardDidShow', event =>
      setKeyboard(placeOf(event.endCoordinates)),
    );
    // Keeps the measured height but drops the top, which would be stale at the next opening until
    // the bar is laid out again.
    const hidden = Keyboard.addListener('keyboardDidHide', () => {
      setKeyboard(null);
      setSize(({ height }) => ({ height }));
    });
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, [HostToolbar]);

  function switchKeyboard() {
    // `false` means that the host reported the keyboard hidden; `undefined` means no report yet
    // and lets the press through to the direct change below.
    if (pending.current || keyboardShown.current === false || !input || !isFocused(input)) return;
    const type = getAndroidProductSearchKeyboardType() === 'default' ? 'number-pad' : 'default';
    if (HostToolbar && view.current && keyboardShown.current) {
      // If no hidden report comes in time, the switch is forgotten without storing the type, and a
      // new press can start another.
      const timer = setTimeout(() => dropSwitch(pending), SWITCH_TIMEOUT);
      pending.current = { input, type, timer };
      // The second half runs in followHostKeyboard, once the keyboard is reported hidden.
      commandKeyboard(view.current, false);
    } else {
      storeProductSearchKeyboardType(type);
      setKeyboardType(input, type);
    }
  }

  function followHostKeyboard({ nativeEvent }: NativeSyntheticEvent<VisibilityEvent>) {
    const { visible, keyboardTop, keyboardHeight } = nativeEvent;
    keyboardShown.current = visible;
    if (visible) {
      const metrics = Keyboard.metrics();
      setKeyboard({
        top: keyboardTop ?? metrics?.screenY ?? 0,
        height: keyboardHeight ?? metrics?.height ?? 0,
      });
      return;
    }
    setKeyboard(null);
    // Read before dropSwitch clears the ref. Dropping comes before the checks, so that each way
    // out below leaves neither timer nor pending switch.
    const switching = pending.current;
    dropSwitch(pending);
    // An ordinary hide ends here, as does a switch whose field was replaced or lost focus; the
    // keyboard then stays closed.
    if (!switching || !view.current || switching.input !== input || !isFocused(switching.input)) return;
    storeProductSearchKeyboardType(switching.type);
    // The type has to be set before the keyboard is shown again, or it would open with the old
    // layout.
    setKeyboardType(switching.input, switching.type);
    commandKeyboard(view.current, true);
  }

  function measure(height: number) {
    // The host's bar needs no measured top: with the keyboard's top at 500 and a bar height of 44,
    // the render works out 456.
    if (HostToolbar) setSize({ height });
    else measurePlace(view.current, (_x, top) => setSize({ height, top }));
  }

  // The host's view stays mounted without a keyboard, since its event is what reports one. The
  // app's own bar goes away at height 0 or without a keyboard, yet a negative height is truthy and
  // keeps it.
  if (!enabled || (!HostToolbar && (!input || !keyboard?.height))) return null;

  const Button = HostToolbar ? HostButton : AppButton;
  const buttons = (
    <>
      <Button testID="product-search-switch-keyboard" onPress={switchKeyboard}>
        <Text style={styles.label}>{t('switch_keyboard')}</Text>
      </Button>
      <Button
        testID="product-search-keyboard-done"
        style={styles.done}
        onPress={() => {
          // Ignores a press that arrives after focus has moved, so that onDone isn't run for a
          // field no longer edited.
          if (input && isFocused(input)) onDone();
        }}
      >
        <Text style={[styles.label, styles.doneLabel]}>{t('complete')}</Text>
      </Button>
    </>
  );

  return (
    <KeyboardToolbarPortal
      focused={input !== null}
      height={size.height}
      top={HostToolbar ? keyboard && keyboard.top - size.height : size.top}
      keyboardHeight={keyboard?.height}
    >
      {HostToolbar ? (
        <HostToolbar
          ref={view}
          searchFocused={input !== null}
          onKeyboardVisibilitySettled={followHostKeyboard}
          onLayout={event => measure(event.nativeEvent.layout.height)}
          style={styles.toolbar}
        >
          {buttons}
        </HostToolbar>
      ) : (
        <View
          ref={view}
          onLayout={event => measure(event.nativeEvent.layout.height)}
          // One that floats tells of a height below 0.
          style={[styles.toolbar, { bottom: Math.max(0, keyboard?.height ?? 0) }]}
        >
          {buttons}
        </View>
      )}
    </KeyboardToolbarPortal>
  );
}

interface ButtonProps {
  testID: string;
  onPress: () => void;
  style?: object;
  children: ReactNode;
}

/** Inside the host's view only native buttons get the touches. */
function HostButton({ style, ...props }: ButtonProps) {
  return (
    <RectButton accessibilityRole="button" rippleColor={RIPPLE} style={[styles.button, style]} {...props} />
  );
}

function AppButton({ style, ...props }: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      style={({ pressed }) => [styles.button, style, pressed && styles.pressed]}
      {...props}
    />
  );
}

function placeOf(metrics: KeyboardMetrics | undefined): KeyboardPlace | null {
  return metrics ? { top: metrics.screenY, height: metrics.height } : null;
}

function isFocused(input: NativeInput): boolean {
  return TextInput.State.currentlyFocusedInput() === input;
}

/** At once, on the native input: a redraw would come after the keyboard. */
function setKeyboardType(input: NativeInput, keyboardType: ProductSearchKeyboardType): void {
  input.setNativeProps({ keyboardType });
}

function commandKeyboard(view: View, visible: boolean): void {
  UIManager.dispatchViewManagerCommand(findNodeHandle(view), 'setKeyboardVisible', [visible]);
}

/**
 * May be called with nothing pending, as clearTimeout ignores undefined.
 */
function dropSwitch(pending: { current: PendingSwitch | undefined }): void {
  clearTimeout(pending.current?.timer);
  pending.current = undefined;
}

const styles = StyleSheet.create({
  toolbar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    zIndex: 1,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 4,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: '#c8c8cc',
    backgroundColor: '#f7f7f8',
  },
  button: { height: 40, justifyContent: 'center', paddingHorizontal: 10 },
  pressed: { opacity: 0.75 },
  label: { fontSize: 18, lineHeight: 24, textAlign: 'center', color: normalColors.themePrimary },
  done: { minWidth: 58, alignItems: 'flex-end' },
  doneLabel: { fontWeight: '600' },
});

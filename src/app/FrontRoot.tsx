import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import {
  BackHandler,
  DeviceEventEmitter,
  type GestureResponderEvent,
  Keyboard,
  StyleSheet,
  View,
} from 'react-native';
import { noteTouch } from '#/ui/quickTaps';

type FocusEvent = 'focus' | 'blur';

/** The open roots. The one in front is the last. */
const roots: Root[] = [];

/** For so long a touch beneath may be the second tap on what has opened the newest root. */
const SETTLED = 500;
let newestSince = Number.NEGATIVE_INFINITY;

/** What React Navigation asks of a navigator's parent. */
class Root {
  /** It will lie in front as soon as it is drawn: its screens needn't be drawn twice for that. */
  private isOpening = true;
  private readonly listeners = { focus: new Set<() => void>(), blur: new Set<() => void>() };

  readonly isFocused = () => this.isOpening || roots.at(-1) === this;
  readonly canGoBack = () => false;
  readonly addListener = (event: FocusEvent, listener: () => void) => {
    this.listeners[event]?.add(listener);
    return () => this.listeners[event]?.delete(listener);
  };

  tell(event: FocusEvent): void {
    for (const listener of [...this.listeners[event]]) listener();
  }

  comeToFront(): void {
    this.isOpening = false;
    const covered = roots.at(-1);
    if (covered === this) return;
    leaveRow(this);
    roots.push(this);
    forgetKeyboard();
    covered?.tell('blur');
  }

  close(): void {
    const wasInFront = this.isFocused();
    leaveRow(this);
    if (!wasInFront) return;
    forgetKeyboard();
    roots.at(-1)?.tell('focus');
  }
}

interface Props {
  /** Never shown, so that it covers nothing. */
  isPreload: boolean;
  children: ReactNode;
}

/**
 * The host may open several roots, one over the other. Around a root's navigator this makes its screens have the focus
 * only while the root is in front, and never again once it has closed. In front is the newest root, or an older one as
 * soon as it is touched: a host may keep a root that it no longer shows.
 */
export function FrontRoot({ isPreload, children }: Props) {
  const [root] = useState(() => (isPreload ? undefined : new Root()));

  // Before the first effect of any screen, whose back listeners are then asked before this one.
  useLayoutEffect(() => {
    if (!root) return;
    root.comeToFront();
    newestSince = performance.now();
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      if (!root.isFocused()) return false;
      BackHandler.exitApp();
      return true;
    });
    return () => {
      subscription.remove();
      root.close();
    };
  }, [root]);

  // The screens listen by now. With a parent the navigator doesn't tell them of the first focus.
  useEffect(() => {
    if (root?.isFocused()) root.tell('focus');
  }, [root]);

  return (
    <NavigationContext value={root as unknown as NavigationProp<ParamListBase> | undefined}>
      <View
        style={styles.fill}
        // Asked at each touch, also of a popup's: nothing in the root can keep it from here.
        onStartShouldSetResponderCapture={event => {
          noteTouch(event);
          if (root && !root.isFocused() && isMeantForRoot(event)) {
            root.comeToFront();
            root.tell('focus');
          }
          return false;
        }}
      >
        {children}
      </View>
    </NavigationContext>
  );
}

/** By the time of the touch itself: a busy phone hears of it late. */
function isMeantForRoot({ nativeEvent }: GestureResponderEvent): boolean {
  return nativeEvent.timestamp - newestSince >= SETTLED;
}

/**
 * Android tells nobody of a keyboard that goes with its window, and React Native would take it for open ever after. Its
 * field loses the focus, as when another page opens within the root: else Android might open the keyboard again as the
 * window returns, and not tell of that either.
 */
function forgetKeyboard(): void {
  if (!Keyboard.isVisible()) return;
  Keyboard.dismiss();
  if (Keyboard.isVisible()) DeviceEventEmitter.emit('keyboardDidHide');
}

function leaveRow(root: Root): void {
  const at = roots.indexOf(root);
  if (at >= 0) roots.splice(at, 1);
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

import { createContext, type Ref, useContext, useRef, useState } from 'react';
import { Pressable as NativePressable, Platform, type PressableProps, type View } from 'react-native';
import { countTap, forgetTaps, timeOf } from './quickTaps';

interface Props extends PressableProps {
  ref?: Ref<View>;
  /** What is pressed in turn, such as the keys of a number pad, has one name: quick taps then count for each of them. */
  kind?: string;
  /** Stands for a field until that is edited, and takes every tap like it. */
  isField?: boolean;
  /** Takes no second press within a second: what the first one opens elsewhere takes its time, and the button stays. */
  pauses?: boolean;
}

const PAUSE = 1000;

/** Whether what holds the buttons has been left: a popup can still be seen, and touched, while it moves out. */
export const HasLeftContext = createContext((): boolean => false);

/** Whatever can be pressed. The second of two quick taps never reaches another thing than the first. */
export function Pressable({ kind, isField = false, pauses = false, onPress, ...rest }: Props) {
  const [own] = useState(() => ({}));
  const hasLeft = useContext(HasLeftContext);
  const handledAt = useRef(Number.NEGATIVE_INFINITY);
  if (rest.disabled && rest.accessibilityRole === 'button' && Platform.OS === 'android') {
    return <NativePressable {...rest} {...withoutEffect(rest)} />;
  }
  return (
    <NativePressable
      {...rest}
      onPress={
        onPress &&
        (event => {
          if (isField) forgetTaps();
          if (!countTap(kind ?? own, event) || hasLeft()) return;
          // A busy phone handles a second tap late.
          if (pauses && timeOf(event) - handledAt.current < PAUSE) return;
          onPress(event);
          handledAt.current = performance.now();
        })
      }
    />
  );
}

/**
 * Android leaves the touch of a disabled button to what lies around it, and a "minus" at 0 would press its row. So it is
 * taken there, and comes to nothing. The end of a press that began earlier is still told.
 */
function withoutEffect({ style, children }: PressableProps): PressableProps {
  const atRest = { pressed: false };
  return {
    disabled: undefined,
    'aria-disabled': true,
    android_disableSound: true,
    android_ripple: undefined,
    onPress: () => {},
    onPressIn: undefined,
    onLongPress: undefined,
    style: typeof style === 'function' ? () => style(atRest) : style,
    children: typeof children === 'function' ? () => children(atRest) : children,
  };
}

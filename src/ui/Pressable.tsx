import { createContext, type Ref, useContext, useRef, useState } from 'react';
import { Pressable as NativePressable, type PressableProps, type View } from 'react-native';
import { countTap } from './quickTaps';

interface Props extends PressableProps {
  ref?: Ref<View>;
  /** What is pressed in turn, such as the keys of a number pad, has one name: quick taps then count for each of them. */
  kind?: string;
  /** Takes no second press within a second: what the first one opens elsewhere takes its time, and the button stays. */
  pauses?: boolean;
}

const PAUSE = 1000;

/** Whether what holds the buttons has been left: a popup can still be seen, and touched, while it moves out. */
export const HasLeftContext = createContext((): boolean => false);

/** Whatever can be pressed. The second of two quick taps never reaches another thing than the first. */
export function Pressable({ kind, pauses = false, onPress, ...rest }: Props) {
  const [own] = useState(() => ({}));
  const hasLeft = useContext(HasLeftContext);
  const pressedAt = useRef(Number.NEGATIVE_INFINITY);
  return (
    <NativePressable
      {...rest}
      onPress={
        onPress &&
        (event => {
          if (!countTap(kind ?? own, event) || hasLeft()) return;
          if (pauses && performance.now() - pressedAt.current < PAUSE) return;
          pressedAt.current = performance.now();
          onPress(event);
        })
      }
    />
  );
}

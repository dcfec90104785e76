import { type Ref, useState } from 'react';
import { Pressable as NativePressable, type PressableProps, type View } from 'react-native';
import { countTap } from './quickTaps';

interface Props extends PressableProps {
  ref?: Ref<View>;
  /** What is pressed in turn, such as the keys of a number pad, has one name: quick taps then count for each of them. */
  kind?: string;
}

/** Whatever can be pressed. The second of two quick taps never reaches another thing than the first. */
export function Pressable({ kind, onPress, ...rest }: Props) {
  const [own] = useState(() => ({}));
  return (
    <NativePressable
      {...rest}
      onPress={
        onPress &&
        (event => {
          if (countTap(kind ?? own, event)) onPress(event);
        })
      }
    />
  );
}

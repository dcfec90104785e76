import { createContext, type ReactNode, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import type { SwipeMotion } from './swipeMotion';

const DRAG_OFFSET = 12;
const SCROLL_OFFSET = 8;
const NEVER = 9999;

export interface SwipeAreaController {
  /** Of the innermost row under a finger that has just come down. */
  touch(row: SwipeMotion): void;
  /** Only an open row follows a drag to the right. */
  setRowOpen(isOpen: boolean): void;
}

export const SwipeAreaContext = createContext<SwipeAreaController | undefined>(undefined);

interface Props {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** One drag recogniser for all `SwipeRow`s in it: one for each row makes long lists slow. */
export function SwipeArea({ children, style }: Props) {
  const touched = useRef<SwipeMotion>(undefined);
  const dragged = useRef<SwipeMotion>(undefined);
  const [isRowOpen, setRowOpen] = useState(false);
  const [controller] = useState(
    (): SwipeAreaController => ({
      touch(row) {
        touched.current = row;
      },
      setRowOpen,
    }),
  );
  const pan = usePanGesture({
    disableReanimated: true,
    activeOffsetX: [-DRAG_OFFSET, isRowOpen ? DRAG_OFFSET : NEVER],
    failOffsetY: [-SCROLL_OFFSET, SCROLL_OFFSET],
    onActivate() {
      dragged.current = touched.current;
      dragged.current?.grab();
    },
    onUpdate: ({ translationX }) => dragged.current?.drag(translationX),
    onDeactivate: ({ translationX, velocityX, canceled }) =>
      canceled ? dragged.current?.drop() : dragged.current?.release(translationX, velocityX),
    onFinalize() {
      dragged.current = undefined;
    },
  });
  return (
    <SwipeAreaContext value={controller}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View
          style={style}
          onStartShouldSetResponderCapture={() => {
            // Rows under the finger hear of it after this.
            touched.current = undefined;
            return false;
          }}
        >
          {children}
        </View>
      </GestureDetector>
    </SwipeAreaContext>
  );
}

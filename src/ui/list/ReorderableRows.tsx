import { FlashList, type FlashListRef } from '@shopify/flash-list';
import {
  createContext,
  type ReactElement,
  type ReactNode,
  use,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useFrameCallback,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { dragScroll, dropIndex, roomFor } from './rowDrag';

/** Less than a finger rests that only means to scroll. */
const LONG_PRESS = 260;

interface Props<Row> {
  rows: readonly Row[];
  /** The same for every row. */
  rowHeight: number;
  keyOf: (row: Row) => string;
  /** A row that takes presses itself also takes a long one, else it is pressed when it is put down. */
  renderRow: (row: Row) => ReactElement;
  /** Nothing moves unless the owner then gives the rows in their new order. */
  onMove: (from: number, to: number) => void;
  onScrollBeginDrag?: () => void;
}

interface Drag {
  /** -1: none is carried. */
  from: SharedValue<number>;
  to: SharedValue<number>;
  rowHeight: number;
}

const DragContext = createContext<Drag | null>(null);

/** A list whose rows are picked up by a long press and put down elsewhere. One recogniser serves the whole list. */
export function ReorderableRows<Row>({
  rows,
  rowHeight,
  keyOf,
  renderRow,
  onMove,
  onScrollBeginDrag,
}: Props<Row>) {
  const list = useRef<FlashListRef<Row>>(null);
  const [carried, setCarried] = useState<Row | null>(null);
  const from = useSharedValue(-1);
  const to = useSharedValue(-1);
  /** Of the finger, from the list's upper edge. */
  const finger = useSharedValue(0);
  /** Where the finger holds the row. */
  const grip = useSharedValue(0);
  const scrolled = useSharedValue(0);
  const height = useSharedValue(0);
  const [drag] = useState<Drag>(() => ({ from, to, rowHeight }));
  const count = rows.length;

  function pickUp(index: number) {
    setCarried(rows[index] ?? null);
  }
  function putDown(start: number, end: number) {
    const held = rows[start];
    // The list may have been loaded anew meanwhile.
    const isSame = carried !== null && held !== undefined && keyOf(held) === keyOf(carried);
    if (isSame && start !== end) onMove(start, end);
    setCarried(null);
  }
  function scrollBy(distance: number) {
    const offset = (list.current?.getAbsoluteLastScrollOffset() ?? 0) + distance;
    list.current?.scrollToOffset({ offset, animated: false });
  }
  // Together with the rows' new places: a moment earlier or later they would jump.
  useLayoutEffect(() => {
    if (carried === null) from.set(-1);
  }, [carried, from]);

  const follow = () => {
    'worklet';
    to.set(dropIndex(finger.get() - grip.get() + scrolled.get(), rowHeight, count));
  };
  const edgeScroll = useFrameCallback(({ timeSincePreviousFrame }) => {
    'worklet';
    if (from.get() < 0) return;
    const distance = dragScroll(finger.get(), height.get(), timeSincePreviousFrame ?? 0);
    if (distance !== 0) scheduleOnRN(scrollBy, distance);
    follow();
  }, false);
  useEffect(() => edgeScroll.setActive(carried !== null), [edgeScroll, carried]);

  const pan = usePanGesture({
    activateAfterLongPress: LONG_PRESS,
    onActivate: event => {
      'worklet';
      const index = Math.floor((event.y + scrolled.get()) / rowHeight);
      if (index >= count) return;
      finger.set(event.y);
      grip.set(event.y + scrolled.get() - index * rowHeight);
      to.set(index);
      from.set(index);
      scheduleOnRN(pickUp, index);
    },
    onUpdate: event => {
      'worklet';
      finger.set(event.y);
      follow();
    },
    onDeactivate: event => {
      'worklet';
      const start = from.get();
      if (start >= 0) scheduleOnRN(putDown, start, event.canceled ? start : to.get());
    },
  });
  const carriedStyle = useAnimatedStyle(() => ({ transform: [{ translateY: finger.get() - grip.get() }] }));

  return (
    <DragContext value={drag}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View
          collapsable={false}
          style={styles.list}
          onLayout={event => height.set(event.nativeEvent.layout.height)}
        >
          <FlashList
            ref={list}
            data={rows}
            keyExtractor={keyOf}
            keyboardShouldPersistTaps="handled"
            maintainVisibleContentPosition={{ disabled: true }}
            renderItem={({ item, index }) => <Place index={index}>{renderRow(item)}</Place>}
            scrollEventThrottle={16}
            onScroll={event => scrolled.set(event.nativeEvent.contentOffset.y)}
            onScrollBeginDrag={onScrollBeginDrag}
          />
        </View>
      </GestureDetector>
      {carried !== null && (
        <Animated.View testID="carried-row" pointerEvents="none" style={[styles.carried, carriedStyle]}>
          {renderRow(carried)}
        </Animated.View>
      )}
    </DragContext>
  );
}

/** Makes room for the carried row, whose own place stays empty. */
function Place({ index, children }: { index: number; children: ReactNode }) {
  const drag = use(DragContext);
  const place = useSharedValue(index);
  useLayoutEffect(() => place.set(index), [place, index]);
  const style = useAnimatedStyle(() => {
    const start = drag?.from.get() ?? -1;
    if (!drag || start < 0) return { opacity: 1, transform: [{ translateY: 0 }] };
    const shift = roomFor(place.get(), start, drag.to.get()) * drag.rowHeight;
    return {
      opacity: place.get() === start ? 0 : 1,
      transform: [{ translateY: withTiming(shift, { duration: 150 }) }],
    };
  });
  return <Animated.View style={style}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  carried: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.3)',
    elevation: 6,
  },
});

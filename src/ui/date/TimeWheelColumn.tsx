/*
 * Draws one column of values that turns under the finger and reports the value in its middle. Each
 * scroll event goes to settle, which reports a new value at once; snapping to the row waits for
 * the end of momentum or for a short pause. A ref holds the last reported value and the phase of
 * the movement, so that a selectedValue coming back from the parent does not pull the wheel away
 * from the finger.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { Text } from '../Text';
import { normalColors } from '../theme';

export const TIME_WHEEL_ITEM_HEIGHT = 46;
/**
 * Five rows, an odd number, leave two above and two below the middle one.
 */
export const TIME_WHEEL_HEIGHT = 5 * TIME_WHEEL_ITEM_HEIGHT;
/** Lets the first and the last value stand in the middle. */
const EDGE_SPACE = 2 * TIME_WHEEL_ITEM_HEIGHT;
const SETTLE_DELAY = 80;

interface Props {
  values: readonly string[];
  selectedValue: string;
  onSelect: (value: string) => void;
}

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** A wheel that snaps to a value; the choice follows the finger. */
export function TimeWheelColumn({ values, selectedValue, onSelect }: Props) {
  const selectedIndex = Math.max(0, values.indexOf(selectedValue));
  const wheel = useRef<ScrollView>(null);
  // Kept apart from selectedValue so that the highlight follows the wheel by its own state.
  const [shownValue, setShownValue] = useState(selectedValue);
  // isDragged stays true through momentum as well; it means that the user's movement is not over
  // yet.
  const state = useRef({ reported: selectedValue, isDragged: false, hasMomentum: false });
  const settleTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  function scrollTo(index: number, animated: boolean) {
    wheel.current?.scrollTo({ y: index * TIME_WHEEL_ITEM_HEIGHT, animated });
  }

  // Reports the value nearest to the offset, and with snaps also glides to it. Offset 100 gives
  // round(100 / 46) = 2, whose place is 92. Clamping covers pulls past either end, and an empty
  // list yields undefined and reports nothing.
  function settle(offset: number, snaps: boolean) {
    const index = Math.min(values.length - 1, Math.max(0, Math.round(offset / TIME_WHEEL_ITEM_HEIGHT)));
    const value = values[index];
    if (value !== undefined && value !== state.current.reported) {
      state.current.reported = value;
      setShownValue(value);
      onSelect(value);
    }
    if (snaps) scrollTo(index, true);
  }

  // Each call replaces the timer, so the offset of the last event is the one that counts.
  function settleSoon(offset: number) {
    clearTimeout(settleTimer.current);
    settleTimer.current = setTimeout(() => {
      if (state.current.hasMomentum) return;
      // After a drag without momentum no other event ends the movement, so the flag falls here.
      state.current.isDragged = false;
      settle(offset, true);
    }, SETTLE_DELAY);
  }

  // Reads the current props without being a dependency of the effect. The value is stored as
  // reported first, so the jump that may follow does not report it again.
  const takeSelected = useEffectEvent(() => {
    state.current.reported = selectedValue;
    setShownValue(selectedValue);
    if (!state.current.isDragged) scrollTo(selectedIndex, false);
  });
  // Also runs on mounting, where it repeats the starting offset.
  useEffect(() => {
    takeSelected();
  }, [selectedValue, selectedIndex]);
  useEffect(() => () => clearTimeout(settleTimer.current), []);

  const offsetOf = (event: ScrollEvent) => event.nativeEvent.contentOffset.y;
  return (
    <View style={styles.wheel}>
      <ScrollView
        ref={wheel}
        contentContainerStyle={styles.values}
        contentOffset={{ x: 0, y: selectedIndex * TIME_WHEEL_ITEM_HEIGHT }}
        decelerationRate="fast"
        nestedScrollEnabled={true}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        snapToInterval={TIME_WHEEL_ITEM_HEIGHT}
        onScroll={event => {
          // Reports without snapping, since an animated scroll here would fight the movement.
          settle(offsetOf(event), false);
          // Where nobody drags, nobody tells either that the wheel has stopped between two rows.
          if (!state.current.isDragged) settleSoon(offsetOf(event));
        }}
        onScrollBeginDrag={() => {
          state.current.isDragged = true;
          clearTimeout(settleTimer.current);
        }}
        onScrollEndDrag={event => settleSoon(offsetOf(event))}
        onMomentumScrollBegin={() => {
          // Momentum takes over from the timer that the end of the drag has started.
          Object.assign(state.current, { isDragged: true, hasMomentum: true });
          clearTimeout(settleTimer.current);
        }}
        onMomentumScrollEnd={event => {
          Object.assign(state.current, { isDragged: false, hasMomentum: false });
          settle(offsetOf(event), true);
        }}
      >
        {values.map((value, at) => (
          <View key={value} style={styles.row}>
            <Text
              allowFontScaling={false}
              style={value === shownValue ? styles.chosen : lookAt(Math.abs(at - selectedIndex))}
            >
              {value}
            </Text>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * Fades the values by their distance from the selected row; from 3 rows on the look stays the
 * same.
 */
function lookAt(distance: number) {
  if (distance === 1) return styles.near;
  return distance === 2 ? styles.further : styles.far;
}

const styles = StyleSheet.create({
  wheel: { flex: 1, height: TIME_WHEEL_HEIGHT },
  values: { paddingVertical: EDGE_SPACE },
  row: { height: TIME_WHEEL_ITEM_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  chosen: { color: normalColors.themePrimary, fontSize: 26, fontWeight: '600' },
  near: { color: '#55565B', fontSize: 20 },
  further: { color: '#A8A8AD', fontSize: 19 },
  far: { color: '#C9C9CC', fontSize: 18 },
});

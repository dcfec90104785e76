/*
 * Draws one turning column of the date picker and reports the row that stands in its middle band.
 * Scroll events, taps and a changed selected prop all meet in one mutable ref, which holds the
 * offset, whether the user is moving the list, the row a tap is heading for and the value last
 * reported. Scrolling reports each new nearest row at once through select, and settle later aligns
 * the list with a row. A tap reports its row first and then glides there, while follow keeps
 * silent about the rows passed. The ref causes no redraw; what is highlighted comes from selected.
 */
import { memo, useEffect, useRef } from 'react';
import { FlatList, type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';
import type { Wheel, WheelKind, WheelRow } from './dateTimeWheels';

const ROW_HEIGHT = 42;
/**
 * Must be odd, so that a row stands in the middle. With 7 rows the edge space is (294 - 42) / 2 =
 * 126, three whole rows; with 6 it would be two and a half.
 */
const VISIBLE_ROWS = 7;
export const WHEEL_HEIGHT = ROW_HEIGHT * VISIBLE_ROWS;
/** Lets the first and the last row stand in the middle. */
const EDGE_SPACE = (WHEEL_HEIGHT - ROW_HEIGHT) / 2;
/**
 * Turns a selected index into the index of the topmost visible row for initialScrollIndex. For row
 * 10 the list starts at row 7, whose layout offset is 126 + 7 * 42 = 420, the same as 10 * 42.
 */
const ROWS_ABOVE_BAND = EDGE_SPACE / ROW_HEIGHT;
/**
 * Milliseconds without a further scroll event before the wheel counts as stopped.
 */
const SETTLE_DELAY = 80;
/**
 * Offsets may be fractional, so a row counts as reached within half a unit.
 */
const ON_ROW = 0.5;

interface Props {
  wheel: Wheel;
  selected: string;
  unit: string;
  share: number;
  /**
   * Called while the wheel is still turning, once for each new row that becomes the nearest.
   */
  onSelect: (kind: WheelKind, value: string) => void;
}

export function DateTimeWheelColumn({ wheel, selected, unit, share, onSelect }: Props) {
  const { kind, rows } = wheel;
  // A selected value that is not among the rows gives -1, which becomes the first row.
  const selectedIndex = Math.max(
    0,
    rows.findIndex(row => row.value === selected),
  );
  const list = useRef<FlatList<WheelRow>>(null);
  // The offset is index * ROW_HEIGHT without the edge space: the padding already puts row 0 in the
  // band at offset 0. A tapTarget of -1 means that no tap is under way.
  const scroll = useRef({
    offset: selectedIndex * ROW_HEIGHT,
    moving: false,
    tapTarget: -1,
    reported: selected,
  });
  const settleTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  function select(index: number) {
    // The index is clamped because a list can be pulled past its ends. With no rows it becomes -1,
    // and the missing row ends the call.
    const row = rows[Math.min(rows.length - 1, Math.max(0, index))];
    // Scroll events come many times per row; comparing with the last reported value lets one call
    // through.
    if (!row || row.value === scroll.current.reported) return;
    scroll.current.reported = row.value;
    onSelect(kind, row.value);
  }

  function scrollTo(index: number, animated: boolean) {
    list.current?.scrollToOffset({ offset: index * ROW_HEIGHT, animated });
  }

  function nearestIndex(): number {
    return Math.min(rows.length - 1, Math.max(0, Math.round(scroll.current.offset / ROW_HEIGHT)));
  }

  // Ends a movement: reports the nearest row and glides to it if the list stands off it. At offset
  // 100 the nearest index is round(100 / 42) = 2, whose place is 84, so the list moves back by 16.
  function settle() {
    clearTimeout(settleTimer.current);
    scroll.current.moving = false;
    // A tap's own glide is still running and brings the list to its row, so it must not be
    // redirected.
    if (scroll.current.tapTarget >= 0) return;
    const index = nearestIndex();
    select(index);
    if (Math.abs(scroll.current.offset - index * ROW_HEIGHT) > ON_ROW) scrollTo(index, true);
  }

  function settleSoon() {
    clearTimeout(settleTimer.current);
    settleTimer.current = setTimeout(settle, SETTLE_DELAY);
  }

  function follow(event: NativeSyntheticEvent<NativeScrollEvent>) {
    const state = scroll.current;
    state.offset = event.nativeEvent.contentOffset.y;
    // During a tap's glide the rows passed are not reported, since press has already reported the
    // target. Reaching it clears the target, and later scroll events count again.
    if (state.tapTarget >= 0) {
      if (Math.abs(state.offset - state.tapTarget * ROW_HEIGHT) <= ON_ROW) state.tapTarget = -1;
      return;
    }
    select(nearestIndex());
    // Where a wheel stops between two rows nobody tells of it: a mouse wheel has no drag that ends.
    if (!state.moving) settleSoon();
  }

  function press(index: number) {
    clearTimeout(settleTimer.current);
    const state = scroll.current;
    state.moving = false;
    // On the row already at rest no scroll event would follow to clear the target, so none is set.
    // If another tap is still gliding, the list is heading elsewhere and must be sent to the new
    // row even when it is just passing it.
    if (state.tapTarget >= 0 || Math.abs(state.offset - index * ROW_HEIGHT) > ON_ROW) {
      state.tapTarget = index;
      scrollTo(index, true);
    }
    select(index);
  }

  // Brings the list to a selection that came from outside, and leaves it alone when the change is
  // the echo of its own report. If selected goes from 31 to 29 in a wheel starting at 01, the
  // offset jumps from 1260 to 1176.
  useEffect(() => {
    const state = scroll.current;
    state.reported = selected;
    if (state.tapTarget === selectedIndex) return;
    state.tapTarget = -1;
    if (state.moving || Math.abs(state.offset - selectedIndex * ROW_HEIGHT) <= ON_ROW) return;
    // A wheel that is still coming to rest on this very row is left alone.
    if (Math.round(state.offset / ROW_HEIGHT) === selectedIndex) return;
    // Stored before the scroll event arrives, so that onLayout and nearestIndex already work with
    // the new place.
    state.offset = selectedIndex * ROW_HEIGHT;
    scrollTo(selectedIndex, false);
  }, [selected, selectedIndex]);

  // A timer left running would call onSelect after the column is gone.
  useEffect(() => () => clearTimeout(settleTimer.current), []);

  return (
    <View style={[styles.column, { flex: share }]}>
      <FlatList
        ref={list}
        data={rows}
        extraData={selectedIndex}
        keyExtractor={row => row.value}
        renderItem={({ item, index }) => (
          <DateTimeWheelRow
            row={item}
            index={index}
            unit={unit}
            kind={kind}
            selected={item.value === selected}
            onPress={press}
          />
        )}
        getItemLayout={(_, index) => ({ length: ROW_HEIGHT, offset: EDGE_SPACE + index * ROW_HEIGHT, index })}
        initialScrollIndex={Math.max(0, selectedIndex - ROWS_ABOVE_BAND)}
        initialNumToRender={8}
        windowSize={3}
        maxToRenderPerBatch={4}
        contentContainerStyle={styles.rows}
        onLayout={() => scrollTo(Math.round(scroll.current.offset / ROW_HEIGHT), false)}
        onScroll={follow}
        onScrollBeginDrag={() => {
          clearTimeout(settleTimer.current);
          // The finger takes over from a tap that is still gliding.
          Object.assign(scroll.current, { moving: true, tapTarget: -1 });
        }}
        onScrollEndDrag={() => {
          // Covers a drag that ends without momentum; if momentum follows, its start clears this
          // timer.
          if (scroll.current.tapTarget < 0) settleSoon();
        }}
        onMomentumScrollBegin={() => {
          // Momentum events during a tap's glide must not mark the list as moved by the user.
          if (scroll.current.tapTarget >= 0) return;
          clearTimeout(settleTimer.current);
          scroll.current.moving = true;
        }}
        onMomentumScrollEnd={settle}
        scrollEventThrottle={16}
        decelerationRate="fast"
        snapToInterval={ROW_HEIGHT}
        nestedScrollEnabled={true}
        showsVerticalScrollIndicator={false}
      />
      <View
        pointerEvents="none"
        importantForAccessibility="no-hide-descendants"
        aria-hidden={true}
        style={styles.band}
      >
        <View style={kind === 'year' ? styles.yearSlot : styles.numberSlot} />
        <Text style={styles.unit}>{unit}</Text>
        {kind === 'day' && <View style={styles.weekdaySlot} />}
      </View>
    </View>
  );
}

interface RowProps {
  row: WheelRow;
  index: number;
  unit: string;
  kind: WheelKind;
  selected: boolean;
  onPress: (index: number) => void;
}

/** Redraws only for its own data: a turning wheel changes two rows. */
const DateTimeWheelRow = memo(function DateTimeWheelRow({
  row,
  index,
  unit,
  kind,
  selected,
  onPress,
}: RowProps) {
  // The unit slot stays empty here, because the band draws the unit once over the list and it does
  // not turn with the rows.
  return (
    <Pressable
      // Each tap brings another row under the finger.
      kind={`${kind} wheel`}
      accessibilityRole="button"
      accessibilityLabel={[row.label, unit, row.weekday].filter(Boolean).join(' ')}
      accessibilityState={{ selected }}
      onPress={() => onPress(index)}
      style={styles.row}
    >
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit={true}
        style={[
          kind === 'year' ? styles.yearSlot : styles.numberSlot,
          styles.number,
          selected && styles.chosenNumber,
        ]}
      >
        {row.label}
      </Text>
      <View style={styles.unitSlot} />
      {row.weekday !== undefined && (
        <Text numberOfLines={1} style={[styles.weekdaySlot, styles.weekday]}>
          {row.weekday}
        </Text>
      )}
    </Pressable>
  );
});

/**
 * Shared by the rows and the band, so that number, unit and weekday slots of the same widths line
 * up.
 */
const slotRow = { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' } as const;

const styles = StyleSheet.create({
  column: { height: WHEEL_HEIGHT },
  rows: { paddingVertical: EDGE_SPACE },
  row: { ...slotRow, height: ROW_HEIGHT },
  band: { ...slotRow, position: 'absolute', top: EDGE_SPACE, left: 0, right: 0, height: ROW_HEIGHT },
  numberSlot: { width: 25 },
  yearSlot: { width: 47 },
  unitSlot: { width: 18 },
  weekdaySlot: { width: 28, marginLeft: 2 },
  number: { fontSize: 16, color: '#333', textAlign: 'center' },
  chosenNumber: { fontSize: 20, fontWeight: '500', color: normalColors.themePrimary },
  unit: { width: 18, fontSize: 16, color: '#333' },
  weekday: { fontSize: 12, color: '#666' },
});

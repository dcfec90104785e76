/*
 * Draws the processes of an order as chips joined by arrows. A short row is a plain view that
 * wraps; a longer one goes into a horizontal scroller that starts at an offset computed from the
 * chips, the located process and the window's width. The chips get plain values and their index. A
 * tap sends that index back, and the chip found under it goes to the caller.
 */
import { memo, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useSameFunction } from '#/utils/useSameFunction';
import { type ChipState, computeFlowScrollOffset, type ProcessChip } from './orderChips';
import { TickMark } from './TickMark';

interface Props {
  /** Another order's chips begin at their own offset. */
  orderKey: string;
  chips: readonly ProcessChip[];
  /** So many and more stand in one row, which scrolls. */
  scrolledFrom: number;
  /**
   * Counts only for the row that scrolls, where it goes into the starting offset.
   */
  locatedProcess: string;
  onPress: (chip: ProcessChip) => void;
}

/** The way of the goods through their processes. */
export function ProcessChips({ orderKey, chips, scrolledFrom, locatedProcess, onPress }: Props) {
  // Part of the offset, so a turned device gets a new one.
  const { width } = useWindowDimensions();
  // The chips are memoized and must get the same function again, or each render of the row would
  // draw all of them. The chip is looked up at the tap; an index past the end of a list that has
  // become shorter finds nothing and is ignored.
  const press = useSameFunction((at: number) => {
    const chip = chips[at];
    if (chip) onPress(chip);
  });
  const drawn = chips.map((chip, at) => (
    <Chip
      // biome-ignore lint/suspicious/noArrayIndexKey: chips have no state, and a process may come twice.
      key={at}
      at={at}
      state={chip.state}
      isReached={chip.isReached}
      label={chip.label}
      quantity={chip.quantity}
      isLocated={chip.isLocated}
      hasWaiting={chip.hasWaiting}
      factoryName={chip.factoryName}
      isOrderCompleted={chip.isOrderCompleted}
      onPress={press}
    />
  ));
  // With scrolledFrom at 3, two chips wrap and three already scroll.
  if (chips.length < scrolledFrom) return <View style={[styles.row, styles.wrapping]}>{drawn}</View>;
  return (
    <ChipScroller orderKey={orderKey} offset={computeFlowScrollOffset(chips, locatedProcess, width)}>
      {drawn}
    </ChipScroller>
  );
}

interface ScrollerProps {
  orderKey: string;
  offset: number;
  children: React.ReactNode;
}

/**
 * The contentOffset gives the row its place at the start, and the effect puts it back when the
 * view is used again for another order or the offset changes.
 */
function ChipScroller({ orderKey, offset, children }: ScrollerProps) {
  const scroller = useRef<ScrollView>(null);
  // Where the row stands now, kept in a ref so that scrolling causes no render.
  const scrolledTo = useRef(0);
  useEffect(() => {
    // The key is named only to be a dependency. Suppose two orders both begin at 120 and the user
    // moved the first to 300: the offset doesn't change with the order, but the key does, so the
    // effect runs and moves the row from 300 back to 120.
    void orderKey;
    // Nothing moves if the row is there already. There is no animation, since a reused card would
    // otherwise be seen sliding to its place.
    if (scrolledTo.current !== offset) scroller.current?.scrollTo({ x: offset, animated: false });
  }, [orderKey, offset]);
  return (
    <ScrollView
      ref={scroller}
      horizontal={true}
      keyboardShouldPersistTaps="handled"
      contentOffset={{ x: offset, y: 0 }}
      onScroll={({ nativeEvent }) => {
        scrolledTo.current = nativeEvent.contentOffset.x;
      }}
      scrollEventThrottle={16}
      showsHorizontalScrollIndicator={false}
      style={styles.scroller}
      contentContainerStyle={styles.scrolled}
    >
      {children}
    </ScrollView>
  );
}

/**
 * The process itself stays with the parent, which finds the chip again by its index.
 */
interface ChipProps extends Omit<ProcessChip, 'process'> {
  at: number;
  onPress: (at: number) => void;
}

/**
 * Plain values alone: a card that takes over another's views then draws only what differs. The tabs of an order's detail
 * are chips, too.
 */
export const Chip = memo(function Chip(props: ChipProps) {
  // The arrow belongs to the chip after it and takes its colour from that chip's isReached. The
  // first chip has none, so four chips have three arrows.
  const { at, state, isReached, label, quantity, isLocated, hasWaiting, factoryName, onPress } = props;
  // Only a chip with hasWaiting fades under the finger, but onPress is called for the others as
  // well; what their tap does is up to the caller.
  return (
    <>
      {at > 0 && <Arrow isReached={isReached} />}
      <View style={styles.column}>
        <Pressable
          accessibilityRole="button"
          onPress={() => onPress(at)}
          style={({ pressed }) => [styles.chip, faces[state], pressed && hasWaiting && styles.pressed]}
        >
          {/* One text: hundreds of cards with up to seven of these fly past. */}
          <Text style={[styles.text, texts[state]]}>{quantity === '' ? label : `${label}\n${quantity}`}</Text>
        </Pressable>
        {isLocated && <View style={styles.located} />}
        {props.isOrderCompleted && <TickMark />}
        {factoryName !== '' && <Text style={styles.factory}>{factoryName}</Text>}
      </View>
    </>
  );
});

/**
 * The head is a box without size: a left border of 6 between transparent borders of 4 above and
 * below gives a triangle 6 wide and 8 high.
 */
function Arrow({ isReached }: { isReached: boolean }) {
  return (
    <View style={[styles.arrow, isReached && styles.reachedArrow]}>
      <View style={[styles.head, isReached && styles.reachedHead]} />
    </View>
  );
}

const GREEN = '#1fa463';
const GREY = '#c8c8c8';
const CHIP_WIDTH = 76;
/**
 * Half of it, 24, is also the arrow's distance from the top. This keeps the line at the middle of
 * the chip, even if the column grows by a bar, a tick or a factory name beneath it.
 */
const CHIP_HEIGHT = 48;
/** Of the card around: chips scroll through it. */
const CARD_MARGIN = 12;

const styles = StyleSheet.create({
  scroller: { marginHorizontal: -CARD_MARGIN },
  scrolled: { flexDirection: 'row', paddingHorizontal: CARD_MARGIN },
  row: { flexDirection: 'row' },
  wrapping: { flexWrap: 'wrap', rowGap: 8 },
  column: { width: CHIP_WIDTH, alignItems: 'center' },
  chip: {
    width: CHIP_WIDTH,
    height: CHIP_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 2,
    overflow: 'hidden',
    borderWidth: 1,
    borderRadius: 4,
  },
  pressed: { opacity: 0.6 },
  text: { fontSize: 12, lineHeight: 15, textAlign: 'center' },
  located: { width: 40, height: 3, marginTop: 4, borderRadius: 2, backgroundColor: GREEN },
  factory: { marginTop: 2, fontSize: 11, lineHeight: 14, textAlign: 'center', color: normalColors.grayText },
  /** A line whose end is the head. */
  arrow: { width: 18, height: 1, marginTop: CHIP_HEIGHT / 2, marginHorizontal: 2, backgroundColor: GREY },
  reachedArrow: { backgroundColor: GREEN },
  head: {
    position: 'absolute',
    top: -4,
    right: 0,
    borderTopWidth: 4,
    borderBottomWidth: 4,
    borderLeftWidth: 6,
    borderTopColor: 'transparent',
    borderBottomColor: 'transparent',
    borderLeftColor: GREY,
  },
  reachedHead: { borderLeftColor: GREEN },
});

/**
 * Keyed by the state of a chip. Through satisfies a state that is missing here, or one that
 * doesn't exist, becomes a type error.
 */
const faces = StyleSheet.create({
  pending: { backgroundColor: normalColors.white, borderColor: GREY },
  inProgress: { backgroundColor: normalColors.white, borderColor: GREEN },
  completed: { backgroundColor: GREEN, borderColor: GREEN },
} satisfies Record<ChipState, object>);

/**
 * Goes with the faces above: the completed chip is filled with green and needs white text, the
 * others are white and need a coloured one.
 */
const texts = StyleSheet.create({
  pending: { color: normalColors.grayText },
  inProgress: { color: GREEN },
  completed: { color: normalColors.white },
} satisfies Record<ChipState, object>);

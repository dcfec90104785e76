import { useLayoutEffect, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { computeFlowScrollOffset, type ProcessChip } from './processChips';
import { TickMark } from './TickMark';

interface Props {
  chips: readonly ProcessChip[];
  /** So many and more stand in one row, which scrolls. */
  scrolledFrom: number;
  locatedProcess: string;
  onPress: (chip: ProcessChip) => void;
}

/** The way of the goods through their processes. */
export function ProcessChips({ chips, scrolledFrom, locatedProcess, onPress }: Props) {
  const { width } = useWindowDimensions();
  const drawn = chips.map((chip, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: chips have no state, and a process may come twice.
    <Chip key={at} chip={chip} isFirst={at === 0} onPress={onPress} />
  ));
  if (chips.length < scrolledFrom) return <View style={[styles.row, styles.wrapping]}>{drawn}</View>;
  return <ChipScroller offset={computeFlowScrollOffset(chips, locatedProcess, width)}>{drawn}</ChipScroller>;
}

function ChipScroller({ offset, children }: { offset: number; children: React.ReactNode }) {
  const scroller = useRef<ScrollView>(null);
  useLayoutEffect(() => {
    scroller.current?.scrollTo({ x: offset, animated: false });
  }, [offset]);
  return (
    <ScrollView
      ref={scroller}
      horizontal={true}
      contentOffset={{ x: offset, y: 0 }}
      showsHorizontalScrollIndicator={false}
      style={styles.scroller}
      contentContainerStyle={styles.scrolled}
    >
      {children}
    </ScrollView>
  );
}

interface ChipProps {
  chip: ProcessChip;
  isFirst: boolean;
  onPress: (chip: ProcessChip) => void;
}

export function Chip({ chip, isFirst, onPress }: ChipProps) {
  const { state, label, quantity, factoryName } = chip;
  return (
    <>
      {!isFirst && <Arrow isReached={chip.isReached} />}
      <View style={styles.column}>
        <Pressable
          accessibilityRole="button"
          onPress={() => onPress(chip)}
          style={({ pressed }) => [styles.chip, faces[state], pressed && chip.hasWaiting && styles.pressed]}
        >
          <Text numberOfLines={2} style={[styles.label, texts[state]]}>
            {label}
          </Text>
          {quantity !== '' && (
            <Text numberOfLines={1} style={[styles.quantity, texts[state]]}>
              {quantity}
            </Text>
          )}
        </Pressable>
        {chip.isLocated && <View style={styles.located} />}
        {chip.isOrderCompleted && <TickMark />}
        {factoryName !== '' && <Text style={styles.factory}>{factoryName}</Text>}
      </View>
    </>
  );
}

function Arrow({ isReached }: { isReached: boolean }) {
  return (
    <View style={styles.arrow}>
      <View style={[styles.line, isReached && styles.reachedLine]} />
      <View style={[styles.head, isReached && styles.reachedHead]} />
    </View>
  );
}

const GREEN = '#1fa463';
const GREY = '#c8c8c8';
const CHIP_WIDTH = 76;
const CHIP_HEIGHT = 48;
/** Of the card around: chips scroll through it. */
const CARD_MARGIN = 12;

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  scroller: { marginHorizontal: -CARD_MARGIN },
  scrolled: { paddingHorizontal: CARD_MARGIN },
  wrapping: { flexWrap: 'wrap', rowGap: 8 },
  column: { width: CHIP_WIDTH, alignItems: 'center' },
  chip: {
    width: CHIP_WIDTH,
    height: CHIP_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 2,
    borderWidth: 1,
    borderRadius: 4,
  },
  pressed: { opacity: 0.6 },
  label: { fontSize: 12, lineHeight: 14, textAlign: 'center' },
  quantity: { fontSize: 13, lineHeight: 17, fontWeight: 'bold' },
  located: { width: 40, height: 3, marginTop: 4, borderRadius: 2, backgroundColor: GREEN },
  factory: { marginTop: 2, fontSize: 11, lineHeight: 14, textAlign: 'center', color: normalColors.grayText },
  arrow: { width: 22, height: CHIP_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 2 },
  line: { flex: 1, height: 1, backgroundColor: GREY },
  reachedLine: { backgroundColor: GREEN },
  head: {
    borderTopWidth: 4,
    borderBottomWidth: 4,
    borderLeftWidth: 6,
    borderTopColor: 'transparent',
    borderBottomColor: 'transparent',
    borderLeftColor: GREY,
  },
  reachedHead: { borderLeftColor: GREEN },
});

const faces = StyleSheet.create({
  pending: { backgroundColor: normalColors.white, borderColor: GREY },
  inProgress: { backgroundColor: normalColors.white, borderColor: GREEN },
  completed: { backgroundColor: GREEN, borderColor: GREEN },
});

const texts = StyleSheet.create({
  pending: { color: normalColors.grayText },
  inProgress: { color: GREEN },
  completed: { color: normalColors.white },
});

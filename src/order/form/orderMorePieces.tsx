/*
 * Draws the values, labels, icons and tags of form rows. The components hold no state: what varies
 * comes in as props, and the looks come from the one style sheet at the end. A value either fills
 * the rest of its row or takes only the width of its text, which decides where it may stand.
 * Larger pieces are put together from smaller ones, such as a value with an arrow or an amount
 * beside the add label.
 */
import type { ReactNode, Ref } from 'react';
import { Image, type ImageSourcePropType, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { CalendarIcon } from '#/ui/icons/CalendarIcon';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { ChevronForwardOutlineIcon } from './ChevronForwardOutlineIcon';

/** What the rows of the "more" form are drawn with, for the order types' own rows too. */

export function OrderMoreValueText({ children }: { children?: ReactNode }) {
  // `flex: 1` takes the space left in the row, so the right-aligned text ends at the row's far
  // side.
  return <Text style={[styles.value, styles.freeWidth]}>{children}</Text>;
}

interface MutedValueProps {
  children?: ReactNode;
  /** As wide as its text: beside a tag, and in a row that wraps. */
  flexibleAmount?: boolean;
}

/** A value that can't be edited. */
export function OrderMoreMutedValueText({ children, flexibleAmount = false }: MutedValueProps) {
  // With `flexShrink` alone the text keeps its own width and gives way only when space runs out;
  // `flex: 1` would claim all the remaining width.
  return (
    <Text style={[styles.value, styles.muted, flexibleAmount ? styles.ownWidth : styles.freeWidth]}>
      {children}
    </Text>
  );
}

interface ArrowProps {
  showArrow?: boolean;
  arrowIcon?: boolean;
}

function Arrow({ showArrow, arrowIcon }: ArrowProps) {
  // Either flag is enough. With neither set the result is false or undefined, which React draws as
  // nothing.
  return (showArrow || arrowIcon) && <ChevronForwardOutlineIcon style={styles.arrow} />;
}

/**
 * The arrow flags are gathered and handed on whole, so a flag added to `ArrowProps` reaches
 * `Arrow` without a change here.
 */
export function OrderMoreMultilineValue({ children, ...arrow }: ArrowProps & { children?: ReactNode }) {
  return (
    <View style={styles.withArrow}>
      <Text style={[styles.value, styles.freeWidth]}>{children}</Text>
      <Arrow {...arrow} />
    </View>
  );
}

interface AddressProps extends ArrowProps {
  lines: readonly string[];
  textAlign?: 'left' | 'right';
}

/**
 * Blank lines go before the rows are drawn: ["a", " ", "b"] gives two rows with a single gap of 4
 * between them. The keys count the lines that remain.
 */
export function OrderMoreAddressValue({ lines, textAlign = 'right', ...arrow }: AddressProps) {
  return (
    <View style={styles.withArrow}>
      <View style={styles.lines}>
        {lines
          .filter(line => line.trim() !== '')
          .map((line, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines of an address may repeat
            <Text key={at} style={[styles.line, { textAlign }]}>
              {line}
            </Text>
          ))}
      </View>
      <Arrow {...arrow} />
    </View>
  );
}

/**
 * The value takes only its text's width here, so that it stays next to `action` with a gap of 10.
 */
export function OrderMoreActionValue({ action, children }: { action: ReactNode; children?: ReactNode }) {
  return (
    <View style={styles.withAction}>
      {action}
      <OrderMoreMutedValueText flexibleAmount={true}>{children}</OrderMoreMutedValueText>
    </View>
  );
}

/**
 * The plus consists of two bars of 10 by 2, one turned by 90 degrees. Both are positioned
 * absolutely, so they cross in the middle of the circle instead of standing one below the other.
 */
export function OrderMoreAddLabel({ label }: { label: string }) {
  return (
    <View style={styles.add}>
      <View style={styles.plus}>
        <View style={styles.stroke} />
        <View style={[styles.stroke, styles.upright]} />
      </View>
      <Text style={styles.addText}>{label}</Text>
    </View>
  );
}

/**
 * The label may shrink, so a long one makes room for `amount`. Without an amount the label stands
 * alone.
 */
export function OrderMoreAmountActionRow({ label, amount }: { label: string; amount?: ReactNode }) {
  return (
    <View style={styles.amountRow}>
      <OrderMoreAddLabel label={label} />
      {amount}
    </View>
  );
}

/** Marks a field whose value is chosen from a list. */
export function OrderMoreCornerMark() {
  // The transparent left border and the coloured bottom border, each 7 wide, meet along a
  // diagonal, which leaves a triangle in the lower right corner.
  return <View style={styles.cornerMark} />;
}

/**
 * `tintColor` recolours every pixel that isn't transparent, so only the shape of the source
 * counts, not its colours.
 */
export function OrderMoreIcon({ source }: { source: ImageSourcePropType }) {
  return <Image source={source} tintColor={normalColors.grayText} style={styles.icon} />;
}

export function OrderMoreSearchIcon() {
  return (
    <View style={styles.smallIcon}>
      <SearchIcon width={14} height={14} />
    </View>
  );
}

export function OrderMoreDateIcon() {
  return (
    <View style={styles.smallIcon}>
      <CalendarIcon width={14} height={14} />
    </View>
  );
}

/**
 * The tag stays between 50 and 120 wide, and longer text is held to one line. `flexShrink: 0`
 * keeps its neighbours from squeezing it.
 */
export function OrderMoreOutlineTag({ children }: { children?: ReactNode }) {
  return (
    <View style={[styles.tag, styles.limitedTag]}>
      <Text numberOfLines={1} style={styles.tagText}>
        {children}
      </Text>
    </View>
  );
}

interface TaxTagProps {
  ref?: Ref<View>;
  children?: ReactNode;
  onLayout?: (event: LayoutChangeEvent) => void;
}

/** Its place can be what the form scrolls by. */
export function OrderMoreTaxTag({ ref, children, onLayout }: TaxTagProps) {
  // `collapsable={false}` keeps Android from flattening the view away, which would leave `ref`
  // without a native view to measure.
  return (
    <View ref={ref} collapsable={false} onLayout={onLayout} style={styles.tag}>
      <Text style={styles.tagText}>{children}</Text>
    </View>
  );
}

/**
 * In a style array the later entry wins: `muted` replaces the colour of `value`, while `upright`
 * only adds the turn to `stroke`.
 */
const styles = StyleSheet.create({
  value: { fontSize: 16, color: normalColors.emphasis, textAlign: 'right' },
  muted: { color: normalColors.grayText },
  freeWidth: { flex: 1 },
  ownWidth: { flexShrink: 1 },
  withArrow: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  arrow: { marginLeft: 6, flexShrink: 0 },
  lines: { flex: 1, gap: 4 },
  line: { fontSize: 16, color: normalColors.emphasis },
  withAction: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  add: { height: 45, flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
  plus: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: normalColors.warning,
  },
  stroke: { position: 'absolute', width: 10, height: 2, backgroundColor: normalColors.white },
  upright: { transform: [{ rotate: '90deg' }] },
  addText: { flexShrink: 1, fontSize: 16, color: normalColors.warning },
  amountRow: {
    width: '100%',
    height: 45,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  /** A triangle is the border of a box without a size. */
  cornerMark: {
    alignSelf: 'flex-end',
    width: 0,
    height: 0,
    marginLeft: 4,
    borderLeftWidth: 7,
    borderBottomWidth: 7,
    borderLeftColor: 'transparent',
    borderBottomColor: normalColors.themePrimary,
  },
  icon: { width: 20, height: 20, marginLeft: 10 },
  smallIcon: { marginLeft: 4 },
  tag: {
    height: 30,
    flexShrink: 0,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
  },
  limitedTag: { minWidth: 50, maxWidth: 120 },
  tagText: { fontSize: 15, color: normalColors.themePrimary, textAlign: 'center' },
});

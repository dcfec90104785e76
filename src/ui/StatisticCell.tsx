/*
 * Draws one column of a row of figures: an optional label above a value, in white centred text.
 * Cells side by side share the row's width equally, since each takes `flex: 1`.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from './Text';
import { normalColors } from './theme';

interface Props {
  /** What parts it from the cell before it. */
  separator?: 'divider' | 'border';
  label?: string;
  /** May have several lines. */
  value: string;
}

/** One figure of a blue footer. */
export function StatisticCell({ separator, label, value }: Props) {
  // A single line shrinks to fit, from 16 down to 10.4 at the least (0.65 of it). A value such as
  // "12\n34" keeps its size and has no line limit, which would cut off its second line.
  const isSingle = !value.includes('\n');
  return (
    <View style={[styles.cell, separator === 'border' && styles.bordered]}>
      {separator === 'divider' && <View style={styles.divider} />}
      {label !== undefined && (
        <Text numberOfLines={1} adjustsFontSizeToFit={true} minimumFontScale={0.65} style={styles.text}>
          {label}
        </Text>
      )}
      <Text
        numberOfLines={isSingle ? 1 : undefined}
        adjustsFontSizeToFit={isSingle}
        minimumFontScale={0.65}
        style={styles.text}
      >
        {value}
      </Text>
    </View>
  );
}

/**
 * The divider is positioned absolutely, so it takes no width from the text and stays a short line,
 * while the border runs the full height.
 */
const styles = StyleSheet.create({
  cell: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
  bordered: { borderLeftWidth: StyleSheet.hairlineWidth, borderLeftColor: 'rgba(255, 255, 255, 0.45)' },
  divider: {
    position: 'absolute',
    left: 0,
    width: StyleSheet.hairlineWidth,
    height: 25,
    backgroundColor: normalColors.white,
  },
  text: { color: normalColors.white, fontSize: 16, lineHeight: 20, textAlign: 'center' },
});

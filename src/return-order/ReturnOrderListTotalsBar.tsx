/*
 * Lays out the sums of the whole search as a row of labelled cells, from texts that arrive ready
 * to show.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ReturnOrderListTotals } from './returnOrderListTotals';

interface Props {
  totals: ReturnOrderListTotals;
  showMoney: boolean;
}

/** What all found orders come to, with a line for each currency. */
export function ReturnOrderListTotalsBar({ totals, showMoney }: Props) {
  const t = useTranslate();
  // The label doubles as the React key, so no two cells may have the same text in any language.
  const cells: [label: string, value: string][] = [[t('Quantity'), totals.quantity]];
  // Without the right to see money the quantity stands alone.
  if (showMoney) {
    cells.push([t('Sum'), totals.amount], [t('tax'), totals.tax], [t('refund'), totals.refund]);
  }
  // The quantity cell is narrower and has no divider: with four cells it gets 0.7 of 3.7 parts,
  // about 19 percent. Values have no line limit, so several currencies make the bar taller.
  return (
    <View testID="return-order-list-totals" style={styles.bar}>
      {cells.map(([label, value], at) => (
        <View key={label} style={[styles.cell, at === 0 ? styles.quantity : styles.divided]}>
          <Text numberOfLines={1} style={styles.label}>
            {label}
          </Text>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', paddingVertical: 8, backgroundColor: normalColors.themePrimary },
  cell: { flex: 1, alignItems: 'center', gap: 3, paddingHorizontal: 4 },
  quantity: { flex: 0.7 },
  divided: { borderLeftWidth: StyleSheet.hairlineWidth, borderLeftColor: normalColors.white },
  label: { fontSize: 12, color: normalColors.white },
  value: { fontSize: 13, textAlign: 'center', color: normalColors.white },
});

/*
 * Draws the heading above the orders of one day: the date and, where allowed, the day's quantity
 * and amount. It adds up nothing itself and is redrawn when one of its props changes.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { returnOrderListColumns } from './returnOrderListColumns';
import type { ReturnOrderListDateTotal } from './returnOrderListTotals';

interface Props {
  date: string;
  total: ReturnOrderListDateTotal;
  orderCount: number;
  /**
   * Governs both sums. `showsMoney` can then still take away the amount and leave the quantity.
   */
  showsTotals: boolean;
  showsMoney: boolean;
}

/** The heading of a day. A single order says by itself what the day has brought. */
export const ReturnOrderListDateRow = memo(function ReturnOrderListDateRow({
  date,
  total,
  orderCount,
  showsTotals,
  showsMoney,
}: Props) {
  // The empty view at the end is as wide as the cards' last button. Without it the sums would
  // slide right, out of line with the figures below.
  return (
    <View style={styles.row}>
      <Text numberOfLines={1} style={[styles.text, styles.date]}>
        {date}
      </Text>
      {showsTotals && orderCount > 1 && (
        <>
          <Text style={[styles.text, returnOrderListColumns.quantity]}>{total.quantity}</Text>
          {showsMoney && <Text style={[styles.text, returnOrderListColumns.amount]}>{total.amount}</Text>}
          <View style={returnOrderListColumns.more} />
        </>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    minHeight: 28,
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 5,
    paddingLeft: 12,
    backgroundColor: normalColors.pageBg,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  text: { fontSize: 13, color: normalColors.grayText },
  date: { flex: 1 },
});

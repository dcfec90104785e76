/*
 * Draws one return order as a row of two buttons side by side: a wide body that opens the order,
 * and a narrow one at the end for further actions. The card holds no state and decides nothing
 * about rights. The caller says through flags whether money, the red total and the refund are
 * shown, while the remark, the badges and the texts come from the order itself. Both buttons hand
 * the same order back through their callbacks.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { CoinHistoryIcon } from './CoinHistoryIcon';
import { returnOrderListColumns } from './returnOrderListColumns';
import type { ReturnOrderListItem } from './returnOrderListItem';

interface Props {
  /**
   * The memo compares this by identity, so a changed order has to arrive as a new object. One
   * altered in place would leave the old card on the screen.
   */
  item: ReturnOrderListItem;
  /**
   * It gets the order as its argument, so one function can serve all rows. A function with a new
   * identity redraws the card even when the order is the same.
   */
  onPress: (item: ReturnOrderListItem) => void;
  onMorePress: (item: ReturnOrderListItem) => void;
  /**
   * Covers the total alone. With this off, `showUnsettledTotal` has no effect, as there is no
   * amount left to colour.
   */
  showMoney: boolean;
  /** The amount in red: money is still owed. */
  showUnsettledTotal: boolean;
  /**
   * Not tied to `showMoney` in here: a caller that hides money has to turn this off as well, as
   * the list screen does.
   */
  showRefundAmount: boolean;
}

/** Redrawn only for its own order: hundreds of them fly past. */
export const ReturnOrderListCard = memo(function ReturnOrderListCard({
  item,
  onPress,
  onMorePress,
  showMoney,
  showUnsettledTotal,
  showRefundAmount,
}: Props) {
  const t = useTranslate();
  // The two buttons are siblings and not nested, so a press on the second does not open the order
  // too. An empty remark adds neither a text nor the greater height. The label is trimmed because
  // an order without a customer name would otherwise end in a space.
  return (
    <View style={[styles.card, item.remark !== '' && styles.withRemark]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${item.orderNo} ${item.customerName}`.trim()}
        onPress={() => onPress(item)}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <View style={styles.line}>
          <View style={styles.number}>
            <Text numberOfLines={1} style={styles.orderNo}>
              {item.orderNo}
            </Text>
            {item.hasRelatedSalesOrder && (
              <View style={styles.linked}>
                <Text style={styles.linkedText}>XS</Text>
              </View>
            )}
          </View>
          {showRefundAmount && (
            <View style={styles.refund}>
              <CoinHistoryIcon />
              <Text
                numberOfLines={1}
                adjustsFontSizeToFit={true}
                minimumFontScale={0.7}
                style={styles.refundText}
              >
                {item.refundedAmount + item.currencySymbol}
              </Text>
            </View>
          )}
        </View>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.customer}>
            {item.customerName}
          </Text>
          <Text numberOfLines={1} style={[styles.figure, returnOrderListColumns.quantity]}>
            {item.totalQuantity}
          </Text>
          {showMoney && (
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit={true}
              minimumFontScale={0.7}
              style={[styles.figure, returnOrderListColumns.amount, showUnsettledTotal && styles.unsettled]}
            >
              {item.totalAmount + item.currencySymbol}
            </Text>
          )}
        </View>
        {item.remark !== '' && <Text style={styles.remark}>{item.remark}</Text>}
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('more')}
        onPress={() => onMorePress(item)}
        style={({ pressed }) => [styles.more, returnOrderListColumns.more, pressed && styles.pressed]}
      >
        <MoreIcon color={normalColors.grayText} />
        {item.hasTax && (
          <View style={styles.tax}>
            <Text style={styles.taxText}>VAT</Text>
          </View>
        )}
      </Pressable>
    </View>
  );
});

/**
 * The widths of the figures come from `returnOrderListColumns`, which the day headings use too, so
 * both line up. The customer takes what is left of the line. `withRemark` stands after `card` in
 * the style list, so its 85 replaces the 63.
 */
const styles = StyleSheet.create({
  card: {
    minHeight: 63,
    flexDirection: 'row',
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  withRemark: { minHeight: 85 },
  body: { flex: 1, justifyContent: 'center', gap: 5, paddingVertical: 8, paddingLeft: 12 },
  pressed: { backgroundColor: normalColors.pageBgColor },
  line: { flexDirection: 'row', alignItems: 'center' },
  number: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  orderNo: { flexShrink: 1, fontSize: 13, color: normalColors.grayText },
  linked: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: normalColors.warning,
  },
  linkedText: { fontSize: 9, fontWeight: 'bold', color: normalColors.white },
  refund: { maxWidth: '50%', flexDirection: 'row', alignItems: 'center', gap: 4 },
  refundText: { flexShrink: 1, fontSize: 13, color: normalColors.grayText },
  customer: { flex: 1, fontSize: 16, color: normalColors.ink },
  figure: { fontSize: 15, color: normalColors.ink },
  unsettled: { color: normalColors.danger },
  remark: { fontSize: 13, color: normalColors.grayText },
  more: {
    alignItems: 'center',
    justifyContent: 'center',
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: normalColors.hairlineSeparator,
  },
  tax: {
    position: 'absolute',
    top: 0,
    right: 0,
    paddingHorizontal: 3,
    borderBottomLeftRadius: 4,
    backgroundColor: normalColors.themePrimary,
  },
  taxText: { fontSize: 9, color: normalColors.white },
});

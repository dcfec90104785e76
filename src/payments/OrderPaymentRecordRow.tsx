/*
 * Draws a payment record as a title with an amount to its right. DeletablePaymentRecord adds the
 * swipe action around OrderPaymentRecordRow, which picks the texts from the payment and passes
 * them to RecordRow; that one knows nothing of payments and takes ready-made strings.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { SwipeDeleteAction } from '#/order/selected-list/SwipeDeleteAction';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { formatMoney } from './moneyTexts';

interface RowProps {
  item: PaymentDetail;
  style?: StyleProp<ViewStyle>;
}

/** Change counts below zero, and is shown as what is handed back. */
export function OrderPaymentRecordRow({ item, style }: RowProps) {
  // An empty showTitle also falls back to the type's name, which ?? would not do.
  const title = item.showTitle || item.paidTypeName;
  // Change of -20 is formatted as 20. Any other negative amount keeps its sign.
  const amount = formatMoney(item.isChange ? Math.abs(item.amount) : item.amount);
  return <RecordRow title={title} amount={amount} style={style} />;
}

interface RecordProps {
  title: string;
  amount: string;
  style?: StyleProp<ViewStyle>;
  /**
   * Limits the title only; the amount is not given a limit.
   */
  numberOfLines?: number;
}

/** Something that the order was charged or paid. */
export function RecordRow({ title, amount, style, numberOfLines }: RecordProps) {
  return (
    <View style={[styles.row, style]}>
      <Text numberOfLines={numberOfLines} style={styles.title}>
        {title}
      </Text>
      <Text style={styles.amount}>{amount}</Text>
    </View>
  );
}

interface DeletableProps {
  item: PaymentDetail;
  style?: StyleProp<ViewStyle>;
  onDelete?: () => void;
}

/**
 * The label adds the payment type to the word for deleting, so that a screen reader can tell the
 * actions of several records apart.
 */
export function DeletablePaymentRecord({ item, style, onDelete }: DeletableProps) {
  const t = useTranslate();
  return (
    <SwipeDeleteAction onDelete={onDelete} accessibilityLabel={`${t('delete')} ${item.paidTypeName}`}>
      <OrderPaymentRecordRow item={item} style={style} />
    </SwipeDeleteAction>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 45,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 6,
    backgroundColor: normalColors.white,
  },
  title: { flex: 1, fontSize: 15, lineHeight: 20, color: normalColors.grayText },
  amount: { fontSize: 15, color: normalColors.grayText, textAlign: 'right' },
});

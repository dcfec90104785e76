/*
 * Shows the totals of a saved order as a row of cells. Number and quantity are there in any case,
 * while money and received payment join depending on the props. The value with the most lines sets
 * the height of the bar, so all cells have to be gathered before it is measured.
 */
import { StyleSheet, View } from 'react-native';
import { getOrderStatisticBarHeight } from '#/order/workflow/page/orderPageStyles';
import { useTranslate } from '#/ui/language/useTranslate';
import { StatisticCell } from '#/ui/StatisticCell';
import { normalColors } from '#/ui/theme';

interface Props {
  testID?: string;
  productCount: string;
  quantityLabel: string;
  quantityText: string;
  showMoney: boolean;
  amountLabel?: string;
  /** One line for each currency. */
  amountText?: string;
  actualPayableText?: string;
  receivedPaymentLabel?: string;
  /** Without it there is no such cell. */
  receivedPaymentText?: string;
}

/** What a saved order comes to. */
export function SalesOrderDetailFooter({ testID = 'order-detail-footer', ...props }: Props) {
  const t = useTranslate();
  // The label is also the React key of its cell, so no two cells may share one.
  const cells = [
    { label: t('Product number'), value: props.productCount },
    { label: props.quantityLabel, value: props.quantityText },
  ];
  if (props.showMoney) {
    cells.push({
      label: props.amountLabel ?? t('Actual payable'),
      value: props.amountText ?? props.actualPayableText ?? '',
    });
  }
  // Only `undefined` leaves the cell out; empty text still shows it.
  if (props.receivedPaymentText !== undefined) {
    cells.push({
      label: props.receivedPaymentLabel ?? t('Received payment'),
      value: props.receivedPaymentText,
    });
  }
  // The height depends on the lines beyond the first: amounts in two currencies make 2 lines, so 1
  // is passed on.
  const lines = mostLines(cells.map(({ value }) => value));
  return (
    <View testID={testID} style={[styles.footer, { height: getOrderStatisticBarHeight(lines - 1) }]}>
      {cells.map(({ label, value }, index) => (
        <StatisticCell
          key={label}
          label={label}
          value={value}
          separator={index > 0 ? 'divider' : undefined}
        />
      ))}
    </View>
  );
}

function mostLines(texts: readonly string[]): number {
  // Empty text counts as one line. An empty list would give `-Infinity`, but there are at least
  // two cells.
  return Math.max(...texts.map(text => text.split('\n').length));
}

const styles = StyleSheet.create({
  footer: { flexDirection: 'row', alignItems: 'center', backgroundColor: normalColors.themePrimary },
});

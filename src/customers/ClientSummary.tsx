/*
 * Shows a customer's last trade, last repayment and days without trade beside a badge, which holds
 * either a person icon or the customer's type.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ClientAnalysisData } from './clientAnalysis';
import { UserIcon } from './clientIcons';

interface Props {
  data: ClientAnalysisData;
  /** Where customers have types, it stands in place of the person. */
  clientType?: string;
}

export function ClientSummary({ data, clientType }: Props) {
  const t = useTranslate();
  // `||` replaces empty strings as well as missing values, so an empty date reads as "none" and a
  // missing day count as 0. Each finished line is also its own React key, which relies on the
  // three labels being different.
  const lines = [
    `${t('RecentTransactions')}: ${data.last_trade_date || t('none')}`,
    `${t('RecentRepayments')}: ${data.last_paid_date || t('none')}`,
    `${t('untraded')}: ${data.date_diff || 0}${t('Day')}`,
  ];
  // Only an undefined type brings the icon; an empty string still draws the text badge, with
  // nothing in it. One character is set at size 30, a longer type at 20, and it may shrink further
  // to fit two lines.
  return (
    <View style={styles.block}>
      <View style={styles.badge}>
        {clientType === undefined ? (
          <UserIcon width={44} height={44} />
        ) : (
          <Text
            numberOfLines={2}
            adjustsFontSizeToFit={true}
            style={[styles.type, { fontSize: clientType.length > 1 ? 20 : 30 }]}
          >
            {clientType}
          </Text>
        )}
      </View>
      <View style={styles.lines}>
        {lines.map(line => (
          <Text key={line} style={styles.line}>
            {line}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { flexDirection: 'row', gap: 15, padding: 15, backgroundColor: normalColors.white },
  badge: {
    width: 75,
    height: 75,
    padding: 4,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#e8f2ff',
  },
  type: { color: normalColors.themePrimary, fontWeight: 'bold', textAlign: 'center' },
  lines: { flex: 1, justifyContent: 'space-around' },
  line: { fontSize: 14, color: normalColors.emphasis },
});

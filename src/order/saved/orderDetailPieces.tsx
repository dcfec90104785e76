import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { countTap } from '#/ui/quickTaps';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';

/** What the views of saved orders are made of. */

export function OrderDetailSection({ children }: { children?: ReactNode }) {
  return <View style={styles.section}>{children}</View>;
}

interface DividerProps {
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

export function OrderDetailDivider({ testID, style }: DividerProps) {
  return <View testID={testID} style={[styles.divider, style]} />;
}

export function OrderDetailHeading({ text }: { text: string }) {
  return <Text style={styles.heading}>{text}</Text>;
}

interface RowProps {
  label: string;
  value?: unknown;
  /** Can be selected and copied. */
  multiline?: boolean;
  /** Shows the value as a link. */
  onValuePress?: () => void;
  valueTextAlign?: 'left' | 'right' | 'center';
  /** A long value goes under the label and takes the whole width. */
  flexibleAmount?: boolean;
  /** A long value is written smaller, and what is left of it cut. */
  isOneLine?: boolean;
}

export function OrderDetailRow({
  label,
  value,
  multiline = false,
  onValuePress,
  valueTextAlign = 'right',
  flexibleAmount = false,
  isOneLine = false,
}: RowProps) {
  const text = trimmedText(value);
  return (
    <View style={[styles.row, flexibleAmount && styles.wrappingRow]}>
      <Text style={[styles.label, !flexibleAmount && styles.narrowLabel]}>{label}</Text>
      <Text
        accessibilityRole={onValuePress && 'link'}
        selectable={multiline}
        numberOfLines={isOneLine ? 1 : undefined}
        suppressHighlighting={true}
        onPress={
          onValuePress &&
          (event => {
            // It may lie under a sheet that the first of two taps has closed.
            if (countTap(onValuePress, event)) onValuePress();
          })
        }
        style={[
          styles.value,
          flexibleAmount ? styles.freeValue : styles.narrowValue,
          isOneLine && text.length > 15 && styles.longValue,
          { textAlign: valueTextAlign },
          onValuePress && normalStyles.themePrimaryText,
        ]}
      >
        {text}
      </Text>
      <View style={styles.separator} />
    </View>
  );
}

interface TaxRowProps {
  label: string;
  /** All three as shown; the rate with its "%". */
  taxableAmount: string;
  taxRate: string;
  amount: string;
}

const SPACE = '\u2005';

/** The tax with its calculation, which takes a line of its own where the row is too narrow. */
export function SalesOrderTaxDetailRow({ label, taxableAmount, taxRate, amount }: TaxRowProps) {
  const [isLong, setLong] = useState(false);
  const calculation = `${taxableAmount}${SPACE}×${SPACE}${taxRate}`;
  return (
    <View style={styles.taxRow}>
      <View style={styles.taxLine}>
        <Text style={[styles.label, styles.narrowLabel]}>{label}</Text>
        <View style={styles.taxValue}>
          {/* Stays laid out while unseen: it tells when there is room again. */}
          <Text
            aria-hidden={isLong}
            importantForAccessibility={isLong ? 'no' : 'auto'}
            onLayout={({ nativeEvent }) => setLong(nativeEvent.layout.height > LINE_HEIGHT * 1.5)}
            style={[styles.value, isLong && styles.unseen]}
          >
            {`${calculation}${SPACE}=${SPACE}${amount}`}
          </Text>
          {isLong && <Text style={styles.value}>{amount}</Text>}
        </View>
      </View>
      {isLong && <Text style={styles.calculation}>{calculation}</Text>}
      <View style={styles.separator} />
    </View>
  );
}

const LINE_HEIGHT = 22;

const styles = StyleSheet.create({
  section: { backgroundColor: normalColors.white },
  divider: { height: 16, backgroundColor: normalColors.pageBgColor },
  heading: {
    paddingHorizontal: 14,
    paddingTop: 14,
    paddingBottom: 6,
    color: normalColors.emphasis,
    fontSize: 16,
    fontWeight: '600',
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 46,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  wrappingRow: { flexWrap: 'wrap', columnGap: 8, rowGap: 4 },
  label: { color: normalColors.grayText, fontSize: 16, lineHeight: LINE_HEIGHT },
  narrowLabel: { maxWidth: '45%' },
  value: { color: normalColors.emphasis, fontSize: 16, lineHeight: LINE_HEIGHT, textAlign: 'right' },
  narrowValue: { maxWidth: '55%' },
  longValue: { fontSize: 12 },
  freeValue: { flexGrow: 1, maxWidth: '100%' },
  separator: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: StyleSheet.hairlineWidth,
    backgroundColor: normalColors.hairlineSeparator,
  },
  taxRow: { minHeight: 46, justifyContent: 'center', paddingHorizontal: 14, paddingVertical: 10 },
  taxLine: { flexDirection: 'row', gap: 8 },
  taxValue: { flex: 1 },
  unseen: { position: 'absolute', left: 0, right: 0, opacity: 0 },
  calculation: {
    marginTop: 4,
    color: normalColors.grayText,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'right',
  },
});

import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { typedDecimal } from '#/utils/numberText';
import { PriceField } from './PriceField';

interface Props {
  id: string;
  label: string;
  value: string;
  /** Any number when absent. */
  maxDecimalPlaces?: number;
  onPriceChange: (text: string) => void;
  onPriceBlur: (text: string) => void;
}

/** A price with its name. */
export function PriceInputRow({ id, label, value, maxDecimalPlaces, onPriceChange, onPriceBlur }: Props) {
  return (
    <View style={styles.line}>
      <Text numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      <PriceField
        id={id}
        label={label}
        value={joinedPrices(value)}
        readPrice={typed => typedPrices(typed, maxDecimalPlaces)}
        onChange={onPriceChange}
        onLeave={price => onPriceBlur(joinedPrices(price))}
        style={styles.field}
      />
    </View>
  );
}

/** Several prices in one text, without blanks and gaps. */
export function joinedPrices(text: string): string {
  return text
    .split('、')
    .map(price => price.trim())
    .filter(price => price !== '')
    .join('、');
}

/** What is left of a typed text, which may hold several prices, too. */
export function typedPrices(text: string, maxDecimalPlaces?: number): string {
  return text
    .split('、')
    .map(price => typedDecimal(price, maxDecimalPlaces))
    .join('、');
}

const styles = StyleSheet.create({
  line: { width: '50%', flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  label: { flex: 1, fontSize: 14, color: normalColors.grayText },
  field: { width: '52%' },
});

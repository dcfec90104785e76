/*
 * Lays out a footer figure: an optional separator, an optional one-line label that shrinks to fit,
 * and the value below it.
 */
import { View } from 'react-native';
import { Text } from '#/ui/Text';
import { orderPageStyles } from './orderPageStyles';

interface Props {
  /** What parts it from the cell before it. */
  separator?: 'divider' | 'border';
  label?: string;
  /** May have several lines. */
  value: string;
}

/** One figure of an order's footer. */
export function StatisticCell({ separator, label, value }: Props) {
  // Shrinking to fit is tied to a single line, so "12.50" may scale down to 0.65, while "5 A\n7 B"
  // keeps its full size and takes as many lines as it needs.
  const isSingle = !value.includes('\n');
  return (
    <View style={[orderPageStyles.footerCell, separator === 'border' && orderPageStyles.footerSeparatedCell]}>
      {separator === 'divider' && <View style={orderPageStyles.footerDivider} />}
      {label !== undefined && (
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.65}
          style={orderPageStyles.footerLabel}
        >
          {label}
        </Text>
      )}
      <Text
        numberOfLines={isSingle ? 1 : undefined}
        adjustsFontSizeToFit={isSingle}
        minimumFontScale={0.65}
        style={orderPageStyles.footerValue}
      >
        {value}
      </Text>
    </View>
  );
}

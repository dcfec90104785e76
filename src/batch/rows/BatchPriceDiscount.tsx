/*
 * Shows a line's price and its discount badge, each only if the batch settings allow it. The
 * wording of the discount comes from the current look, and the caller's style sets the width of
 * the column.
 */
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useBatchRowSettings } from './BatchRowSettings';

interface Props {
  price: string;
  discount: string;
  /** Keeps the column's place where there is nothing to show. */
  reserveSpace?: boolean;
  style: StyleProp<ViewStyle>;
  priceStyle?: StyleProp<TextStyle>;
}

/** The price with the discount on it. */
export function BatchPriceDiscount({ price, discount, reserveSpace = false, style, priceStyle }: Props) {
  const { look, showPrice, showDiscount } = useBatchRowSettings();
  // An empty or unreadable discount becomes 0 or NaN, neither of which is above 0, so it gets no
  // badge.
  const hasBadge = showDiscount && Number(discount) > 0;
  // The empty view carries the caller's width and keeps the next column in line; with null the
  // quantity moves into the free space.
  if (!showPrice && !hasBadge) return reserveSpace ? <View style={style} /> : null;
  return (
    <View style={[styles.column, style]}>
      {showPrice && <Text style={[styles.price, priceStyle]}>{price}</Text>}
      {hasBadge && <Text style={styles.badge}>{`-${look.discountText(discount)}%`}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  price: { fontSize: 15, color: normalColors.grayText },
  badge: {
    paddingHorizontal: 3,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 13,
    lineHeight: 17,
    color: normalColors.themePrimary,
    backgroundColor: '#e6f7ff',
  },
});

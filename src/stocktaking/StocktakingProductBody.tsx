import { memo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { ProductImage } from '#/ui/image/ProductImage';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { groupedBy } from '#/utils/groupedBy';
import {
  type StocktakingProductGroup,
  type StocktakingSkuRow,
  type StocktakingTotals,
  totalsOf,
} from './StocktakingProductGroup';
import { formatBeforeAfter, formatDifference } from './stocktakingTexts';

/** A counted product by its colours. Redrawn only for its own tags: many come in while others are counted. */
export const StocktakingProductBody = memo(function StocktakingProductBody({
  group,
}: {
  group: StocktakingProductGroup;
}) {
  const colors = [...groupedBy(group.skus, ({ colorId }) => colorId)].sort(
    ([one], [other]) => Number(one) - Number(other),
  );
  return (
    <View>
      {colors.map(([colorId, skus], at) => (
        <ColorBlock key={colorId} skus={skus} isLast={at === colors.length - 1} />
      ))}
    </View>
  );
});

function ColorBlock({ skus, isLast }: { skus: readonly StocktakingSkuRow[]; isLast: boolean }) {
  const file = skus.map(({ imageFileUrl }) => imageFileUrl).find(Boolean);
  return (
    <View style={styles.block}>
      <View style={styles.color}>
        <ProductImage
          imageId={file}
          previewEnabled={file !== undefined}
          containerStyle={styles.frame}
          style={styles.picture}
        />
        <View style={styles.line}>
          <Text style={[styles.name, styles.colorName]}>{skus[0]?.colorName}</Text>
          <Quantities totals={totalsOf(skus)} />
        </View>
      </View>
      {skus.map((sku, at) => (
        <View
          key={sku.sizeId}
          style={[
            styles.line,
            styles.size,
            at === 0 && styles.firstSize,
            isLast && at === skus.length - 1 ? styles.lastSize : styles.dividedSize,
          ]}
        >
          <Text style={[styles.name, styles.muted]}>{sku.sizeName}</Text>
          <Quantities totals={totalsOf([sku])} style={styles.muted} />
        </View>
      ))}
    </View>
  );
}

function Quantities({ totals, style }: { totals: StocktakingTotals; style?: StyleProp<TextStyle> }) {
  const difference = totals.after - totals.before;
  return (
    <>
      <Text numberOfLines={1} adjustsFontSizeToFit={true} style={[styles.quantity, style]}>
        {formatBeforeAfter(totals)}
      </Text>
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit={true}
        style={[styles.quantity, difference < 0 ? styles.missing : styles.surplus]}
      >
        {formatDifference(totals)}
      </Text>
    </>
  );
}

const styles = StyleSheet.create({
  block: { backgroundColor: normalColors.white },
  color: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 12,
    paddingTop: 9,
    paddingBottom: 4,
  },
  frame: {
    width: 65,
    height: 65,
    marginRight: 8,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: normalColors.normalBorderColor,
    borderRadius: 4,
  },
  picture: { width: '100%', height: '100%' },
  line: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  /** Below the colour's name. */
  size: { marginLeft: 85, marginRight: 11, borderColor: normalColors.hairlineSeparator },
  firstSize: { borderTopWidth: 1 },
  dividedSize: { borderBottomWidth: 1 },
  lastSize: { paddingBottom: 12 },
  name: { width: '40%', paddingHorizontal: 3, paddingVertical: 9, fontSize: 15 },
  colorName: { fontSize: 16, color: normalColors.ink },
  quantity: {
    width: '30%',
    paddingHorizontal: 3,
    paddingVertical: 9,
    fontSize: 15,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
  muted: { color: normalColors.grayText },
  surplus: { color: '#00a66a' },
  missing: { color: '#f04444' },
});

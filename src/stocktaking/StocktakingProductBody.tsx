/*
 * Draws one counted product as a single block: its sizes are grouped by colour, the colours sorted
 * by number, and each colour gets a picture, its sums and a line for each size. Drawing as little
 * as possible rests on object identity: withCountedTags keeps untouched products and rows as the
 * same objects, and the memoised components here skip those. Changing a group or a row in place
 * would therefore leave old numbers on the screen.
 */
import { useMappingHelper } from '@shopify/flash-list';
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

/**
 * A counted product by its colours. Redrawn only for its own tags: many come in while others are counted. Of its rows
 * only those are that the tags change.
 */
export const StocktakingProductBody = memo(function StocktakingProductBody({
  group,
}: {
  group: StocktakingProductGroup;
}) {
  // Inside a FlashList this helper gives keys that let recycled views be used again, for which the
  // position counts rather than the id.
  const { getMappingKey } = useMappingHelper();
  // The keys follow the order in which the colours were found, which stays: another product takes over these views.
  const colors = [...groupedBy(group.skus, ({ colorId }) => colorId)]
    .map(([colorId, skus], at) => ({ colorId, skus, key: getMappingKey(colorId, at) }))
    .sort((one, other) => Number(one.colorId) - Number(other.colorId));
  // The position here is the one after sorting, unlike that in the keys. Colours found as 7, 3
  // have positions 0 and 1 for their keys, but 3 is drawn first and 7 is the last. A colour 5
  // found later gets position 2 and leaves the other two keys alone.
  return (
    <View>
      {colors.map(({ key, skus }, at) => (
        <ColorBlock key={key} skus={skus} isLast={at === colors.length - 1} />
      ))}
    </View>
  );
});

/**
 * Not memoised, since grouping makes a new array of rows at each drawing of the product. SizeRow
 * and Quantities stop the redrawing further down.
 */
function ColorBlock({ skus, isLast }: { skus: readonly StocktakingSkuRow[]; isLast: boolean }) {
  const { getMappingKey } = useMappingHelper();
  // The first row with a picture stands for the whole colour; undefined and empty names are passed
  // over. Without one, the preview is switched off.
  const file = skus.map(({ imageFileUrl }) => imageFileUrl).find(Boolean);
  const { before, after } = totalsOf(skus);
  return (
    <View style={styles.block}>
      <View style={styles.color}>
        <ProductImage
          // An open preview doesn't turn into that of another colour.
          key={file}
          imageId={file}
          previewEnabled={file !== undefined}
          containerStyle={styles.frame}
          style={styles.picture}
        />
        <View style={styles.line}>
          <Text style={[styles.name, styles.colorName]}>{skus[0]?.colorName}</Text>
          <Quantities before={before} after={after} />
        </View>
      </View>
      {skus.map((sku, at) => (
        <SizeRow
          key={getMappingKey(sku.sizeId, at)}
          sku={sku}
          isFirst={at === 0}
          endsProduct={isLast && at === skus.length - 1}
        />
      ))}
    </View>
  );
}

interface SizeRowProps {
  sku: StocktakingSkuRow;
  isFirst: boolean;
  /**
   * True for one row of the product: the last size of the last colour. It gets space below instead
   * of a dividing line.
   */
  endsProduct: boolean;
}

/**
 * A row with unchanged tags is still drawn again when a new size comes after it, because
 * endsProduct turns false.
 */
const SizeRow = memo(function SizeRow({ sku, isFirst, endsProduct }: SizeRowProps) {
  return (
    <View
      style={[
        styles.line,
        styles.size,
        isFirst && styles.firstSize,
        endsProduct ? styles.lastSize : styles.dividedSize,
      ]}
    >
      <Text style={[styles.name, styles.muted]}>{sku.sizeName}</Text>
      <Quantities before={sku.beforeQuantity} after={sku.afterQuantity} style={styles.muted} />
    </View>
  );
});

interface QuantitiesProps extends Pick<StocktakingTotals, 'before' | 'after'> {
  style?: StyleProp<TextStyle>;
}

/**
 * The style must be a lasting object such as styles.muted: one written inline would be new each
 * time and defeat the memo.
 */
const Quantities = memo(function Quantities({ before, after, style }: QuantitiesProps) {
  // Before 5 and after 3 give -2, drawn as missing. A difference of 0 takes the surplus colour.
  const difference = after - before;
  return (
    <>
      <Text numberOfLines={1} adjustsFontSizeToFit={true} style={[styles.quantity, style]}>
        {formatBeforeAfter({ before, after })}
      </Text>
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit={true}
        style={[styles.quantity, difference < 0 ? styles.missing : styles.surplus]}
      >
        {formatDifference({ before, after })}
      </Text>
    </>
  );
});

/**
 * The 85 before a size is the colour row's padding of 12, the frame's 65 and its margin of 8, so
 * both kinds of line begin at the same place. Name and quantities share the width as 40, 30 and 30
 * percent: widening one means narrowing another.
 */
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

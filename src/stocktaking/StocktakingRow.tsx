/*
 * Turns a counted product into a flat series of typed list rows and draws each by its type.
 * stocktakingRowsOf puts the header first, then each colour followed by its sizes;
 * drawStocktakingRow hands a row's fields on to the fitting component. The rows are kept by group
 * object, so a changed product has to arrive as a new object, as withCountedTags and withOwners
 * make it. Unchanged size rows keep their objects even then, which lets the memoised components
 * skip them.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { ProductImage } from '#/ui/image/ProductImage';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { groupedBy } from '#/utils/groupedBy';
import { oncePerObject } from '#/utils/oncePerObject';
import {
  type StocktakingProductGroup,
  type StocktakingSkuRow,
  type StocktakingTotals,
  totalsOf,
} from './StocktakingProductGroup';
import { StocktakingProductHeader } from './StocktakingProductHeader';
import { formatBeforeAfter, formatDifference } from './stocktakingTexts';

/**
 * Each line of a counted product is a row of its own, as high as others of its type: new products push the list down
 * all the time, and where it guesses a height wrong, it drops rows and draws them again.
 */
export type StocktakingRow = { key: string } & (
  | { type: 'product'; group: StocktakingProductGroup }
  | { type: 'color'; skus: readonly StocktakingSkuRow[] }
  | ({ type: 'size' } & SizeRowProps)
);

/** While tags pour in, most products stay the same, and so do their rows. */
export const stocktakingRowsOf = oncePerObject((group: StocktakingProductGroup): StocktakingRow[] => {
  // Product 12 with colour 7 in size 1 and colour 3 in sizes 1 and 2 gives the keys 12:header,
  // 12:3, 12:3:1, 12:3:2, 12:7 and 12:7:1. The last of them ends the product.
  const { productId } = group;
  // Compared as numbers: as texts, colour 10 would come before colour 9.
  const colors = [...groupedBy(group.skus, ({ colorId }) => colorId)].sort(
    ([one], [other]) => Number(one) - Number(other),
  );
  // Taken after the sorting, since the colour found last need not be drawn last. Without rows it
  // is undefined, and the header stands alone.
  const last = colors.at(-1)?.[1].at(-1);
  // The keys are made of ids, not positions, so a row keeps its key when another colour or size
  // slips in before it. They stay unique because withTagsOfProduct keeps one row for each colour
  // and size.
  return [
    { key: `${productId}:header`, type: 'product', group },
    ...colors.flatMap(([colorId, skus]): StocktakingRow[] => [
      { key: `${productId}:${colorId}`, type: 'color', skus },
      ...skus.map(
        (sku, at): StocktakingRow => ({
          key: `${productId}:${colorId}:${sku.sizeId}`,
          type: 'size',
          sku,
          isFirst: at === 0,
          endsProduct: sku === last,
        }),
      ),
    ]),
  ];
});

/**
 * Fields are passed one by one rather than as the item, which is a new object whenever its product
 * changes and would defeat the memos.
 */
export function drawStocktakingRow({ item }: { item: StocktakingRow }) {
  if (item.type === 'color') return <ColorRow skus={item.skus} />;
  if (item.type === 'size') {
    return <SizeRow sku={item.sku} isFirst={item.isFirst} endsProduct={item.endsProduct} />;
  }
  // What remains here is a product row. A further row type without a group would fail to compile
  // at this line until it gets a branch above.
  const { productNo, stocktakingOwnerName } = item.group;
  return <StocktakingProductHeader productNo={productNo} stocktakingOwnerName={stocktakingOwnerName} />;
}

function ColorRow({ skus }: { skus: readonly StocktakingSkuRow[] }) {
  // One picture serves all sizes of the colour: the first name that is neither undefined nor
  // empty.
  const file = skus.map(({ imageFileUrl }) => imageFileUrl).find(Boolean);
  // Sizes that went from 5 to 3 and from 2 to 4 give 7 before and 7 after: the colour can show no
  // difference while its sizes do.
  const { before, after } = totalsOf(skus);
  return (
    <View style={styles.color}>
      <ProductImage
        // An open preview doesn't turn into that of another colour.
        key={file}
        imageId={file}
        previewEnabled={file !== undefined}
        containerStyle={styles.frame}
        style={styles.picture}
      />
      <View style={[styles.line, styles.colorLine]}>
        <Text style={[styles.name, styles.colorName]}>{skus[0]?.colorName}</Text>
        <Quantities before={before} after={after} />
      </View>
    </View>
  );
}

/**
 * Also the shape of a size row in StocktakingRow: a field added here has to be filled in by
 * stocktakingRowsOf and passed on by drawStocktakingRow.
 */
interface SizeRowProps {
  sku: StocktakingSkuRow;
  isFirst: boolean;
  endsProduct: boolean;
}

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

/**
 * The style reaches the first text alone; the difference keeps its own colours.
 */
interface QuantitiesProps extends Pick<StocktakingTotals, 'before' | 'after'> {
  style?: StyleProp<TextStyle>;
}

const Quantities = memo(function Quantities({ before, after, style }: QuantitiesProps) {
  // Decides the colour alone: below 0 is missing, while 0 counts as surplus.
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
 * The size's left margin of 85 has to follow the colour row: 12 of padding, 65 of frame and 8 of
 * margin. The flex of a colour's line stands apart in colorLine, because it fills the space beside
 * the picture, which a size row doesn't have.
 */
const styles = StyleSheet.create({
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
  colorLine: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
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

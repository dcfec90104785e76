/*
 * Draws one colour of a product: picture, name and figures, with the sizes beneath. A press on the
 * picture goes to the preview, one on the sizes opens the product, and one on the colour folds the
 * sizes or, if there is nothing to fold, opens the product too. Whether it is collapsed is decided
 * outside; the handlers come from the context. Thanks to memo the row is drawn again only for a
 * new item, a changed collapsed or a change in the context.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { ProductImageButton } from '#/order/selected-list/ProductImageButton';
import {
  nameSize,
  orderSelectedProductsStyles as shared,
  TEXT_INDENT,
} from '#/order/selected-list/selectedProductsStyles';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { SaleDetailColorGroup } from './buildSaleDetailRows';
import { SaleDetailFigureColumns, SaleDetailSizeColumns } from './SaleDetailColumns';
import { useSaleDetailView } from './SaleDetailViewContext';

interface Props {
  item: SaleDetailColorGroup;
  /**
   * Hides the sizes even where folding is switched off, as enableFold only decides what a press
   * does.
   */
  collapsed: boolean;
}

/** A colour with its sizes, which a press on the colour hides. */
export const SaleDetailColorGroupRow = memo(function SaleDetailColorGroupRow({ item, collapsed }: Props) {
  // onToggle gets the colour's key, while onProductPress gets the whole item.
  const { enableFold, onToggle, onProductPress } = useSaleDetailView();
  const { sizes, isLastIndex } = item;
  // A colour without sizes can't fold, even with folding on. It then isn't announced as expandable
  // either, since aria-expanded stays undefined.
  const foldsSizes = enableFold && sizes.length > 0;
  return (
    <View style={[shared.separatorContainer, !isLastIndex && styles.divided]}>
      <View style={shared.pictureRow}>
        <SaleDetailPicture item={item} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={item.color_name}
          aria-expanded={foldsSizes ? !collapsed : undefined}
          onPress={() => (foldsSizes ? onToggle(item.key) : onProductPress(item))}
          style={({ pressed }) => [shared.twoLineInfo, pressed && shared.pressed]}
        >
          <Text numberOfLines={1} style={[styles.name, nameSize(item.color_name)]}>
            {item.color_name}
          </Text>
          <SaleDetailFigureColumns figures={item.figures} />
        </Pressable>
      </View>
      {!collapsed && (
        <Pressable
          accessibilityRole="button"
          onPress={() => onProductPress(item)}
          style={({ pressed }) => pressed && shared.pressed}
        >
          {sizes.map((size, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list hands its views on to other colours' sizes
            <SaleDetailSizeColumns key={at} size={size} style={styles.size} />
          ))}
        </Pressable>
      )}
    </View>
  );
});

/** Without a picture a press does nothing; it mustn't open the product either. */
export function SaleDetailPicture({ item }: { item: { picUrl: string | null; isReturn: boolean } }) {
  // Taken from the context, so the picture needs only an address and the mark of a return, and
  // fits rows other than a colour's.
  const { onPreview } = useSaleDetailView();
  return (
    <ProductImageButton
      picUrl={item.picUrl}
      isReturn={item.isReturn}
      onPreview={onPreview}
      onPreviewPlaceholder={() => {}}
    />
  );
}

const styles = StyleSheet.create({
  name: { color: normalColors.emphasis },
  size: {
    minHeight: 40,
    marginLeft: TEXT_INDENT,
    paddingRight: 11,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  divided: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
});

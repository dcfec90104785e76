import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { ProductImageButton } from '#/order/selected-list/ProductImageButton';
import { SelectedProductsDivider } from '#/order/selected-list/SelectedProductsDivider';
import {
  nameSize,
  orderSelectedProductsStyles as shared,
  TEXT_INDENT,
} from '#/order/selected-list/selectedProductsStyles';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { SaleDetailColorGroup } from './buildSaleDetailRows';
import { SaleDetailColumns, SaleDetailFigureColumns } from './SaleDetailColumns';
import { useSaleDetailView } from './SaleDetailViewContext';

interface Props {
  item: SaleDetailColorGroup;
  collapsed: boolean;
}

/** A colour with its sizes, which a press on the colour hides. */
export const SaleDetailColorGroupRow = memo(function SaleDetailColorGroupRow({ item, collapsed }: Props) {
  const { enableFold, onToggle, onProductPress } = useSaleDetailView();
  const { sizes, isLastIndex } = item;
  const foldsSizes = enableFold && sizes.length > 0;
  return (
    <View style={shared.separatorContainer}>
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
            <View key={size.key} style={styles.size}>
              {at === 0 && <SelectedProductsDivider style={styles.top} />}
              <SaleDetailColumns
                first={<Text style={styles.sizeName}>{size.size_name}</Text>}
                amounts={size}
              />
              {!(isLastIndex && at === sizes.length - 1) && (
                <SelectedProductsDivider style={at < sizes.length - 1 && styles.underText} />
              )}
            </View>
          ))}
        </Pressable>
      )}
      {collapsed && !isLastIndex && <SelectedProductsDivider />}
    </View>
  );
});

/** Without a picture a press does nothing; it mustn't open the product either. */
export function SaleDetailPicture({ item }: { item: { picUrl: string | null; isReturn: boolean } }) {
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
  size: { minHeight: 40, justifyContent: 'center', paddingLeft: TEXT_INDENT, paddingRight: 11 },
  sizeName: { fontSize: 15, lineHeight: 18, color: normalColors.grayText },
  top: { top: 0, bottom: 'auto', left: TEXT_INDENT },
  underText: { left: TEXT_INDENT },
});

import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { SelectedProductsDivider } from '#/order/selected-list/SelectedProductsDivider';
import {
  nameSize,
  orderSelectedProductsStyles as shared,
} from '#/order/selected-list/selectedProductsStyles';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { SaleDetailLineGroup } from './buildSaleDetailRows';
import { SaleDetailPicture } from './SaleDetailColorGroupRow';
import { SaleDetailFigureColumns } from './SaleDetailColumns';
import { useSaleDetailView } from './SaleDetailViewContext';

/** The lines of a colour or a product beside its picture. */
export const SaleDetailLineGroupRow = memo(function SaleDetailLineGroupRow({
  item,
}: {
  item: SaleDetailLineGroup;
}) {
  const { onProductPress } = useSaleDetailView();
  const { title, lines } = item;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onProductPress(item)}
      style={({ pressed }) => [shared.separatorContainer, shared.pictureRow, pressed && shared.pressed]}
    >
      <SaleDetailPicture item={item} />
      <View style={styles.info}>
        {title !== '' && (
          <Text numberOfLines={1} style={[styles.title, nameSize(title)]}>
            {title}
          </Text>
        )}
        {lines.map((line, at) => (
          <View key={line.key} style={styles.line}>
            <SaleDetailFigureColumns figures={line} />
            {at < lines.length - 1 && <SelectedProductsDivider />}
          </View>
        ))}
      </View>
      {!item.isLastIndex && <SelectedProductsDivider />}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  info: { flex: 1, minHeight: 65, justifyContent: 'center' },
  title: { color: normalColors.emphasis },
  line: { minHeight: 36, justifyContent: 'center' },
});

/*
 * Draws one picture with one or more lines of figures beside it, for the layouts that don't list
 * sizes. The row builder has already grouped and ordered the lines, so they are drawn in the order
 * given. A press anywhere on the row hands the whole item to the shared view, which opens its
 * product.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  nameSize,
  orderSelectedProductsStyles as shared,
} from '#/order/selected-list/selectedProductsStyles';
import { Pressable } from '#/ui/Pressable';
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
  // The title is empty where the heading above already names the product, as for cartons without
  // colours; the figures then stand alone, centred against the picture.
  const { title, lines } = item;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onProductPress(item)}
      style={({ pressed }) => [
        shared.separatorContainer,
        shared.pictureRow,
        !item.isLastIndex && styles.divided,
        pressed && shared.pressed,
      ]}
    >
      <SaleDetailPicture item={item} />
      <View style={styles.info}>
        {title !== '' && (
          <Text numberOfLines={1} style={[styles.title, nameSize(title)]}>
            {title}
          </Text>
        )}
        {lines.map((line, at) => (
          <SaleDetailFigureColumns
            // biome-ignore lint/suspicious/noArrayIndexKey: the list hands its views on to other rows' lines
            key={at}
            figures={line}
            style={[styles.line, at < lines.length - 1 && styles.divided]}
          />
        ))}
      </View>
    </Pressable>
  );
});

/**
 * Both the row and the lines inside it use `divided`, and the last of each goes without: of three
 * lines, the first two have a border.
 */
const styles = StyleSheet.create({
  info: { flex: 1, minHeight: 65, justifyContent: 'center' },
  title: { color: normalColors.emphasis },
  line: { minHeight: 36 },
  divided: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
});

/*
 * Draws the heading above a product's rows, with its mark, title and total quantity. Like the
 * other rows it only displays what it is given and passes a press on to onRowPress.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { ProductPromotionBadge } from '#/order/selected-list/ProductPromotionBadge';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BatchProductHeader } from '../skuRows';
import { useBatchRowSettings } from './BatchRowSettings';
import { batchRowStyles } from './batchRowStyles';
import { RowCheckCircle } from './RowCheckCircle';
import { SelectableRow } from './SelectableRow';

interface Props {
  row: BatchProductHeader;
  checked: boolean;
  disabled: boolean;
  onRowPress: () => void;
}

export const BatchProductHeaderRow = memo(function BatchProductHeaderRow({
  row,
  checked,
  disabled,
  onRowPress,
}: Props) {
  // The label is the same for the whole screen, so it comes from the settings and not from the
  // row.
  const { look, showWarehouse, quantityLabel } = useBatchRowSettings();
  // A hidden warehouse is passed as an empty name, which the title component has to expect. The
  // quantity is the sum that the row brings along, and it can be negative: pieces that come back
  // have a heading of their own, such as -1.
  return (
    <SelectableRow
      checked={checked}
      disabled={disabled}
      onPress={onRowPress}
      style={[batchRowStyles.row, styles.heading]}
    >
      <ProductPromotionBadge isPromotion={row.isPromotion} promotionKey={row.key} />
      <RowCheckCircle checked={checked} disabled={disabled} />
      <View style={styles.title}>
        <look.ProductTitle productNo={row.product_no} warehouseName={showWarehouse ? row.w_name : ''} />
      </View>
      <View style={styles.quantity}>
        <Text numberOfLines={1} style={batchRowStyles.grayFigure}>
          {quantityLabel}
        </Text>
        <Text style={batchRowStyles.figure}>{String(row.quantity)}</Text>
      </View>
      <look.Divider under="heading" />
    </SelectableRow>
  );
});

/**
 * The title takes the width that the mark and the 30 % of the quantity leave.
 */
const styles = StyleSheet.create({
  heading: { minHeight: 44, paddingVertical: 5, backgroundColor: normalColors.normalBorderColor },
  title: { flex: 1 },
  quantity: { width: '30%', alignItems: 'flex-end' },
});

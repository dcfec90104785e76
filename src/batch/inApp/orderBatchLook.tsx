import { StyleSheet, View } from 'react-native';
import { missingPicture } from '#/assets/appPictures';
import { formatDiscountPercent } from '#/order/lines/discountPercent';
import { ProductImageButton } from '#/order/selected-list/ProductImageButton';
import { SelectedProductsDivider } from '#/order/selected-list/SelectedProductsDivider';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BatchLook, BatchPictureProps } from '../rows/BatchRowSettings';

function BatchProductImage({ picUrl, isReturn, onImagePress }: BatchPictureProps) {
  return (
    <ProductImageButton
      picUrl={picUrl}
      isReturn={isReturn}
      onPreview={onImagePress}
      onPreviewPlaceholder={() => onImagePress([missingPicture])}
    />
  );
}

function ProductTitle({ productNo, warehouseName }: { productNo: string; warehouseName: string }) {
  const hasWarehouse = warehouseName !== '';
  return (
    <View style={styles.title}>
      {productNo !== '' && (
        <Text
          numberOfLines={2}
          adjustsFontSizeToFit={hasWarehouse}
          style={[styles.productNo, hasWarehouse && styles.besideWarehouse]}
        >
          {productNo}
        </Text>
      )}
      {productNo !== '' && hasWarehouse && <Text style={styles.dot}>·</Text>}
      {hasWarehouse && (
        <Text numberOfLines={2} style={styles.warehouse}>
          {warehouseName}
        </Text>
      )}
    </View>
  );
}

/** The rows of an order page's lines look like those of its own list. */
export const orderBatchLook: BatchLook = {
  Picture: BatchProductImage,
  Divider: SelectedProductsDivider,
  ProductTitle,
  discountText: discount => formatDiscountPercent(Number(discount)),
  numberColumn: () => ({ flex: 1 }),
  quantityColumn: { width: '14%', minWidth: 60 },
  shrinksQuantity: true,
};

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center' },
  productNo: { flexShrink: 1, fontSize: 16, color: normalColors.ink },
  besideWarehouse: { maxWidth: '50%' },
  dot: { marginHorizontal: 4, fontSize: 18, fontWeight: 'bold', color: normalColors.grayText },
  warehouse: { flex: 1, fontSize: 15, color: normalColors.grayText },
});

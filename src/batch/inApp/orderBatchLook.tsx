/*
 * Supplies the look that batch rows take from their settings when they belong to an order page.
 * The rows render its components and ask its functions for texts and column widths, so nothing
 * here knows which row is being drawn.
 */
import { StyleSheet } from 'react-native';
import { missingPicture } from '#/assets/appPictures';
import { formatDiscountPercent } from '#/order/lines/discountPercent';
import { ProductImageButton } from '#/order/selected-list/ProductImageButton';
import { SelectedProductsDivider } from '#/order/selected-list/SelectedProductsDivider';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BatchLook, BatchPictureProps } from '../rows/BatchRowSettings';

/**
 * A press on the placeholder opens the viewer too, with the missing picture as its single image.
 */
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

/** One text, so that neither name is cut in a narrow column. */
function ProductTitle({ productNo, warehouseName }: { productNo: string; warehouseName: string }) {
  // The dot stands only between two names: "A1" and "Prato" give "A1 · Prato", while one empty
  // name leaves the other alone.
  return (
    <Text numberOfLines={3} style={styles.productNo}>
      {productNo}
      {productNo !== '' && warehouseName !== '' && <Text style={styles.dot}> · </Text>}
      {warehouseName !== '' && <Text style={styles.warehouse}>{warehouseName}</Text>}
    </Text>
  );
}

/** The rows of an order page's lines look like those of its own list. */
export const orderBatchLook: BatchLook = {
  Picture: BatchProductImage,
  Divider: SelectedProductsDivider,
  ProductTitle,
  discountText: discount => formatDiscountPercent(Number(discount)),
  // The number column takes what the others leave, with prices or without, so the hasPrices
  // argument is not needed.
  numberColumn: () => ({ flex: 1, minWidth: 0 }),
  quantityColumn: { width: '14%', minWidth: 60 },
  shrinksQuantity: true,
};

const styles = StyleSheet.create({
  productNo: { fontSize: 16, color: normalColors.ink },
  dot: { fontSize: 18, fontWeight: 'bold', color: normalColors.grayText },
  warehouse: { fontSize: 15, color: normalColors.grayText },
});

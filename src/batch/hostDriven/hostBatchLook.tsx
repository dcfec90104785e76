/*
 * Gives batch rows their look for lines of the host: a picture that can be pressed, the divider
 * under a row, a title with its warehouse, and the column widths. All of it is gathered in one
 * object of the shared type `BatchLook`, so a change here must still fit that type.
 */
import FastImage from '@d11/react-native-fast-image';
import { StyleSheet, View } from 'react-native';
import { missingPicture } from '#/assets/appPictures';
import { ReturnTag } from '#/order/selected-list/ProductImageButton';
import { IMAGE_GAP, IMAGE_SIZE } from '#/order/selected-list/selectedProductsStyles';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { BatchDividerProps, BatchLook, BatchPictureProps } from '../rows/BatchRowSettings';

/**
 * A press hands over a list, which is empty when there is no picture, so the receiver has to cope
 * with nothing to show. The local picture stands in for an absent address and also while a remote
 * one is loading.
 */
function Picture({ picUrl, isReturn, onImagePress }: BatchPictureProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="product-image-preview"
      onPress={() => onImagePress(picUrl ? [picUrl] : [])}
      style={styles.frame}
    >
      <FastImage
        source={picUrl ? { uri: picUrl } : missingPicture}
        defaultSource={missingPicture}
        style={styles.picture}
      />
      {isReturn && <ReturnTag />}
    </Pressable>
  );
}

/**
 * Lies over the bottom edge of its parent, takes up no height and lets touches through. Later
 * styles win: `style` from the caller goes over the colour chosen by `under`, which goes over the
 * hairline colour.
 */
function Divider({ under, style }: BatchDividerProps) {
  return (
    <View
      pointerEvents="none"
      style={[
        styles.divider,
        under === 'product' && styles.underProduct,
        under === 'heading' && styles.underHeading,
        style,
      ]}
    />
  );
}

/**
 * Beside a warehouse the number is held to 60 % of the width and the warehouse to 40 %, so a long
 * text can't crowd out the other. A name of more than ten characters gets the smaller font:
 * 'Warehouse 1' has eleven.
 */
function ProductTitle({ productNo, warehouseName }: { productNo: string; warehouseName: string }) {
  return (
    <View style={styles.title}>
      <Text numberOfLines={2} style={[styles.productNo, warehouseName !== '' && styles.besideWarehouse]}>
        {productNo}
      </Text>
      {warehouseName !== '' && (
        <Text numberOfLines={2} style={[styles.warehouse, warehouseName.length > 10 && styles.longWarehouse]}>
          {warehouseName}
        </Text>
      )}
    </View>
  );
}

/** The rows of the host's lines look like those of its own pages. */
export const hostBatchLook: BatchLook = {
  Picture,
  Divider,
  ProductTitle,
  // Shown just as it comes, without formatting.
  discountText: discount => discount,
  // With prices, 52 % here and 24 % for the quantity leave 24 % for them; without prices this
  // column takes that share as well and gets 76 %.
  numberColumn: hasPrices => ({ width: hasPrices ? '52%' : '76%', flexShrink: 1 }),
  quantityColumn: { width: '24%' },
  shrinksQuantity: false,
};

/**
 * Frame and picture have the same size, and the hidden overflow clips the picture to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  frame: {
    width: IMAGE_SIZE,
    height: IMAGE_SIZE,
    marginRight: IMAGE_GAP,
    borderRadius: 4,
    overflow: 'hidden',
  },
  picture: { width: IMAGE_SIZE, height: IMAGE_SIZE },
  divider: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 1,
    backgroundColor: normalColors.hairlineSeparator,
  },
  underProduct: { backgroundColor: normalColors.normalBorderColor },
  underHeading: { backgroundColor: normalColors.white },
  title: { flexDirection: 'row', alignItems: 'center' },
  productNo: { flexShrink: 1, fontSize: 16, color: normalColors.ink },
  besideWarehouse: { maxWidth: '60%' },
  warehouse: {
    maxWidth: '40%',
    marginLeft: 10,
    paddingHorizontal: 4,
    borderWidth: 1,
    borderRadius: 3,
    borderColor: normalColors.themePrimary,
    fontSize: 15,
    color: normalColors.themePrimary,
  },
  longWarehouse: { fontSize: 14 },
});

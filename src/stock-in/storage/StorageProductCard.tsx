/*
 * Draws a product as a card with picture, number, stock and price, for a list with several
 * columns. The picture's address comes from a hook, and the figures arrive as server values that
 * are made numbers here, just before they are shown. A press is handed to the caller, which
 * decides what opens.
 */
import { StyleSheet, View } from 'react-native';
import { serverNumber } from '#/data/serverValues';
import { ProductImage } from '#/ui/image/ProductImage';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { StorageProductRow } from '../storageLookups';
import { roundedText } from './storageEditGroups';
import { useStoragePictureUrl } from './storagePictures';

interface Props {
  product: StorageProductRow;
  onPress: () => void;
}

export function StorageProductCard({ product, onPress }: Props) {
  // The price is compared as text before it is converted: an empty one leaves the line out, while
  // "0" still shows a price.
  const { product_no, quantity, instock_price, mainImage } = product;
  const picture = useStoragePictureUrl(mainImage);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={product_no}
      onPress={onPress}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <ProductImage imageId={picture} resizeMode="contain" style={styles.picture} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.number, product_no.length > 8 && styles.long]}>
          {product_no}
        </Text>
        <Text style={styles.stock}>{serverNumber(quantity)}</Text>
      </View>
      {instock_price !== '' && <Text style={styles.price}>{roundedText(serverNumber(instock_price))}</Text>}
    </Pressable>
  );
}

/**
 * The picture's square follows from the card's width, so its space is there before the image has
 * loaded. A number of nine or more characters takes size 12 instead of 17, as long comes after
 * number in the style array.
 */
const styles = StyleSheet.create({
  card: { flex: 1, margin: 4, padding: 6, borderRadius: 6, backgroundColor: normalColors.white },
  pressed: { opacity: 0.6 },
  picture: { width: '100%', aspectRatio: 1, backgroundColor: normalColors.pageBg },
  texts: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 6 },
  number: { flex: 1, fontSize: 17, color: normalColors.emphasis },
  long: { fontSize: 12 },
  stock: { fontSize: 14, color: normalColors.grayText },
  price: { marginTop: 2, fontSize: 14, color: normalColors.warning },
});

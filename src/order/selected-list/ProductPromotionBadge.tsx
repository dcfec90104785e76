/*
 * Lays a small promotion picture over the corner of a row, letting touches through to what lies
 * beneath.
 */
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { promotionPicture } from '#/assets/appPictures';

interface Props {
  isPromotion: boolean;
  /**
   * Used only in the test id, to tell the badges of several rows apart.
   */
  promotionKey: string;
  style?: StyleProp<ViewStyle>;
}

/** Lies over the top left corner of its row. */
export function ProductPromotionBadge({ isPromotion, promotionKey, style }: Props) {
  // Nothing is mounted for ordinary goods, so the row's layout is the same either way.
  if (!isPromotion) return null;
  return (
    <View
      pointerEvents="none"
      testID={`order-selected-product-promotion-${promotionKey}`}
      style={[styles.badge, style]}
    >
      <Image source={promotionPicture} style={styles.picture} />
    </View>
  );
}

/**
 * Positioned absolutely, so the row that holds it sets the corner.
 */
const styles = StyleSheet.create({
  badge: { position: 'absolute', top: 0, left: 1, zIndex: 2 },
  picture: { width: 17.5, height: 17.5 },
});

/*
 * Draws the square picture box of an order from the two addresses that picturesOf gives, one for
 * the product and one for the card. With both, the card lies behind at the top right and the
 * product in front at the bottom left; a single one fills the box. With none a substitute picture
 * is drawn and the box takes no taps. The quantities that came in and went out lie over the lower
 * left corner of the front picture.
 */
import FastImage from '@d11/react-native-fast-image';
import { StyleSheet, View } from 'react-native';
import { loadingPicture, missingPicture } from '#/assets/appPictures';
import { serverNumber } from '#/data/serverValues';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { picturesOf } from './orderPictures';
import type { ProductionListItem } from './productionListItem';

interface Props {
  order: ProductionListItem;
  serverRoot: string;
  onPress: () => void;
}

/** The product, over the order's card if that has a picture, too. */
export function OrderPicture({ order, serverRoot, onPress }: Props) {
  const { product, card } = picturesOf(order, serverRoot);
  // A card without a product moves to the front. It isn't drawn behind as well, since isDouble
  // needs both.
  const front = product ?? card;
  const isDouble = product !== undefined && card !== undefined;
  return (
    <Pressable
      accessibilityRole={front ? 'imagebutton' : 'image'}
      accessibilityLabel={order.product_no}
      disabled={front === undefined}
      onPress={onPress}
      style={styles.box}
    >
      {isDouble && <Picture uri={card} style={styles.behind} />}
      <View style={isDouble ? styles.front : styles.whole}>
        <Picture uri={front} style={styles.picture} />
        <Stocked order={order} />
      </View>
    </Pressable>
  );
}

/**
 * Without an address the picture for missing ones is drawn. Others load with low priority, and the
 * loading picture holds their place.
 */
function Picture({ uri, style }: { uri: string | undefined; style: object }) {
  return (
    <FastImage
      source={uri === undefined ? missingPicture : { uri, priority: 'low' }}
      defaultSource={loadingPicture}
      resizeMode="cover"
      style={style}
    />
  );
}

/** How much of the order came in, and how much went out again. */
function Stocked({ order }: { order: ProductionListItem }) {
  const t = useTranslate();
  // The edml fields are compared as numbers, while the fdml fields are printed as they come. With
  // 120 in and 0 out the second entry is false and is filtered away, so one line is left; with
  // nothing above zero the label isn't drawn at all.
  const lines = [
    serverNumber(order.edml_instock_quantity) > 0 && `${t('inbound_abbr')} ${order.fdml_instock_quantity}`,
    serverNumber(order.edml_delivery_quantity) > 0 && `${t('sale_abbr')} ${order.fdml_delivery_quantity}`,
  ].filter(line => line !== false);
  if (lines.length === 0) return null;
  return (
    <View style={styles.stocked}>
      <Text style={styles.stockedText}>{lines.join('\n')}</Text>
    </View>
  );
}

/**
 * The other sizes follow from this one. At 80 the picture behind is 68 wide and touches the top
 * right, the front one is 70 wide and touches the bottom left, so 10 points of the card show above
 * and to the right of the front.
 */
const SIZE = 80;

const styles = StyleSheet.create({
  box: { width: SIZE, height: SIZE },
  whole: { width: SIZE, height: SIZE, borderRadius: 4, overflow: 'hidden' },
  behind: { position: 'absolute', top: 0, right: 0, width: SIZE - 12, height: SIZE - 12, borderRadius: 4 },
  front: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    width: SIZE - 10,
    height: SIZE - 10,
    overflow: 'hidden',
    borderWidth: 2,
    borderRadius: 4,
    borderColor: normalColors.white,
    backgroundColor: normalColors.white,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.3)',
  },
  picture: { width: '100%', height: '100%' },
  stocked: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    paddingHorizontal: 4,
    paddingVertical: 2,
    borderTopRightRadius: 4,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  stockedText: { fontSize: 11, lineHeight: 14, color: normalColors.white },
});

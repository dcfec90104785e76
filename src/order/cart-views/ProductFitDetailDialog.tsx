/*
 * Shows the content of a pack in a modal over a dimmed backdrop, grouped by colour, with a
 * ProductFitColorGrid for each group. It holds no open state: the backdrop, the round close button
 * and the system's own close request all call onRequestClose, and the dialog goes once the caller
 * turns visible off.
 */
import { Modal, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { ProductFitEntry } from '#/order/cart/productFit';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';
import { groupedBy } from '#/utils/groupedBy';
import { cartStyles } from './cartStyles';
import { ProductFitColorGrid } from './ProductFitColorGrid';

/**
 * Least room at either side of the box on a narrow window, so it is taken off the width twice.
 */
const MARGIN = 24;

interface Props {
  entries: readonly ProductFitEntry[];
  visible: boolean;
  onRequestClose: () => void;
}

/** What is in a pack, colour by colour. */
export function ProductFitDetailDialog({ entries, visible, onRequestClose }: Props) {
  const { width, height } = useWindowDimensions();
  // Has to stay below the hook, as React needs the same hooks on each render, shown or not.
  if (!visible) return null;
  // A window of 390 by 800 gives min(300, 342) = 300 wide and at most min(450, 520) = 450 high;
  // one of 320 by 600 gives 272 and 390. The zero keeps a window narrower than both margins from
  // giving a negative width.
  const size = {
    width: Math.min(300, Math.max(0, width - 2 * MARGIN)),
    maxHeight: Math.min(450, height * 0.65),
  };
  // The entries of a colour are expected to agree on its name, as the first one's stands for the
  // group.
  return (
    <Modal
      transparent={true}
      animationType="fade"
      statusBarTranslucent={true}
      onRequestClose={onRequestClose}
    >
      <View style={styles.window}>
        <Pressable
          accessibilityLabel="product-selection-cart-product-fit-backdrop"
          onPress={onRequestClose}
          style={styles.backdrop}
        />
        <View
          testID="product-selection-cart-product-fit-dialog"
          accessibilityViewIsModal={true}
          style={[styles.box, size]}
        >
          <ScrollView bounces={false} showsVerticalScrollIndicator={false} style={styles.list}>
            {[...groupedBy(entries, ({ colorId }) => colorId)].map(([colorId, ofColor]) => (
              <ProductFitColorGrid
                key={colorId}
                group={{ colorId, colorName: ofColor[0]?.colorName ?? '', entries: ofColor }}
              />
            ))}
          </ScrollView>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="product-selection-cart-product-fit-close"
          hitSlop={10}
          onPress={onRequestClose}
          style={({ pressed }) => [styles.close, pressed && cartStyles.pressed]}
        >
          <View style={styles.closeRing}>
            <CloseIcon color={normalColors.white} />
          </View>
        </Pressable>
      </View>
    </Modal>
  );
}

/**
 * `list` doesn't grow, so a small pack keeps the box low and a big one scrolls within maxHeight.
 * The hidden overflow cuts the grids at the round corners.
 */
const styles = StyleSheet.create({
  window: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  box: {
    borderRadius: 5,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.hairlineSeparator,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  list: { flexGrow: 0 },
  close: { width: 44, height: 44, marginTop: 25, alignItems: 'center', justifyContent: 'center' },
  closeRing: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: 18,
    borderColor: normalColors.white,
  },
});

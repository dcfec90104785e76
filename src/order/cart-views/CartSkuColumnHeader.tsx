/*
 * Heads the columns of a carton list: stock times specification on the left, the number of
 * packages on the right. When splitting is enabled, SplitTip adds a small button that opens a
 * tooltip about selling opened cartons. The tip keeps its own open state, so the header around it
 * holds none.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { AnchoredTooltip } from '#/ui/anchored/AnchoredTooltip';
import { Icon } from '#/ui/icons/Icon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartStyles } from './cartStyles';

/** Over rows that are counted in cartons. */
export function CartSkuColumnHeader({
  cartonSplittingEnabled = false,
}: {
  cartonSplittingEnabled?: boolean;
}) {
  const t = useTranslate();
  return (
    <View style={[styles.header, cartStyles.bottomLine]}>
      <View style={styles.stock}>
        <Text numberOfLines={1} style={styles.text}>{`${t('Inventory')}×${t('Spec')}`}</Text>
        {cartonSplittingEnabled && <SplitTip />}
      </View>
      <Text numberOfLines={2} style={[cartStyles.quantityControls, styles.text, styles.quantity]}>
        {t('number of package')}
      </Text>
    </View>
  );
}

function SplitTip() {
  const t = useTranslate();
  // The tooltip is placed by this ref, so it must stay on the button itself.
  const button = useRef<View>(null);
  // Changed from two sides: a press on the button flips it, and the tooltip's own request to close
  // sets it to false.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Pressable
        ref={button}
        accessibilityRole="button"
        accessibilityLabel="product-selection-cart-split-tip"
        hitSlop={12}
        onPress={() => setOpen(!isOpen)}
        style={({ pressed }) => pressed && cartStyles.pressed}
      >
        <Icon width={18} height={18} color={normalColors.themePrimary} viewBox="0 0 24 24">
          <Path d="M3 8h7v12H3ZM14 8h7v12h-7ZM6 4h12" />
        </Icon>
      </Pressable>
      <AnchoredTooltip
        visible={isOpen}
        anchorRef={button}
        text={t('click_specific_specifications_unpacking_sales')}
        accessibilityLabel="product-selection-cart-split-tip-content"
        testID="product-selection-cart-split-tooltip"
        onRequestClose={() => setOpen(false)}
      />
    </>
  );
}

/**
 * The left padding of 12 and the shared quantityControls style are the same as in CartSizeRow,
 * which keeps the heading over the buttons. Change them in both places or the columns drift apart.
 */
const styles = StyleSheet.create({
  header: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    backgroundColor: normalColors.pageBgColor,
  },
  stock: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 6 },
  text: { fontSize: 14, color: normalColors.grayText },
  quantity: { textAlign: 'center' },
});

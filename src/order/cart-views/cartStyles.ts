import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

export const cartColorHeaderHeight = 45;
export const cartSizeRowHeight = 49;
/** Minus, quantity and plus. */
export const quantityControlsWidth = 143;

/** What the views of the cart have in common. */
export const cartStyles = StyleSheet.create({
  pressed: { opacity: 0.75 },
  bottomLine: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  /** Stands over the controls of every row, so that a thumb finds them in one column. */
  quantityControls: { width: quantityControlsWidth, flexDirection: 'row', alignItems: 'center' },
});

import { StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

export const cartColorHeaderHeight = 45;
export const cartSizeRowHeight = 49;

/** What the views of the cart have in common. */
export const cartStyles = StyleSheet.create({
  pressed: { opacity: 0.75 },
  bottomLine: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  /** Stands over the controls of every row, so that a thumb finds them in one column. */
  quantityControls: {
    width: 143,
    marginRight: 8,
    flexDirection: 'row',
    alignItems: 'center',
  },
});

import { Dimensions, StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

export const SALES_ORDER_AMOUNT_POPUP_HEIGHT = Math.max(360, Dimensions.get('screen').height - 120);

/** What the popups of an order's money have in common. */
export const salesOrderAmountPopupStyles = StyleSheet.create({
  popup: {
    height: SALES_ORDER_AMOUNT_POPUP_HEIGHT,
    borderTopLeftRadius: 10,
    borderTopRightRadius: 10,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  header: { height: 45 },
});

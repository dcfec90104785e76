import { Dimensions, StyleSheet } from 'react-native';
import { normalColors } from '#/ui/theme';

/** Of the sheets that edit a product's association. */
export const NEW_INSTOCK_POPUP_HEIGHT = Math.round(Dimensions.get('window').height * 0.9);

export const associationPopupStyles = StyleSheet.create({
  /** The sheet. */
  popup: {
    height: NEW_INSTOCK_POPUP_HEIGHT,
    overflow: 'hidden',
    borderTopLeftRadius: 9,
    borderTopRightRadius: 9,
    backgroundColor: normalColors.white,
  },
  /** Fills the view that it is placed in. */
  panel: { flex: 1, overflow: 'hidden', backgroundColor: normalColors.white },
  body: { flex: 1 },
});

import { StyleSheet } from 'react-native';

/** Quantity and amount stand below each other in the headings and the cards. */
export const returnOrderListColumns = StyleSheet.create({
  quantity: { width: 44, textAlign: 'center' },
  amount: { width: 98, textAlign: 'right' },
  more: { width: 44, marginLeft: 8 },
});

/*
 * Lays out three slots side by side and takes the widths of number and quantity from the look. As
 * heading and rows both pass through here, their columns stay in line.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBatchRowSettings } from './BatchRowSettings';

interface Props {
  number?: ReactNode;
  price: ReactNode;
  quantity: ReactNode;
}

/** The columns of the tab "by product", of its heading and its rows. */
export function ProductColumns({ number, price, quantity }: Props) {
  const { look, showPrice, showDiscount } = useBatchRowSettings();
  // With neither prices nor discounts the price slot is dropped, not left empty, and the look is
  // told so that it can widen the number.
  const hasPrices = showPrice || showDiscount;
  return (
    <View style={styles.columns}>
      <View style={look.numberColumn(hasPrices)}>{number}</View>
      {hasPrices && price}
      <View style={look.quantityColumn}>{quantity}</View>
    </View>
  );
}

export const productColumnStyles = StyleSheet.create({
  price: { width: '24%', minWidth: 56, justifyContent: 'center' },
});

const styles = StyleSheet.create({
  columns: { flex: 1, flexDirection: 'row', alignItems: 'center' },
});

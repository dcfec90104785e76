import { StyleSheet } from 'react-native';
import { nameSize } from '#/order/selected-list/selectedProductsStyles';
import { Text } from '#/ui/Text';
import { batchRowStyles } from './batchRowStyles';

export function ColorName({ name }: { name: string }) {
  return (
    <Text numberOfLines={2} style={[batchRowStyles.name, nameSize(name)]}>
      {name}
    </Text>
  );
}

/** Of the tab "by SKU". */
export const skuColumnStyles = StyleSheet.create({
  price: { width: '40%' },
  /** At least 30 %; a long one takes what is free before it. */
  quantity: { flex: 1 },
});

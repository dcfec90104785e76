import { StyleSheet } from 'react-native';
import { ChevronForwardOutlineIcon } from '#/order/form/ChevronForwardOutlineIcon';
import type { OrderItem } from '#/order/lines/OrderItem';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  remark: string;
  /** Without it the remark can only be read. */
  onPress?: () => void;
}

/** All lines of a product have the same remark, but for those that came without one. */
export function returnOrderProductRemark(items: readonly OrderItem[]): string {
  return items.find(({ productRemark }) => productRemark !== undefined)?.productRemark?.trim() ?? '';
}

/** Why this product came back, below its lines. */
export function ReturnOrderProductRemarkFooter({ remark, onPress }: Props) {
  return (
    <Pressable
      accessibilityRole={onPress ? 'button' : 'text'}
      accessibilityLabel={onPress && 'return-order-selected-product-remark'}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text style={styles.remark}>{remark}</Text>
      {onPress && <ChevronForwardOutlineIcon />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 15,
    paddingVertical: 8,
    backgroundColor: normalColors.white,
  },
  pressed: { opacity: 0.5 },
  remark: { flex: 1, color: normalColors.grayText, fontSize: 14 },
});

/*
 * Draws one stock-in order of a list as a row that can be pressed: container number above order
 * number, then quantity and money. It keeps no state and loads nothing; taps and long presses go
 * straight to the caller's callbacks. An empty number shows as a dash, while quantity and money
 * appear as the row brings them.
 */
import { StyleSheet, View } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { StorageListRow } from './storageListPage';

interface Props {
  order: StorageListRow;
  onPress: () => void;
  onLongPress?: () => void;
}

export function StorageListItem({ order, onPress, onLongPress }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={order.instockNo}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.numbers}>
        <Text numberOfLines={1} style={styles.containerNo}>
          {order.containerNo || '-'}
        </Text>
        <Text numberOfLines={1} style={styles.instockNo}>
          {order.instockNo || '-'}
        </Text>
      </View>
      <Text numberOfLines={1} style={styles.quantity}>
        {order.quantity}
      </Text>
      <Text numberOfLines={2} style={styles.money}>
        {order.money}
      </Text>
    </Pressable>
  );
}

/**
 * Fixed widths for quantity and money keep the columns aligned from row to row, and the numbers
 * take the rest: at a width of 375 that is 375 - 28 - 61 - 128 = 158.
 */
const styles = StyleSheet.create({
  row: {
    height: 61,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 14,
    backgroundColor: normalColors.white,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBgColor },
  numbers: { flex: 1, gap: 4 },
  containerNo: { fontSize: 15, color: normalColors.themePrimary },
  instockNo: { fontSize: 14, color: normalColors.warning },
  quantity: { width: 61, fontSize: 15, textAlign: 'center', color: normalColors.emphasis },
  money: { width: 128, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
});

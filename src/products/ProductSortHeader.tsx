/*
 * Draws a row of pressable sort keys and reports the wanted sort through `onSort`. It keeps no
 * state: the caller holds key and direction and passes them back, and until it does, neither the
 * highlight nor the arrow moves. Colour, arrow and next direction all follow from comparing a key
 * with `sortKey`.
 */
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import {
  defaultProductSortDirection,
  type ProductSortDirection,
  type ProductSortKey,
} from './productListPreferences';

interface Props {
  sortKey: ProductSortKey;
  sortDirection: ProductSortDirection;
  onSort: (key: ProductSortKey, direction: ProductSortDirection) => void;
}

/** By what the products are sorted. A second press on the same turns the list round. */
export function ProductSortHeader({ sortKey, sortDirection, onSort }: Props) {
  const t = useTranslate();
  // The record type demands a label for each sort key, so a new key doesn't compile until it has
  // one. The order of the entries is the order on the screen.
  const labels: Record<ProductSortKey, string> = {
    productNo: t('Product No.'),
    sales: t('salesVolume'),
    inventory: t('Inventory'),
    lastInstockDate: t('warehousing'),
    createTime: t('establish'),
  };
  const isAscending = sortDirection === 'asc';
  return (
    <View style={styles.header}>
      {(Object.keys(labels) as ProductSortKey[]).map(key => {
        const isActive = key === sortKey;
        // Settled while rendering, so the press just hands it over. With sales sorted 'desc',
        // pressing sales asks for 'asc'; pressing inventory asks for the default of inventory,
        // whatever the current direction is.
        const next = isActive ? (isAscending ? 'desc' : 'asc') : defaultProductSortDirection(key);
        return (
          <Pressable
            key={key}
            accessibilityRole="button"
            accessibilityLabel={`product-sort-${key}`}
            aria-selected={isActive}
            onPress={() => onSort(key, next)}
            style={({ pressed }) => [styles.key, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={[styles.label, isActive && styles.active]}>
              {labels[key]}
            </Text>
            {isActive && (
              <View testID="product-sort-arrow">
                <Icon width={10} height={14} color={normalColors.themePrimary} viewBox="0 0 10 14">
                  <Path d={isAscending ? 'M5 13V1M1 5l4-4 4 4' : 'M5 1v12M1 9l4 4 4-4'} />
                </Icon>
              </View>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    paddingHorizontal: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  key: {
    flexGrow: 1,
    flexShrink: 1,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingHorizontal: 4,
  },
  pressed: { opacity: 0.6 },
  label: { flexShrink: 1, fontSize: 14, color: normalColors.grayText },
  active: { color: normalColors.themePrimary },
});

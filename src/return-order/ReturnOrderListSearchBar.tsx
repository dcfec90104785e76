import { Pressable, StyleSheet, View } from 'react-native';
import { FilterIcon } from '#/ui/icons/FilterIcon';
import { ResetIcon } from '#/ui/icons/ResetIcon';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  customerName: string;
  /** No filter at all, not even by date. */
  onShowAll: () => void;
  onPickCustomer: () => void;
  onFilter: () => void;
}

export function ReturnOrderListSearchBar({ customerName, onShowAll, onPickCustomer, onFilter }: Props) {
  const t = useTranslate();
  return (
    <View style={styles.bar}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('All')}
        onPress={onShowAll}
        style={styles.button}
      >
        <ResetIcon />
      </Pressable>
      <Pressable accessibilityRole="button" onPress={onPickCustomer} style={styles.field}>
        <SearchIcon width={18} height={18} />
        <Text numberOfLines={1} style={[styles.customer, customerName === '' && styles.placeholder]}>
          {customerName || t('Customer name')}
        </Text>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('more')}
        onPress={onFilter}
        style={styles.button}
      >
        <FilterIcon />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  button: { width: 48, height: 52, alignItems: 'center', justifyContent: 'center' },
  field: {
    flex: 1,
    height: 38,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    borderRadius: 19,
    backgroundColor: normalColors.pageBg,
  },
  customer: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  placeholder: { color: normalColors.grayText },
});

/*
 * Draws the bar with the customer field between a button that clears the filters and one that
 * opens the rest of them. Nothing is typed here: the field is a button, and the parent opens the
 * picker and passes the chosen name back in.
 */
import { StyleSheet } from 'react-native';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { ListBar } from '#/ui/list/ListBar';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  /**
   * Empty when no customer is chosen; the field then shows its hint in grey.
   */
  customerName: string;
  /** No filter at all, not even by date. */
  onShowAll: () => void;
  onPickCustomer: () => void;
  /**
   * Opens the drawer only; the filters change once that is confirmed.
   */
  onFilter: () => void;
}

export function ReturnOrderListSearchBar({ customerName, onShowAll, onPickCustomer, onFilter }: Props) {
  const t = useTranslate();
  return (
    <ListBar reset={{ label: t('All'), onPress: onShowAll }} filter={{ label: t('more'), onPress: onFilter }}>
      <Pressable accessibilityRole="button" onPress={onPickCustomer} style={styles.field}>
        <SearchIcon width={18} height={18} />
        <Text numberOfLines={1} style={[styles.customer, customerName === '' && styles.placeholder]}>
          {customerName || t('Customer name')}
        </Text>
      </Pressable>
    </ListBar>
  );
}

const styles = StyleSheet.create({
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

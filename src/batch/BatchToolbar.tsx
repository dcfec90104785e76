/*
 * Shows the Select all box and the product number search above the batch list. It keeps no search
 * or selection of its own: both come in as props, and each press, typed text or picked suggestion
 * goes out through a callback. Suggestions are computed from lines already in memory, so no
 * request is made while typing.
 */
import { StyleSheet, View } from 'react-native';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { HEADER_HORIZONTAL_PADDING } from '#/ui/header/navigationHeader';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { RowCheckCircle } from './rows/RowCheckCircle';

interface Props {
  /**
   * Refers to the rows that the current search leaves, so it can turn false or true by searching
   * alone.
   */
  isAllSelected: boolean;
  onSelectAll: () => void;
  searchText: string;
  onSearch: (text: string) => void;
  /**
   * Kept apart from onSearch so that the owner knows the exact product meant, even when its number
   * is also part of others.
   */
  onPickProduct: (productNo: string) => void;
  productNosLike: (term: string) => readonly string[];
}

export function BatchToolbar({
  isAllSelected,
  onSelectAll,
  searchText,
  onSearch,
  onPickProduct,
  productNosLike,
}: Props) {
  const t = useTranslate();
  // The field and the keyboard toolbar below must share this one object; with two, the toolbar
  // would not belong to the focused field.
  const keyboard = useInputKeyboard();
  return (
    <>
      <View style={styles.toolbar}>
        <Pressable
          accessibilityRole="checkbox"
          accessibilityLabel={t('select_all')}
          aria-checked={isAllSelected}
          onPress={onSelectAll}
          style={styles.selectAll}
        >
          <RowCheckCircle checked={isAllSelected} />
          <Text numberOfLines={1} adjustsFontSizeToFit={true} style={styles.selectAllText}>
            {t('select_all')}
          </Text>
        </Pressable>
        <View style={styles.search}>
          <AutoComplete
            {...keyboard.field}
            formKey="batch-operation"
            cache={false}
            debounce={true}
            debounceDelay={300}
            autoHeightMode={true}
            maxDropdownHeight={220}
            needSearchIcon={true}
            inputContainerStyle={styles.searchField}
            blurReturn={true}
            placeholder={t('batch_search_product_no')}
            value={searchText}
            fetchDataApi={({ term = '' }) =>
              productNosLike(term).map(productNo => ({ id: productNo, value: productNo }))
            }
            onInputChange={onSearch}
            onValueChange={({ id, value }) => {
              // Each suggestion has its product number as both id and value, so a blank id means
              // that no suggestion was picked. The value then counts as plain search text, and no
              // product is remembered as picked.
              if (id === '') onSearch(value);
              else onPickProduct(value);
            }}
          />
        </View>
      </View>
      <InputKeyboardToolbar keyboard={keyboard} />
    </>
  );
}

/**
 * The search takes 65% of the width and Select all the rest inside the padding. Its text shrinks
 * to one line, so longer translations still fit the 50-high bar.
 */
const styles = StyleSheet.create({
  toolbar: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    paddingRight: HEADER_HORIZONTAL_PADDING,
    backgroundColor: normalColors.white,
  },
  selectAll: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: HEADER_HORIZONTAL_PADDING,
    paddingRight: 8,
  },
  selectAllText: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  searchField: { paddingRight: 8 },
  search: { width: '65%', height: 36, borderRadius: 4, backgroundColor: normalColors.pageBg },
});

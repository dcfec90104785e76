import { useState } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { FilterIcon } from '#/ui/icons/FilterIcon';
import { ResetIcon } from '#/ui/icons/ResetIcon';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { normalColors } from '#/ui/theme';
import { useDebounce } from '#/utils/useDebounce';

interface Props {
  isFiltered: boolean;
  searchTerm: string;
  /** When typing has paused. */
  onSearch: (term: string) => void;
  onReset: () => void;
  onFilter: () => void;
}

export function ClientSearchBar({ isFiltered, searchTerm, onSearch, onReset, onFilter }: Props) {
  const t = useTranslate();
  const [text, setText] = useState('');
  const searchLater = useDebounce(onSearch, 300);
  const change = (next: string) => {
    setText(next);
    searchLater(next);
  };

  return (
    <View style={styles.bar}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('reset')}
        onPress={() => {
          Keyboard.dismiss();
          // Also overtakes a term that is still waiting for its pause.
          change('');
          onReset();
        }}
        style={styles.button}
      >
        <ResetIcon filled={isFiltered || searchTerm !== ''} />
      </Pressable>
      <SearchField
        value={text}
        onChangeText={change}
        placeholder={t('customer_search_placeholder')}
        selectTextOnFocus={true}
        clearsWhileEditing={true}
        style={styles.field}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('Refine')}
        onPress={onFilter}
        style={styles.button}
      >
        <FilterIcon filled={isFiltered} />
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
  field: { flex: 1 },
});

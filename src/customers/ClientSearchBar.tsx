import { useState } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { FilterIcon } from '#/ui/icons/FilterIcon';
import { ResetIcon } from '#/ui/icons/ResetIcon';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { ClearButton } from '#/ui/input/ClearButton';
import { TextInput } from '#/ui/input/TextInput';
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
  const [isFocused, setFocused] = useState(false);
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
      <TextInput
        value={text}
        onChangeText={change}
        placeholder={t('customer_search_placeholder')}
        placeholderTextColor={normalColors.grayText}
        selectTextOnFocus={true}
        autoCorrect={false}
        spellCheck={false}
        autoCapitalize="none"
        returnKeyType="search"
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        prefix={<SearchIcon width={18} height={18} />}
        suffix={isFocused && text !== '' ? <ClearButton onPress={() => change('')} size={16} /> : null}
        containerStyle={styles.field}
        inputStyle={styles.input}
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
  field: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    height: 38,
    paddingHorizontal: 10,
    gap: 8,
    borderRadius: 19,
    backgroundColor: normalColors.pageBg,
  },
  input: { flex: 1, height: 38, padding: 0, fontSize: 15, color: normalColors.emphasis },
});

/*
 * Search field with a reset and a filter button for a list. The typed text is state of this
 * component, so the field follows each key at once, while `onSearch` gets it after a pause of 300
 * ms. `searchTerm` comes back from the parent only to decide, with `isFiltered`, how the reset
 * button looks; it is not written into the field.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { ListBar } from '#/ui/list/ListBar';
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
    <ListBar
      reset={{
        label: t('reset'),
        isFilled: isFiltered || searchTerm !== '',
        onPress() {
          // Also overtakes a term that is still waiting for its pause.
          change('');
          // The parent resets at once; the empty term from the line above reaches it after the
          // pause.
          onReset();
        },
      }}
      filter={{ label: t('Refine'), isFilled: isFiltered, onPress: onFilter }}
    >
      <SearchField
        value={text}
        onChangeText={change}
        placeholder={t('customer_search_placeholder')}
        selectTextOnFocus={true}
        clearsWhileEditing={true}
        style={styles.field}
      />
    </ListBar>
  );
}

const styles = StyleSheet.create({
  field: { flex: 1 },
});

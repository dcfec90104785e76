/*
 * Places a search field between the reset and filter settings of a list bar. Text and filter state
 * belong to the caller, which gets every change back through callbacks. The keyboard's submit key
 * and the toolbar's done both end in onSearch.
 */
import { StyleSheet } from 'react-native';
import { SearchField } from '#/ui/input/SearchField';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { ListBar } from '#/ui/list/ListBar';

interface Props {
  text: string;
  onChangeText: (text: string) => void;
  /** By a key of the keyboard: typing alone finds nothing. */
  onSearch: () => void;
  /**
   * Fills both buttons, whereas text fills just the reset: with "A1" typed and no filter set,
   * reset is filled and filter is not.
   */
  isFiltered: boolean;
  onReset: () => void;
  onFilter: () => void;
  /** The drawer has a keyboard toolbar of its own. */
  isDrawerOpen: boolean;
}

export function StorageListSearchBar({ text, onChangeText, onSearch, isFiltered, ...props }: Props) {
  const t = useTranslate();
  // Off while the drawer is open, so that two toolbars don't answer the same keyboard.
  const keyboard = useInputKeyboard({ enabled: !props.isDrawerOpen });
  return (
    <ListBar
      height={45}
      reset={{ label: t('reset'), isFilled: isFiltered || text !== '', onPress: props.onReset }}
      filter={{ label: '筛选', isFilled: isFiltered, onPress: props.onFilter }}
    >
      <SearchField
        value={text}
        onChangeText={onChangeText}
        onSubmitEditing={onSearch}
        placeholder="产品名称/产品号"
        selectTextOnFocus={true}
        clearsWhileEditing={true}
        style={styles.field}
        {...keyboard.textInput}
      />
      <InputKeyboardToolbar keyboard={keyboard} onDone={onSearch} />
    </ListBar>
  );
}

const styles = StyleSheet.create({
  field: { flex: 1, height: 36 },
});

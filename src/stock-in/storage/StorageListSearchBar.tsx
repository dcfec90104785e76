import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { FilterIcon } from '#/ui/icons/FilterIcon';
import { ResetIcon } from '#/ui/icons/ResetIcon';
import { SearchField } from '#/ui/input/SearchField';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { normalColors } from '#/ui/theme';

interface Props {
  text: string;
  onChangeText: (text: string) => void;
  /** By a key of the keyboard: typing alone finds nothing. */
  onSearch: () => void;
  isFiltered: boolean;
  onReset: () => void;
  onFilter: () => void;
  /** The drawer has a keyboard toolbar of its own. */
  isDrawerOpen: boolean;
}

export function StorageListSearchBar({ text, onChangeText, onSearch, isFiltered, ...props }: Props) {
  const t = useTranslate();
  const keyboard = useInputKeyboard({ enabled: !props.isDrawerOpen });
  const leavingField = (action: () => void) => () => {
    Keyboard.dismiss();
    action();
  };
  return (
    <View style={styles.bar}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('reset')}
        onPress={leavingField(props.onReset)}
        style={styles.button}
      >
        <ResetIcon filled={isFiltered} />
      </Pressable>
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
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="筛选"
        onPress={leavingField(props.onFilter)}
        style={styles.button}
      >
        <FilterIcon filled={isFiltered} />
      </Pressable>
      <InputKeyboardToolbar keyboard={keyboard} onDone={onSearch} />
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
  button: { width: 48, height: 45, alignItems: 'center', justifyContent: 'center' },
  field: { flex: 1, height: 36 },
});

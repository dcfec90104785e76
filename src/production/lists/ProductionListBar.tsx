import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { FilterIcon } from '#/ui/icons/FilterIcon';
import { ResetIcon } from '#/ui/icons/ResetIcon';
import { SearchField } from '#/ui/input/SearchField';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  searchText: string;
  onChangeSearch: (text: string) => void;
  isFiltered: boolean;
  /** Absent where orders can't be urgent. */
  isUrgentOnly?: boolean;
  onToggleUrgent: () => void;
  onReset: () => void;
  onFilter: () => void;
  /** The drawer has a keyboard toolbar of its own. */
  isDrawerOpen: boolean;
}

export function ProductionListBar(props: Props) {
  const { searchText, onChangeSearch, isFiltered, isUrgentOnly, isDrawerOpen } = props;
  const t = useTranslate();
  const keyboard = useInputKeyboard({ enabled: !isDrawerOpen });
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
      {isUrgentOnly !== undefined && (
        <Pressable
          accessibilityRole="switch"
          accessibilityLabel={t('urgent')}
          accessibilityState={{ checked: isUrgentOnly }}
          hitSlop={8}
          onPress={leavingField(props.onToggleUrgent)}
          style={[styles.urgent, isUrgentOnly && styles.urgentOnly]}
        >
          <Text style={[styles.urgentText, isUrgentOnly && styles.urgentOnlyText]}>{t('urgent')}</Text>
        </Pressable>
      )}
      <SearchField
        value={searchText}
        onChangeText={onChangeSearch}
        placeholder={t('product_no_client_name')}
        selectTextOnFocus={true}
        clearsWhileEditing={true}
        style={styles.field}
        {...keyboard.textInput}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('Refine')}
        onPress={leavingField(props.onFilter)}
        style={styles.button}
      >
        <FilterIcon filled={isFiltered} />
      </Pressable>
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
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
  urgent: {
    height: 32,
    justifyContent: 'center',
    marginRight: 8,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: normalColors.danger,
  },
  urgentOnly: { backgroundColor: normalColors.danger },
  urgentText: { fontSize: 13, color: normalColors.danger },
  urgentOnlyText: { color: normalColors.white },
  field: { flex: 1 },
});

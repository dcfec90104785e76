/*
 * Draws the bar above the list, with buttons for reset and filter, a switch for urgent orders
 * where there are any, and the search field with its special keyboard. The bar stores no filter
 * itself: what it shows comes in as props, and each change goes out through a callback.
 */
import { Keyboard, StyleSheet } from 'react-native';
import { SearchField } from '#/ui/input/SearchField';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { ListBar } from '#/ui/list/ListBar';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  searchText: string;
  onChangeSearch: (text: string) => void;
  /**
   * Fills both buttons, reset and filter, at the same time.
   */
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
  // The hook's textInput props are spread last on the search field, so they win over props of the
  // same name. The switch is tested against undefined and not for being true, since false has to
  // show it turned off.
  const keyboard = useInputKeyboard({ enabled: !isDrawerOpen });
  return (
    <ListBar
      reset={{ label: t('reset'), isFilled: isFiltered, onPress: props.onReset }}
      filter={{ label: t('Refine'), isFilled: isFiltered, onPress: props.onFilter }}
    >
      {isUrgentOnly !== undefined && (
        <Pressable
          accessibilityRole="switch"
          accessibilityLabel={t('urgent')}
          accessibilityState={{ checked: isUrgentOnly }}
          // "Reset" ends where it begins.
          hitSlop={{ top: 8, bottom: 8, right: 8 }}
          onPress={() => {
            // A tap on the switch also ends typing: the keyboard is put away before the filter
            // changes.
            Keyboard.dismiss();
            props.onToggleUrgent();
          }}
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
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
    </ListBar>
  );
}

/**
 * The switch is 32 high, and its slop of 8 above and below makes 48 points to touch.
 */
const styles = StyleSheet.create({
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

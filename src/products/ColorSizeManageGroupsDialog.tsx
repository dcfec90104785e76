/*
 * Edits group names as a draft in a popup sheet. Additions and renames wait in the rows until the
 * user confirms, while deleting a group the owner already knows is sent at once. The outer
 * component keeps the busy flag because closing the popup depends on it; the inner one keeps the
 * rows, the search text and the focus. Both kinds of request go through `work`, which blocks the
 * sheet until the answer is there and reports a failure.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Alert, FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { failureMessage } from '#/network/failureMessage';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { SearchField } from '#/ui/input/SearchField';
import { TextInput } from '#/ui/input/TextInput';
import { useKeyboardCover } from '#/ui/keyboard/useKeyboardCover';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { normalColors } from '#/ui/theme';
import type { ColorSizeGroupChange } from './colorSizeCommands';
import {
  checkGroupRows,
  type GroupRow,
  groupRenames,
  groupRows,
  isSameGroupName,
  matchingGroups,
} from './groupRows';

interface Props {
  visible: boolean;
  groups: readonly { name: string }[];
  /** The caller is at work: the sheet takes no presses. */
  saving?: boolean;
  /** All names, new groups among them, and what was renamed. */
  onConfirm: (groups: { name: string }[], renames: ColorSizeGroupChange[]) => unknown;
  /**
   * May return a promise. The row leaves the list when it is fulfilled and stays when it is
   * rejected.
   */
  onDeleteGroup: (name: string) => unknown;
  onRequestClose: () => void;
  /** Shows what is wrong; the system's own box without it. */
  onValidationError?: (message: string) => void;
}

/**
 * The list's item layout and the scroll offset both count in this height, so a row drawn higher or
 * lower would send the scrolling to the wrong place.
 */
const ROW_HEIGHT = 45;
/**
 * Left free between the top inset and the sheet. On a screen 800 high with an inset of 50 the
 * sheet gets 800 - 50 - 44 = 706.
 */
const FREE_ABOVE = 44;

/** The sheet for adding, renaming and deleting the groups of colours or sizes. */
export function ColorSizeManageGroupsDialog({ visible, saving = false, onRequestClose, ...rest }: Props) {
  const insets = useSafeAreaInsets();
  const { height } = useActualDimensions();
  const [isBusy, setBusy] = useState(false);
  // The sheet's own request and the caller's work block it alike.
  const isBlocked = isBusy || saving;

  // The guard is on the popup's own way of closing only. `GroupList` gets the bare
  // `onRequestClose`, because after a successful confirm it is called while `isBusy` is still true
  // and a guarded one would do nothing.
  return (
    <AutoHeightCustomPopup
      visible={visible}
      openDuration={260}
      closeDuration={220}
      popupStyle={[styles.sheet, { height: height - insets.top - FREE_ABOVE }]}
      onClose={() => !isBlocked && onRequestClose()}
    >
      <GroupList {...rest} isBlocked={isBlocked} setBusy={setBusy} onRequestClose={onRequestClose} />
    </AutoHeightCustomPopup>
  );
}

interface GroupListProps extends Omit<Props, 'visible' | 'saving'> {
  isBlocked: boolean;
  setBusy: (busy: boolean) => void;
}

function GroupList({
  groups,
  isBlocked,
  setBusy,
  onConfirm,
  onDeleteGroup,
  onRequestClose,
  onValidationError,
}: GroupListProps) {
  const t = useTranslate();
  const names = groups.map(({ name }) => name);
  // Compares the names by value. A parent that builds a new array with the same names on each
  // render must not cause the draft to be rebuilt.
  const namesKey = JSON.stringify(names);
  const [shownNamesKey, setShownNamesKey] = useState(namesKey);
  const [rows, setRows] = useState(() => groupRows(names));
  const [searchText, setSearchText] = useState('');
  // Kept as an id, since a position would point to another row as soon as the search or an added
  // group shifts the list.
  const [focusedId, setFocusedId] = useState<string>();
  // Setting state during rendering makes React render again before anything is shown, so no frame
  // appears with outdated rows. Storing the new key is what ends the repetition. The present rows
  // go in as well, so that the new ones are built from the names and the draft together.
  if (namesKey !== shownNamesKey) {
    setShownNamesKey(namesKey);
    setRows(groupRows(names, rows));
  }

  const list = useRef<FlatList>(null);
  const keyboardCover = useKeyboardCover();
  const bottomInset = usePortalBottomInset();
  const listed = matchingGroups(rows, searchText, ({ name }) => name);
  // Is -1 when no field has the focus and also when the search has filtered the focused row out.
  const focusedAt = listed.findIndex(({ id }) => id === focusedId);

  // The row before the focused one stays in view.
  const showFocusedRow = useEffectEvent(() =>
    list.current?.scrollToOffset({ offset: Math.max(0, focusedAt - 1) * ROW_HEIGHT, animated: true }),
  );
  // Runs when the focus moves and when the keyboard's height changes, as the keyboard may come up
  // after the focus. Waiting one frame lets the list take on its larger bottom padding first,
  // without which the last rows could not scroll far enough. Position 5 scrolls to 4 * 45 = 180,
  // position 0 to 0.
  useEffect(() => {
    if (focusedAt < 0 || keyboardCover === 0) return undefined;
    const frame = requestAnimationFrame(() => showFocusedRow());
    return () => cancelAnimationFrame(frame);
  }, [focusedAt, keyboardCover]);

  function report(message: string): void {
    if (onValidationError) onValidationError(message);
    else Alert.alert(message);
  }

  // Starting from a resolved promise turns an error thrown directly by `send` into a rejection, so
  // it is reported like any other. `onDone` and the error handler belong to the same `then`, hence
  // an error in `onDone` is not shown as a failed request. The sheet is released in either case.
  function work(send: () => unknown, onDone: () => void): void {
    setBusy(true);
    Promise.resolve()
      .then(send)
      .then(onDone, error => report(failureMessage(error, 'request_failed')))
      .finally(() => setBusy(false));
  }

  // The search field doubles as the input for a new name: " Winter " becomes "Winter". The name is
  // compared with all rows, also those the search hides.
  function addGroup(): void {
    const name = searchText.trim();
    if (name === '') report(t('group_name_empty'));
    else if (rows.some(row => isSameGroupName(row.name, name))) report(t('group_name_repeated'));
    else {
      // The empty original name marks a group that the owner does not know yet. Clearing the
      // search brings back the full list with the new row at the top.
      setRows([{ id: `new-${Date.now()}`, originalName: '', name }, ...rows]);
      setSearchText('');
    }
  }

  // A new row just leaves the draft. A known group is deleted under its original name, as the
  // owner has not heard of a rename in the draft: "Summer" edited to "Sun" still sends "Summer".
  // The row is then taken out of the rows as they are at that moment, by id.
  function deleteGroup({ id, originalName }: GroupRow): void {
    const leave = () => setRows(shown => shown.filter(row => row.id !== id));
    if (originalName === '') leave();
    else work(() => onDeleteGroup(originalName), leave);
  }

  function askToDelete(row: GroupRow): void {
    Alert.alert(`${t('delete_group_notice')}“${row.name}”？`, undefined, [
      { text: t('Cancel'), style: 'cancel' },
      { text: t('Confirm'), style: 'destructive', onPress: () => deleteGroup(row) },
    ]);
  }

  // The checked rows go back into the list even when there are problems, so that the faulty fields
  // can be marked. What follows reads `checked.rows`, because `rows` keeps its old value until the
  // next render. All rows are sent, whatever the search shows, and after a failure the sheet stays
  // open with the draft.
  function confirm(): void {
    const checked = checkGroupRows(rows);
    setRows(checked.rows);
    if (checked.problems.length > 0) {
      report(checked.problems.join('\n'));
      return;
    }
    const all = checked.rows.map(({ name }) => ({ name }));
    work(() => onConfirm(all, groupRenames(checked.rows)), onRequestClose);
  }

  // With a keyboard covering 300 and an inset of 34 the padding is 34 + 300 + 45 = 379, else just
  // the inset. Typing in a row clears its error mark. On blur the focused id is cleared only if it
  // is still that row's, because the next field may already have taken the focus.
  return (
    <>
      <PopupTitleBar
        title={t('management_group')}
        left={{ text: t('Cancel'), disabled: isBlocked, onPress: onRequestClose }}
        right={{ text: t('Confirm'), disabled: isBlocked, onPress: confirm }}
        style={styles.titleBar}
      />
      <View style={styles.search}>
        <SearchField
          value={searchText}
          onChangeText={setSearchText}
          placeholder={t('grouping')}
          submitBehavior="submit"
          onSubmitEditing={addGroup}
          editable={!isBlocked}
          style={styles.searchField}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('add')}
          disabled={isBlocked}
          hitSlop={6}
          onPress={addGroup}
          style={({ pressed }) => [styles.add, (pressed || isBlocked) && styles.faint]}
        >
          <PlusIcon width={20} height={20} />
        </Pressable>
      </View>
      <FlatList
        ref={list}
        data={listed}
        keyExtractor={({ id }) => id}
        getItemLayout={(_, index) => ({ length: ROW_HEIGHT, offset: index * ROW_HEIGHT, index })}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{
          paddingBottom: bottomInset + (keyboardCover > 0 ? keyboardCover + ROW_HEIGHT : 0),
        }}
        renderItem={({ item }) => (
          <GroupField
            row={item}
            isFocused={item.id === focusedId}
            isBlocked={isBlocked}
            onChangeName={name =>
              setRows(shown =>
                shown.map(row => (row.id === item.id ? { ...row, name, hasError: false } : row)),
              )
            }
            onFocus={() => setFocusedId(item.id)}
            onBlur={() => setFocusedId(id => (id === item.id ? undefined : id))}
            onDelete={() => askToDelete(item)}
          />
        )}
      />
    </>
  );
}

interface GroupFieldProps {
  row: GroupRow;
  isFocused: boolean;
  isBlocked: boolean;
  onChangeName: (name: string) => void;
  onFocus: () => void;
  onBlur: () => void;
  onDelete: () => void;
}

/**
 * The label keeps the original name so that it does not change with every letter typed; a new row
 * has none and uses its current name. The error border comes last in the styles and so wins over
 * the focus border.
 */
function GroupField({ row, isFocused, isBlocked, onChangeName, onFocus, onBlur, onDelete }: GroupFieldProps) {
  const t = useTranslate();
  return (
    <View style={styles.row}>
      <TextInput
        accessibilityLabel={row.originalName || row.name}
        value={row.name}
        onChangeText={onChangeName}
        onFocus={onFocus}
        onBlur={onBlur}
        editable={!isBlocked}
        selectTextOnFocus={true}
        style={[styles.name, isFocused && styles.focused, row.hasError && styles.wrong]}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t('delete')} ${row.name}`}
        disabled={isBlocked}
        onPress={onDelete}
        style={({ pressed }) => [styles.delete, (pressed || isBlocked) && styles.faint]}
      >
        <CloseIcon />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  sheet: { overflow: 'hidden' },
  titleBar: { borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  search: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12 },
  searchField: { flex: 1 },
  add: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: normalColors.themePrimary,
  },
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingLeft: 12 },
  name: {
    flex: 1,
    height: 37,
    paddingHorizontal: 10,
    paddingVertical: 0,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
    fontSize: 15,
    color: normalColors.emphasis,
  },
  focused: { borderColor: normalColors.themePrimary },
  wrong: { borderColor: normalColors.danger },
  delete: { width: 44, height: ROW_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  faint: { opacity: 0.5 },
});

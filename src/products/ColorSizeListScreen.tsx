/*
 * The managing screen searches the local database for options and groups, and lets the user tick,
 * filter and create options and change groups. The filter drives it: a new filter object makes the
 * effect load again, and only the latest request may change what is shown. Creating goes through
 * the editor dialog and a saving command made for that one opening. After a change has been
 * stored, the screen sets the filter or reloads, so the list is read afresh instead of being
 * patched.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Alert, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { failureMessage } from '#/network/failureMessage';
import { showToast } from '#/store/showToast';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { useTranslate } from '#/ui/language/useTranslate';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { normalColors } from '#/ui/theme';
import { useLoadingToast } from '#/ui/toast/useLoadingToast';
import { latestOnly } from '#/utils/latestOnly';
import { ColorSizeEditorDialog } from './ColorSizeEditorDialog';
import { ColorSizeListView } from './ColorSizeListView';
import { ColorSizeManageGroupsDialog } from './ColorSizeManageGroupsDialog';
import { type ColorSizeGroupChange, updateColorSizeGroups } from './colorSizeCommands';
import { COLOR_SIZE_SELECTED_GROUP_KEY, namesakeOf } from './colorSizeList';
import { queryColorSizeGroups, queryColorSizeOptions } from './colorSizeQueries';
import { hasTypedCodes, resolveColorSizeActionPermissions } from './colorSizeRights';
import { createOptionSaving, type OptionSaving } from './createOptionSaving';
import type { ColorSizeKind, ColorSizeOption, ColorSizeOptionDraft } from './productTypes';

interface Props {
  kind: ColorSizeKind;
}

/**
 * One constant object, so that the list view gets the same reference on every render.
 */
const withInvalid = { includeInvalid: true };

/** All colours, or all sizes, that the company has ever had. */
export function ColorSizeListScreen({ kind }: Props) {
  const t = useTranslate();
  const { top } = useSafeAreaInsets();
  const bottomInset = usePortalBottomInset();
  const { executeSql } = useAppNativeChannel();
  const { syncDataWithServer } = useAppBridge();
  const { objectForNestedKeyPath: read, rawData } = useAppFixedConfig();

  const [options, setOptions] = useState<readonly ColorSizeOption[]>([]);
  const [groups, setGroups] = useState<readonly { name: string }[]>([]);
  // Ids, kept apart from the loaded options, so ticks survive a search that doesn't find them.
  const [ticks, setTicks] = useState<readonly string[]>([]);
  const [filter, setFilter] = useState({ searchText: '', groupName: '' });
  const [isPanelShown, setPanelShown] = useState(true);
  // The command belongs to this one option and is replaced along with it. Until something is
  // created there is none, and `save` does nothing.
  const [edited, setEdited] = useState<{ option: Partial<ColorSizeOption>; commandToStore?: OptionSaving }>({
    option: {},
  });
  const [openDialog, setOpenDialog] = useState<'editor' | 'groups'>();
  const [isLoading, setLoading] = useState(true);
  const [isBusy, setBusy] = useState(false);
  useLoadingToast(isBusy ? t('Loading') : undefined);

  // `latestOnly` is passed as the initialiser, so it runs once and all loads share one counter of
  // requests.
  const [requests] = useState(latestOnly);
  // Loads by the current filter unless told otherwise. `withGroups` is false when the groups on
  // screen are already newer than a query needs to tell.
  async function load({ searchText, groupName } = filter, withGroups = true): Promise<void> {
    const isCurrent = requests.next();
    setLoading(true);
    // The ticked options aren't a group in the database: all are asked for, and rendering narrows
    // them down to the ticks.
    const group = groupName === COLOR_SIZE_SELECTED_GROUP_KEY ? '' : groupName;
    const found = queryColorSizeOptions(executeSql, { kind, searchText, groupName: group, ...withInvalid });
    const foundGroups = withGroups ? queryColorSizeGroups(executeSql, kind, groupName) : undefined;
    await Promise.all([found, foundGroups]).then(
      ([{ items }, loadedGroups]) => {
        // An answer overtaken by a later search is dropped, or slow results for "re" could replace
        // those for "red".
        if (!isCurrent()) return;
        setOptions(items);
        if (loadedGroups) setGroups(loadedGroups);
      },
      // What is shown stays, and the next search asks again.
      error => console.error('[ColorSizeListScreen] load failed:', error),
    );
    // A superseded request leaves the indicator alone, because the newer one is still running.
    if (isCurrent()) setLoading(false);
  }
  const loadFiltered = useEffectEvent(() => load());
  // Runs whenever `kind` or the filter object changes. Objects are compared by identity, so
  // setting a filter with equal contents reloads as well, which `showTicked` relies on after
  // saving.
  useEffect(() => {
    void [kind, filter];
    void loadFiltered();
    return () => requests.cancel();
  }, [kind, filter, requests]);

  // Ticks the option and searches for its name in all groups. The set keeps an id from being
  // ticked twice; an empty id isn't ticked, but the search still happens.
  function showTicked({ id, name }: Pick<ColorSizeOption, 'id' | 'name'>) {
    if (id !== '') setTicks(current => [...new Set([...current, id])]);
    setFilter({ searchText: name, groupName: '' });
  }

  // An option of that name among those now loaded is ticked and shown instead of opening the
  // editor. Options that the current filter hides aren't compared here.
  function create(_: ColorSizeKind, text: string) {
    const namesake = namesakeOf(options, text);
    if (namesake) {
      showTicked(namesake);
      return;
    }
    setEdited({
      option: { name: text.trim() },
      commandToStore: createOptionSaving({
        run: executeSql,
        synchronise: syncDataWithServer,
        askToRestore: () => confirmRestoreInvalidColorSizeOption(t),
      }),
    });
    setOpenDialog('editor');
  }

  // Ends the busy state after a failure too, and leaves the rejection to the caller.
  async function busy<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    setBusy(true);
    return work().finally(() => setBusy(false));
  }

  // Works in two stages: the command first answers with the function that stores, or with nothing,
  // in which case the dialog stays open. Only the second stage shows as busy. If it fails, the
  // lines after it are skipped, so the dialog keeps what was typed.
  async function save(draft: ColorSizeOptionDraft): Promise<void> {
    const store = await edited.commandToStore?.(draft);
    if (!store) return;
    showTicked(await busy(store));
    setOpenDialog(undefined);
  }

  // The groups on screen change only after the update has succeeded; a failure rejects and leaves
  // them as they were.
  async function changeGroups(changes: ColorSizeGroupChange[], next: readonly { name: string }[]) {
    await busy(() => updateColorSizeGroups(kind, changes, executeSql, syncDataWithServer));
    setGroups(next);
    // With all groups showing, the options are reloaded without the groups, so `next` stays.
    // Otherwise the filter goes back to all, as the chosen group may be renamed or gone, and the
    // effect then loads both.
    if (filter.groupName === '') void load(filter, false);
    else setFilter({ ...filter, groupName: '' });
  }

  const isOnlyTicked = filter.groupName === COLOR_SIZE_SELECTED_GROUP_KEY;
  // The overlay gives way while the screen is busy, since a toast already tells of that. Deleting
  // a group is sent as a change with an empty `showName`, together with the list without it.
  return (
    <View style={[styles.screen, { paddingTop: top, paddingBottom: bottomInset }]}>
      <ColorSizeListView
        kind={kind}
        mode="manage"
        actionPermissions={resolveColorSizeActionPermissions(read, kind, rawData !== undefined)}
        bindingOptions={withInvalid}
        items={isOnlyTicked ? options.filter(({ id }) => ticks.includes(id)) : options}
        selectedIds={ticks}
        groups={groups}
        selectedGroupName={filter.groupName}
        searchText={filter.searchText}
        groupPanelVisible={isPanelShown}
        loading={isLoading || isBusy}
        onSearchTextChange={searchText => setFilter({ ...filter, searchText })}
        onSearchFocus={() => {
          // Searching covers all groups. The check avoids a new filter object, and so a needless
          // reload, when no group is chosen.
          if (filter.groupName !== '') setFilter({ ...filter, groupName: '' });
        }}
        onSelectGroup={groupName => setFilter({ searchText: '', groupName })}
        onChangeSelectedIds={setTicks}
        onToggleGroupPanel={() => setPanelShown(!isPanelShown)}
        onCreatePress={create}
        onManageGroupsPress={() => setOpenDialog('groups')}
      />
      {isLoading && !isBusy && (
        <View accessibilityLabel="color-size-page-loading" style={StyleSheet.absoluteFill}>
          <LoadingOverlay visible={true} color="#1890ff" />
        </View>
      )}
      <ColorSizeEditorDialog
        visible={openDialog === 'editor'}
        kind={kind}
        option={edited.option}
        groups={groups.map(({ name }) => name)}
        showCode={hasTypedCodes(read, kind)}
        onRequestClose={() => setOpenDialog(undefined)}
        onSave={draft => save(draft).catch(error => showToast(failureMessage(error, 'request_failed')))}
      />
      <ColorSizeManageGroupsDialog
        visible={openDialog === 'groups'}
        groups={groups}
        onConfirm={(next, changes) => changeGroups(changes, next)}
        onDeleteGroup={name =>
          changeGroups(
            [{ name, showName: '' }],
            groups.filter(group => group.name !== name),
          )
        }
        onRequestClose={() => setOpenDialog(undefined)}
        onValidationError={showToast}
      />
    </View>
  );
}

/** Whether the user wants the deleted one back in place of a new one. */
function confirmRestoreInvalidColorSizeOption(t: (key: string) => string): Promise<boolean> {
  // Dismissing counts as a no; without `onDismiss` the promise would stay pending and the saving
  // with it. A promise settles once, so a dismissal reported after a button changes nothing.
  return new Promise(resolve => {
    Alert.alert(
      '',
      t('duplicate_records_restore'),
      [
        { text: t('Cancel'), style: 'cancel', onPress: () => resolve(false) },
        { text: t('Confirm'), onPress: () => resolve(true) },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    );
  });
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: normalColors.white } });

/*
 * Lets the user tick colours and sizes in a popup and hands the caller the chosen options, with a
 * change set when the earlier ids are known. Ticks, search text and group of both kinds live in
 * one tabs state; ColorSizePickerTab shows one kind's part and reports back through change and
 * showGroup. Props seed that state at the opening and until loading has ended, after which the
 * user's edits hold until the sheet is closed. Creating, deleting, moving and saving are callbacks
 * of the caller, whose new lists come back as props and are merged with the options just created.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { failureMessage } from '#/network/failureMessage';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useSameFunction } from '#/utils/useSameFunction';
import type { ColorSizeMode } from './ColorSizeListView';
import { ColorSizeManageGroupsDialog } from './ColorSizeManageGroupsDialog';
import { ColorSizePickerTab, type PickerTabState } from './ColorSizePickerTab';
import type { ColorSizeGroupChange } from './colorSizeCommands';
import {
  COLOR_SIZE_SELECTED_GROUP_KEY,
  type ColorSizeBindingOptions,
  groupsOf,
  namesakeOf,
} from './colorSizeList';
import { buildColorSizeChangeSet, type ColorSizeChangeSet } from './colorSizeOptions';
import type { ColorSizeGroup } from './colorSizeQueries';
import type { ColorSizeActionPermissions } from './colorSizeRights';
import { DarkMask } from './DarkMask';
import type { ColorSizeKind, ColorSizeOption } from './productTypes';

/**
 * Both lists are filled even when only one kind has a tab: the other kind's given ticks come back
 * with it.
 */
export interface ColorSizePickerResult {
  colors: ColorSizeOption[];
  sizes: ColorSizeOption[];
  /** Absent without the ids that were there before. */
  changeSet?: ColorSizeChangeSet;
}

export interface ColorSizePickerSheetProps {
  visible: boolean;
  /** Both, when missing or empty. */
  kinds?: readonly ColorSizeKind[];
  /**
   * Falls back to the first of kinds. It has to be one of the kinds shown, since only the active
   * kind's list is visible.
   */
  initialKind?: ColorSizeKind;
  mode?: ColorSizeMode;
  title?: string;
  /** All of them; the sheet searches by itself. */
  colorItems?: readonly ColorSizeOption[];
  sizeItems?: readonly ColorSizeOption[];
  /**
   * When missing or empty, the groups are worked out from the options themselves.
   */
  colorGroups?: readonly ColorSizeGroup[];
  sizeGroups?: readonly ColorSizeGroup[];
  /** The ticks at the opening, or when its first load ends. */
  selectedColorIds?: readonly string[];
  selectedSizeIds?: readonly string[];
  /** Those before this editing: with them a confirmation tells the changes. */
  originalColorIds?: readonly string[];
  originalSizeIds?: readonly string[];
  /**
   * When given, these ids and not the ticks fill the group of selected options, so that group
   * doesn't change while the user ticks.
   */
  boundColorIds?: readonly string[];
  boundSizeIds?: readonly string[];
  lockedColorIds?: readonly string[];
  lockedSizeIds?: readonly string[];
  bindingOptions?: ColorSizeBindingOptions;
  permissions?: Record<ColorSizeKind, ColorSizeActionPermissions>;
  initialLoading?: boolean;
  /** They could not be read yet: until they come nothing can be confirmed. */
  lacksTicks?: boolean;
  /** A command of the caller is running. */
  loading?: boolean;
  /**
   * A kind in here blocks confirming and shows the spinner only while its own tab is active.
   */
  loadingKinds?: readonly ColorSizeKind[];
  closeDuration?: number;
  /** The sheet closes once it has succeeded, and stays open after a failure, of which the caller tells. */
  onConfirm?: (result: ColorSizePickerResult) => unknown;
  /**
   * The sheet doesn't hide itself: it stays until the caller turns visible off, which also makes
   * the next opening start from the props again.
   */
  onRequestClose: () => void;
  onOpenAnimationEnd?: () => void;
  /**
   * Called at every press of a tab, also the active one, but not at the opening.
   */
  onKindRequest?: (kind: ColorSizeKind) => unknown;
  /** Another group is shown; empty for all. */
  onGroupItemsRequest?: (kind: ColorSizeKind, groupName: string, ids: readonly string[]) => unknown;
  /**
   * Without an option, or with one that has no id, nothing is ticked. A rejection is swallowed
   * here, so the caller has to tell the user.
   */
  onCreatePress?: (
    kind: ColorSizeKind,
    text: string,
  ) => ColorSizeOption | undefined | Promise<ColorSizeOption | undefined>;
  onEditOption?: (kind: ColorSizeKind, id: string) => void;
  onDeleteOption?: (kind: ColorSizeKind, id: string) => void;
  onRestoreOption?: (kind: ColorSizeKind, id: string) => void;
  /** Only with neither of the two that follow: else the sheet opens the groups itself. */
  onManageGroupsPress?: (kind: ColorSizeKind) => void;
  /**
   * A rejection is passed on to the groups dialog, and the shown group then stays as it was.
   */
  onManageGroupsSave?: (
    kind: ColorSizeKind,
    groups: readonly { name: string }[],
    changes: readonly ColorSizeGroupChange[],
  ) => unknown;
  onManageGroupDelete?: (kind: ColorSizeKind, name: string) => unknown;
  onMoveSelectedToGroup?: (kind: ColorSizeKind, groupName: string, ids: readonly string[]) => unknown;
  onReorderSizeOptions?: (all: readonly ColorSizeOption[], changed: readonly ColorSizeOption[]) => unknown;
  /**
   * Gets more than the dialog's messages: also failed moves and reorderings, and the hint that
   * nothing is ticked yet.
   */
  onManageGroupsValidationError?: (message: string) => void;
}

/**
 * Left free below the top inset: with a height of 800 and an inset of 50 the sheet is 800 - 50 -
 * 44 = 706 high.
 */
const ROOM_ABOVE = 44;
/**
 * Also walked through when just one kind has a tab, because the state and the result cover both.
 */
const bothKinds: readonly ColorSizeKind[] = ['color', 'size'];

/** Where colours and sizes are ticked, one tab for each, and kept: the caller does what is asked of it. */
export function ColorSizePickerSheet(props: ColorSizePickerSheetProps) {
  const {
    visible,
    initialLoading = false,
    lacksTicks = false,
    loading = false,
    loadingKinds = [],
    mode = 'bind-product',
  } = props;
  const kinds = props.kinds?.length ? props.kinds : bothKinds;
  const firstKind = props.initialKind ?? kinds[0] ?? 'color';
  const t = useTranslate();
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();

  const [activeKind, setActiveKind] = useState(firstKind);
  // Kept here and not in the tabs, so that confirming can read both kinds at once.
  const [tabs, setTabs] = useState(() => newTabs(props));
  // Set while the user chooses the group that the ticked options go to; at most one kind at a
  // time.
  const [movingKind, setMovingKind] = useState<ColorSizeKind>();
  const [managedKind, setManagedKind] = useState<ColorSizeKind>();
  // A ref, because a second tap can come before a new render and would still see the old state.
  const isConfirming = useRef(false);

  // What is ticked here is the user's own as soon as the first load has ended.
  const given = JSON.stringify([
    kinds,
    firstKind,
    initialLoading,
    lacksTicks,
    props.selectedColorIds,
    props.selectedSizeIds,
  ]);
  // The props last taken over, compared as text so that a new array with the same ids doesn't
  // count as a change. An empty given means that the sheet is closed.
  const [taken, setTaken] = useState({ given: '', isDone: false });
  // State is set during rendering here and below, so each condition has to turn false once its
  // update is in, or the rendering would never end.
  if (!visible && taken.given !== '') setTaken({ given: '', isDone: false });
  // Opened while loading, the sheet takes the ticks with isDone false; when the load ends, given
  // differs and they are taken again with isDone true. From then on a changed selectedColorIds
  // leaves the user's ticks alone until the sheet has been closed.
  if (visible && !taken.isDone && taken.given !== given) {
    setTaken({ given, isDone: !initialLoading && !lacksTicks });
    // Late ticks leave the user on the tab that asked for them.
    if (initialLoading || taken.given === '') setActiveKind(firstKind);
    // The present tabs go along only for their panel setting; search text, group and created
    // options start empty.
    setTabs(newTabs(props, tabs));
    setMovingKind(undefined);
  }
  const known = { color: props.colorItems, size: props.sizeItems };
  // Looks at the caller's own lists and not at byKind, where an option just created would still be
  // present after its deletion. A deleted id that the caller still lists keeps its tick, so a
  // refused deletion loses nothing.
  for (const kind of bothKinds) {
    const gone = tabs[kind].deletedIds.filter(id => !known[kind]?.some(option => option.id === id));
    if (gone.length > 0) setTabs(current => ({ ...current, [kind]: withoutOptions(current[kind], gone) }));
  }

  // Gathers the props by kind, so that what follows can serve either one with the same code.
  const byKind = {
    color: {
      options: withCreated(props.colorItems, tabs.color.created),
      groups: props.colorGroups,
      selectedIds: props.selectedColorIds,
      originalIds: props.originalColorIds,
      boundIds: props.boundColorIds,
      lockedIds: props.lockedColorIds,
    },
    size: {
      options: withCreated(props.sizeItems, tabs.size.created),
      groups: props.sizeGroups,
      selectedIds: props.selectedSizeIds,
      originalIds: props.originalSizeIds,
      boundIds: props.boundSizeIds,
      lockedIds: props.lockedSizeIds,
    },
  };
  // While this holds neither list counts as shown, so the spinner stands alone and can't be tapped
  // through to a row. The caller's loading is not part of it and leaves confirming possible.
  const isBusy = initialLoading || loadingKinds.includes(activeKind);
  const labels = { color: t('Colour'), size: t('Size') };

  // For work whose failure the caller doesn't report itself; withoutFailure is the silent
  // counterpart. Awaiting inside the try catches a plain throw as well as a rejected promise.
  async function tellFailure(work: () => unknown): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (error) {
      props.onManageGroupsValidationError?.(failureMessage(error, 'request_failed'));
      return false;
    }
  }

  // Merges into the newest state and not into that of this render, so two calls in a row, as in
  // beginMove after another change, don't undo each other.
  function change(kind: ColorSizeKind, changes: Partial<PickerTabState>) {
    setTabs(current => ({ ...current, [kind]: { ...current[kind], ...changes } }));
  }

  // Changes the view at once and then lets the caller fetch what the group needs, without waiting
  // for it. A failure leaves the group chosen.
  function showGroup(kind: ColorSizeKind, groupName: string, searchText: string) {
    const { ticks } = tabs[kind];
    change(kind, { groupName, searchText });
    // The ids sent for the selected group have to be those it is filtered by in the tab: the bound
    // ones if given, else the ticks.
    const ids = groupName === COLOR_SIZE_SELECTED_GROUP_KEY ? (byKind[kind].boundIds ?? ticks) : ticks;
    void withoutFailure(() => props.onGroupItemsRequest?.(kind, groupName, ids));
  }

  // Tells whether the caller was asked to close. With the keyboard open the first attempt only
  // hides it and a second one closes; during a confirmation nothing happens.
  function requestClose(): boolean {
    if (isConfirming.current) return false;
    if (Keyboard.isVisible()) {
      Keyboard.dismiss();
      return false;
    }
    props.onRequestClose();
    return true;
  }

  // Turns the ticks of both kinds into options, waits for the caller and closes on success.
  // Without onConfirm it just closes.
  async function confirm() {
    if (isBusy || lacksTicks || isConfirming.current) return;
    isConfirming.current = true;
    const colors = optionsWithIds(byKind.color.options, tabs.color.ticks);
    const sizes = optionsWithIds(byKind.size.options, tabs.size.ticks);
    const { originalColorIds, originalSizeIds } = props;
    // One original list is enough for a change set; the other then counts as empty, so the caller
    // should give both when both kinds had ids before.
    const changeSet =
      originalColorIds || originalSizeIds
        ? buildColorSizeChangeSet({
            originalColorIds: originalColorIds ?? [],
            originalSizeIds: originalSizeIds ?? [],
            selectedColors: colors,
            selectedSizes: sizes,
          })
        : undefined;
    const isDone = await withoutFailure(() => props.onConfirm?.({ colors, sizes, changeSet }));
    // Released after a failure too, so that the user can try again with the same ticks.
    isConfirming.current = false;
    // Goes straight to the caller and past requestClose, which would stop at an open keyboard.
    if (isDone) props.onRequestClose();
  }

  // Ticks an option and brings it into view by searching for its name in all groups. Ticks a and b
  // with b picked again stay a and b, and an older created entry with the same id gives way to the
  // new one.
  function pick(kind: ColorSizeKind, option: ColorSizeOption) {
    setTabs(current => {
      const { ticks, created } = current[kind];
      const tab = {
        ticks: [...new Set([...ticks, option.id])],
        searchText: option.name,
        groupName: '',
        created: [option, ...created.filter(({ id }) => id !== option.id)],
      };
      return { ...current, [kind]: { ...current[kind], ...tab } };
    });
  }

  // A name that exists already is ticked instead of being created twice. The check covers options
  // just created as well, even before the caller lists them.
  async function create(kind: ColorSizeKind, text: string) {
    const namesake = namesakeOf(byKind[kind].options, text);
    if (namesake) {
      pick(kind, namesake);
      return;
    }
    await withoutFailure(async () => {
      const option = await props.onCreatePress?.(kind, text);
      if (option?.id) pick(kind, option);
    });
  }

  // First half of a move: needs at least one tick, then opens the group panel, since the target is
  // chosen there. The second half is move.
  function beginMove(kind: ColorSizeKind) {
    if (tabs[kind].ticks.length === 0) {
      props.onManageGroupsValidationError?.(t(kind === 'color' ? 'check_color_first' : 'check_size_first'));
      return;
    }
    Keyboard.dismiss();
    change(kind, { isPanelHidden: false });
    setMovingKind(kind);
  }

  async function move(kind: ColorSizeKind, groupName: string) {
    // Ends the choosing before the request, so a second group can't be pressed meanwhile.
    setMovingKind(undefined);
    const { originalIds, selectedIds = [] } = byKind[kind];
    const isDone = await tellFailure(() => props.onMoveSelectedToGroup?.(kind, groupName, tabs[kind].ticks));
    // After a failure the ticks stay, so the move can be repeated without ticking again.
    if (!isDone) return;
    // Others were ticked only to be moved.
    const kept = originalIds ?? selectedIds;
    // With a as the original id and a and b ticked, b is moved and loses its tick while a keeps
    // it. An original the user has unticked is not ticked again.
    setTabs(current => {
      const ticks = current[kind].ticks.filter(id => kept.includes(id));
      return { ...current, [kind]: { ...current[kind], ticks } };
    });
  }

  // Either of the two handlers is enough for the sheet to open its own dialog.
  function manage(kind: ColorSizeKind) {
    if (props.onManageGroupsSave || props.onManageGroupDelete) setManagedKind(kind);
    else props.onManageGroupsPress?.(kind);
  }

  // Each list is drawn anew only for what is its own.
  const actions = {
    onChange: useSameFunction(change),
    onShowGroup: useSameFunction(showGroup),
    onCreatePress: useSameFunction(create),
    onManageGroupsPress: useSameFunction(manage),
    onCancelGroupMove: useSameFunction(() => setMovingKind(undefined)),
    onMoveSelectedToGroup: useSameFunction(move),
  };
  // These are made at each render even when the caller lacks the handler, because hooks must run
  // in the same order. The tabs below get them only if the handler exists.
  const group = useSameFunction(beginMove);
  const reorder = useSameFunction((all: ColorSizeOption[], changed: ColorSizeOption[]) => {
    void tellFailure(() => props.onReorderSizeOptions?.(all, changed));
  });
  const edit = useSameFunction((kind: ColorSizeKind, id: string) => props.onEditOption?.(kind, id));
  const remove = useSameFunction((kind: ColorSizeKind, id: string) => {
    // Only a mark; the tick goes when the caller's list no longer has the id. Marking an id twice
    // does no harm, as all its entries are filtered out together.
    change(kind, { deletedIds: [...tabs[kind].deletedIds, id] });
    props.onDeleteOption?.(kind, id);
  });
  const restore = useSameFunction((kind: ColorSizeKind, id: string) => props.onRestoreOption?.(kind, id));

  // Undefined while no kind is managed; the dialog then gets an empty list of groups.
  const managed = managedKind && byKind[managedKind];
  return (
    <>
      <AutoHeightCustomPopup
        visible={visible}
        onClose={requestClose}
        onOpenAnimationEnd={props.onOpenAnimationEnd}
        closeDuration={props.closeDuration}
        overlayOpacity={0.4}
        popupStyle={[
          styles.popup,
          { height: Math.max(0, height - top - ROOM_ABOVE) },
          movingKind && styles.moving,
        ]}
      >
        <View>
          <PopupTitleBar
            title={props.title ?? kinds.map(kind => labels[kind]).join('/')}
            left={{ text: t('close'), label: 'color-size-picker-close', onPress: requestClose }}
            right={{
              text: t('Confirm'),
              label: 'color-size-picker-confirm',
              disabled: isBusy || lacksTicks,
              onPress: confirm,
            }}
            style={styles.header}
          />
          {kinds.length > 1 && (
            <View accessibilityRole="tablist" style={styles.tabs}>
              {kinds.map(kind => (
                <Pressable
                  key={kind}
                  accessibilityRole="tab"
                  accessibilityLabel={`color-size-tab-${kind}`}
                  aria-selected={kind === activeKind}
                  disabled={initialLoading}
                  onPress={() => {
                    // Comes before the check for the active kind, so pressing the open tab again
                    // still reaches the caller.
                    void withoutFailure(() => props.onKindRequest?.(kind));
                    if (kind === activeKind) return;
                    // A move belongs to the tab it was begun on and doesn't follow to the other.
                    setMovingKind(undefined);
                    setActiveKind(kind);
                  }}
                  style={[styles.tab, kind === activeKind && styles.activeTab]}
                >
                  <Text style={[styles.tabText, kind === activeKind && styles.activeTabText]}>
                    {labels[kind]}
                  </Text>
                </Pressable>
              ))}
            </View>
          )}
          {movingKind && <DarkMask />}
        </View>
        <View style={styles.content}>
          {kinds.map(kind => (
            <ColorSizePickerTab
              key={kind}
              kind={kind}
              state={tabs[kind]}
              options={byKind[kind].options}
              groups={byKind[kind].groups}
              boundIds={byKind[kind].boundIds}
              lockedIds={byKind[kind].lockedIds}
              active={kind === activeKind}
              isShown={kind === activeKind && !isBusy}
              mode={mode}
              actionPermissions={props.permissions?.[kind]}
              bindingOptions={props.bindingOptions}
              groupMoveMode={movingKind === kind}
              loading={loading || loadingKinds.includes(kind)}
              {...actions}
              onGroupSelectedPress={props.onMoveSelectedToGroup && group}
              onReorderSizeOptions={props.onReorderSizeOptions && reorder}
              onEditOption={props.onEditOption && edit}
              onDeleteOption={props.onDeleteOption && remove}
              onRestoreOption={props.onRestoreOption && restore}
            />
          ))}
          {isBusy && (
            <View accessibilityLabel="color-size-picker-loading" style={styles.loading}>
              <ActivityIndicator size="large" color="#1890ff" />
            </View>
          )}
        </View>
      </AutoHeightCustomPopup>
      <ColorSizeManageGroupsDialog
        visible={visible && managedKind !== undefined}
        groups={managed?.groups?.length ? managed.groups : groupsOf(managed?.options ?? [])}
        onConfirm={async (groups, changes) => {
          if (!managedKind) return;
          await props.onManageGroupsSave?.(managedKind, groups, changes);
          // Back to all groups, because the one shown may have been renamed or removed. The search
          // text stays.
          showGroup(managedKind, '', tabs[managedKind].searchText);
        }}
        onDeleteGroup={async name => {
          if (!managedKind) return;
          await props.onManageGroupDelete?.(managedKind, name);
          showGroup(managedKind, '', tabs[managedKind].searchText);
        }}
        onRequestClose={() => setManagedKind(undefined)}
        onValidationError={props.onManageGroupsValidationError}
      />
    </>
  );
}

/** Whether a panel shows stays from one opening to the next. */
function newTabs(
  {
    selectedColorIds = [],
    selectedSizeIds = [],
  }: Pick<ColorSizePickerSheetProps, 'selectedColorIds' | 'selectedSizeIds'>,
  former?: Record<ColorSizeKind, PickerTabState>,
): Record<ColorSizeKind, PickerTabState> {
  // The lists of created and deleted options are emptied too, so nothing of an earlier opening is
  // mixed into the next.
  const tabOf = (kind: ColorSizeKind, ticks: readonly string[]) => ({
    ticks,
    searchText: '',
    groupName: '',
    created: [],
    deletedIds: [],
    isPanelHidden: former?.[kind].isPanelHidden ?? false,
  });
  return { color: tabOf('color', selectedColorIds), size: tabOf('size', selectedSizeIds) };
}

/**
 * Takes the ids out of deletedIds as well; otherwise the check during rendering would find them
 * gone again each time.
 */
function withoutOptions(tab: PickerTabState, ids: readonly string[]): PickerTabState {
  const stays = (id: string) => !ids.includes(id);
  return {
    ...tab,
    ticks: tab.ticks.filter(stays),
    created: tab.created.filter(({ id }) => stays(id)),
    deletedIds: tab.deletedIds.filter(stays),
  };
}

/**
 * Puts created options in front until the caller's list has them: created b and a with the list a
 * gives b, a. With nothing missing the caller's own array is returned, not a copy.
 */
function withCreated(
  options: readonly ColorSizeOption[] = [],
  created: readonly ColorSizeOption[],
): readonly ColorSizeOption[] {
  const missing = created.filter(({ id }) => !options.some(option => option.id === id));
  return missing.length > 0 ? [...missing, ...options] : options;
}

/**
 * Keeps the order of the ids, thus the order of ticking. An id without an option isn't dropped but
 * stands in as its own name: 7 becomes an option with id 7 and name 7.
 */
function optionsWithIds(options: readonly ColorSizeOption[], ids: readonly string[]): ColorSizeOption[] {
  return ids.map(id => options.find(option => option.id === id) ?? { id, name: id });
}

/** Whether it succeeded. Who failed has told the user why. */
async function withoutFailure(work: () => unknown): Promise<boolean> {
  try {
    await work();
    return true;
  } catch {
    return false;
  }
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 10,
    borderTopRightRadius: 10,
    backgroundColor: normalColors.white,
  },
  moving: { backgroundColor: '#0e3666' },
  header: { height: 45 },
  tabs: { flexDirection: 'row', backgroundColor: normalColors.pageBg },
  tab: { flex: 1, height: 42, alignItems: 'center', justifyContent: 'center' },
  activeTab: { backgroundColor: normalColors.white },
  tabText: { fontSize: 15, color: normalColors.grayText },
  activeTabText: { color: normalColors.themePrimary },
  content: { flex: 1 },
  loading: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});

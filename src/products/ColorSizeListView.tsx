/*
 * Draws colours or sizes as a list of rows, with a search bar above, the groups at the side and a
 * select-all bar below. It holds no selection, search text or chosen group: a press becomes a
 * callback with the new value, and the screen changes once the owner passes new props. On each
 * render the options run through `colorSizeListItems`, and both the list and the select-all state
 * are worked out from that one result. In group-move mode masks lie over the search bar, the list
 * and the bottom inset, and a press on a group moves the ticked options instead of choosing what
 * to show.
 */
import { memo, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { ReorderableRows } from '#/ui/list/ReorderableRows';
import { Pressable } from '#/ui/Pressable';
import { ListSwipeAction, type ListSwipeActionHandle } from '#/ui/swipe/ListSwipeAction';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import { useSameFunction } from '#/utils/useSameFunction';
import { ColorSizeGroupPanel, useGroupPanelWidth } from './ColorSizeGroupPanel';
import { ColorSizeOptionList } from './ColorSizeOptionList';
import { COLOR_SIZE_ROW_HEIGHT, ColorSizeRow } from './ColorSizeRow';
import { ColorSizeSearchBar } from './ColorSizeSearchBar';
import {
  COLOR_SIZE_SELECTED_GROUP_KEY,
  type ColorSizeBindingOptions,
  colorSizeListItems,
  reorderedSizes,
  selectAll,
  withToggled,
} from './colorSizeList';
import type { ColorSizeActionPermissions } from './colorSizeRights';
import { DarkMask } from './DarkMask';
import type { ColorSizeKind, ColorSizeOption } from './productTypes';
import { useBlurInputWhenInactive } from './useBlurInputWhenInactive';

export type ColorSizeMode = 'bind-product' | 'select' | 'manage';

/**
 * Leaving out a callback has a meaning. Without `onEditOption`, `onDeleteOption`,
 * `onRestoreOption` or `onReorderSizeOptions` the matching action is withheld from the rows,
 * whatever the permissions say.
 */
export interface ColorSizeListViewProps {
  kind: ColorSizeKind;
  /** Those to show, in their order. */
  items: readonly ColorSizeOption[];
  selectedIds: readonly string[];
  mode?: ColorSizeMode;
  actionPermissions?: ColorSizeActionPermissions;
  bindingOptions?: ColorSizeBindingOptions;
  lockedIds?: readonly string[];
  boundIds?: readonly string[];
  groups?: readonly { name: string }[];
  /** Empty for all, or `COLOR_SIZE_SELECTED_GROUP_KEY`. */
  selectedGroupName?: string;
  searchText?: string;
  groupPanelVisible?: boolean;
  /** The next group to be pressed takes the ticked options in. */
  groupMoveMode?: boolean;
  /**
   * Omitted counts as true, since an explicit false is what hides the button. The update
   * permission is needed as well.
   */
  showManageGroupsButton?: boolean;
  loading?: boolean;
  /** The one on the screen. */
  active?: boolean;
  /**
   * Above 0, a strip of this height is added under the body and carries on the panel colour and,
   * during a move, the mask.
   */
  bottomInset?: number;
  style?: StyleProp<ViewStyle>;
  /**
   * Gets the complete new selection, not the one id that was pressed, from a row as well as from
   * select-all.
   */
  onChangeSelectedIds?: (ids: string[]) => void;
  onSearchTextChange?: (text: string) => void;
  onSearchFocus?: () => void;
  onToggleGroupPanel?: () => void;
  onSelectGroup?: (groupName: string) => void;
  onCreatePress?: (kind: ColorSizeKind, text: string) => void;
  onEditOption?: (kind: ColorSizeKind, id: string) => void;
  onDeleteOption?: (kind: ColorSizeKind, id: string) => void;
  onRestoreOption?: (kind: ColorSizeKind, id: string) => void;
  onManageGroupsPress?: (kind: ColorSizeKind) => void;
  onGroupSelectedPress?: (kind: ColorSizeKind) => void;
  /** An empty name: out of every group. */
  onMoveSelectedToGroup?: (kind: ColorSizeKind, groupName: string) => void;
  onCancelGroupMove?: (kind: ColorSizeKind) => void;
  /** All sizes shown, with their new places; and those whose place is another one. */
  onReorderSizeOptions?: (all: ColorSizeOption[], changed: ColorSizeOption[]) => void;
}

/**
 * One array for every missing id list, so that the default stays the same object from render to
 * render; a literal in the destructuring would be a new one each time.
 */
const noIds: readonly string[] = [];
const noOptions: ColorSizeBindingOptions = {};
/**
 * Stands in when the caller passes no permissions, so leaving them out means that nothing is
 * forbidden. A caller with restricted users has to pass its own.
 */
const everything: ColorSizeActionPermissions = { insert: true, update: true, delete: true, sort: true };

/** Colours or sizes to be ticked, beside their groups. Whoever shows it holds all that it shows. */
export const ColorSizeListView = memo(function ColorSizeListView(props: ColorSizeListViewProps) {
  const { kind, items, selectedIds, active = true, groupMoveMode: isMoving = false, bottomInset = 0 } = props;
  const { actionPermissions: may = everything, bindingOptions = noOptions, groups = [] } = props;
  const { lockedIds = noIds, boundIds = noIds, selectedGroupName = '', searchText = '' } = props;
  const { onEditOption, onDeleteOption, onRestoreOption, onReorderSizeOptions } = props;
  const t = useTranslate();
  // The strip in the bottom inset takes this width too, so that the panel's colour runs on in line
  // with the panel above it.
  const panelWidth = useGroupPanelWidth();
  // The search bar receives this ref for its input. `browse` and the hook below use it to take the
  // focus away.
  const search = useRef<TextInputHandle>(null);
  useBlurInputWhenInactive(active, search);
  const swipe = useRef<ListSwipeActionHandle>(null);

  // An action needs both its permission and its callback. With `may.update` true and no
  // `onEditOption`, `canEdit` is false; if `canDelete` is false too, swiping is turned off for the
  // list. Restoring goes by the delete permission.
  const canEdit = may.update && onEditOption !== undefined;
  const canDelete = may.delete && onDeleteOption !== undefined;
  const canRestore = may.delete && onRestoreOption !== undefined;
  const rows = colorSizeListItems(items, {
    selectedIds,
    lockedIds,
    boundIds,
    bindingOptions,
    canDelete,
    canRestore,
  });
  // The empty name shows all options and the special key the ticked ones. Neither is a group, so
  // neither has an order of its own that could be changed.
  const isInGroup = selectedGroupName !== '' && selectedGroupName !== COLOR_SIZE_SELECTED_GROUP_KEY;
  // Sizes can be dragged only while one group is shown without a search, because the new places
  // are worked out from the options on display. A search of spaces alone counts as none. A single
  // row has nowhere to go, so at least two are needed.
  const isReorderable =
    kind === 'size' &&
    may.sort &&
    isInGroup &&
    searchText.trim() === '' &&
    rows.length > 1 &&
    onReorderSizeOptions !== undefined;

  const closeRows = () => swipe.current?.close();
  // Does not tick anything by itself: the owner gets the new id list, and the tick shows when it
  // comes back in `selectedIds`. Rows that were swiped open are closed first.
  const toggle = useSameFunction((id: string) => {
    closeRows();
    props.onChangeSelectedIds?.(withToggled(selectedIds, id));
  });
  const edit = useSameFunction((id: string) => onEditOption?.(kind, id));
  const remove = useSameFunction((id: string) => onDeleteOption?.(kind, id));
  const restore = useSameFunction((id: string) => onRestoreOption?.(kind, id));
  // A missing right reaches the rows as an undefined callback, not as a function that does
  // nothing, so that a row can tell that the action is not on offer.
  const rowActions = {
    onToggle: toggle,
    onEdit: canEdit ? edit : undefined,
    onDelete: canDelete ? remove : undefined,
    onRestore: canRestore ? restore : undefined,
  };

  // The group panel reports the name it displays. In a move, the translated name for unclassified
  // options therefore has to become the empty name, which `onMoveSelectedToGroup` takes as out of
  // every group. When a group is merely chosen, the name is passed on as it is.
  function pressGroup(name: string) {
    closeRows();
    if (isMoving) props.onMoveSelectedToGroup?.(kind, name === t('unclassified') ? '' : name);
    else props.onSelectGroup?.(name);
  }

  // Called when the user turns to the list itself. Leaving the search field also puts the keyboard
  // away, which would otherwise cover part of the rows.
  function browse() {
    closeRows();
    search.current?.blur();
  }

  // `from` and `to` are positions in `rows` but are applied to `items`, so the two must line up
  // index by index. A row dropped where it came from changes no place, and the owner then hears
  // nothing.
  function reorder(from: number, to: number) {
    const { all, changed } = reorderedSizes(items, from, to);
    if (changed.length > 0) onReorderSizeOptions?.(all, changed);
  }

  const { onCreatePress, onManageGroupsPress, groupPanelVisible = true } = props;
  // The filter key is JSON of both values and not the two strings joined: search "a" in group "bc"
  // and search "ab" in group "c" would both give "abc", and the list would not notice the change.
  // Which of the two lists is drawn depends on `isReorderable`, so typing a search in a group of
  // sizes swaps the draggable list for the plain one.
  return (
    <View style={[styles.view, props.style]}>
      <View>
        <ColorSizeSearchBar
          kind={kind}
          inputRef={search}
          searchText={searchText}
          onChange={props.onSearchTextChange}
          onFocus={props.onSearchFocus}
          onToggleGroupPanel={props.onToggleGroupPanel}
          canAdd={may.insert}
          onAdd={onCreatePress && (text => onCreatePress(kind, text))}
        />
        {isMoving && <DarkMask />}
      </View>
      <View style={styles.body}>
        {groupPanelVisible && (
          <ColorSizeGroupPanel
            groups={groups}
            selectedGroupName={selectedGroupName}
            isMoving={isMoving}
            canManage={may.update && props.showManageGroupsButton !== false}
            onSelect={pressGroup}
            onManage={onManageGroupsPress && (() => onManageGroupsPress(kind))}
          />
        )}
        <View style={styles.list}>
          <ListSwipeAction ref={swipe} enabled={canEdit || canDelete}>
            {isReorderable ? (
              <ReorderableRows
                rows={rows}
                rowHeight={COLOR_SIZE_ROW_HEIGHT}
                keyOf={row => row.id}
                renderRow={({ code: _, ...row }) => (
                  <ColorSizeRow {...row} {...rowActions} isReorderable={true} />
                )}
                onMove={reorder}
                onScrollBeginDrag={browse}
              />
            ) : (
              <ColorSizeOptionList
                rows={rows}
                hasLetters={kind === 'color'}
                isLoading={props.loading ?? false}
                filterKey={JSON.stringify([searchText, selectedGroupName])}
                onBrowse={browse}
                {...rowActions}
              />
            )}
          </ListSwipeAction>
          <BottomBar
            kind={kind}
            all={selectAll(rows, selectedIds)}
            isMoving={isMoving}
            onChangeSelectedIds={props.onChangeSelectedIds}
            onGroup={may.update ? props.onGroupSelectedPress : undefined}
          />
          {isMoving && <GroupMoveGuide onClose={() => props.onCancelGroupMove?.(kind)} />}
        </View>
      </View>
      {bottomInset > 0 && (
        <View testID="color-size-safe-area-fill" style={[styles.bottom, { height: bottomInset }]}>
          {groupPanelVisible && <View style={[styles.panelColor, { width: panelWidth }]} />}
          {isMoving && <DarkMask />}
        </View>
      )}
    </View>
  );
});

interface BottomBarProps {
  kind: ColorSizeKind;
  /**
   * Worked out by the parent while rendering. `next` is the selection that a press hands over, so
   * it must come from the same rows and ids that are on the screen.
   */
  all: ReturnType<typeof selectAll>;
  isMoving: boolean;
  onChangeSelectedIds?: (ids: string[]) => void;
  /**
   * Left out when the update permission is missing, and the grouping button is then not drawn at
   * all.
   */
  onGroup?: (kind: ColorSizeKind) => void;
}

/**
 * Both buttons are disabled during a move, so that this bar can neither change the selection that
 * is about to be moved nor start a second move.
 */
function BottomBar({ kind, all, isMoving, onChangeSelectedIds, onGroup }: BottomBarProps) {
  const t = useTranslate();
  return (
    <View style={styles.bar}>
      <Pressable
        accessibilityRole="checkbox"
        accessibilityLabel={`color-size-select-all-${kind}`}
        aria-checked={all.isTicked}
        disabled={isMoving || all.isLocked}
        onPress={() => onChangeSelectedIds?.(all.next)}
        style={styles.selectAll}
      >
        <TickBox
          checked={all.isTicked}
          filled={true}
          color={all.isLocked ? normalColors.placeholderGray : normalColors.themePrimary}
        />
        <Text numberOfLines={1} style={styles.barText}>
          {t('select_all')}
        </Text>
      </Pressable>
      {onGroup && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`color-size-grouping-${kind}`}
          disabled={isMoving}
          onPress={() => onGroup(kind)}
          style={({ pressed }) => [styles.grouping, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} style={styles.groupingText}>
            {t('grouping')}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

/** Covers the list while a group is being chosen, and points to the groups. */
function GroupMoveGuide({ onClose }: { onClose: () => void }) {
  // The fill is measured against the list column that holds this guide, so the group panel beside
  // it stays uncovered and can be pressed. With `box-none` the guide's layout box takes no touches
  // itself: the close button still gets its own, and others fall through to the mask.
  const t = useTranslate();
  return (
    <View style={StyleSheet.absoluteFill}>
      <DarkMask />
      <View pointerEvents="box-none" style={styles.guide}>
        <Icon width={44} height={30} color={normalColors.white} viewBox="0 0 44 30">
          <Path d="M42 15H3M13 5 3 15l10 10" />
        </Icon>
        <Text style={styles.guideText}>{`${t('sort_group_notice_1')}${t('sort_group_notice_2')}`}</Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="color-size-group-move-close"
          onPress={onClose}
          style={({ pressed }) => [styles.guideClose, pressed && styles.pressed]}
        >
          <Text style={styles.guideText}>{t('close')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The select-all area is as high as the bar, 48, so the whole height of the bar takes the press
 * and not just the box and its text.
 */
const styles = StyleSheet.create({
  view: { flex: 1, backgroundColor: normalColors.white },
  body: { flex: 1, flexDirection: 'row' },
  list: { flex: 1 },
  bar: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    paddingRight: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  selectAll: {
    flexShrink: 1,
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 12,
  },
  barText: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  grouping: {
    height: 34,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: 4,
    backgroundColor: normalColors.themePrimary,
  },
  groupingText: { fontSize: 14, color: normalColors.white },
  pressed: { opacity: 0.7 },
  bottom: { flexDirection: 'row' },
  panelColor: { backgroundColor: normalColors.pageBg },
  guide: { paddingTop: 90, paddingHorizontal: 16, gap: 16 },
  guideText: { fontSize: 16, lineHeight: 23, color: normalColors.white },
  guideClose: {
    alignSelf: 'flex-start',
    paddingHorizontal: 20,
    paddingVertical: 7,
    borderWidth: 1,
    borderColor: normalColors.white,
    borderRadius: 4,
  },
});

import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { ColorSizeListView, type ColorSizeListViewProps } from './ColorSizeListView';
import { filterColorSizeOptions, groupsOf } from './colorSizeList';
import type { ColorSizeKind, ColorSizeOption } from './productTypes';

/** What the user has made of one kind's list. */
export interface PickerTabState {
  ticks: readonly string[];
  searchText: string;
  /** Empty for all. */
  groupName: string;
  /** Options that the caller has just made, until its own list holds them. */
  created: readonly ColorSizeOption[];
  /** The user wants them deleted: they lose their ticks when the caller's list has lost them. */
  deletedIds: readonly string[];
  isPanelHidden: boolean;
}

type ListProps = Omit<
  ColorSizeListViewProps,
  'items' | 'selectedIds' | 'selectedGroupName' | 'searchText' | 'groupPanelVisible' | 'bottomInset'
>;

interface Props extends ListProps {
  state: PickerTabState;
  /** All of the kind. */
  options: readonly ColorSizeOption[];
  isShown: boolean;
  onChange: (kind: ColorSizeKind, changes: Partial<PickerTabState>) => void;
  onShowGroup: (kind: ColorSizeKind, groupName: string, searchText: string) => void;
}

/** One kind's list. All lie on each other, so that each keeps its place. */
export function ColorSizePickerTab({ state, options, isShown, onChange, onShowGroup, ...list }: Props) {
  const { kind, boundIds, groups } = list;
  const { ticks, searchText, groupName, isPanelHidden } = state;
  const t = useTranslate();
  const bottomInset = usePortalBottomInset();
  return (
    <View
      accessibilityLabel={`color-size-kind-${kind}`}
      aria-hidden={!isShown}
      importantForAccessibility={isShown ? 'auto' : 'no-hide-descendants'}
      pointerEvents={isShown ? 'auto' : 'none'}
      style={[StyleSheet.absoluteFill, isShown ? styles.shown : styles.hidden]}
    >
      <ColorSizeListView
        {...list}
        items={filterColorSizeOptions(options, {
          searchText,
          groupName,
          chosenIds: boundIds ?? ticks,
          unclassified: t('unclassified'),
        })}
        selectedIds={ticks}
        groups={groups?.length ? groups : groupsOf(options)}
        selectedGroupName={groupName}
        searchText={searchText}
        groupPanelVisible={!isPanelHidden}
        bottomInset={bottomInset}
        onSearchTextChange={text => onChange(kind, { searchText: text })}
        onChangeSelectedIds={ids => onChange(kind, { ticks: ids })}
        onSearchFocus={() => onShowGroup(kind, '', searchText)}
        onSelectGroup={name => onShowGroup(kind, name, '')}
        onToggleGroupPanel={() => onChange(kind, { isPanelHidden: !isPanelHidden })}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  /** An empty list of the other kind would take the taps meant for this one. */
  shown: { zIndex: 1 },
  hidden: { opacity: 0 },
});

/*
 * Passes the option rows to a lettered list, with the letters switched on by `hasLetters`, and
 * hands the row actions on to each row unchanged.
 */
import { StyleSheet } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { LetteredList } from '#/ui/list/LetteredList';
import { normalColors } from '#/ui/theme';
import { COLOR_SIZE_ROW_HEIGHT, ColorSizeRow, LETTER_RAIL_WIDTH } from './ColorSizeRow';
import type { ColorSizeListItem } from './colorSizeList';

interface Props {
  rows: readonly ColorSizeListItem[];
  hasLetters: boolean;
  isLoading: boolean;
  /** Another one begins at the top. */
  filterKey: string;
  onToggle: (id: string) => void;
  onEdit?: (id: string) => void;
  onDelete?: (id: string) => void;
  onRestore?: (id: string) => void;
  /** The user goes on to look through the list. */
  onBrowse: () => void;
}

/**
 * The rest props hold just the row actions, so one the parent leaves out stays undefined in the
 * row. `code` is taken out before the spread and does not reach the row. While loading,
 * `emptyView` is null, which counts as a given value; undefined afterwards is the same as not
 * passing it.
 */
export function ColorSizeOptionList({ rows, hasLetters, isLoading, filterKey, onBrowse, ...actions }: Props) {
  const t = useTranslate();
  return (
    <LetteredList
      data={rows}
      nameOf={({ name }) => name}
      hasLetters={hasLetters}
      rowHeight={COLOR_SIZE_ROW_HEIGHT}
      filterKey={filterKey}
      onBrowse={onBrowse}
      keyExtractor={row => row.id}
      renderItem={({ item: { code: _, ...row } }) => (
        <ColorSizeRow {...row} {...actions} hasRail={hasLetters} />
      )}
      emptyText={t('no_data')}
      emptyPicture={null}
      emptyView={isLoading ? null : undefined}
      railAreaTestID="color-size-index-touch-area"
      rail={{
        testID: 'color-size-index-rail',
        labelOf: letter => `color-size-index-${letter}`,
        style: styles.letters,
        itemStyle: styles.letter,
        textStyle: styles.letterText,
        activeTextStyle: styles.lit,
      }}
    />
  );
}

/**
 * Text 16 wide and 16 high with a radius of 8 turns the lit letter into a filled circle.
 */
const styles = StyleSheet.create({
  letters: { maxHeight: '100%' },
  /** With many letters they move together. */
  letter: { minWidth: LETTER_RAIL_WIDTH, height: 20, minHeight: 0, flexShrink: 1, overflow: 'visible' },
  letterText: {
    width: 16,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 10,
    lineHeight: 16,
    textAlign: 'center',
  },
  lit: { color: normalColors.white, backgroundColor: normalColors.themePrimary },
});

import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { StyleSheet, View } from 'react-native';
import { AlphabetIndex } from '#/ui/AlphabetIndex';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { normalColors } from '#/ui/theme';
import { COLOR_SIZE_ROW_HEIGHT, ColorSizeRow, LETTER_RAIL_WIDTH } from './ColorSizeRow';
import type { ColorSizeListItem } from './colorSizeList';
import { letterIndex } from './colorSizeQueries';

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

/** Much less of a row and nobody sees it. */
const VISIBLE_SHARE = 0.01;

export function ColorSizeOptionList({ rows, hasLetters, isLoading, filterKey, onBrowse, ...actions }: Props) {
  const t = useTranslate();
  const list = useRef<FlashListRef<ColorSizeListItem>>(null);
  const letters = hasLetters ? letterIndex(rows) : [];
  const titles = letters.map(({ title }) => title);
  const hasRail = titles.length > 0;

  const [firstVisible, setFirstVisible] = useState('');
  /** Stays lit until the list is moved by hand, also where the list ends before its rows reach the top. */
  const [jumpedTo, setJumpedTo] = useState('');
  const [shownFilterKey, setShownFilterKey] = useState(filterKey);
  if (shownFilterKey !== filterKey) {
    setShownFilterKey(filterKey);
    setFirstVisible('');
    setJumpedTo('');
  }
  useEffect(() => {
    void filterKey;
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [filterKey]);

  function jumpTo(letter: string) {
    const target = letters.find(({ title }) => title === letter);
    if (!target || letter === jumpedTo) return;
    setJumpedTo(letter);
    onBrowse();
    void list.current?.scrollToIndex({ index: target.row, animated: false });
  }

  function follow({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const first = Math.floor(nativeEvent.contentOffset.y / COLOR_SIZE_ROW_HEIGHT + VISIBLE_SHARE);
    setFirstVisible(letters.findLast(({ row }) => row <= first)?.title ?? '');
  }

  const lit = [jumpedTo, firstVisible].find(letter => titles.includes(letter)) ?? titles[0];
  return (
    <View style={styles.list}>
      <PagedList
        ref={list}
        data={rows}
        keyExtractor={row => row.id}
        renderItem={({ item: { code: _, ...row } }) => (
          <ColorSizeRow {...row} {...actions} hasRail={hasRail} />
        )}
        scrollEventThrottle={16}
        onScroll={hasRail ? follow : undefined}
        onScrollBeginDrag={() => {
          setJumpedTo('');
          onBrowse();
        }}
        emptyText={t('no_data')}
        emptyPicture={null}
        emptyView={isLoading ? null : undefined}
      />
      {hasRail && (
        <View testID="color-size-index-touch-area" pointerEvents="box-none" style={styles.rail}>
          <AlphabetIndex
            testID="color-size-index-rail"
            items={titles}
            activeItem={lit}
            labelOf={letter => `color-size-index-${letter}`}
            onItemPress={jumpTo}
            style={styles.letters}
            itemStyle={styles.letter}
            textStyle={styles.letterText}
            activeTextStyle={styles.lit}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  rail: { position: 'absolute', top: 0, right: 0, bottom: 0, justifyContent: 'center' },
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

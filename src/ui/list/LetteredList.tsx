import type { FlashListRef } from '@shopify/flash-list';
import { type ComponentProps, useEffect, useRef, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from 'react-native';
import { AlphabetIndex } from '../AlphabetIndex';
import { letterIndex } from './letterIndex';
import { PagedList, type PagedListProps } from './PagedList';

interface Props<Row> extends Omit<PagedListProps<Row>, 'ref' | 'onScroll' | 'onScrollBeginDrag'> {
  /** The rows stand in the order of its letters. */
  nameOf: (row: Row) => string;
  hasLetters?: boolean;
  /** The same for all rows. */
  rowHeight: number;
  /** Another one begins at the top. */
  filterKey: string;
  /** The user goes on to look through the list, by the letters or by hand. */
  onBrowse?: () => void;
  /** How the letters look. */
  rail?: Omit<ComponentProps<typeof AlphabetIndex>, 'items' | 'activeItem' | 'onItemPress' | 'visible'>;
  railAreaTestID?: string;
}

/** Much less of a row and nobody sees it. */
const VISIBLE_SHARE = 0.01;

/** A long list with its letters at the right edge: a touch jumps there, and the letter of the first row is lit. */
export function LetteredList<Row>({
  nameOf,
  hasLetters = true,
  rowHeight,
  filterKey,
  onBrowse,
  rail,
  railAreaTestID,
  ...pagedList
}: Props<Row>) {
  const list = useRef<FlashListRef<Row>>(null);
  const letters = hasLetters ? letterIndex(pagedList.data.map(nameOf)) : [];
  const titles = letters.map(({ title }) => title);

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
    onBrowse?.();
    void list.current?.scrollToIndex({ index: target.row, animated: false });
  }

  function follow({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const first = Math.floor(nativeEvent.contentOffset.y / rowHeight + VISIBLE_SHARE);
    setFirstVisible(letters.findLast(({ row }) => row <= first)?.title ?? '');
  }

  const lit = [jumpedTo, firstVisible].find(letter => titles.includes(letter)) ?? titles[0];
  return (
    <View style={styles.list}>
      <PagedList
        {...pagedList}
        ref={list}
        scrollEventThrottle={16}
        onScroll={titles.length > 0 ? follow : undefined}
        onScrollBeginDrag={() => {
          setJumpedTo('');
          onBrowse?.();
        }}
      />
      {titles.length > 0 && (
        <View testID={railAreaTestID} pointerEvents="box-none" style={styles.rail}>
          <AlphabetIndex {...rail} items={titles} activeItem={lit} onItemPress={jumpTo} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  rail: { position: 'absolute', top: 0, right: 0, bottom: 0, justifyContent: 'center' },
});

/*
 * Shows a searchable product list under letter headings, with a column of letters to jump by and a
 * dropdown that forces each loading state. A search filters the names, the grouping turns them
 * into rows plus a map from letter to row position, and the list and the letters use these two
 * results. The dropdown's choice does not load anything: it sets the list's flags and decides
 * whether rows are passed at all.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AlphabetIndex } from '#/ui/AlphabetIndex';
import { CustomDropdown } from '#/ui/dropdown/CustomDropdown';
import { SearchField } from '#/ui/input/SearchField';
import { PagedList } from '#/ui/list/PagedList';
import { type HeadedRow, isHeadingRow, rowsUnderHeadings } from '#/ui/list/rowsUnderHeadings';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

const words = ['Anorak', 'Blouse', 'Cardigan', 'Dress', 'Gilet', 'Jacket', 'Pullover', 'Shirt', 'Trousers'];
/**
 * Nine words with twelve numbers each give 108 names, from "Anorak 1" to "Trousers 12". No name
 * occurs twice, which allows the name itself to serve as id, and names with the same first letter
 * stand together.
 */
const products = words.flatMap(word => Array.from({ length: 12 }, (_, at) => `${word} ${at + 1}`));
/**
 * Key and label are the same text, so the state can be shown as it is and compared with these
 * words further down; a renamed label needs the same change in those comparisons.
 */
const states = ['Rows', 'First page', 'Failed', 'Next page', 'All here'].map(label => ({
  key: label,
  label,
}));
/**
 * One second, long enough for the refresh indicator to be seen.
 */
const pause = () => new Promise(resolve => setTimeout(resolve, 1000));

/** A list with what belongs to it: search, headings that stick, letters, and each of its states. */
export function ListPart() {
  const list = useRef<FlashListRef<HeadedRow<string>>>(null);
  const [search, setSearch] = useState('');
  const [state, setState] = useState('Rows');
  const [told, setTold] = useState('');
  // Ignores case and outer spaces: " shirt 1 " finds Shirt 1, 10, 11 and 12. A search of nothing
  // but spaces keeps the full list.
  const found = products.filter(name => name.toLowerCase().includes(search.trim().toLowerCase()));
  // Rows and positions must come from the same call, since a position is an index into exactly
  // these rows; after another search the old numbers would point elsewhere.
  const { rows, positions } = rowsUnderHeadings(found, {
    idOf: name => name,
    headingOf: name => name.charAt(0),
  });
  const find = (text: string) => {
    // A shorter result under an old scroll offset could leave the reader far from its beginning,
    // so each change of the text jumps to the top. The list may not be mounted yet, hence the
    // optional call.
    setSearch(text);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };
  // In these states the list gets no data, and the letters are emptied too, as their positions
  // would point to rows that are not there. "Next page" also sets isLoading but keeps its rows.
  const isWithoutRows = state === 'First page' || state === 'Failed';

  return (
    <View style={styles.page}>
      <View style={styles.bar}>
        <SearchField value={search} onChangeText={find} placeholder="Product" style={styles.search} />
        <CustomDropdown actions={states} modelValue={state} onSelect={({ key }) => setState(key)}>
          <Text style={styles.state}>{state}</Text>
        </CustomDropdown>
      </View>
      <View style={styles.page}>
        <PagedList
          ref={list}
          data={isWithoutRows ? [] : rows}
          isHeading={isHeadingRow}
          keyExtractor={row => row.id}
          renderItem={({ item: row }) =>
            row.type === 'heading' ? (
              <Text style={styles.heading}>{row.title}</Text>
            ) : (
              <Pressable accessibilityRole="button" onPress={() => setTold(row.item)} style={styles.row}>
                <Text>{row.item}</Text>
              </Pressable>
            )
          }
          isLoading={state === 'First page' || state === 'Next page'}
          hasFailed={state === 'Failed'}
          emptyText="No such product"
          loadingText="Loading more..."
          endText={state === 'All here' && 'No more products'}
          onRefresh={async () => {
            // The promise ends after the pause, and the state then becomes "Rows" whatever it was
            // before, so a refresh is a way out of "Failed".
            await pause();
            setState('Rows');
          }}
          onLoadMore={() => setTold('the end is near')}
        />
        <View pointerEvents="box-none" style={styles.rail}>
          <AlphabetIndex
            items={isWithoutRows ? [] : [...positions.keys()]}
            onItemPress={letter =>
              void list.current?.scrollToIndex({ index: positions.get(letter) ?? 0, animated: false })
            }
          />
        </View>
      </View>
      <Text testID="told" style={styles.told}>
        {told}
      </Text>
    </View>
  );
}

/**
 * The rail lies over the right edge of the list; with pointerEvents set to box-none, touches
 * beside the letters still reach the rows. The bar's zIndex raises it above the list, which is
 * drawn after it.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 10, zIndex: 1 },
  search: { flex: 1 },
  state: { minWidth: 80, padding: 8, textAlign: 'right', color: normalColors.themePrimary },
  heading: { padding: 8, paddingHorizontal: 15, backgroundColor: normalColors.pageBg },
  row: {
    height: 48,
    justifyContent: 'center',
    paddingHorizontal: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  rail: { position: 'absolute', top: 0, right: 5, bottom: 0, justifyContent: 'center' },
  told: { padding: 10, fontSize: 13, color: normalColors.grayText, backgroundColor: normalColors.pageBg },
});

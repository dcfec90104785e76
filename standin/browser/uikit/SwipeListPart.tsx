/*
 * Shows a thousand rows that swipe to reveal an edit and a delete button, in a recycling list. The
 * swipe container is held by a ref, through which the start of a drag on the list closes what is
 * open. Edit reports its row in the text below, while delete only returns a promise that takes a
 * second.
 */
import { FlashList } from '@shopify/flash-list';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListSwipeAction, type ListSwipeActionHandle } from '#/ui/swipe/ListSwipeAction';
import { ListSwipeActionRow } from '#/ui/swipe/ListSwipeActionRow';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/**
 * Numbers from 1 to 1000. Each is its own key and row id once turned into a string, so they must
 * stay unique.
 */
const rows = Array.from({ length: 1000 }, (_, at) => at + 1);

export function SwipeListPart() {
  // Null before the container mounts, so the scroll handler calls it optionally.
  const list = useRef<ListSwipeActionHandle>(null);
  const [told, setTold] = useState('');
  return (
    <View style={styles.page}>
      <ListSwipeAction ref={list}>
        <FlashList
          data={rows}
          keyExtractor={String}
          onScrollBeginDrag={() => list.current?.close()}
          renderItem={({ item }) => (
            <ListSwipeActionRow
              id={String(item)}
              right={[
                {
                  text: 'Edit',
                  backgroundColor: normalColors.warning,
                  onPress: () => setTold(`edit ${item}`),
                },
                {
                  text: 'Delete',
                  backgroundColor: normalColors.danger,
                  // Stands in for slow work: the promise resolves after 1000 ms, and the row stays
                  // in the data.
                  onPress: () => new Promise(resolve => setTimeout(resolve, 1000)),
                },
              ]}
            >
              <View style={styles.row}>
                <Text testID={`row-${item}`}>{`Row ${item}`}</Text>
              </View>
            </ListSwipeActionRow>
          )}
        />
      </ListSwipeAction>
      <Text testID="told" style={styles.told}>
        {told}
      </Text>
    </View>
  );
}

/**
 * A fixed height keeps the rows equal, whatever their number.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  row: {
    height: 56,
    justifyContent: 'center',
    paddingHorizontal: 15,
    backgroundColor: normalColors.white,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  told: { padding: 10 },
});

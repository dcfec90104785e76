/*
 * Draws the rows it is given in a recycling list and leaves the look of each to the caller's
 * renderRow. The list's ref goes to useScrolledFields, whose results are spread over the frame,
 * the list and the footer. Its scroll object travels down through AssociationFieldScroll, where
 * price fields inside the rows pick it up to ask for scrolling.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useRef } from 'react';
import { View } from 'react-native';
import { useScrolledFields } from '#/ui/keyboard/useScrolledFields';
import { AssociationFieldScroll } from './associationFieldScroll';
import { type AssociationListRow, associationRowKey, associationRowType } from './associationListRows';

interface Props {
  rows: readonly AssociationListRow[];
  /**
   * FlashList reuses a cell for another row of the same type, so state kept inside a drawn row
   * outlives that row unless something in it is keyed.
   */
  renderRow: (row: AssociationListRow) => ReactElement | null;
  header?: ReactElement | null;
  /** Free below the last row. */
  bottomInset?: number;
}

/** Height of a field, and what stays free below its options. */
const FIELD_HEIGHT = 44;
const GAP = 10;

/** A tab's rows; a field in one of them stays clear of the keyboard. */
export function GoodsList({ rows, renderRow, header, bottomInset = 0 }: Props) {
  const list = useRef<FlashListRef<AssociationListRow>>(null);
  const { frame, scroller, spacer, scroll } = useScrolledFields({
    scrollable: list,
    fieldHeight: FIELD_HEIGHT,
    gap: GAP,
  });
  return (
    <View {...frame}>
      <AssociationFieldScroll value={scroll}>
        <FlashList
          {...scroller}
          ref={list}
          data={rows}
          renderItem={({ item }) => renderRow(item)}
          keyExtractor={associationRowKey}
          getItemType={associationRowType}
          drawDistance={250}
          maxItemsInRecyclePool={40}
          maintainVisibleContentPosition={{ disabled: true }}
          ListHeaderComponent={header}
          ListFooterComponent={<View {...spacer} />}
          contentContainerStyle={{ paddingBottom: bottomInset }}
        />
      </AssociationFieldScroll>
    </View>
  );
}

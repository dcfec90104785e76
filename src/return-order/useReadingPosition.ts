/*
 * Keeps the reading position of the list in step with its controller. Scrolling and visible orders
 * are reported to the controller as offsets and anchors; when it hands out a new restore value,
 * the list is moved back on the next frame. The anchor's row is looked up by key, since its index
 * may have changed with the new rows.
 */
import type { FlashListProps, FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { ReturnOrderListController, ReturnOrderListState } from './returnOrderListController';
import type { ReturnOrderListRow } from './returnOrderListRows';

type Row = ReturnOrderListRow;
type Reports = Pick<
  FlashListProps<Row>,
  'scrollEventThrottle' | 'onScroll' | 'onScrollBeginDrag' | 'onViewableItemsChanged'
>;

/** Tells the controller where the user reads, and brings the list back there once its rows are replaced. */
export function useReadingPosition(
  list: RefObject<FlashListRef<Row> | null>,
  rows: readonly Row[],
  restore: ReturnOrderListState['restore'],
  controller: ReturnOrderListController,
) {
  function anchorAt(key: string, place?: number): void {
    const index = place ?? rows.findIndex(row => row.key === key);
    const layout = index < 0 ? undefined : list.current?.getLayout(index);
    // The top is passed on only once the row has been measured; before that its position is no
    // more than an estimate.
    controller.anchorAt(key, layout?.isHeightMeasured ? layout.y : undefined);
  }

  const bringBack = useEffectEvent(() => {
    const { anchor, offset = 0 } = restore ?? {};
    const index = anchor ? rows.findIndex(row => row.key === anchor.key) : -1;
    // Without an anchor, or when its row is gone, the plain offset is used, and 0 if there is
    // none.
    if (!anchor || index < 0) {
      list.current?.scrollToOffset({ offset, animated: false });
      controller.scrolled(offset);
      return;
    }
    // How far the list was scrolled past the row's top: an offset of 500 with the top at 480 gives
    // 20.
    const viewOffset = anchor.top === undefined ? undefined : anchor.offset - anchor.top;
    void list.current?.scrollToIndex({ index, animated: false, viewOffset });
  });
  // Runs for a new restore value only, not for each change of rows. The cleanup cancels a pending
  // frame, so an outdated restore can't move the list.
  useEffect(() => {
    if (!restore) return;
    const frame = requestAnimationFrame(bringBack);
    return () => cancelAnimationFrame(frame);
  }, [restore]);

  const reports: Reports = {
    scrollEventThrottle: 16,
    onScroll: ({ nativeEvent }) => controller.scrolled(nativeEvent.contentOffset.y),
    onScrollBeginDrag: controller.dragged,
    onViewableItemsChanged({ viewableItems }) {
      const orders = viewableItems.filter(({ item }) => item.type === 'order');
      // With no order in view this is Infinity, which finds no row, and the last anchor stays.
      const first = Math.min(...orders.map(({ index }) => index ?? Number.POSITIVE_INFINITY));
      const row = rows[first];
      if (row) anchorAt(row.key, first);
    },
  };
  return { anchorAt, reports };
}

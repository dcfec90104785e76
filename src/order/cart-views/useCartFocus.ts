/*
 * Turns a focus request into marks in the cart's store and one scroll of the list. An effect looks
 * for the wanted row among the items, records the request's key, marks the row and its colour, and
 * scrolls once the layout is stable. The ref holds the last key served, so later changes of the
 * items don't scroll again.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useRef } from 'react';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { type CartGridItem, focusedSkuRow, sectionKey } from './cartLayout';
import type { CartSkuDynamicStore } from './cartSkuDynamicStore';
import { cartColorHeaderHeight } from './cartStyles';

/** Brings each wanted row or colour into view once, as soon as the product has it. */
export function useCartFocus(
  list: RefObject<FlashListRef<CartGridItem> | null>,
  items: readonly CartGridItem[],
  marks: CartSkuDynamicStore,
  target: CartFocusTarget | undefined,
): void {
  const lastRequest = useRef<number>(undefined);
  useEffect(() => {
    if (!target || target.requestKey === lastRequest.current) return;
    const { requestKey } = target;
    const rows = items.flatMap(item => (item.type === 'color' ? item.section.rows : item.row));
    const row = focusedSkuRow(rows, target);
    // The key isn't recorded yet, so the search is repeated when the items change.
    if (!row) return;
    lastRequest.current = requestKey;
    const onlyScrolls = target.highlight === false;
    marks.setState({
      colorKey: sectionKey(row),
      highlightedSku: onlyScrolls ? null : { skuKey: row.key, requestKey },
    });
    const heading = items.findIndex(item => item.type === 'color' && item.section.rows.includes(row));
    const place = items.findIndex(item => item.type === 'size' && item.row === row);
    // With the heading at 4 and the size at 6, a highlighting request goes to 6 and one that only
    // scrolls to 4. A row without a size item is reached by its heading.
    const index = place < 0 || (onlyScrolls && heading >= 0) ? heading : place;
    runAfterStableLayout(() => {
      // A newer request may have been served in the meantime.
      if (requestKey !== lastRequest.current) return;
      // The colour's heading lies over the top of the list.
      const viewOffset = heading >= 0 && index !== heading ? -cartColorHeaderHeight : 0;
      void list.current?.scrollToIndex({ index, animated: false, viewOffset });
    });
  }, [items, list, marks, target]);
}

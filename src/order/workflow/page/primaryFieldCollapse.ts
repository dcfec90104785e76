import type { useCollapsiblePrimaryField } from '../useCollapsiblePrimaryField';

/** What a scrolling part of the page hands over, so that the field at the top makes way. */
export type PrimaryFieldCollapse = ReturnType<typeof scrollHandlersOf>;

export function scrollHandlersOf(collapse: ReturnType<typeof useCollapsiblePrimaryField>) {
  return {
    onScroll: collapse.handleScroll,
    onScrollBeginDrag: collapse.handleScrollBeginDrag,
    onScrollEndDrag: collapse.handleScrollEndDrag,
    onTouchStart: collapse.handleTouchStart,
    onTouchMove: collapse.handleTouchMove,
    onTouchEnd: collapse.handleTouchEnd,
    onTouchCancel: collapse.handleTouchCancel,
  };
}

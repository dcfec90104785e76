import { useEffect } from 'react';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { TaggedOrder } from './orderTagWriter';

/** Tells of the page's order with each change, and that it has gone. */
export function useTaggedOrder(
  { mode, draft, getDraft, onDraftChange }: TaggedOrder & { draft: OrderDraft },
  onOrderChange: (order: TaggedOrder | undefined) => void,
): void {
  useEffect(
    () => onOrderChange({ mode, getDraft, onDraftChange }),
    [onOrderChange, mode, draft, getDraft, onDraftChange],
  );
  useEffect(() => () => onOrderChange(undefined), [onOrderChange]);
}

import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';

/** An order for samples that are shown without an order's page. */
export function useSampleDraft(create: () => OrderDraft) {
  const [draft, setDraft, latest] = useDraftStateWithRef(create);
  return {
    draft,
    getDraft: () => latest.current,
    change: (patch: OrderDraftPatch) => setDraft({ ...latest.current, ...patch }),
  };
}

import type { ChangeDraft, OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import { latestOnly } from '#/utils/latestOnly';

/** The order on a screen, as far as tags are concerned. */
export interface TaggedOrder {
  mode: OrderMode;
  /** The newest, also before it is drawn. */
  getDraft(): OrderDraft;
  onDraftChange: ChangeDraft;
}

/** What tags make of an order: its lines, and what else changes with them. */
export interface TagPatch extends OrderDraftPatch {
  items: readonly OrderItem[];
  /** How the lines came out of the draft's, where that is known: else all of them are compared. */
  itemChanges?: OrderItemChangeSet;
}

/** Gives nothing where the order stays as it is. */
type TagWork = (getDraft: () => OrderDraft) => Promise<TagPatch | undefined>;

/** Brings it into the order: not under something that covers it, nor over what the user did meanwhile. */
export interface OrderTagWriter {
  setCovered(isCovered: boolean): void;
  /** What is under way is dropped. */
  renew(): void;
  /**
   * False if it was dropped. The work counts for the draft that it asked for last: once the order is another one, it is
   * done anew.
   */
  write(work: TagWork): Promise<boolean>;
}

interface Surroundings {
  config: Pick<OrderWorkflowConfig, 'buildAmountPatch'>;
  /** Asked anew each time; there is none while its page isn't. */
  getOrder(): TaggedOrder | undefined;
}

export function createOrderTagWriter({ config, getOrder }: Surroundings): OrderTagWriter {
  const life = latestOnly();
  let isWanted = life.next();
  let isCovered = false;
  let waiting: (() => void)[] = [];

  function releaseWaiting(): void {
    const released = waiting;
    waiting = [];
    for (const release of released) release();
  }

  function editedOrder(): TaggedOrder | undefined {
    const order = getOrder();
    return order?.mode === 'view' ? undefined : order;
  }

  return {
    setCovered(value) {
      isCovered = value;
      if (!isCovered) releaseWaiting();
    },

    renew() {
      isWanted = life.next();
      releaseWaiting();
    },

    async write(work) {
      const isStillWanted = isWanted;
      for (;;) {
        const order = editedOrder();
        if (!order || !isStillWanted()) return false;
        if (isCovered) {
          await new Promise<void>(resolve => waiting.push(resolve));
          continue;
        }
        let draft = order.getDraft();
        const patch = await work(() => {
          draft = order.getDraft();
          return draft;
        });
        const current = editedOrder();
        if (isCovered || !isStillWanted() || current?.getDraft() !== draft) continue;
        if (!patch) return true;
        const { items, itemChanges, ...further } = patch;
        current.onDraftChange(buildOrderSummaryPatch<OrderDraft>(config, items, draft, further), {
          itemChanges,
        });
        return true;
      }
    },
  };
}

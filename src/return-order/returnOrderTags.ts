import type { AssociationProduct } from '#/import-association/associationRecords';
import { salesOrderRfidExceptionsForImportedProducts } from '#/import-association/soldTagGroups';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { isAnotherOrder, type KnownOrder, linesOfGoneTags } from '#/rfid/linesOfGoneTags';
import { epcSet, lineEpcs } from '#/rfid/orderEpcs';
import { createOrderTagWriter, type TaggedOrder } from '#/rfid/orderTagWriter';
import type { ResolvedRfidTag } from '#/rfid/ResolvedRfidTag';
import {
  mergeAcceptedReturnOrderRfidExceptions,
  mergeReturnOrderRfidTags,
  releaseDeletedReturnOrderRfidEpcsPatch,
} from '#/rfid/returnOrderRfidMerge';
import type { RfidBatchSession } from '#/rfid/rfidBatchSession';
import { returnOrderConfig } from './returnOrderConfig';

type SeenTags = Pick<RfidBatchSession, 'reset' | 'releaseSeenEpcs' | 'restoreSeenEpcs'>;

/** The tags of the return order on a screen. */
export interface ReturnOrderTags {
  /** To be told of each change; nothing while the order's page isn't there. True for another order than before. */
  follow(order: TaggedOrder | undefined, seen: SeenTags): boolean;
  /** While something covers the order, nothing changes in it. */
  setCovered(isCovered: boolean): void;
  merge(tags: readonly ResolvedRfidTag[]): Promise<void>;
  /** Tags that came back already are left alone, or held for the user: those that were read are judged anew. */
  setOnlySold(onlySold: boolean, seen: SeenTags): void;
  /** All goods have left the order. */
  clear(seen: SeenTags): void;
  /** Lets in tags that came back already, of the goods that the user has chosen; one choice at a time. */
  accept(products: readonly AssociationProduct[]): Promise<void>;
  /** How many tags were met that had come back already. */
  returnedCount(): number;
}

export function createReturnOrderTags(): ReturnOrderTags {
  let order: TaggedOrder | undefined;
  let former: KnownOrder | undefined;
  let counted = new Set<string>();
  let returned = new Set<string>();
  let onlySold = false;
  let isAccepting = false;
  const writer = createOrderTagWriter({ config: returnOrderConfig, getOrder: () => order });

  function beginAnew(seen: SeenTags): void {
    writer.renew();
    seen.reset();
    seen.restoreSeenEpcs(counted);
  }

  return {
    follow(next, seen) {
      order = next;
      const known = former;
      former = next && { mode: next.mode, draft: next.getDraft() };
      const held = epcSet(former?.draft.rfidCurrentEpcs ?? []);
      const waiting = epcSet((former?.draft.rfidExceptions ?? []).map(({ epc }) => epc));
      const gone = [...counted].filter(epc => !held.has(epc));
      counted = held;
      if (!next || !former || !known || isAnotherOrder(known, former)) {
        onlySold = false;
        returned = waiting;
        beginAnew(seen);
        return true;
      }
      for (const epc of waiting) returned.add(epc);
      seen.releaseSeenEpcs(gone);
      seen.restoreSeenEpcs(held);

      // Lines also leave by the product entry, which knows nothing of tags.
      const lines = linesOfGoneTags(known.draft.items, former.draft.items);
      if (lineEpcs(lines).some(epc => held.has(normalizedEpc(epc)))) {
        next.onDraftChange(releaseDeletedReturnOrderRfidEpcsPatch(lines, former.draft));
      }
      return false;
    },

    setCovered: writer.setCovered,

    async merge(tags) {
      let met: readonly string[] = [];
      const isWritten = await writer.write(async getDraft => {
        const merged = await mergeReturnOrderRfidTags({ draft: getDraft(), tags, onlySold, getDraft });
        met = merged.returnedEpcs;
        const { items, rfidCurrentEpcs, rfidExceptions } = merged;
        return { items, rfidCurrentEpcs, rfidExceptions };
      });
      if (isWritten) for (const epc of met) returned.add(epc);
    },

    setOnlySold(value, seen) {
      if (value === onlySold) return;
      onlySold = value;
      beginAnew(seen);
    },

    clear(seen) {
      counted = new Set();
      returned = new Set();
      beginAnew(seen);
    },

    async accept(products) {
      if (!order || order.mode === 'view' || isAccepting) return;
      const waiting = order.getDraft().rfidExceptions ?? [];
      const exceptions = salesOrderRfidExceptionsForImportedProducts(waiting, products);
      if (exceptions.length === 0) return;
      isAccepting = true;
      try {
        const isWritten = await writer.write(async getDraft => {
          const merged = await mergeAcceptedReturnOrderRfidExceptions({ draft: getDraft(), exceptions });
          return { ...merged };
        });
        if (isWritten) for (const epc of epcSet(exceptions.map(tag => tag.epc))) returned.delete(epc);
      } finally {
        isAccepting = false;
      }
    },

    returnedCount: () => returned.size,
  };
}

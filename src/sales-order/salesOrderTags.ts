import type { AssociationProduct } from '#/import-association/associationRecords';
import { salesOrderRfidExceptionsForImportedProducts } from '#/import-association/soldTagGroups';
import { salesOrderNegativeQuantityEnabled } from '#/order/lines/salesOrderReturnConfig';
import { isAnotherOrder, type KnownOrder, linesOfGoneTags } from '#/rfid/linesOfGoneTags';
import { epcSet, lineEpcs } from '#/rfid/orderEpcs';
import { createOrderTagWriter, type TaggedOrder } from '#/rfid/orderTagWriter';
import type { ResolvedRfidTag } from '#/rfid/ResolvedRfidTag';
import type { RfidBatchSession } from '#/rfid/rfidBatchSession';
import {
  acceptedSalesOrderRfidExceptionsPatch,
  mergeAcceptedSalesOrderRfidExceptions,
  mergeSalesOrderRfidTags,
  releaseDeletedSalesOrderRfidEpcsPatch,
  salesOrderRfidQuantityDelta,
} from '#/rfid/salesOrderRfidMerge';
import { salesOrderConfig } from './salesOrderConfig';

type SeenTags = Pick<RfidBatchSession, 'reset' | 'releaseSeenEpcs'>;

/** The tags of the sales order on a screen. */
export interface SalesOrderTags {
  /** To be told of each change; nothing while the order's page isn't there. */
  follow(order: TaggedOrder | undefined, seen: SeenTags): void;
  /** While something covers the order, nothing changes in it. */
  setCovered(isCovered: boolean): void;
  merge(tags: readonly ResolvedRfidTag[]): Promise<void>;
  /** What is under way was read with another meaning. */
  switchDeduction(isDeducting: boolean, seen: SeenTags): void;
  /**
   * Lets in sold tags of the goods that the user has chosen, one choice at a time. `beforeLast` is awaited if no further
   * tag is left to decide about.
   */
  accept(products: readonly AssociationProduct[], beforeLast: () => Promise<void>): Promise<void>;
}

export function createSalesOrderTags(): SalesOrderTags {
  let order: TaggedOrder | undefined;
  let former: KnownOrder | undefined;
  let isAccepting = false;
  const writer = createOrderTagWriter({ config: salesOrderConfig, getOrder: () => order });

  function follow(next: TaggedOrder | undefined, seen: SeenTags): void {
    order = next;
    const known = former;
    former = next && { mode: next.mode, draft: next.getDraft() };
    if (!next || !former || !known || isAnotherOrder(known, former)) {
      writer.renew();
      seen.reset();
      return;
    }
    const { draft } = former;
    const accepted = epcSet(draft.rfidAcceptedSoldEpcs ?? []);
    // When read again they are to be asked about again.
    seen.releaseSeenEpcs(
      [...epcSet(known.draft.rfidAcceptedSoldEpcs ?? [])].filter(epc => !accepted.has(epc)),
    );

    const gone = linesOfGoneTags(known.draft.items, draft.items);
    if (gone.length === 0) return;
    seen.releaseSeenEpcs(lineEpcs(gone));
    next.onDraftChange(releaseDeletedSalesOrderRfidEpcsPatch(gone, draft));
  }

  return {
    follow,
    setCovered: writer.setCovered,

    async merge(read) {
      if (!order) return;
      const quantityDelta = salesOrderRfidQuantityDelta(order.getDraft());
      const tags = read.map(tag => ({ ...tag, quantityDelta }));
      await writer.write(getDraft =>
        mergeSalesOrderRfidTags({
          draft: getDraft(),
          tags,
          allowNegativeQuantity: salesOrderNegativeQuantityEnabled(),
          getDraft,
        }),
      );
    },

    switchDeduction(rfidDeductionEnabled, seen) {
      if (!order || order.mode === 'view') return;
      writer.renew();
      seen.reset();
      order.onDraftChange({ rfidDeductionEnabled });
    },

    async accept(products, beforeLast) {
      if (!order || isAccepting) return;
      const waiting = order.getDraft().rfidExceptions ?? [];
      const exceptions = salesOrderRfidExceptionsForImportedProducts(waiting, products);
      if (exceptions.length === 0) return;
      isAccepting = true;
      try {
        await writer.write(async getDraft => {
          const draft = getDraft();
          const patch = acceptedSalesOrderRfidExceptionsPatch(draft, exceptions);
          const merged = await mergeAcceptedSalesOrderRfidExceptions({
            draft: { ...draft, ...patch },
            exceptions,
          });
          if (merged.rfidExceptions.length === 0) await beforeLast();
          return { ...patch, ...merged };
        });
      } finally {
        isAccepting = false;
      }
    },
  };
}

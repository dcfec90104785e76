/*
 * Keeps the RFID tags read for a stock-in in step with the lines of its draft. `follow` has to
 * name the order first; until then there is no draft, `holds` says no and `confirm` does nothing.
 * Scanned tags then go through `merge`, while goods from other stock-ins come in by `takeOver` or
 * `confirm`. Each of these changes the order through one shared writer, with a callback that
 * fetches the draft again, since it may have changed during the slow requests before. Tags that
 * can't be booked wait in two lists on the draft, and a tag leaves them once a line has it.
 */
import type { AssociationProduct } from '#/import-association/associationRecords';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { StockInRfidException } from '#/order/draft/rfidExceptions';
import type { OrderItem } from '#/order/lines/OrderItem';
import { createOrderSubmissionContext } from '#/order/workflow/orderSubmissionTokens';
import { isAnotherOrder, type KnownOrder, linesOfGoneTags } from '#/rfid/linesOfGoneTags';
import { lineEpcs } from '#/rfid/orderEpcs';
import {
  createOrderTagWriter,
  type OrderTagWriter,
  type TaggedOrder,
  type TagPatch,
} from '#/rfid/orderTagWriter';
import type { ResolvedRfidTag } from '#/rfid/ResolvedRfidTag';
import type { RfidBatchSession } from '#/rfid/rfidBatchSession';
import { StockInRfidMergeIndex } from '#/rfid/StockInRfidMergeIndex';
import {
  epcsOfException,
  mergeStockInRfidExceptions,
  removeEpcsFromRfidExceptions,
} from '#/rfid/stockInRfidExceptions';
import { mergeStockInRfidTagsToItems, type StockInRfidMerge } from '#/rfid/stockInRfidMerge';
import {
  applyStockInRfidImportedPrices,
  fetchStockInRfidAssociationPurchasePriceList,
  hydrateStockInRfidItemCurrencies,
} from '#/rfid/stockInRfidPurchasePrices';
import { trimmedText } from '#/utils/textOf';
import {
  associationProductsToOrderItems,
  mergeImportedItemsByDownstreamSku,
  mergeMappedItems,
  withFreeLineKeys,
} from './associationOrderItems';
import { resolveAssociationProductIds } from './associationProducts';
import { confirmCrossInstockByEpc } from './confirmCrossInstockByEpc';
import { stockInOrderConfig } from './stockInOrderConfig';
import { assertStockInItemsReadyForSubmit } from './stockInSubmitPayload';

type Exceptions = readonly StockInRfidException[];
/**
 * The part of a scan session that decides which tags are passed over as already read.
 */
type SeenTags = Pick<RfidBatchSession, 'reset' | 'releaseSeenEpcs' | 'restoreSeenEpcs'>;

/** Whose goods are read. */
export interface ScanSupplier {
  id: string;
  name: string;
}

/** What tags mean that are read now. */
interface Reading {
  /**
   * Each tag then counts as -1 piece instead of 1.
   */
  isSubtracting: boolean;
  /** None where products belong to suppliers. */
  supplier?: ScanSupplier;
}

/** The tags of the stock-in on a screen. */
export interface StockInTags extends Pick<OrderTagWriter, 'setCovered'> {
  /** To be told of each change; nothing while the order's page isn't there. True for another order than before. */
  follow(order: TaggedOrder | undefined, seen: SeenTags): boolean;
  /** The order's newest state. */
  draft(): OrderDraft | undefined;
  reading(): Reading;
  /** Once all that was read before is counted. */
  changeReading(change: Partial<Reading>): void;
  /** Whether a line holds the tag's piece. */
  holds(epc: string): boolean;
  merge(tags: readonly ResolvedRfidTag[]): Promise<void>;
  /** All tags may be read again, or all but those that the order holds. */
  forget(seen: SeenTags, options?: { keepsHeld: boolean }): void;
  /** Tags that the server didn't know may be read again: it may know them by now. */
  forgetUnknown(seen: SeenTags): void;
  /** Takes in goods that came in with other stock-ins. */
  takeOver(products: readonly AssociationProduct[], isSupplierRequired: boolean): Promise<void>;
  /** Tells the server which goods these are, and takes them in. */
  confirm(products: readonly AssociationProduct[], routeParams: OrderRouteParams): Promise<void>;
}

export function createStockInTags(): StockInTags {
  // Read through a function by the writer, so that it works on the order that was followed last
  // and not on the one present at creation.
  let order: TaggedOrder | undefined;
  // Mode and draft as they were at the last `follow`, kept to find out what has changed since.
  let former: KnownOrder | undefined;
  let reading: Reading = { isSubtracting: false };
  // Grows with each written merge and is emptied by `forget` and `forgetUnknown`.
  let unknownEpcs: readonly string[] = [];
  // Shared by `holds` and `merge`, so the lines need not be indexed separately for both.
  const index = new StockInRfidMergeIndex();
  const writer = createOrderTagWriter({ config: stockInOrderConfig, getOrder: () => order });

  const forget: StockInTags['forget'] = (seen, { keepsHeld } = { keepsHeld: false }) => {
    writer.renew();
    // Must come before the restoring below, which it would otherwise undo.
    seen.reset();
    unknownEpcs = [];
    // Tags on lines and tags that wait for the user both count as held, so reading them again has
    // no effect.
    if (order && keepsHeld) seen.restoreSeenEpcs(heldEpcs(order.getDraft()));
  };

  return {
    setCovered: writer.setCovered,
    forget,

    forgetUnknown(seen) {
      seen.releaseSeenEpcs(unknownEpcs);
      unknownEpcs = [];
    },

    follow(next, seen) {
      // Set before `forget` can run, because that reads the held tags from the new order's draft.
      order = next;
      const known = former;
      former = next && { mode: next.mode, draft: next.getDraft() };
      // True on the first call, when the page has gone and when another order is shown. The scan
      // then starts afresh, but an order still being created keeps the tags that it already holds
      // as seen.
      if (!former || !known || isAnotherOrder(known, former)) {
        forget(seen, { keepsHeld: former?.mode === 'create' });
        return true;
      }
      // Still the same order: tags whose lines were removed since the last call may be read again.
      seen.releaseSeenEpcs(lineEpcs(linesOfGoneTags(known.draft.items, former.draft.items)));
      return false;
    },

    draft: () => order?.getDraft(),
    reading: () => reading,
    changeReading(change) {
      reading = { ...reading, ...change };
    },

    holds(epc) {
      if (!order) return false;
      // The lines or the supplier may have changed since the last look, so the index is brought up
      // to date before it is asked.
      index.sync(order.getDraft().items, reading.supplier?.id);
      return index.findEpc(epc, true) !== undefined;
    },

    async merge(read) {
      // Taken before anything is awaited, so tags keep the meaning they had when read, even if the
      // user switches to subtracting meanwhile.
      const { isSubtracting, supplier } = reading;
      const { id: supplierId, name: supplierName } = supplier ?? {};
      const quantityDelta = isSubtracting ? -1 : 1;
      const tags = read.map(tag => ({ ...tag, quantityDelta, supplierId, supplierName }));
      let unknown: readonly string[] = [];
      const isWritten = await writer.write(async getDraft => {
        let draft = getDraft();
        const merged = await mergeStockInRfidTagsToItems({
          items: draft.items,
          tags,
          currentInstockId: trimmedText(draft.document.meta.id),
          supplierId,
          supplierName,
          includeSupplierId: supplier !== undefined,
          mergeIndex: index,
          // Lets the merge ask for the lines anew after a wait. `draft` is replaced along with
          // them, because `mergedPatch` compares the result with the very lines it was made from.
          getItems() {
            draft = getDraft();
            return draft.items;
          },
        });
        unknown = merged.unknownEpcs;
        return mergedPatch(draft, merged);
      });
      // Tags of a merge that was not written are not remembered as unknown.
      if (isWritten) unknownEpcs = [...unknownEpcs, ...unknown];
    },

    async takeOver(products, isSupplierRequired) {
      const lines = associationProductsToOrderItems(await resolveAssociationProductIds(products));
      const imported = await hydrateStockInRfidItemCurrencies(lines);
      // Where no supplier is required, no prices are asked for and the imported goods go in
      // without overrides.
      const priceOverrides = isSupplierRequired ? await currentPrices(imported) : undefined;
      // One product with a chosen supplier is enough for all added lines to keep theirs; otherwise
      // supplier id and name are taken off.
      const isSupplierChosen = products.some(({ supplierSelectedForImport }) => supplierSelectedForImport);
      await writer.write(async getDraft => {
        const draft = getDraft();
        const items = await hydrateStockInRfidItemCurrencies(draft.items);
        const priced = applyStockInRfidImportedPrices(items, imported, { priceOverrides });
        const added = isSupplierChosen ? priced : priced.map(withoutSupplier);
        return withGoods(draft, items, mergeImportedItemsByDownstreamSku(added));
      });
    },

    async confirm(products, routeParams) {
      if (!order) return;
      const draft = order.getDraft();
      const mapped = associationProductsToOrderItems(await resolveAssociationProductIds(products), {
        useProductAssociationValues: true,
      });
      const sendable = mapped.filter(isSendable);
      // Where only some can't be sent, their tags go on waiting.
      if (sendable.length === 0) assertStockInItemsReadyForSubmit(mapped);
      // The order's own lines go first, so the answer can be split by position: with 2 of them and
      // 3 new ones, answers 0 and 1 belong to the order and 2 to 4 are added.
      const items = await hydrateStockInRfidItemCurrencies([...draft.items, ...sendable]);
      const submission = createOrderSubmissionContext();
      const answered = await confirmCrossInstockByEpc({ ...draft, items }, submission, routeParams);
      // Keyed by the line object itself. A line that was replaced while the server was answering
      // is not found later, so the newer state stays and the answer for the old one is dropped.
      const filled = new Map(draft.items.map((line, at) => [line, answered[at]]));
      const added = mergeMappedItems(answered.slice(draft.items.length));
      await writer.write(async getDraft => {
        const current = getDraft();
        const lines = current.items.map(line => filled.get(line) ?? line);
        return withGoods(current, lines, added);
      });
    },
  };
}

/** The server alone knows whose goods they are. */
export async function rawEpcTags(epcs: readonly string[]): Promise<ResolvedRfidTag[]> {
  console.debug('[StockInRfidSession] resolve raw EPCs', epcs.length);
  // Blank product, colour and size ids, since nothing was looked up here.
  return epcs.map(epc => ({ epc, orderIds: {}, skuIds: { product_id: '', color_id: '', size_id: '' } }));
}

/** The tags of its lines, and those that wait for the user. */
function heldEpcs(draft: OrderDraft): string[] {
  // Either list may be missing from a draft and then counts as empty.
  const { items, stockInRfidUnlinkedEpcs = [], stockInRfidInstockedEpcs = [] } = draft;
  const waiting = [...stockInRfidUnlinkedEpcs, ...stockInRfidInstockedEpcs];
  return [...lineEpcs(items), ...waiting.flatMap(epcsOfException)];
}

/** Nothing where the tags brought no news. Each tag is in one place: what the server knows of it may have changed. */
function mergedPatch(draft: OrderDraft, merged: StockInRfidMerge): TagPatch | undefined {
  const { items, itemChanges, unlinkedEpcs, instockedEpcs } = merged;
  // The same array means that no line changed. Together with two empty lists there is nothing to
  // write.
  if (items === draft.items && unlinkedEpcs.length === 0 && instockedEpcs.length === 0) return undefined;
  // A change may hold no line, and such entries carry no tags.
  const booked = lineEpcs([...itemChanges.changed.values()].filter(line => line !== undefined));
  // Takes out tags that are now on a line or in the other list, then adds the news. A tag that
  // waited as unlinked and is now reported as stocked in leaves the first list and enters the
  // second.
  const withNews = (records: Exceptions | undefined, news: Exceptions, others: Exceptions) => {
    const left = removeEpcsFromRfidExceptions(records, [...booked, ...others.flatMap(epcsOfException)]);
    return news.length > 0 ? mergeStockInRfidExceptions(left, news) : left;
  };
  return {
    items,
    itemChanges,
    stockInRfidUnlinkedEpcs: withNews(draft.stockInRfidUnlinkedEpcs, unlinkedEpcs, instockedEpcs),
    stockInRfidInstockedEpcs: withNews(draft.stockInRfidInstockedEpcs, instockedEpcs, unlinkedEpcs),
  };
}

/** The order with further lines, whose tags no longer wait. */
function withGoods(draft: OrderDraft, items: readonly OrderItem[], added: readonly OrderItem[]): TagPatch {
  // Tags of the added lines alone; those of the lines already there are not looked at.
  const epcs = lineEpcs(added);
  return {
    items: withFreeLineKeys(added, items),
    stockInRfidUnlinkedEpcs: removeEpcsFromRfidExceptions(draft.stockInRfidUnlinkedEpcs, epcs),
    stockInRfidInstockedEpcs: removeEpcsFromRfidExceptions(draft.stockInRfidInstockedEpcs, epcs),
  };
}

/** What the supplier takes now; nothing where that can't be learnt: then the goods keep their prices. */
async function currentPrices(lines: readonly OrderItem[]): Promise<ReadonlyMap<string, number> | undefined> {
  // Supplier and currency of the first line stand for the whole request.
  const { supplierId = '', currencyId = '' } = lines[0] ?? {};
  const productIds = lines.map(({ productId }) => trimmedText(productId)).filter(id => id !== '');
  // Without a supplier or a single product id there is nothing to ask the server.
  if (supplierId === '' || productIds.length === 0) return undefined;
  try {
    const answer = await fetchStockInRfidAssociationPurchasePriceList({ productIds, supplierId, currencyId });
    // An answer that reports failure is treated like a thrown error: no prices, and the import
    // goes on.
    return answer.requestSucceeded ? answer.prices : undefined;
  } catch (error) {
    console.warn('[StockInOrderScreen] fetch imported RFID prices failed:', error);
    return undefined;
  }
}

/**
 * Returns a copy without the two keys, so the given line is left as it was.
 */
function withoutSupplier({ supplierId: _, supplierName: __, ...line }: OrderItem): OrderItem {
  return line;
}

/**
 * Either id will do, which is also what the check before a save asks of the ids.
 */
function isSendable({ productId, orderProductId }: OrderItem): boolean {
  return trimmedText(productId) !== '' || trimmedText(orderProductId) !== '';
}

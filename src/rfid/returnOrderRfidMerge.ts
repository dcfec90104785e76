import { customerDiscount } from '#/order/customer/formerCustomer';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { discountPercentValue } from '#/order/lines/orderValueHelpers';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import { trimmedText } from '#/utils/textOf';
import { addSoldEpcsToReturnItems, isCompleteTag, itemRfidSkuKey } from './addSoldEpcsToReturnItems';
import { applyNewRfidProductPricing, assignNewRfidItemWarehouses } from './newRfidItems';
import { activeEpcs, epcSet, epcsOfDeletedLines, lineEpcs } from './orderEpcs';
import { fetchProductPriceBatch } from './productPriceBatch';
import type { ResolvedRfidTag } from './ResolvedRfidTag';
import { buildReturnedEpcExceptions, mergeReturnedRfidExceptions } from './returnedTags';

export interface ReturnOrderRfidLines {
  items: readonly OrderItem[];
  rfidCurrentEpcs: readonly string[];
  rfidExceptions: readonly SoldEpcException[];
}

export interface ReturnOrderRfidMerge extends ReturnOrderRfidLines {
  /** Tags of this batch that were not sold, or came back already. */
  rejectedEpcs: readonly string[];
  /** Tags of this batch that came back already. */
  returnedEpcs: readonly string[];
  returnedEpcExceptions: readonly SoldEpcException[];
}

interface MergeArgs {
  draft: OrderDraft;
  tags: readonly ResolvedRfidTag[];
  /** Tags that came back already are left alone instead of being held for the user. */
  onlySold?: boolean;
  /** The order as it is by now: what the user changes while the server answers is kept. */
  getDraft?: () => OrderDraft;
}

/** Adds a piece for each tag that was sold and hasn't come back. Fails with the text to show. */
export async function mergeReturnOrderRfidTags({
  draft,
  tags: read,
  onlySold = false,
  getDraft = () => draft,
}: MergeArgs): Promise<ReturnOrderRfidMerge> {
  const tags = read.filter(hasGoods);
  const readEpcs = [...new Set(tags.map(tag => normalizedEpc(tag.epc)))];
  if (readEpcs.length === 0) {
    return { ...linesOf(draft), rejectedEpcs: [], returnedEpcs: [], returnedEpcExceptions: [] };
  }
  // Those that wait are asked about again: meanwhile they may have been sold once more.
  const waiting = onlySold ? [] : (draft.rfidExceptions ?? []).map(tag => normalizedEpc(tag.epc));
  const epcs = [...new Set([...readEpcs, ...waiting])];
  const answer = await fetchProductPriceBatch({
    productIds: [...new Set(tags.map(tag => trimmedText(tag.skuIds.product_id)))],
    epcs,
    context: {
      ...priceContext(draft),
      flow: 'returnSaleOrder',
      onlySold,
      returnSaleOrderId: trimmedText(draft.document.meta.id) || '0',
    },
  });
  if (!answer.requestSucceeded) throw new Error(answer.info);

  const returned = new Set(answer.returnedEpcs?.map(normalizedEpc));
  const sold = new Map(answer.soldEpcs.map(tag => [normalizedEpc(tag.epc), tag]));
  const counted = readEpcs.flatMap(epc => (returned.has(epc) ? [] : (sold.get(epc) ?? [])));
  const exceptions = onlySold
    ? []
    : buildReturnedEpcExceptions({ epcs, returned, items: answer.returnedEpcItems ?? [], tags });

  const { current, ...merged } = await addToCurrentDraft(counted, getDraft);
  const isHeld = (epc: string) => !merged.epcs.has(epc);
  return {
    items: merged.items,
    rfidCurrentEpcs: [...merged.epcs],
    // What the user has let in counts, though the server still has it as returned.
    rfidExceptions: mergeReturnedRfidExceptions(current.rfidExceptions ?? [], exceptions).filter(tag =>
      isHeld(normalizedEpc(tag.epc)),
    ),
    rejectedEpcs: readEpcs.filter(epc => returned.has(epc) || !sold.has(epc)),
    returnedEpcs: onlySold ? [] : readEpcs.filter(epc => returned.has(epc) && isHeld(epc)),
    returnedEpcExceptions: exceptions.filter(({ epc }) => readEpcs.includes(epc) && isHeld(epc)),
  };
}

/** Adds the tags that the user lets in although they came back already. Fails with the text to show. */
export async function mergeAcceptedReturnOrderRfidExceptions({
  draft,
  exceptions,
}: {
  draft: OrderDraft;
  exceptions: readonly SoldEpcException[];
}): Promise<ReturnOrderRfidLines> {
  const accepted = exceptions.filter(isCompleteTag);
  if (accepted.length === 0) return linesOf(draft);
  const { items, epcs } = await addToDraft(await atTodaysPrice(accepted, draft), draft);
  const acceptedEpcs = epcSet(accepted.map(({ epc }) => epc));
  return {
    items,
    rfidCurrentEpcs: [...epcs],
    rfidExceptions: (draft.rfidExceptions ?? []).filter(tag => !acceptedEpcs.has(normalizedEpc(tag.epc))),
  };
}

/** Frees the tags that leave the order with these lines to be read again. */
export function releaseDeletedReturnOrderRfidEpcsPatch(
  deleted: readonly OrderItem[],
  draft: OrderDraft,
  options?: { reason: 'delete' | 'clear' },
): OrderDraftPatch {
  const rfidOriginalEpcs = draft.rfidOriginalEpcs ?? [];
  if (options?.reason === 'clear') return { rfidOriginalEpcs, rfidCurrentEpcs: [], rfidExceptions: [] };
  const released = epcsOfDeletedLines(deleted, draft);
  if (released.size === 0) return {};
  const current = epcSet(draft.rfidCurrentEpcs ?? lineEpcs(draft.items));
  return { rfidOriginalEpcs, rfidCurrentEpcs: [...current].filter(epc => !released.has(epc)) };
}

function hasGoods({ epc, skuIds }: ResolvedRfidTag): boolean {
  return [epc, skuIds.product_id, skuIds.color_id, skuIds.size_id].every(text => trimmedText(text) !== '');
}

function linesOf(draft: OrderDraft): ReturnOrderRfidLines {
  return {
    items: draft.items,
    rfidCurrentEpcs: [...activeEpcs(draft)],
    rfidExceptions: draft.rfidExceptions ?? [],
  };
}

function priceContext(draft: OrderDraft) {
  return {
    clientId: draft.customerId,
    currencyId: draft.currencyId,
    countryId: trimmedText(draft.customerProfile?.countryId),
    orderDate: draft.saleDate,
  };
}

/** Goods that the order doesn't have yet are taken back at what they cost now. */
async function atTodaysPrice(
  tags: readonly SoldEpcException[],
  draft: OrderDraft,
): Promise<readonly SoldEpcException[]> {
  const known = new Set(draft.items.map(itemRfidSkuKey));
  const isNew = (tag: SoldEpcException) => !known.has(itemRfidSkuKey(tag));
  const productIds = [...new Set(tags.filter(isNew).map(tag => trimmedText(tag.productId)))];
  if (productIds.length === 0) return tags;
  const { requestSucceeded, info, prices } = await fetchProductPriceBatch({
    productIds,
    context: priceContext(draft),
  });
  if (!requestSucceeded) throw new Error(info);
  return tags.map(tag => {
    if (!isNew(tag)) return tag;
    const price = prices.get(trimmedText(tag.productId));
    if (!price) throw new Error(t('request_failed'));
    return { ...tag, salePrice: price.salePrice };
  });
}

interface Added {
  items: OrderItem[];
  epcs: Set<string>;
}

/** Begins again when the user changes the order meanwhile. */
async function addToCurrentDraft(
  tags: readonly SoldEpcException[],
  getDraft: () => OrderDraft,
): Promise<Added & { current: OrderDraft }> {
  for (;;) {
    const current = getDraft();
    const added = await addToDraft(tags, current);
    if (getDraft() === current) return { ...added, current };
  }
}

async function addToDraft(tags: readonly SoldEpcException[], draft: OrderDraft): Promise<Added> {
  const clientDiscount = customerDiscount(draft);
  const epcs = activeEpcs(draft);
  const placed = addSoldEpcsToReturnItems(tags, draft.items, epcs);
  const located = await assignNewRfidItemWarehouses(draft.items, placed, 'return-order');
  const items = applyNewRfidProductPricing(
    draft.items,
    withClientDiscount(located, draft.items, clientDiscount),
    { orderType: 'return-order', clientDiscount },
  );
  return { items, epcs };
}

/** Where the order has no other line of the product, the customer's discount counts. */
function withClientDiscount(
  items: readonly OrderItem[],
  former: readonly OrderItem[],
  clientDiscount: string | undefined,
): OrderItem[] {
  const formerIds = new Set(former.map(({ id }) => id));
  const discount = discountPercentValue(clientDiscount);
  return items.map(line => {
    if (formerIds.has(line.id)) return line;
    const capability = saleProductQuantityMultiplier(line.capability);
    return { ...line, discount, amount: orderLineAmount(line.quantity, capability, line.price, discount) };
  });
}

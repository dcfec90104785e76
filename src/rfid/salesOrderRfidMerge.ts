/*
 * Turns RFID tags that were read into new lines for a sales order, and keeps tags that were sold
 * before waiting until the user lets them in. A read asks the server once for prices and sold
 * tags, then counts on the draft as it stands, and counts again if the draft was replaced
 * meanwhile. Accepting a waiting tag takes it off the exceptions, remembers its code and adds a
 * piece. The set of current codes decides what is counted already and is handed back beside the
 * lines. The draft itself isn't written to: callers get lines or a patch to apply.
 */
import { customerDiscount } from '#/order/customer/formerCustomer';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { parseDiscountPercent } from '#/order/lines/discountPercent';
import { normalizedEpc } from '#/order/lines/normalizedEpc';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { discountPercentValue, multiWarehouseEnabled } from '#/order/lines/orderValueHelpers';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import { isPromotionLine } from '#/order/lines/saleInfo';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import { isCompleteTag } from './addSoldEpcsToReturnItems';
import { resolveEpcSkuIdsFromEpcs } from './epcSkuResolver';
import { lineOfSoldTag, soldPrice } from './lineOfSoldTag';
import { applyNewRfidProductPricing, assignNewRfidItemWarehouses } from './newRfidItems';
import { activeEpcs, epcSet, epcsOfDeletedLines, lineEpcs } from './orderEpcs';
import { fetchProductPriceBatch, type ProductPriceBatchResult } from './productPriceBatch';
import type { ResolvedRfidTag, RfidMergeTag } from './ResolvedRfidTag';
import { mergeRfidTagsToOrderItems } from './rfidDraftMerge';
import type { RfidPriceMap } from './rfidPriceMap';
import { freeLineName, rfidSkuKey } from './rfidSkuKeys';

/**
 * The three fit only each other, since they come from one state of the draft. Taking over the
 * items without the current codes would let an accepted tag be counted a second time.
 */
export interface SalesOrderRfidLines {
  items: readonly OrderItem[];
  rfidCurrentEpcs: readonly string[];
  rfidExceptions: readonly SoldEpcException[];
}

interface MergeArgs {
  draft: OrderDraft;
  tags: readonly RfidMergeTag[];
  allowNegativeQuantity?: boolean;
  /** The order as it is by now: what the user changes while the server answers is kept. */
  getDraft?: () => OrderDraft;
}

/** Counts tags, and holds back for the user those that were sold already. Fails with the text to show. */
export async function mergeSalesOrderRfidTags({
  draft,
  tags,
  allowNegativeQuantity = false,
  getDraft = () => draft,
}: MergeArgs): Promise<SalesOrderRfidLines> {
  if (tags.length === 0) return linesOf(draft);
  // Stays outside the loop below: the answer is about the tags, so a draft that changes only needs
  // the counting done again, not the question.
  const answer = await fetchProductPriceBatch({
    productIds: tags.map(({ skuIds }) => skuIds.product_id),
    epcs: tags.map(({ epc }) => normalizedEpc(epc)),
    context: {
      clientId: draft.customerId,
      currencyId: draft.currencyId,
      countryId: trimmedText(draft.shippingAddress.countryId),
      orderDate: draft.saleDate,
    },
  });
  if (!answer.requestSucceeded) throw new Error(t('network_error_check_and_retry'));
  // Looked up by normalized code from here on, so the keys have to be in that form.
  const sold = new Map(answer.soldEpcs.map(tag => [tag.epc, tag]));
  const prices = priceMapOf(answer);
  // Counting waits for other calls, and the user may edit during them. A result is returned only
  // if the draft is still the very object it was counted on, so drafts must be replaced, not
  // changed in place. With the default getDraft one pass is enough.
  for (;;) {
    const current = getDraft();
    const merged = await countTags(current, tags, { sold, prices, allowNegativeQuantity });
    if (getDraft() === current) return merged;
  }
}

/** What reading a tag means for this order. */
export function salesOrderRfidQuantityDelta({ rfidDeductionEnabled }: OrderDraft): 1 | -1 {
  // With deduction on, a read tag takes its piece off the order instead of adding one.
  return rfidDeductionEnabled ? -1 : 1;
}

/**
 * What the server told about the tags, the same for each pass of the loop.
 */
interface Knowledge {
  sold: ReadonlyMap<string, SoldEpcException>;
  prices: RfidPriceMap;
  allowNegativeQuantity: boolean;
}

async function countTags(
  draft: OrderDraft,
  read: readonly RfidMergeTag[],
  { sold, prices, allowNegativeQuantity }: Knowledge,
): Promise<SalesOrderRfidLines> {
  const current = activeEpcs(draft);
  // Codes that the order has a right to although they were sold: those it was saved with, those
  // the user accepted and those counted now. Copied before the current codes change below, so a
  // tag that this read takes off still counts as the order's own and doesn't turn into an
  // exception.
  const own = epcSet([...(draft.rfidOriginalEpcs ?? []), ...(draft.rfidAcceptedSoldEpcs ?? []), ...current]);
  const isHeldBack = ({ epc }: ResolvedRfidTag) =>
    sold.has(normalizedEpc(epc)) && !own.has(normalizedEpc(epc));
  // Held back tags never reach the lines. The order's own sold tags do, with their goods filled in
  // from the sold record where the reader gave none.
  const tags = read
    .filter(tag => !isHeldBack(tag))
    .map(tag => withGoodsOf(tag, sold.get(normalizedEpc(tag.epc))));
  // Gets the current codes as they were before this read, so they may be updated only afterwards.
  // Lines that stay as they were keep their identity, and withPrices relies on that to tell which
  // ones to price.
  const merged = await mergeRfidTagsToOrderItems({
    items: draft.items,
    tags,
    allowNegativeQuantity,
    currentEpcs: current,
    preserveOrderItemIdentity: true,
    preferFirstSkuItem: true,
    preferFirstWarehouse: multiWarehouseEnabled(),
    preserveUnchangedItemReferences: true,
    discountInPercent: true,
    fetchPriceMap: () => prices,
  });
  const items = await withPrices(draft, merged);

  // Goes in reading order, so for a tag that was both added and taken off the last one decides.
  for (const tag of tags) {
    if (tag.quantityDelta === -1) current.delete(normalizedEpc(tag.epc));
    else current.add(normalizedEpc(tag.epc));
  }
  const heldBack = read.filter(isHeldBack).flatMap(tag => sold.get(normalizedEpc(tag.epc)) ?? []);
  // Keyed by code to show a tag once: what was just reported replaces the older record but keeps
  // its place in the list.
  const waiting = new Map(
    [...(draft.rfidExceptions ?? []), ...heldBack].map(tag => [normalizedEpc(tag.epc), tag]),
  );
  // An exception that has become the order's own, or is counted now, has nothing left to wait for
  // and drops out.
  return {
    items,
    rfidCurrentEpcs: [...current],
    rfidExceptions: [...waiting].flatMap(([epc, tag]) => (own.has(epc) || current.has(epc) ? [] : tag)),
  };
}

/**
 * What the tag itself says goes first, field by field: with product 7 and a blank colour, a record
 * of product 8 in colour 3 gives product 7 in colour 3.
 */
function withGoodsOf(tag: RfidMergeTag, sold: SoldEpcException | undefined): RfidMergeTag {
  if (!sold) return tag;
  const { product_id, color_id, size_id } = tag.skuIds;
  const skuIds = {
    product_id: product_id || sold.productId,
    color_id: color_id || sold.colorId,
    size_id: size_id || sold.sizeId,
  };
  return { ...tag, skuIds };
}

/**
 * Brings the batch's keys to upper case and its codes to their normalized form, and passes on only
 * the fields named here.
 */
function priceMapOf({ prices }: ProductPriceBatchResult): RfidPriceMap {
  return new Map(
    [...prices].map(([key, { productId, colorId, sizeId, epc, salePrice, isPromotion }]) => [
      key.toUpperCase(),
      { productId, colorId, sizeId, epc: normalizedEpc(epc), salePrice, isPromotion },
    ]),
  );
}

async function withPrices(draft: OrderDraft, merged: readonly OrderItem[]): Promise<readonly OrderItem[]> {
  const unchanged = new Set(draft.items);
  // Compares objects, not contents. If lines were only removed, the rest are still the draft's own
  // and need no pricing.
  if (merged.every(line => unchanged.has(line))) return merged;
  const known = new Set(draft.items.map(({ id }) => id));
  const clientDiscount = customerDiscount(draft);
  const priced = merged.map(line => {
    if (unchanged.has(line)) return line;
    // The customer's discount is for new lines outside a promotion. A line whose id the draft has
    // keeps its discount, which the user may have set.
    const discount =
      known.has(line.id) || isPromotionLine(line)
        ? line.discount
        : discountPercentValue(parseDiscountPercent(clientDiscount));
    // Worked out anew because the quantity or the discount may differ from what the old amount was
    // based on.
    return { ...line, discount, amount: amountOf(line, discount) };
  });
  const placed = await assignNewRfidItemWarehouses(draft.items, priced, 'sales-order');
  return applyNewRfidProductPricing(draft.items, placed, { orderType: 'sales-order', clientDiscount });
}

function amountOf({ quantity, capability, price }: OrderItem, discount: number): number {
  // Number.isFinite doesn't convert, so a missing price, NaN or a price held as text counts as 0
  // here.
  const ownPrice = Number.isFinite(price) ? price : 0;
  return orderLineAmount(quantity, saleProductQuantityMultiplier(capability), ownPrice, discount);
}

function linesOf(draft: OrderDraft): SalesOrderRfidLines {
  return {
    items: draft.items,
    rfidCurrentEpcs: [...activeEpcs(draft)],
    rfidExceptions: draft.rfidExceptions ?? [],
  };
}

// Sold tags that the user lets in

/** Tags of unknown goods could stand on no line: they go on waiting. */
export function acceptedSalesOrderRfidExceptionsPatch(
  draft: OrderDraft,
  exceptions: readonly SoldEpcException[],
): OrderDraftPatch {
  // Codes are compared in normalized form. If no tag is complete the patch is empty and the draft
  // stays as it is.
  const accepted = epcSet(exceptions.filter(isCompleteTag).map(({ epc }) => epc));
  if (accepted.size === 0) return {};
  // Remembered codes count as the order's own in countTags, so reading them later doesn't hold
  // them back again. The piece itself isn't added here but by
  // mergeAcceptedSalesOrderRfidExceptions.
  return {
    rfidAcceptedSoldEpcs: [...epcSet([...(draft.rfidAcceptedSoldEpcs ?? []), ...accepted])],
    rfidExceptions: withoutTags(draft.rfidExceptions, accepted),
  };
}

export function acceptedSalesOrderRfidExceptionPatch(
  draft: OrderDraft,
  exception: SoldEpcException,
): OrderDraftPatch {
  return acceptedSalesOrderRfidExceptionsPatch(draft, [exception]);
}

/** Adds a piece for each. Fails with the text to show. */
export async function mergeAcceptedSalesOrderRfidExceptions({
  draft,
  exceptions,
}: {
  draft: OrderDraft;
  exceptions: readonly SoldEpcException[];
}): Promise<SalesOrderRfidLines> {
  // Incomplete tags are neither counted nor taken off the waiting list.
  const accepted = exceptions.filter(isCompleteTag);
  if (accepted.length === 0) return linesOf(draft);
  const current = activeEpcs(draft);
  // Also adds the accepted codes to the current set, so it has to run before that set is copied
  // into the result.
  const items = addAcceptedSoldEpcsToItems(draft.items, accepted, current);
  return {
    items: await assignNewRfidItemWarehouses(draft.items, items, 'sales-order'),
    rfidCurrentEpcs: [...current],
    rfidExceptions: withoutTags(draft.rfidExceptions, epcSet(accepted.map(({ epc }) => epc))),
  };
}

function withoutTags(
  exceptions: readonly SoldEpcException[] = [],
  epcs: ReadonlySet<string>,
): SoldEpcException[] {
  return exceptions.filter(({ epc }) => !epcs.has(normalizedEpc(epc)));
}

/** Only for tags that aren't among the current ones yet, and then are. */
function addAcceptedSoldEpcsToItems(
  items: readonly OrderItem[],
  accepted: readonly SoldEpcException[],
  current: Set<string>,
): OrderItem[] {
  const lines = [...items];
  // Each tag is matched against the lines as the tags before it left them, and a code that comes
  // twice is counted once.
  for (const tag of accepted) {
    const epc = normalizedEpc(tag.epc);
    if (current.has(epc)) continue;
    current.add(epc);
    const key = rfidSkuKey(tag.productId, tag.colorId, tag.sizeId);
    // Lines with a negative quantity are passed over, as another piece would shrink what they take
    // back.
    const at = lines.findIndex(
      line =>
        Number(line.quantity) >= 0 &&
        rfidSkuKey(line.productId, line.colorId, line.sizeId, line.supplierId) === key,
    );
    // If nothing was found the place is -1, which gives undefined and leads to a new line.
    const line = lines[at];
    if (line) lines[at] = withAnotherPiece(line, tag, epc);
    else lines.push(lineOfSoldTag(tag, freeLineName(key, lines), epc));
  }
  return lines;
}

function withAnotherPiece(line: OrderItem, tag: SoldEpcException, epc: string): OrderItem {
  const quantity = sumOrderQuantities([Number(line.quantity) || 0, 1]);
  // A price of 0 is a price and stays. Only a missing or unreadable one is replaced by what the
  // tag was sold for.
  const price = line.price === 0 ? 0 : Number(line.price) || soldPrice(tag);
  const discount = Number(line.discount) || 0;
  // Only the amount is reckoned within 0 to 100: a discount of 120 counts as 100 but stays 120 on
  // the line.
  const counted = Math.min(100, Math.max(0, discount));
  return {
    ...line,
    quantity,
    price,
    discount,
    priceText: `${price}×${quantity}`,
    amount: orderLineAmount(quantity, Number(line.capability) || 1, price, counted),
    epcTags: [...new Set([...(line.epcTags ?? []), epc])],
  };
}

// Loaded and deleted lines

/** The server tells an order's tags without their lines. Fails with the text to show. */
export async function attachSalesOrderEpcsToItems(
  items: readonly OrderItem[],
  savedEpcs: readonly string[],
): Promise<readonly OrderItem[]> {
  const attached = epcSet(lineEpcs(items));
  const epcs = [...epcSet(savedEpcs)].filter(epc => !attached.has(epc));
  // An empty tag list also counts as known, so only lines without any list are filled. The same
  // array goes back when there is nothing to do.
  if (epcs.length === 0 || items.every(({ epcTags }) => epcTags)) return items;
  const tags = await resolveEpcSkuIdsFromEpcs(epcs, { passOnFailure: true }).catch(() => {
    // The tags of a line that is deleted would stay in the order.
    throw new Error(t('Data error'));
  });
  // A tag with a blank product, colour or size can't be matched to a line and is left out.
  const known = tags.filter(({ skuIds }) => Object.values(skuIds).every(id => id !== ''));
  const bySku = groupedBy(known, ({ skuIds }) =>
    rfidSkuKey(skuIds.product_id, skuIds.color_id, skuIds.size_id),
  );
  return items.map(line => {
    const own = bySku.get(rfidSkuKey(line.productId, line.colorId, line.sizeId));
    return own && !line.epcTags ? { ...line, epcTags: own.map(({ epc }) => epc) } : line;
  });
}

/** Frees the tags that leave the order with these lines to be read again. */
export function releaseDeletedSalesOrderRfidEpcsPatch(
  deleted: readonly OrderItem[],
  draft: OrderDraft,
): OrderDraftPatch {
  // The codes also leave the accepted ones, so a released tag that was sold elsewhere is held back
  // when it is read again, unless the order was saved with it.
  const released = epcsOfDeletedLines(deleted, draft);
  if (released.size === 0) return {};
  const without = (epcs: readonly string[]) => [...epcSet(epcs)].filter(epc => !released.has(epc));
  // A draft without a list of current codes starts from those on its lines.
  return {
    rfidCurrentEpcs: without(draft.rfidCurrentEpcs ?? lineEpcs(draft.items)),
    rfidAcceptedSoldEpcs: without(draft.rfidAcceptedSoldEpcs ?? []),
  };
}

import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { orderItemsHaveSameProduct } from '#/order/lines/cartProduct';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { cartLineToOrderItem } from '#/order/lines/orderItemConversions';
import { firstTextValue } from '#/order/lines/orderTexts';
import { orderItemDiscountPercentValue } from '#/order/lines/orderValueHelpers';
import type { OrderType } from '#/order/lines/saleInfo';
import { orderItemCartRowIdentity } from '#/order/lines/skuRows';
import { preserveSalesOrderBlockOrder } from '#/order/selected-list/productGroupKeys';
import { groupedBy } from '#/utils/groupedBy';
import type { OrderProductCart } from './OrderProductCart';
import { orderItemColorAndSizeKey, orderItemSpecification, sameSupplier } from './orderLineIdentities';
import { writtenOrderLine } from './writtenOrderLine';

/**
 * How the products of the cart get into the order. The order's lines that the cart stands for give way to those that it
 * has now; all others are none of its business and stay where they stand.
 */

/** How the products got into the cart. `undefined` once that has ended: late answers may still cut quantities. */
export type ProductEntryKind = 'product-list' | 'product-block' | 'barcode-scanner';

export interface CartCommit {
  orderType: OrderType;
  mode: OrderMode;
  draft: OrderDraft;
  /** Sales orders: the lines as the server has them. */
  originalItems: readonly OrderItem[];
  cart: Pick<
    OrderProductCart,
    'selectedLines' | 'orderLines' | 'multiWarehouseEnabled' | 'selectedWarehouseId' | 'allowNegativeQuantity'
  >;
  entry: ProductEntryKind | undefined;
  /** Lines were written before the server had told their price. */
  awaitsPrices?: boolean;
  /** Stock-in orders: whose products were entered. */
  supplier?: ProductEntryOpenContext;
  /** The order's lines before this entry, where it has been written already. */
  linesBefore?: readonly OrderItem[];
}

export interface CommittedCart {
  items: OrderItem[];
  /** For the cart to know its lines by. */
  orderLines: Record<string, OrderItem>;
}

/** Undefined when there is nothing to write. */
export function commitCart(commit: CartCommit): CommittedCart | undefined {
  const { draft, cart, orderType, entry } = commit;
  // Only there does the server cut what was entered.
  if (!entry && orderType !== 'pre-order' && !commit.awaitsPrices) return undefined;
  const { ours, pairs } = pairLines(commit);
  const isCut =
    (ours.size > pairs.length && !onlyAdds(commit)) || pairs.some(pair => !staysAsItIs(commit, pair));
  if (ours.size + pairs.length === 0 || !(entry || isCut)) return undefined;

  const named = lineNames(draft.items);
  const written = pairs.map(pair => {
    if (pair.former && staysAsItIs(commit, pair)) return { ...pair, line: pair.former };
    return { ...pair, line: named(pair, writtenOrderLine(commit, pair.line, pair.former)) };
  });
  const placed = placeLines(commit, ours, written);
  const items =
    orderType === 'sales-order' || orderType === 'return-order'
      ? preserveSalesOrderBlockOrder(
          orderType,
          draft.items,
          placed,
          cart.multiWarehouseEnabled,
          written.map(({ line }) => orderItemKey(line)),
        )
      : placed;

  const present = new Set(items);
  const held = new Set(draft.items);
  const restored = commit.linesBefore?.filter(line => !held.has(line)) ?? [];
  return {
    items,
    orderLines: Object.fromEntries([
      ...[...ours, ...restored]
        .filter(line => present.has(line))
        .map(line => [orderItemCartRowIdentity(line), line]),
      ...written.map(({ key, line }) => [key, line]),
    ]),
  };
}

/** The lines of other warehouses stay the same objects, so that they aren't drawn again. */
function staysAsItIs(
  { cart, orderType, entry, awaitsPrices }: CartCommit,
  { line, former }: LinePair,
): boolean {
  if (!entry) {
    return line.quantity === former?.quantity && !(awaitsPrices && !haveSamePrice(line, former));
  }
  return (
    former !== undefined &&
    cart.multiWarehouseEnabled &&
    entry === 'product-block' &&
    (orderType === 'sales-order' || orderType === 'return-order') &&
    line.warehouseId !== cart.selectedWarehouseId &&
    haveSameFigures(line, former)
  );
}

/**
 * A line keeps its name for as long as it is in the order. The cart names new ones by what they hold, and a line that
 * isn't its own may have that name already: of two lines of one name, the next commit would lose one.
 */
function lineNames(items: readonly OrderItem[]): (pair: LinePair, line: OrderItem) => OrderItem {
  const taken = new Set(items.map(orderItemCartRowIdentity));
  return ({ key, former }, line) => {
    if (former) {
      const name = orderItemCartRowIdentity(former);
      const { serverLineId } = former;
      return name === key
        ? line
        : { ...line, id: name, lineKey: name, ...(serverLineId && { serverLineId }) };
    }
    let name = key;
    for (let copy = 2; taken.has(name); copy += 1) name = `${key}-${copy}`;
    taken.add(name);
    if (name === key) return line;
    const { serverLineId: _taken, ...rest } = line;
    return { ...rest, id: name, lineKey: name };
  };
}

/** A line of the cart, with the order's line that it takes the place of. */
interface LinePair {
  /** By which the cart knows it. */
  key: string;
  line: OrderItem;
  former?: OrderItem;
}

function pairLines(commit: CartCommit): { ours: ReadonlySet<OrderItem>; pairs: LinePair[] } {
  const { draft, cart, entry, orderType } = commit;
  const known = new Map(Object.values(cart.orderLines).map(line => [orderItemCartRowIdentity(line), line]));
  const ours = new Set(
    draft.items.filter(line => {
      const held = known.get(orderItemCartRowIdentity(line));
      if (!held || (line.quantity < 0 && !cart.allowNegativeQuantity)) return false;
      // With the cart closed, lines are changed on the order's page too, and what was typed last counts.
      return entry !== undefined || haveSameFigures(held, line);
    }),
  );
  const pairs: LinePair[] = cart.selectedLines.map(cartLine => {
    const line = cartLineToOrderItem(cartLine);
    return { key: orderItemCartRowIdentity(line), line };
  });

  const pairBy = lineMatcher(ours, pairs);
  const isPurchase = orderType === 'stock-in-order';
  const specification = (line: OrderItem) =>
    orderItemSpecification(line, cart.multiWarehouseEnabled, isPurchase);
  pairBy(
    ({ key }) => orderItemCartRowIdentity(cart.orderLines[key] ?? { id: key }),
    orderItemCartRowIdentity,
  );
  // The key of a line that was entered anew holds its price, and so changes with it.
  pairBy(({ line }) => specification(line), specification);
  if (isPurchase) {
    pairBy(({ line }) => specification({ ...line, productId: undefined }), specification);
    pairBy(
      ({ line }) => (isOfUnknownSource(line) ? orderItemColorAndSizeKey(line) : ''),
      orderItemColorAndSizeKey,
      true,
    );
  }
  return { ours, pairs: entry ? pairs : pairs.filter(({ former }) => former) };
}

/** Gives each of the order's lines to one new line only, or two would share its tags. */
function lineMatcher(ours: ReadonlySet<OrderItem>, pairs: readonly LinePair[]) {
  const free = new Set(ours);
  return (
    keyOf: (pair: LinePair) => string,
    keyOfFormer: (line: OrderItem) => string,
    onlyIfSingle = false,
  ) => {
    const open = pairs.filter(({ former }) => !former);
    if (open.length === 0 || free.size === 0) return;
    const formers = groupedBy(free, keyOfFormer);
    for (const pair of open) {
      const found = formers.get(keyOf(pair));
      if (!found || (onlyIfSingle && found.length > 1)) continue;
      pair.former = found.shift();
      if (pair.former) free.delete(pair.former);
    }
  };
}

function isOfUnknownSource(line: OrderItem): boolean {
  return firstTextValue(line.serverLineId, line.supplierId, line.supplierName, line.currencyId) === '';
}

function haveSameFigures(a: OrderItem, b: OrderItem): boolean {
  return (
    a.quantity === b.quantity &&
    haveSamePrice(a, b) &&
    (a.discountManuallyChanged === true) === (b.discountManuallyChanged === true) &&
    a.is_use === b.is_use &&
    a.cartonSplit === b.cartonSplit
  );
}

function haveSamePrice(a: OrderItem, b: OrderItem): boolean {
  return (
    a.price === b.price &&
    orderItemDiscountPercentValue(a.discount) === orderItemDiscountPercentValue(b.discount)
  );
}

// Where the new lines go.

function placeLines(
  commit: CartCommit,
  ours: ReadonlySet<OrderItem>,
  written: readonly (LinePair & { line: OrderItem })[],
): OrderItem[] {
  const { draft } = commit;
  const placeOf = placeFinder(commit, ours);
  const byPlace = groupedBy(written, placeOf);
  const taken = new Set(written.map(({ former }) => former));
  const staysOpen = onlyAdds(commit);
  const before =
    commit.linesBefore && new Map(commit.linesBefore.map(line => [orderItemCartRowIdentity(line), line]));
  const left = (line: OrderItem) => {
    if (!ours.has(line)) return line;
    if (taken.has(line) || !staysOpen) return undefined;
    return before ? before.get(orderItemCartRowIdentity(line)) : line;
  };
  return [
    ...draft.items.flatMap(line => [
      ...(byPlace.get(line) ?? []).map(pair => pair.line),
      ...[left(line)].filter(kept => kept !== undefined),
    ]),
    ...(byPlace.get(undefined) ?? []).map(pair => pair.line),
  ];
}

/** A stock-in scan only adds: what was taken to 0 in its cart stays in the order, also when late prices come. */
function onlyAdds({ orderType, entry }: CartCommit): boolean {
  return orderType === 'stock-in-order' && (!entry || entry === 'barcode-scanner');
}

/** The order's line before which a new one is put; none for the end. */
function placeFinder(
  commit: CartCommit,
  ours: ReadonlySet<OrderItem>,
): (pair: LinePair) => OrderItem | undefined {
  const { orderType, entry, cart, draft, supplier } = commit;
  const isSaleOrReturn = orderType === 'sales-order' || orderType === 'return-order';
  const staysInPlace = !entry || onlyAdds(commit) || cart.multiWarehouseEnabled || isSaleOrReturn;
  if (staysInPlace) return ({ former }) => former;

  const replaced = draft.items.filter(line => ours.has(line));
  if (orderType === 'stock-in-order') {
    const ofSupplier = draft.items.find(line => supplier && sameSupplier(line, supplier));
    return () => replaced[0] ?? ofSupplier;
  }
  if (entry === 'product-block') return () => undefined;
  if (entry === 'product-list')
    return ({ line }) => replaced.find(former => orderItemsHaveSameProduct(former, line));
  return () => replaced[0];
}

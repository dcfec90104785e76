/*
 * Puts the lines of an order into the cart: it sorts out copies, adds deleted lines back without a
 * quantity, finds the product of each line and builds its rows. The reading comes first and works
 * on one snapshot of the state; the result then goes into the store in a single change, built on
 * the latest state. Between the two stands a list of `RestoredLine`, in the order of the lines,
 * since the last of them decides which product is active. Further rows of the products are loaded
 * after that change. A cancelled signal is checked for after the reads, so that a cancelled
 * restore doesn't reach the store.
 */
import { cartonSplitStockDeduction, cartonSplitStockDeductions } from '#/order/lines/cartonSplitDeductions';
import {
  type CartProduct,
  orderItemsHaveSameProduct,
  orderItemToProduct,
  productWithFallbackOrderItem,
} from '#/order/lines/cartProduct';
import { firstCurrencyText } from '#/order/lines/currencies';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { orderItemSaleDiscountPercent, type SaleInfo, saleInfoForOrderItem } from '#/order/lines/saleInfo';
import { orderItemReturnAvailability } from '#/order/lines/salesOrderReturnConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import { orderItemStockOriginalQuantity } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import {
  cartSkuRowsForOrderItem,
  orderItemCartRowIdentity,
  skuSpecificationKey,
} from '#/order/lines/skuRows';
import { skuStockGroupKey } from '#/order/lines/skuStockLimits';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import type { CartSettings } from './cartSettings';
import {
  type CachedNetworkData,
  type CartChange,
  type CartState,
  type CartStore,
  getProductSkuQuantities,
  getProductSkuRows,
  marked,
  markPriceRequestsCompleted,
  markStorageRequestsCompleted,
  networkDataCacheKey,
  productPriceScopeKey,
  productRemarkKey,
  skuRowWarehouse,
} from './cartState';
import { sortIndexesOf } from './loadedSkuRows';
import type { CartHydrationOptions, OrderProductCart } from './OrderProductCart';
import { throwIfCancelled } from './orderProductCartErrors';
import type { ProductCartDataLoader } from './ProductCartDataLoader';
import { mergeSkuRowsByKey } from './productCartKeys';
import { orderItemWarehouseId } from './productCartWarehouses';

/** Order lines as the cart needs them, so that the user goes on where the order stands. Not a change by the user. */
export function createProductCartHydration(
  store: CartStore,
  loader: ProductCartDataLoader,
): Pick<OrderProductCart, 'addOrderItems'> {
  /** Lines that are known by their product's number alone find its id; without one there is nothing to sell. */
  async function withProductIds(
    lines: readonly OrderItem[],
    { restoreFromDraft, restoreProductId, restoreProductNo, signal }: CartHydrationOptions,
  ): Promise<OrderItem[]> {
    // Outside a draft `productReader` finds the product later, by id or by number.
    if (!restoreFromDraft) return [...lines];
    const numbers = lines.filter(line => !line.productId).map(line => trimmedText(line.productNo));
    // A restore of one product that knows both id and number needs no query. `restoreProductNo` is
    // compared as it stands with trimmed numbers, so it has to come without spaces around it.
    const ids =
      restoreProductId && restoreProductNo
        ? { [restoreProductNo]: restoreProductId }
        : await loader.getProductIdsByNos(numbers);
    // The signal may have been aborted during the query.
    throwIfCancelled(signal);
    return lines
      .map(line => (line.productId ? line : { ...line, productId: ids[trimmedText(line.productNo)] }))
      .filter(({ productId }) => productId && (!restoreProductId || productId === restoreProductId));
  }

  /** A line that was deleted comes back only where its goods are still sold, with the stock that is there now. */
  async function withCurrentStock(
    state: CartState,
    lines: readonly OrderItem[],
    deleted: ReadonlySet<OrderItem>,
  ): Promise<OrderItem[]> {
    const { productConfig } = state.settings;
    // Holds promises rather than rows: the lines are checked side by side, and the second line of
    // a product and warehouse must find the load that the first has started.
    const loads = new Map<string, Promise<SkuRow[]>>();
    const rowsOf = (line: OrderItem) =>
      cartSkuRowsForOrderItem(
        orderItemToProduct(line),
        lineInCart(state, line),
        skuRowWarehouse(state, warehouseOfLine(state, line)),
      );
    const checked = lines.map(async line => {
      const product = orderItemToProduct(line);
      const warehouseId = warehouseOfLine(state, line);
      if (!deleted.has(line)) return line;
      // An empty list stands for a dropped line; `flat` below removes it.
      if (!loader.canLoadProductWarehouse(product.id, warehouseId)) return [];
      // Half of a split carton comes back with the stock that its line carries, without a look at
      // the stored rows.
      if (line.cartonSplit) return line;
      const scope = productPriceScopeKey(state, product.id, warehouseId);
      const load = loads.get(scope) ?? loader.loadLocalProductSkuRows(product, warehouseId);
      loads.set(scope, load);
      const [own] = rowsOf(line);
      // Compared by stock group, so the line finds the row whose stock it draws on. The match is
      // undefined when that size or colour is no longer there.
      const stored = (await load).find(
        row => own && skuStockGroupKey(row, productConfig) === skuStockGroupKey(own, productConfig),
      );
      if (!own || !stored) return [];
      // Lines that were not deleted take part too, since their split cartons draw on the same
      // stock.
      const ofProduct = lines.filter(other => orderItemsHaveSameProduct(other, line)).flatMap(rowsOf);
      // What split cartons take is subtracted from the stored stock: with 12 stored and 4 taken
      // the line comes back with 8.
      const taken = cartonSplitStockDeduction(own, cartonSplitStockDeductions(ofProduct));
      return { ...line, stock: sumOrderQuantities([stored.stock, -taken]) };
    });
    // `Promise.all` keeps the order of the lines, whichever load ends first.
    return (await Promise.all(checked)).flat();
  }

  /** What the database has of the lines' products, each read once. */
  function productReader(state: CartState, { restoreFromDraft, signal }: CartHydrationOptions) {
    const reads = new Map<string, Promise<CartProduct | null>>();
    return async (line: OrderItem, warehouseId: string): Promise<CartProduct | null> => {
      // Null makes the caller build the product from the line, so a draft comes back without
      // reading products.
      if (restoreFromDraft) return null;
      const { productId, productNo = '' } = line;
      // The warehouse belongs to the key, because the product is read for a warehouse. A line with
      // an id and one with just a number are read apart, even if they mean the same product.
      const key = JSON.stringify([warehouseId, productId || productNo]);
      // By its id where there is one: the product may have got another number since.
      const read =
        reads.get(key) ??
        (productId
          ? loader.getProductById(productId, warehouseId)
          : loader.getProductByNo(productNo, warehouseId));
      reads.set(key, read);
      const product = await read;
      throwIfCancelled(signal);
      const isStockIn = state.settings.orderType === 'stock-in-order';
      return product && productWithFallbackOrderItem(product, line, isStockIn);
    };
  }

  // Resolves to one product for each restored line, so a product with two lines appears twice.
  // Lines for which no product can be found are left out without an error.
  async function addOrderItems(
    items: readonly OrderItem[],
    options: CartHydrationOptions = {},
  ): Promise<CartProduct[]> {
    const { signal } = options;
    throwIfCancelled(signal);
    // A snapshot for the reads below. The change further down gets the latest state instead, so
    // that it doesn't undo what happened in the cart meanwhile.
    const state = store.read();
    const ofProduct = linesOfProduct(items, options);
    // Copies have to go before the deleted lines are worked out, which are the saved lines missing
    // from what is kept.
    const kept = withoutCopies(state.settings, ofProduct);
    const named = await withProductIds([...kept, ...deletedLines(state.settings, kept, options)], options);
    const keptIds = new Set(kept.map(({ serverLineId }) => serverLineId));
    // Told by `serverLineId`, because `withProductIds` may have replaced the line objects. The set
    // holds the new objects, and `withCurrentStock` looks them up by identity.
    const deleted = new Set(named.filter(line => line.serverLineId && !keptIds.has(line.serverLineId)));
    const lines = deleted.size > 0 ? await withCurrentStock(state, named, deleted) : named;
    throwIfCancelled(signal);

    const readProduct = productReader(state, options);
    const restored: RestoredLine[] = [];
    // One after the other, so that `restored` keeps the order of the lines and a product that was
    // read before is reused.
    for (const line of lines) {
      const warehouseId = warehouseOfLine(state, line);
      const stored = await readProduct(line, warehouseId);
      // Neither the database nor the line names a product. A line with an id goes on even when the
      // database has no such product.
      if (!stored && !line.productId) continue;
      const product = stored ?? orderItemToProduct(line);
      // Asking for a refresh outweighs the wish to use what is cached.
      const isCached = options.useCachedNetworkData === true && options.refreshNetwork !== true;
      restored.push({
        line,
        product,
        warehouseId,
        scope: productPriceScopeKey(state, product.id, warehouseId),
        rows: rowsOfLine(state, product, line, warehouseId, lines),
        isStored: stored !== null,
        cached: isCached
          ? store.networkData.get(networkDataCacheKey(state, product.id, warehouseId))
          : undefined,
      });
    }
    // Leaves the store untouched, and with it the active product and the selected warehouse.
    if (restored.length === 0) return [];

    store.change(latest => ({
      ...withRestoredLines(latest, restored, options),
      orderLines: { ...latest.orderLines, ...orderLinesOf(ofProduct, kept, restored) },
    }));
    // Comes after the change, so the restored lines are in the cart already while this loads, and
    // they stay there if it fails.
    await loadFurtherRows(restored, signal);
    return restored.map(({ product }) => product);
  }

  /** Besides those of the lines the product has others, to be chosen from. */
  async function loadFurtherRows(restored: readonly RestoredLine[], signal?: AbortSignal): Promise<void> {
    // Read anew, since the settings may have changed during the restore.
    const { multiWarehouseEnabled } = store.read().settings;
    // Keyed by scope, so several lines of a product in one warehouse cause one load; the last of
    // them stands for the rest. Draft lines are never marked as stored, so a draft loads nothing
    // here.
    const loads = new Map(
      restored
        .filter(({ isStored, warehouseId }) => isStored && (!multiWarehouseEnabled || warehouseId !== ''))
        .map(line => [line.scope, line]),
    );
    for (const { product, warehouseId, cached } of loads.values()) {
      try {
        await loader.loadProductSkuRows(product, 0, false, warehouseId, { signal });
      } catch (error) {
        // What the server has told of the product will do.
        if (signal?.aborted || !cached) throw error;
      }
    }
  }

  return { addOrderItems };
}

/**
 * What the reads found out about one line, kept until the store is changed.
 */
interface RestoredLine {
  line: OrderItem;
  product: CartProduct;
  warehouseId: string;
  scope: string;
  /** The line's own first, then that of a split carton's other half. */
  rows: SkuRow[];
  /** The product was found in the database. */
  isStored: boolean;
  /**
   * Undefined when the restore doesn't use the cache, and also when the cache has nothing for this
   * product and warehouse.
   */
  cached: CachedNetworkData | undefined;
}

/** Copies too: the cart leaves them out, and so the order loses them when the cart is written into it. */
function orderLinesOf(
  items: readonly OrderItem[],
  kept: readonly OrderItem[],
  restored: readonly RestoredLine[],
): Record<string, OrderItem> {
  // Compared by row identity, not by object: a restored line may be a new object with its product
  // id filled in.
  const lines = new Set(restored.map(({ line }) => orderItemCartRowIdentity(line)));
  const products = new Set(
    restored.flatMap(({ product }) => [`id ${product.id}`, `no ${product.productNo}`]),
  );
  // Here the objects themselves can be compared, as `withoutCopies` filters the list without
  // replacing its lines.
  const originals = new Set(kept);
  // A kept line counts when it was restored itself, a copy when its product was. A kept line that
  // was dropped on the way is therefore not recorded, even if another line of its product came
  // back.
  const isRestored = (line: OrderItem) =>
    originals.has(line)
      ? lines.has(orderItemCartRowIdentity(line))
      : products.has(line.productId ? `id ${line.productId}` : `no ${trimmedText(line.productNo)}`);
  // Of two lines with the same identity the later one stays.
  return Object.fromEntries(items.filter(isRestored).map(line => [orderItemCartRowIdentity(line), line]));
}

function linesOfProduct(
  lines: readonly OrderItem[],
  { restoreFromDraft, restoreProductId, restoreProductNo }: CartHydrationOptions,
): readonly OrderItem[] {
  // Without a draft or without a product to look for, the restore concerns the lines as given.
  if (!restoreFromDraft || !restoreProductId) return lines;
  // An id decides alone, whatever the number says. A line without id must have the wanted number;
  // if no number is given it stays for now, and `withProductIds` decides once its id is known.
  return lines.filter(({ productId, productNo }) =>
    productId
      ? productId === restoreProductId
      : !restoreProductNo || trimmedText(productNo) === restoreProductNo,
  );
}

/** After a save the order may hold a line twice: as it was typed, and as the server sent it back. */
function withoutCopies(settings: CartSettings, lines: readonly OrderItem[]): OrderItem[] {
  // In a sales order a copy is known by its key: a typed line with key 70 is the copy of the line
  // saved as 70. The other order types compare what the lines say.
  const isSale = settings.orderType === 'sales-order';
  const saved = lines.filter(({ serverLineId }) => serverLineId);
  const known = new Set(
    saved.flatMap(line =>
      isSale ? [line.serverLineId, orderItemKey(line)] : specificationOfLine(settings, line),
    ),
  );
  const isCopy = (line: OrderItem) =>
    known.has(isSale ? orderItemKey(line) : specificationOfLine(settings, line));
  // Saved lines stay even when two of them say the same; just a line without `serverLineId` can be
  // a copy.
  return lines.filter(line => line.serverLineId || !isCopy(line));
}

/** Lines that differ in any of this are two, not one and its copy. */
function specificationOfLine(
  { multiWarehouseEnabled, productConfig }: CartSettings,
  line: OrderItem,
): string {
  // Defaults make a missing value equal to its neutral one, so no capability and a capability of 1
  // agree. Warehouse, colour and size turn into false where the settings switch them off, and so
  // no longer tell lines apart. Quantity and price count as well: 5 at 99 and 6 at 99 are two
  // lines.
  return JSON.stringify([
    line.productNo || line.productId,
    multiWarehouseEnabled && (line.warehouseId || line.warehouseNo || line.warehouseName),
    productConfig.colorEnabled && (line.colorId || '0'),
    productConfig.sizeEnabled && (line.sizeId || '0'),
    line.capability || 1,
    line.dozen || 1,
    line.mantissa || '1',
    line.cartonSplit?.groupKey,
    line.supplierId || line.supplierName || '',
    firstCurrencyText(line.currencyId, line.currencyName),
    line.is_use || line.isUse || '',
    trimmedText(line.productRemark),
    line.quantity,
    line.price,
  ]);
}

/** Saved lines that the user has deleted: without a quantity, but with the stock that they give back. */
function deletedLines(
  settings: CartSettings,
  kept: readonly OrderItem[],
  options: CartHydrationOptions,
): OrderItem[] {
  // Other order types get no deleted lines back.
  if (settings.orderType !== 'sales-order') return [];
  const keptIds = new Set(kept.map(({ serverLineId }) => serverLineId));
  // The same choice of product as for the lines themselves, or restoring one product would bring
  // back deleted lines of others. With the quantity at 0 the saved one lives on in
  // `originalQuantity`: for a saved line of 5 and a stock of 12 the user can enter up to 17.
  return linesOfProduct(options.originalItems ?? [], options)
    .filter(({ serverLineId }) => trimmedText(serverLineId) !== '' && !keptIds.has(serverLineId))
    .map(line => ({ ...line, quantity: 0, originalQuantity: orderItemStockOriginalQuantity(line) }));
}

/**
 * With one warehouse the selected one counts, whatever the line names.
 */
function warehouseOfLine({ settings, warehouses, selectedWarehouseId }: CartState, line: OrderItem): string {
  return settings.multiWarehouseEnabled
    ? orderItemWarehouseId(line, warehouses, selectedWarehouseId)
    : selectedWarehouseId;
}

/** Where the company runs one warehouse rows carry none. */
function lineInCart({ settings }: CartState, line: OrderItem): OrderItem {
  // Blanked in a copy, so that the order's own line keeps its warehouse.
  return settings.multiWarehouseEnabled
    ? line
    : { ...line, warehouseId: '', warehouseNo: '', warehouseName: '' };
}

/**
 * The rows that a line brings into the cart: none if it yields no row, one as a rule, and two for
 * half of a split carton whose other half has no line.
 */
function rowsOfLine(
  state: CartState,
  product: CartProduct,
  line: OrderItem,
  warehouseId: string,
  lines: readonly OrderItem[],
): SkuRow[] {
  const [own, sibling] = cartSkuRowsForOrderItem(
    product,
    lineInCart(state, line),
    skuRowWarehouse(state, warehouseId),
  );
  if (!own || !sibling) return own ? [own] : [];
  // Both halves share the group key, so the capability tells which one a line is. If the half of 8
  // has its own line, adding it here as well would put that row in the cart twice.
  const hasOwnLine = lines.some(
    ({ cartonSplit, capability }) =>
      capability === sibling.capability && cartonSplit?.groupKey === sibling.cartonSplit?.groupKey,
  );
  return hasOwnLine ? [own] : [own, sibling];
}

/**
 * Builds the change from a copy of the state. `restoreLinesOfProduct` fills the copied maps
 * product by product; the marks for requests, prices and deferred products follow from the scopes
 * of the lines.
 */
function withRestoredLines(
  before: CartState,
  restored: readonly RestoredLine[],
  options: CartHydrationOptions,
): CartChange {
  // Copied once for all products: an order may have thousands of lines.
  const state: CartState = {
    ...before,
    selectedProductById: { ...before.selectedProductById },
    rows: { ...before.rows },
    quantities: { ...before.quantities },
    selectedSkuPricesByProductId: { ...before.selectedSkuPricesByProductId },
    selectedSkuDiscountsByProductId: { ...before.selectedSkuDiscountsByProductId },
    serverLineIdBySkuKeyByProductId: { ...before.serverLineIdBySkuKeyByProductId },
    saleInfoByScope: { ...before.saleInfoByScope },
    selectedReturnAvailabilityByProductWarehouse: { ...before.selectedReturnAvailabilityByProductWarehouse },
    selectedProductRemarksByProductId: { ...before.selectedProductRemarksByProductId },
  };
  // Grouped, because the rows of a product are merged once from all its lines.
  for (const [productId, ofProduct] of groupedBy(restored, ({ product }) => product.id)) {
    restoreLinesOfProduct(state, productId, ofProduct);
  }

  const scopes = [...new Set(restored.map(({ scope }) => scope))];
  const cachedScopes = [...new Set(restored.filter(({ cached }) => cached).map(({ scope }) => scope))];
  const usesCache = options.restoreFromDraft || options.useCachedNetworkData;
  // Decides for which scopes the server counts as already asked. With a draft or the cache these
  // are the ones with cached data; with a refresh there are none, so they are asked again;
  // otherwise it is every restored scope. A draft without cached data thus leaves the question
  // open until the product is opened.
  const settled = usesCache ? cachedScopes : options.refreshNetwork ? [] : scopes;
  // Undefined when all lines lie in the selected warehouse; the selection then stays, unless the
  // options name another. With 1 selected and lines in 1 and 2, it becomes 2.
  const elsewhere = restored.findLast(({ warehouseId }) => warehouseId !== before.selectedWarehouseId);
  const selectedWarehouseId = options.selectedWarehouseId ?? elsewhere?.warehouseId;
  return {
    ...state,
    ...markPriceRequestsCompleted(state, settled),
    ...markStorageRequestsCompleted(state, settled),
    // The order's prices stand, whatever the server would offer today.
    manuallyEditedPriceProductIds: marked(state.manuallyEditedPriceProductIds, scopes),
    ...(options.restoreFromDraft && {
      deferredProductIds: marked(
        state.deferredProductIds,
        restored.map(({ product }) => product.id),
      ),
    }),
    activeProductId: restored.at(-1)?.product.id ?? state.activeProductId,
    ...(state.settings.multiWarehouseEnabled && selectedWarehouseId && { selectedWarehouseId }),
  };
}

/** Writes into the maps of `state`, which are copies. */
function restoreLinesOfProduct(state: CartState, productId: string, restored: readonly RestoredLine[]): void {
  // Values are gathered here first and merged into the state at the end, so the product's maps are
  // copied once and not for each line.
  const quantities: Record<SkuKey, number> = {};
  const prices: Record<SkuKey, number> = {};
  const discounts: Record<SkuKey, number> = {};
  const serverLineIds: Record<SkuKey, string> = {};
  const remarks: Record<string, string> = {};
  const { context, allowNegativeQuantity, orderType, defaultReturnAvailability } = state.settings;
  for (const { line, product, warehouseId, scope, rows, cached } of restored) {
    const [own, sibling] = rows;
    // Without a row there is no key to store anything under, so the line leaves nothing behind.
    if (!own) continue;
    // A price of 0 is finite and stands; a missing one or NaN falls back to the product's.
    const price = Number.isFinite(line.price) ? line.price : product.price;
    const discount = orderItemSaleDiscountPercent(line, context);
    // Where negative quantities aren't allowed, -2 becomes 0.
    quantities[own.key] = allowNegativeQuantity ? line.quantity : Math.max(0, line.quantity);
    prices[own.key] = price;
    discounts[own.key] = discount;
    if (sibling) {
      // Fills a gap and no more: the other half keeps a price it has already got. It gets no
      // quantity, since no line asks for it.
      prices[sibling.key] ??= price;
      discounts[sibling.key] ??= discount;
    }
    if (line.serverLineId) serverLineIds[own.key] = line.serverLineId;
    // With several lines the product of the last one stays.
    state.selectedProductById[productId] = product;
    if (orderType !== 'stock-in-order') {
      // The first line of a scope decides, and sale info that the cart already had stays in place.
      state.saleInfoByScope[scope] ??= saleInfoOfLine(product, line, state, cached);
    }
    // Negative lines are goods coming back, also outside a return order. The last such line of a
    // scope decides.
    if (line.quantity < 0 || orderType === 'return-order') {
      const availability = orderItemReturnAvailability(line, defaultReturnAvailability);
      state.selectedReturnAvailabilityByProductWarehouse[scope] = availability;
    }
    // An empty remark is a remark and is written; just a missing one leaves the cart's alone.
    if (line.productRemark !== undefined) {
      const key = productRemarkKey(state, productId, warehouseId);
      // The first of a return's groups, else the latest.
      if (orderType !== 'return-order' || remarks[key] === undefined) remarks[key] = line.productRemark;
    }
  }
  // Restored values replace those under the same key; what the product has under other keys
  // remains.
  const add = <Value>(map: Record<string, Record<SkuKey, Value>>, values: Record<SkuKey, Value>) => {
    map[productId] = { ...map[productId], ...values };
  };
  // Has to come before the quantities are added: it reads them to see which rows the cart had
  // filled before this restore.
  state.rows[productId] = rowsWithLines(state, productId, restored);
  add(state.quantities, quantities);
  add(state.selectedSkuPricesByProductId, prices);
  add(state.selectedSkuDiscountsByProductId, discounts);
  add(state.serverLineIdBySkuKeyByProductId, serverLineIds);
  Object.assign(state.selectedProductRemarksByProductId, remarks);
}

/** The line's price with what else the server offers. */
function saleInfoOfLine(
  product: CartProduct,
  line: OrderItem,
  { settings }: CartState,
  cached: CachedNetworkData | undefined,
): SaleInfo {
  const ofLine = saleInfoForOrderItem(product, line, settings.context);
  if (!cached) return ofLine;
  // The comparison falls back to the cached one just where the line has none. The rest of the
  // cached info, such as the price options, is kept, while price, discount and promotion are the
  // line's.
  const { price, discountPercent, isPromotion, compareResult = cached.saleInfo.compareResult } = ofLine;
  return { ...cached.saleInfo, price, discountPercent, isPromotion, compareResult };
}

/** What the cart had, what the server told, and the lines; no specification stands beside its own line. */
function rowsWithLines(state: CartState, productId: string, restored: readonly RestoredLine[]): SkuRow[] {
  const { multiWarehouseEnabled, productConfig, pricesBySku } = state.settings;
  const specificationOf = (row: SkuRow) => skuSpecificationKey(row, multiWarehouseEnabled, productConfig);
  // Keyed by scope, because lines of the same scope carry the same cached rows, which would
  // otherwise be added once per line.
  const ofScopes = new Map(restored.map(({ scope, cached }) => [scope, cached?.skuRows ?? []]));
  const cachedRows = [...ofScopes.values()].flat();
  const cachedBySpecification = groupedBy(cachedRows, specificationOf);
  const lineRows = restored.flatMap(({ rows }) => rows);
  // The half of a split carton that came along without a line has no `orderItemKey` and so blocks
  // no other row.
  const ofLines = new Set(lineRows.filter(row => row.orderItemKey).map(specificationOf));
  const quantities = getProductSkuQuantities(state, productId);
  const isFree = (row: SkuRow) => !ofLines.has(specificationOf(row));
  // An empty row of the cart goes when a line has the same specification, or the user would see
  // that size twice. Rows with a line or a quantity stay in any case.
  const held = getProductSkuRows(state, productId).filter(
    row => row.orderItemKey || (quantities[row.key] ?? 0) !== 0 || isFree(row),
  );
  return mergeSkuRowsByKey(held, [
    ...cachedRows.filter(isFree),
    ...lineRows.map(row => {
      // Where prices go by SKU, a line's row takes over the sort position of the cached row with
      // its specification; its other values stay the line's. Without a match it remains as it is.
      const known = pricesBySku && cachedBySpecification.get(specificationOf(row))?.[0];
      return known ? { ...row, ...sortIndexesOf(known) } : row;
    }),
  ]);
}

import { createStore } from 'zustand/vanilla';
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import {
  orderItemsHaveSameProduct,
  productSupplierData,
  productWithFallbackOrderItem,
} from '#/order/lines/cartProduct';
import {
  currencySymbolForIdOrNo,
  fetchStockInOrderCurrencyById,
  isUsableCurrencyId,
  type SqlRunner,
} from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import { orderItemCartRowIdentity } from '#/order/lines/skuRows';
import type { ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { useAppStore } from '#/store/useAppStore';
import { withLoadingToast } from '#/store/withLoadingToast';
import type { AppNavigation } from '#/ui/ScreenProps';
import { latestOnly } from '#/utils/latestOnly';
import { trimmedText } from '#/utils/textOf';
import { commitCart, type ProductEntryKind } from './cartCommit';
import { createStockInLineUpkeep } from './draftLineUpkeep';
import type { CartHydrationOptions, LiveCart, OrderProductCart } from './OrderProductCart';
import type { OrderProductEntryFlow } from './OrderProductEntryFlow';
import { sameSupplier } from './orderLineIdentities';
import { ORDER_PRODUCT_CART_REQUEST_CANCELLED } from './orderProductCartErrors';
import { blockLines, linesOfProductGroup } from './productEntryLines';
import type { SaleHistoryRecord } from './saleHistory';
import { saleHistoryTarget } from './saleHistoryTarget';
import { tellStockAdjustment } from './tellStockAdjustment';

/** What the product entry needs of the order's page. */
export interface ProductEntryPage {
  config: OrderWorkflowConfig;
  mode: OrderMode;
  navigation?: AppNavigation;
  /** The newest, also before it is drawn. */
  getDraft(): OrderDraft;
  /** The lines as the server has them. */
  originalItems?: readonly OrderItem[];
  /** Absent where nothing may be changed. */
  onDraftChange?(patch: OrderDraftPatch): void;
  setActiveTab(tab: 'selected'): void;
  onBarcodeScannerVisibleChange?(visible: boolean): void;
  onProductMasterRefreshRequest?(): void;

  cart: LiveCart;
  executeSql: SqlRunner;
  fixedConfig: Pick<AppFixedConfigSnapshot, 'objectForNestedKeyPath' | 'boolValueForNestedKeyPath'>;
  resolveSalesOrderPage(action: 'view'): unknown;
  /** Loads the scanner ahead of its use. */
  preloadScanner(): Promise<unknown>;
  /** Runs it once nothing moves on the screen any more. */
  whenAtRest(task: () => void): void;
}

/** What is drawn of it. */
export type ProductEntryState = Pick<
  OrderProductEntryFlow,
  | 'productSelectionVisible'
  | 'productSelectionCommitPending'
  | 'productSelectionPreparing'
  | 'productSelectionInitialStep'
  | 'productSelectionSignal'
  | 'barcodeScannerVisible'
  | 'barcodeScannerPreparing'
  | 'returnHistoryNoticeVisible'
  | 'productEntryOpenContext'
  | 'cartFocusTarget'
>;

export type ProductEntryOperations = Omit<
  OrderProductEntryFlow,
  keyof ProductEntryState | 'productCart' | 'barcodeSupplierId'
>;

/** The product entry of one order page, without a screen. */
export interface ProductEntryController {
  operations: ProductEntryOperations;
  read(): ProductEntryState;
  subscribe(listener: () => void): () => void;
  /** The page has been drawn anew. */
  update(page: ProductEntryPage): void;
  /** The app may be ended at any time from now on: what was entered is in the order after this. */
  settle(): void;
  /** The page lives until the call that this answers with. */
  start(): () => void;
}

/** From opening the sheet or the scanner until its products are in the order. */
interface Session {
  kind: ProductEntryKind;
  closing: AbortController;
  /** The cart holds what this session has entered, and no longer what an earlier one left. */
  isCartPrepared: boolean;
  /** Their lines have come into the cart. */
  restoredProductIds: Set<string>;
  /** The cart's number of changes that are in the order, or were none. */
  committedVersion: number;
  /** The scanner's cart has the order's lines for this supplier and currency; null before it has any. */
  preparedFor?: ProductEntryOpenContext | null;
  isCurrencyRead?: boolean;
  /** The order's lines before the first interim commit. */
  linesBefore?: readonly OrderItem[];
}

const LONGEST_REQUEST = 8000;

const nothingOpen: ProductEntryState = {
  productSelectionVisible: false,
  productSelectionCommitPending: false,
  productSelectionPreparing: false,
  productSelectionInitialStep: 'products',
  barcodeScannerVisible: false,
  barcodeScannerPreparing: false,
  returnHistoryNoticeVisible: false,
};

export function createOrderProductEntryFlow(firstPage: ProductEntryPage): ProductEntryController {
  let page = firstPage;
  const store = createStore<ProductEntryState>(() => nothingOpen);
  const upkeep = createStockInLineUpkeep();
  let session: Session | undefined;
  /** What a closed sheet has still to write into the order. */
  let pendingCommit: (() => void) | undefined;
  let upkeptLines: readonly OrderItem[] | undefined;
  /** Pre-orders take lines at the product's own price until the server has told theirs. */
  let awaitsPrices = false;
  let adjustment: { notice: unknown; products: unknown } | undefined;
  const scannerPreparation = latestOnly();

  const cart = (): OrderProductCart => page.cart.latest();
  const change = (patch: Partial<ProductEntryState>) => store.setState(patch);
  const isRunning = (own: Session) => session === own && !own.closing.signal.aborted;
  const isOrderType = (...types: string[]) => types.includes(page.config.orderType);
  const originalItems = () => (isOrderType('sales-order') ? (page.originalItems ?? []) : []);

  /** Stock-in orders: whose products are being entered. */
  function supplier(): ProductEntryOpenContext | undefined {
    const context = store.getState().productEntryOpenContext;
    const isNamed = firstTextValue(context?.supplierId, context?.supplierName) !== '';
    return isOrderType('stock-in-order') && isNamed ? context : undefined;
  }

  function linesToEnter(): readonly OrderItem[] {
    const { items } = page.getDraft();
    const own = supplier();
    return own ? items.filter(line => sameSupplier(line, own)) : items;
  }

  function begin(kind: ProductEntryKind): Session {
    session?.closing.abort();
    session = {
      kind,
      closing: new AbortController(),
      isCartPrepared: false,
      restoredProductIds: new Set(),
      committedVersion: cart().changeVersion,
    };
    return session;
  }

  function prepareCart(own: Session): void {
    own.isCartPrepared = true;
    awaitsPrices = false;
    cart().clear();
    own.committedVersion = cart().changeVersion;
  }

  /**
   * Without an entry that is under way, only what the server has cut is written, and prices that came late. `isInterim`:
   * the entry goes on, and nothing is written that it couldn't take back.
   */
  function commit(entry: ProductEntryKind | undefined, isInterim = false): void {
    const { config, mode, onDraftChange } = page;
    if (!onDraftChange || mode === 'view') return;
    const draft = page.getDraft();
    const committed = commitCart({
      orderType: config.orderType,
      mode,
      draft,
      originalItems: originalItems(),
      cart: cart(),
      entry,
      awaitsPrices,
      supplier: supplier(),
      linesBefore: session?.linesBefore,
    });
    if (!committed || (isInterim && losesLines(draft.items, committed.items))) return;
    if (isInterim && session) session.linesBefore ??= draft.items;
    cart().setOrderLines(committed.orderLines);
    onDraftChange(buildOrderSummaryPatch(config, committed.items, draft));
    // What was typed on the order's page meanwhile isn't cut.
    const isCut = entry !== undefined || totalOf(committed.items) < totalOf(draft.items);
    if (isCut && !isCartShown()) tellStockAdjustment(cart());
  }

  /** Then it tells itself what was cut; the next entry would empty it before anybody has read that. */
  function isCartShown(): boolean {
    const { productSelectionVisible, barcodeScannerVisible } = store.getState();
    return session?.isCartPrepared === true && (productSelectionVisible || barcodeScannerVisible);
  }

  function commitProductCartToDraft(): void {
    // Until then the cart holds what an earlier session left.
    if (session?.isCartPrepared !== false) commit(session?.kind);
  }

  /** A look at the products changes nothing. */
  function commitSession(own: Session): void {
    if (!own.isCartPrepared) return;
    const { changeVersion, hasPendingPriceRequest } = cart();
    commit(changeVersion === own.committedVersion ? undefined : own.kind);
    own.committedVersion = changeVersion;
    own.linesBefore = undefined;
    awaitsPrices = hasPendingPriceRequest && isOrderType('pre-order');
  }

  /** The order can't be saved before they have come, and has to be saved with them. */
  function commitLatePrices(): void {
    if (!awaitsPrices || session?.isCartPrepared || cart().awaitsAnswers) return;
    commit(undefined);
    // What the server has refused is asked for again.
    awaitsPrices = cart().hasPendingPriceRequest;
  }

  /** The next entry empties the cart: prices that are just on their way reach their lines first. */
  async function latePrices(): Promise<void> {
    await whenAnswered(page.cart);
    commitLatePrices();
  }

  /** Sales and returns can't do without a price; purchases would keep the sale price. */
  function awaitsNeededPrices(): boolean {
    const { awaitsAnswers, hasUnpricedQuantities } = cart();
    return isOrderType('stock-in-order') ? awaitsAnswers : hasUnpricedQuantities;
  }

  function hasPrices(): boolean {
    if (!awaitsNeededPrices()) return true;
    useAppStore.getState().actions.showToast({ message: t('price_loading') });
    return false;
  }

  function flushPendingSelectionCommit(): void {
    pendingCommit?.();
  }

  function settle(): void {
    flushPendingSelectionCommit();
    const { productSelectionPreparing, barcodeScannerPreparing } = store.getState();
    // Only new orders are kept on the phone.
    if (page.mode !== 'create' || !session || !isCartShown()) return;
    if (productSelectionPreparing || barcodeScannerPreparing || awaitsNeededPrices()) return;
    // The session doesn't count it as written: its end writes all anew.
    if (cart().changeVersion !== session.committedVersion) commit(session.kind, true);
  }

  function openProductSelection(productEntryOpenContext?: ProductEntryOpenContext): void {
    flushPendingSelectionCommit();
    const own = begin('product-list');
    change({
      productEntryOpenContext,
      productSelectionSignal: own.closing.signal,
      productSelectionPreparing: false,
      productSelectionInitialStep: 'products',
      productSelectionVisible: true,
    });
  }

  async function prepareProductSelectionCart(
    restoreProductId: string,
    signal?: AbortSignal,
    restoreProductNo?: string,
  ): Promise<void> {
    const own = session;
    const ensureRunning = () => {
      if (!own || !isRunning(own) || (signal && signal !== own.closing.signal)) {
        throw new Error(ORDER_PRODUCT_CART_REQUEST_CANCELLED);
      }
      return own;
    };
    const running = ensureRunning();
    // The cart is emptied when the user gets other warehouses: typed anew, its lines would stand beside the old ones.
    const isInCart = cart().selectedProducts.some(({ product }) => product.id === restoreProductId);
    if (isInCart && running.restoredProductIds.has(restoreProductId)) return;
    if (awaitsPrices) {
      await latePrices();
      ensureRunning();
    }
    if (!running.isCartPrepared) prepareCart(running);
    try {
      let lines = linesToEnter();
      if (isOrderType('return-order') && page.mode === 'edit') {
        const { getProductById } = cart();
        lines = await linesOfProductGroup(lines, restoreProductId, restoreProductNo, getProductById);
        ensureRunning();
      }
      const namesProduct = isOrderType('sales-order', 'return-order') && restoreProductNo !== undefined;
      await restore(running, lines, {
        restoreFromDraft: true,
        restoreProductId,
        ...(namesProduct && { restoreProductNo, selectedWarehouseId: cart().selectedWarehouseId }),
      });
      if (isRunning(running)) running.restoredProductIds.add(restoreProductId);
    } finally {
      if (isRunning(running)) {
        cart().showAllSkuRows();
        change({ productSelectionPreparing: false });
      }
    }
  }

  async function restore(own: Session, lines: readonly OrderItem[], options: CartHydrationOptions) {
    if (lines.length === 0 && originalItems().length === 0) return [];
    return cart().addOrderItems(lines, {
      originalItems: originalItems(),
      useCachedNetworkData: true,
      signal: own.closing.signal,
      ...options,
    });
  }

  async function openProductSelectionWithOrderItems(payload: ProductHeaderPressPayload): Promise<void> {
    flushPendingSelectionCommit();
    change({ productEntryOpenContext: undefined });
    if (awaitsPrices) {
      const before = session;
      await withLoadingToast(latePrices());
      // The user has opened something else meanwhile.
      if (session !== before) return;
    }
    // They may have been drawn before the last sheet's products were written.
    const current = new Map(page.getDraft().items.map(line => [orderItemCartRowIdentity(line), line]));
    const items = payload.items.flatMap(line => current.get(orderItemCartRowIdentity(line)) ?? []);
    if (items.length === 0) return;
    const own = begin('product-block');
    const isReturn = isOrderType('return-order');
    prepareCart(own);
    change({
      productSelectionSignal: own.closing.signal,
      productSelectionInitialStep: 'cart',
      productSelectionPreparing: isReturn,
      productSelectionVisible: isReturn,
    });

    const { lines, block, headerWarehouseId } = blockLines(
      { ...payload, items },
      {
        orderType: page.config.orderType,
        mode: page.mode,
        items: page.getDraft().items,
        cart: cart(),
      },
    );
    const restored = await restore(own, lines, {
      originalItems: originalItems().filter(item =>
        lines.some(line => orderItemsHaveSameProduct(item, line)),
      ),
      restoreFromDraft: true,
      refreshNetwork: isReturn,
      ...(headerWarehouseId && { selectedWarehouseId: headerWarehouseId }),
    }).catch(() => []);
    if (!isRunning(own)) return;
    if (restored.length > 0) cart().showAllSkuRows();
    for (const { id } of restored) own.restoredProductIds.add(id);
    own.committedVersion = cart().changeVersion;

    const product = restored.at(-1);
    const line = block.at(-1);
    if (product && line) {
      const options = {
        quantity: 0,
        signal: own.closing.signal,
        ...(headerWarehouseId && { warehouseId: headerWarehouseId }),
      };
      try {
        if (isOrderType('stock-in-order')) {
          const stored = await cart().getProductById(product.id, headerWarehouseId || undefined);
          const known = stored ? productWithFallbackOrderItem(stored, line, true) : product;
          await cart().addProduct(known, options);
        } else await cart().addProductById(product.id, product, options);
      } catch {
        // The lines are in the cart; only its figures are not the newest.
      }
    }
    if (isRunning(own)) change({ productSelectionPreparing: false, productSelectionVisible: true });
  }

  function closeProductSelection(): boolean {
    const { productSelectionVisible, productSelectionPreparing } = store.getState();
    const own = session;
    if (!productSelectionVisible || !own) return true;
    if (!productSelectionPreparing && !hasPrices()) return false;
    own.closing.abort();
    // The order's page draws anew with its lines, which would hold up the sheet that slides away.
    const finish = () => {
      if (pendingCommit !== finish) return;
      pendingCommit = undefined;
      if (!productSelectionPreparing) commitSession(own);
      session = undefined;
      change({ productSelectionCommitPending: false, productEntryOpenContext: undefined });
      page.onProductMasterRefreshRequest?.();
    };
    pendingCommit = finish;
    change({
      productSelectionVisible: false,
      productSelectionPreparing: false,
      productSelectionCommitPending: true,
    });
    page.whenAtRest(finish);
    return true;
  }

  async function getProductSelectionBlockedMessage({ id }: { id: string }): Promise<string | undefined> {
    const isOneSupplier = page.fixedConfig.boolValueForNestedKeyPath('config.product_factory', '1');
    if (!isOrderType('stock-in-order') || !isOneSupplier) return undefined;
    const locked = page.getDraft().items.filter(line => trimmedText(line.fundState) === '1');
    const lockedIds = new Set(locked.map(line => trimmedText(line.productId)).filter(Boolean));
    if (lockedIds.size === 0) return undefined;
    const { getProductById } = cart();
    const product = await getProductById(id);
    if (!product) return undefined;
    const lockedProducts = await Promise.all([...lockedIds].map(lockedId => getProductById(lockedId)));
    const own = productSupplierData(product);
    const isLocked = lockedProducts.some(other => other && sameSupplier(productSupplierData(other), own));
    return isLocked ? t('supplier_product_locked') : undefined;
  }

  function prepareBarcodeScanner(): void {
    // Opening the scanner tries again.
    page.preloadScanner().catch(() => {});
  }

  function openBarcodeScanner(productEntryOpenContext?: ProductEntryOpenContext): void {
    flushPendingSelectionCommit();
    const own = begin('barcode-scanner');
    own.preparedFor = null;
    if (!awaitsPrices) emptyScannerCart(own);
    change({
      productEntryOpenContext,
      barcodeScannerPreparing: true,
      barcodeScannerVisible: true,
    });
    prepareBarcodeScanner();
    page.setActiveTab('selected');
    page.onBarcodeScannerVisibleChange?.(true);
  }

  function emptyScannerCart(own: Session): void {
    prepareCart(own);
    const { multiWarehouseEnabled, defaultWarehouseId, selectWarehouse } = cart();
    if (multiWarehouseEnabled && defaultWarehouseId) selectWarehouse(defaultWarehouseId);
  }

  /** The cart takes the order's lines, so that a scan adds to them. It may run anew: the currency completes the context. */
  async function prepareScannerCart(own: Session): Promise<void> {
    const context = store.getState().productEntryOpenContext;
    own.preparedFor = context;
    const isLatest = scannerPreparation.next();
    const isWanted = () => isLatest() && isRunning(own);
    if (!own.isCartPrepared) {
      await latePrices();
      if (!isWanted()) return;
      emptyScannerCart(own);
    }
    if (!own.isCurrencyRead && isOrderType('stock-in-order') && lacksCurrencyTexts(context)) {
      own.isCurrencyRead = true;
      const currency = await fetchStockInOrderCurrencyById(page.executeSql, context?.currencyId).catch(
        () => undefined,
      );
      if (!isWanted()) return;
      const currencyName = firstTextValue(context?.currencyName, currency?.value, context?.currencyId);
      const currencySymbol = firstTextValue(
        context?.currencySymbol,
        currency?.symbol,
        currencySymbolForIdOrNo(currencyName),
      );
      // The cart has it once it is drawn.
      change({ productEntryOpenContext: { ...context, currencyName, currencySymbol } });
      return;
    }
    try {
      await restore(own, linesToEnter(), {
        restoreFromDraft: !isOrderType('stock-in-order'),
        // What is scanned comes from the default warehouse, wherever the order's lines do.
        selectedWarehouseId: cart().selectedWarehouseId,
      });
    } catch (error) {
      // What the cart lacks stays in the order as it is.
      console.warn('[productEntry]', error);
    }
    if (!isWanted()) return;
    cart().showAllSkuRows();
    own.committedVersion = cart().changeVersion;
    change({ barcodeScannerPreparing: false });
  }

  function commitBarcodeCartToDraft(): boolean {
    if (!hasPrices()) return false;
    if (session) commitSession(session);
    cart().discardUnselectedProductPrices();
    return true;
  }

  function closeBarcodeScanner(): void {
    if (!store.getState().barcodeScannerVisible || !commitBarcodeCartToDraft()) return;
    session?.closing.abort();
    session = undefined;
    change({
      barcodeScannerVisible: false,
      barcodeScannerPreparing: false,
      productEntryOpenContext: undefined,
      cartFocusTarget: undefined,
    });
    page.onBarcodeScannerVisibleChange?.(false);
    page.onProductMasterRefreshRequest?.();
  }

  function handleSaleHistoryItemPress(record: SaleHistoryRecord, productId?: string): void {
    const target = saleHistoryTarget(record, productId, {
      orderType: page.config.orderType,
      fixedConfig: page.fixedConfig,
      isLegacySaleDetail: () => page.resolveSalesOrderPage('view') === 'legacy-rn',
    });
    if (target === 'notice') change({ returnHistoryNoticeVisible: true });
    else if (target === 'no-right') {
      useAppStore.getState().actions.showToast({ message: t('No permissions') });
    } else if (target) {
      commitProductCartToDraft();
      const { navigation } = page;
      (navigation?.push ?? navigation?.navigate)?.(...target);
    }
  }

  /** The server has cut quantities while no sheet shows them: the order must not keep the old ones. */
  function commitStockAdjustment(): void {
    const { stockAdjustmentNotice: notice, selectedProducts: products } = cart();
    if (!notice || store.getState().productSelectionVisible || session?.isCartPrepared === false) return;
    if (adjustment?.notice === notice && adjustment.products === products) return;
    adjustment = { notice, products };
    commitProductCartToDraft();
  }

  return {
    read: store.getState,
    subscribe: store.subscribe,
    operations: {
      commitProductCartToDraft,
      commitBarcodeCartToDraft,
      getProductSelectionBlockedMessage,
      openProductSelection,
      async handleProductSelectionContentLoadingStart() {},
      prepareProductSelectionCart,
      handleProductAdded: () => page.setActiveTab('selected'),
      closeProductSelection,
      dismissReturnHistoryNotice: () => change({ returnHistoryNoticeVisible: false }),
      handleSaleHistoryItemPress,
      openProductSelectionWithOrderItems,
      prepareBarcodeScanner,
      openBarcodeScanner,
      closeBarcodeScanner,
      handleBarcodeProductAddedFocusTarget: target =>
        change({
          cartFocusTarget: { ...target, requestKey: (store.getState().cartFocusTarget?.requestKey ?? 0) + 1 },
        }),
    },

    update(nextPage) {
      page = nextPage;
      const { barcodeScannerVisible, productEntryOpenContext } = store.getState();
      if (barcodeScannerVisible && session && session.preparedFor !== productEntryOpenContext) {
        void prepareScannerCart(session);
      }
      commitStockAdjustment();
      commitLatePrices();
      const { items } = page.getDraft();
      if (items !== upkeptLines) {
        upkeptLines = items;
        upkeep.run({ ...page, cart: cart() });
      }
    },

    settle,

    start() {
      prepareBarcodeScanner();
      return () => {
        settle();
        session?.closing.abort();
        upkeep.stop();
        page.onBarcodeScannerVisibleChange?.(false);
      };
    },
  };
}

/** A line that came back later would have lost its tags. */
function losesLines(before: readonly OrderItem[], after: readonly OrderItem[]): boolean {
  const kept = new Set(after.map(orderItemCartRowIdentity));
  return before.some(line => !kept.has(orderItemCartRowIdentity(line)));
}

function totalOf(lines: readonly OrderItem[]): number {
  return sumOrderQuantities(lines.map(({ quantity }) => quantity));
}

function lacksCurrencyTexts(context: ProductEntryOpenContext | undefined): boolean {
  return (
    isUsableCurrencyId(context?.currencyId) &&
    (trimmedText(context?.currencyName) === '' || trimmedText(context?.currencySymbol) === '')
  );
}

/** At the latest when the request must have ended without an answer. */
function whenAnswered(cart: LiveCart): Promise<void> {
  return new Promise(resolve => {
    const look = () => {
      if (!cart.latest().areAnswersComing) finish();
    };
    const unsubscribe = cart.subscribe(look);
    const timer = setTimeout(finish, LONGEST_REQUEST);
    function finish() {
      unsubscribe();
      clearTimeout(timer);
      resolve();
    }
    look();
  });
}

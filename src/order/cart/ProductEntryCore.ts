import { createStore } from 'zustand/vanilla';
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { SqlRunner } from '#/order/lines/currencies';
import { isLockedByFunds, type OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import { orderItemCartRowIdentity } from '#/order/lines/skuRows';
import { useAppStore } from '#/store/useAppStore';
import type { AppNavigation } from '#/ui/ScreenProps';
import { commitCart, type ProductEntryKind } from './cartCommit';
import type { CartHydrationOptions, LiveCart, OrderProductCart } from './OrderProductCart';
import type { OrderProductEntryFlow } from './OrderProductEntryFlow';
import { sameSupplier } from './orderLineIdentities';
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

/** From opening the sheet or the scanner until its products are in the order. */
export interface ProductEntrySession {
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

/** What the parts of a product entry share: the order's page, the entry under way, and all that writes into the order. */
export class ProductEntryCore {
  readonly memory = createStore<ProductEntryState>(() => nothingOpen);
  session?: ProductEntrySession;
  /** What a closed sheet has still to write into the order. */
  pendingCommit?: () => void;
  /** Pre-orders take lines at the product's own price until the server has told theirs. */
  awaitsPrices = false;

  private adjustment?: { notice: unknown; products: unknown };

  constructor(public page: ProductEntryPage) {}

  get state(): ProductEntryState {
    return this.memory.getState();
  }

  get cart(): OrderProductCart {
    return this.page.cart.latest();
  }

  change(patch: Partial<ProductEntryState>): void {
    this.memory.setState(patch);
  }

  isRunning(own: ProductEntrySession): boolean {
    return this.session === own && !own.closing.signal.aborted;
  }

  isOrderType(...types: string[]): boolean {
    return types.includes(this.page.config.orderType);
  }

  originalItems(): readonly OrderItem[] {
    return this.isOrderType('sales-order') ? (this.page.originalItems ?? []) : [];
  }

  /** Stock-in orders: whose products are being entered. */
  supplier(): ProductEntryOpenContext | undefined {
    const context = this.state.productEntryOpenContext;
    const isNamed = firstTextValue(context?.supplierId, context?.supplierName) !== '';
    return this.isOrderType('stock-in-order') && isNamed ? context : undefined;
  }

  /** Locked ones stay out of the cart, where they could be changed. */
  linesToEnter(): readonly OrderItem[] {
    const items = this.page.getDraft().items.filter(line => !isLockedByFunds(line));
    const own = this.supplier();
    return own ? items.filter(line => sameSupplier(line, own)) : items;
  }

  begin(kind: ProductEntryKind): ProductEntrySession {
    this.session?.closing.abort();
    this.session = {
      kind,
      closing: new AbortController(),
      isCartPrepared: false,
      restoredProductIds: new Set(),
      committedVersion: this.cart.changeVersion,
    };
    return this.session;
  }

  prepareCart(own: ProductEntrySession): void {
    own.isCartPrepared = true;
    this.awaitsPrices = false;
    this.cart.clear();
    own.committedVersion = this.cart.changeVersion;
  }

  async restore(own: ProductEntrySession, lines: readonly OrderItem[], options: CartHydrationOptions) {
    if (lines.length === 0 && this.originalItems().length === 0) return [];
    return this.cart.addOrderItems(lines, {
      originalItems: this.originalItems(),
      useCachedNetworkData: true,
      signal: own.closing.signal,
      ...options,
    });
  }

  /**
   * Without an entry that is under way, only what the server has cut is written, and prices that came late. `isInterim`:
   * the entry goes on, and nothing is written that it couldn't take back.
   */
  commit(entry: ProductEntryKind | undefined, isInterim = false): void {
    const { config, mode, onDraftChange } = this.page;
    if (!onDraftChange || mode === 'view') return;
    const draft = this.page.getDraft();
    const committed = commitCart({
      orderType: config.orderType,
      mode,
      draft,
      originalItems: this.originalItems(),
      cart: this.cart,
      entry,
      awaitsPrices: this.awaitsPrices,
      supplier: this.supplier(),
      linesBefore: this.session?.linesBefore,
    });
    if (!committed || (isInterim && losesLines(draft.items, committed.items))) return;
    if (isInterim && this.session) this.session.linesBefore ??= draft.items;
    this.cart.setOrderLines(committed.orderLines);
    onDraftChange(buildOrderSummaryPatch(config, committed.items, draft));
    // What was typed on the order's page meanwhile isn't cut.
    const isCut = entry !== undefined || totalOf(committed.items) < totalOf(draft.items);
    if (isCut && !this.isCartShown()) tellStockAdjustment(this.cart);
  }

  /** Then it tells itself what was cut; the next entry would empty it before anybody has read that. */
  isCartShown(): boolean {
    const { productSelectionVisible, barcodeScannerVisible } = this.state;
    return this.session?.isCartPrepared === true && (productSelectionVisible || barcodeScannerVisible);
  }

  commitProductCartToDraft(): void {
    // Until then the cart holds what an earlier session left.
    if (this.session?.isCartPrepared !== false) this.commit(this.session?.kind);
  }

  /** A look at the products changes nothing. */
  commitSession(own: ProductEntrySession): void {
    if (!own.isCartPrepared) return;
    const { changeVersion, hasPendingPriceRequest } = this.cart;
    this.commit(changeVersion === own.committedVersion ? undefined : own.kind);
    own.committedVersion = changeVersion;
    own.linesBefore = undefined;
    this.awaitsPrices = hasPendingPriceRequest && this.isOrderType('pre-order');
  }

  /** The server has cut quantities while no sheet shows them: the order must not keep the old ones. */
  commitStockAdjustment(): void {
    const { stockAdjustmentNotice: notice, selectedProducts: products } = this.cart;
    if (!notice || this.state.productSelectionVisible || this.session?.isCartPrepared === false) return;
    if (this.adjustment?.notice === notice && this.adjustment.products === products) return;
    this.adjustment = { notice, products };
    this.commitProductCartToDraft();
  }

  /** The order can't be saved before they have come, and has to be saved with them. */
  commitLatePrices(): void {
    if (!this.awaitsPrices || this.session?.isCartPrepared || this.cart.awaitsAnswers) return;
    this.commit(undefined);
    // What the server has refused is asked for again.
    this.awaitsPrices = this.cart.hasPendingPriceRequest;
  }

  /** The next entry empties the cart: prices that are just on their way reach their lines first. */
  async latePrices(): Promise<void> {
    await whenAnswered(this.page.cart);
    this.commitLatePrices();
  }

  /** Sales and returns can't do without a price; purchases would keep the sale price. */
  awaitsNeededPrices(): boolean {
    const { awaitsAnswers, hasUnpricedQuantities } = this.cart;
    return this.isOrderType('stock-in-order') ? awaitsAnswers : hasUnpricedQuantities;
  }

  /** Tells the user while they are still on their way. */
  hasPrices(): boolean {
    if (!this.awaitsNeededPrices()) return true;
    useAppStore.getState().actions.showToast({ message: t('price_loading') });
    return false;
  }

  flushPendingSelectionCommit(): void {
    this.pendingCommit?.();
  }

  /** The app may be ended at any time from now on: what was entered is in the order after this. */
  settle(): void {
    this.flushPendingSelectionCommit();
    const { productSelectionPreparing, barcodeScannerPreparing } = this.state;
    // Only new orders are kept on the phone.
    if (this.page.mode !== 'create' || !this.session || !this.isCartShown()) return;
    if (productSelectionPreparing || barcodeScannerPreparing || this.awaitsNeededPrices()) return;
    // The session doesn't count it as written: its end writes all anew.
    if (this.cart.changeVersion !== this.session.committedVersion) this.commit(this.session.kind, true);
  }
}

/** A line that came back later would have lost its tags. */
function losesLines(before: readonly OrderItem[], after: readonly OrderItem[]): boolean {
  const kept = new Set(after.map(orderItemCartRowIdentity));
  return before.some(line => !kept.has(orderItemCartRowIdentity(line)));
}

function totalOf(lines: readonly OrderItem[]): number {
  return sumOrderQuantities(lines.map(({ quantity }) => quantity));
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

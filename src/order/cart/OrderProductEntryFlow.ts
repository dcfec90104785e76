import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import type { OrderProductCart } from './OrderProductCart';
import type { SaleHistoryRecord } from './saleHistory';

/** How products get into an order: through the selection sheet or the barcode scanner, by way of the cart. */
export interface OrderProductEntryFlow {
  productCart: OrderProductCart;
  /** Stock-in orders: whose products are being entered. */
  barcodeSupplierId?: string;

  productSelectionVisible: boolean;
  /** The sheet has closed, but its products are not in the order yet. */
  productSelectionCommitPending: boolean;
  /** The sheet shows, but takes no touches yet. */
  productSelectionPreparing: boolean;
  productSelectionInitialStep: 'products' | 'cart';
  /** Ends with the sheet. */
  productSelectionSignal?: AbortSignal;
  barcodeScannerVisible: boolean;
  /** The scanner shows, but its camera is still off. */
  barcodeScannerPreparing: boolean;
  /** A return order can't be shown from here. */
  returnHistoryNoticeVisible: boolean;
  productEntryOpenContext?: ProductEntryOpenContext;
  cartFocusTarget?: CartFocusTarget;

  commitProductCartToDraft(): void;
  /** False while the cart has to stay open, since prices are missing. */
  commitBarcodeCartToDraft(): boolean;

  /** Why a product may not be added, if so. */
  getProductSelectionBlockedMessage(product: { id: string }): Promise<string | undefined>;
  openProductSelection(context?: ProductEntryOpenContext): void;
  handleProductSelectionContentLoadingStart(): Promise<void>;
  /** Brings a product's lines into the cart before it is added; fails once the sheet has closed. */
  prepareProductSelectionCart(
    restoreProductId: string,
    signal?: AbortSignal,
    restoreProductNo?: string,
  ): Promise<void>;
  handleProductAdded(): void;
  /** False while the sheet has to stay open, since prices are missing. */
  closeProductSelection(): boolean;

  dismissReturnHistoryNotice(): void;
  handleSaleHistoryItemPress(record: SaleHistoryRecord, productId?: string): void;
  openProductSelectionWithOrderItems(payload: ProductHeaderPressPayload): Promise<void>;

  /** Loads the scanner ahead of its use. */
  prepareBarcodeScanner(): void;
  openBarcodeScanner(context?: ProductEntryOpenContext): void;
  closeBarcodeScanner(): void;
  handleBarcodeProductAddedFocusTarget(target: Omit<CartFocusTarget, 'requestKey'>): void;
}

/** The row or colour that the cart brings into view. */
export interface CartFocusTarget {
  productId: string;
  /** Higher with every request. */
  requestKey: number;
  skuKey?: string;
  colorId?: string;
  sizeId?: string;
  /** False only scrolls. */
  highlight?: boolean;
}

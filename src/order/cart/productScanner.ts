import { createStore } from 'zustand/vanilla';
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { failureText } from '#/network/answers';
import type { ApiEnvelope } from '#/network/envelope';
import { resolveOrderProductConfig } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductListItem } from '#/products/productTypes';
import { showToast } from '#/store/showToast';
import { playScanFeedback } from '#/ui/sound/playScanFeedback';
import { isRecord } from '#/utils/isRecord';
import {
  getOrderProductInfoByBarcode,
  normalizeProductBarcode,
  productInfoPriceForOrder,
  productInfoToBarcodeCartOptions,
  productInfoToProductListItem,
  resolveProductBarcodeTarget,
  shouldCheckSaleStorageForBarcodeScan,
} from './barcodeLookup';
import type { CartAddProductOptions, LiveCart } from './OrderProductCart';
import type { CartFocusTarget } from './OrderProductEntryFlow';
import {
  ORDER_BARCODE_OUT_OF_STOCK_ERROR,
  ORDER_BARCODE_SKU_MISMATCH_ERROR,
  throwIfCancelled,
} from './orderProductCartErrors';
import type { ProductSaleHistoryContext } from './saleHistory';

/** A label stays before the camera for a while after it was taken. */
const SAME_CODE_PAUSE = 3500;
/** For the user to read why a code was refused. */
const REFUSAL_PAUSE = 1200;

/** What the scanner needs of its screen. */
export interface ProductScannerPage {
  orderType: OrderType;
  cart: LiveCart;
  fixedConfig: Pick<AppFixedConfigSnapshot, 'version' | 'objectForNestedKeyPath'>;
  historyContext: ProductSaleHistoryContext;
  /** Stock-in orders: whose products are scanned. */
  supplierId?: string;
  /** Something is being typed there: a label before the camera would bring another product. */
  isCartEdited?: boolean;
  /** Where scanned products go. */
  warehouseId: string;
  getProductSelectionBlockedMessage?(product: ProductListItem): Promise<string | undefined>;
  onProductAddedFocusTarget(target: Omit<CartFocusTarget, 'requestKey'>): void;
}

/** What is drawn of it. */
export interface ProductScannerState {
  /** A code is being handled, or its result is new. */
  isBusy: boolean;
  isCartShown: boolean;
  /** Waits for the user to have read it. */
  notice: string;
}

export interface ProductScanner {
  read(): ProductScannerState;
  subscribe(listener: () => void): () => void;
  /** The screen has been drawn anew. */
  update(page: ProductScannerPage): void;
  /** What the camera reads, as often as it does; ends when the code has been dealt with. */
  scan(text: string): Promise<void>;
  hideCart(): void;
  dismissNotice(): void;
  /** The screen lives until the call that this answers with. */
  start(): () => void;
}

/** A code that can't be taken. The user is told why, and nothing is wrong with the app. */
class ScanRefusal extends Error {}

/** Puts scanned products into an order's cart, one code at a time. */
export function createProductScanner(firstPage: ProductScannerPage): ProductScanner {
  let page = firstPage;
  const store = createStore<ProductScannerState>(() => ({ isBusy: false, isCartShown: false, notice: '' }));
  const change = (patch: Partial<ProductScannerState>) => store.setState(patch);
  const lookups = new Map<string, ApiEnvelope>();
  let closing = new AbortController();
  let lastTaken: { barcode: string; time: number } | undefined;
  let isLocked = false;
  let unlocking: ReturnType<typeof setTimeout> | undefined;
  let settling: ReturnType<typeof setTimeout> | undefined;

  async function scan(text: string): Promise<void> {
    const { signal } = closing;
    const barcode = normalizeProductBarcode(text);
    if (page.isCartEdited || isLocked || signal.aborted || wasJustTaken(barcode)) return;
    isLocked = true;
    clearTimeout(settling);
    change({ isBusy: true });
    try {
      await take(barcode, signal);
    } catch (error) {
      if (!signal.aborted) refuse(error);
    }
  }

  function wasJustTaken(barcode: string): boolean {
    return lastTaken?.barcode === barcode && performance.now() - lastTaken.time < SAME_CODE_PAUSE;
  }

  async function take(barcode: string, signal: AbortSignal): Promise<void> {
    if (barcode === '') throw new ScanRefusal(t('instock_scan_failed_retry'));
    const { orderType, cart, fixedConfig, historyContext, supplierId } = page;
    const answer = await getOrderProductInfoByBarcode(barcode, {
      ...historyContext,
      orderType,
      supplierId,
      getConfigValue: fixedConfig.objectForNestedKeyPath,
      cache: orderType === 'stock-in-order' ? lookups : undefined,
    });
    throwIfCancelled(signal);
    if (page.fixedConfig.version !== fixedConfig.version) {
      // The answer was for other rules. The code is still there to be read again.
      unlock(0);
      settle(0);
      return;
    }
    const info = productInfoOf(answer);
    const item = productInfoToProductListItem(info, orderType);
    if (!item) throw new ScanRefusal(t('Data error'));
    const blocked = await page.getProductSelectionBlockedMessage?.(item);
    throwIfCancelled(signal);
    if (blocked) {
      putCartAway();
      throw new ScanRefusal(blocked);
    }

    const amount = scannedAmount(info, page);
    const price = productInfoPriceForOrder(info, orderType);
    const isInWarehouse = cart.latest().multiWarehouseEnabled && page.warehouseId !== '';
    const outcome = { shortage: '', isLeftToUser: false };
    const product = await cart.latest().addProductById(item.id, item, {
      ...amount,
      signal,
      incrementExistingSku: true,
      requireExactSkuMatch: true,
      skipNetworkRefresh: true,
      confirmedPrice: orderType === 'stock-in-order' ? (price ?? 0) : price,
      ...(isInWarehouse && { warehouseId: page.warehouseId }),
      onBarcodeQuantityUnavailable(message) {
        outcome.shortage = message;
      },
      onBarcodeManualQuantityRequired() {
        outcome.isLeftToUser = true;
      },
    });
    throwIfCancelled(signal);
    if (!product) throw new ScanRefusal(t('No such product'));

    const { colorId, sizeId, barcodeTarget } = amount;
    page.onProductAddedFocusTarget({
      productId: product.id,
      colorId,
      sizeId,
      highlight: barcodeTarget !== 'color',
    });
    change({ isCartShown: true });
    if (outcome.shortage) throw new ScanRefusal(outcome.shortage);
    lastTaken = { barcode, time: performance.now() };
    if (outcome.isLeftToUser) {
      showToast(t('add_quantity_manually'), 1000);
    } else playScanFeedback('success');
    unlock(0);
    settle(SAME_CODE_PAUSE);
  }

  function refuse(error: unknown): void {
    if (!(error instanceof ScanRefusal)) {
      console.warn('[OrderBarcodeScanner] scan product barcode failed:', error);
    }
    playScanFeedback('error');
    unlock(REFUSAL_PAUSE);
    settle(REFUSAL_PAUSE);
    const reason = failureText(error, t('instock_scan_failed_retry'));
    if (reason === ORDER_BARCODE_SKU_MISMATCH_ERROR) {
      change({ notice: t('Data error') });
      return;
    }
    const isSale = page.orderType === 'sales-order';
    const isSoldOut = reason === ORDER_BARCODE_OUT_OF_STOCK_ERROR;
    if (isSoldOut && isSale) putCartAway();
    const soldOut = isSale ? t('Out of stock') : t('scanned_barcodes_are_out_of_stock');
    showToast(isSoldOut ? soldOut : reason, REFUSAL_PAUSE);
  }

  /** The cart shows another product than the refused one; it stays only for prices that are still missing. */
  function putCartAway(): void {
    const { hasUnpricedQuantities, discardUnselectedProductPrices } = page.cart.latest();
    if (hasUnpricedQuantities) return;
    if (page.orderType === 'sales-order' && store.getState().isCartShown) discardUnselectedProductPrices();
    change({ isCartShown: false });
  }

  function unlock(delay: number): void {
    clearTimeout(unlocking);
    unlocking = setTimeout(() => {
      isLocked = false;
    }, delay);
  }

  function settle(delay: number): void {
    clearTimeout(settling);
    settling = setTimeout(() => change({ isBusy: false }), delay);
  }

  return {
    read: store.getState,
    subscribe: store.subscribe,
    scan,
    hideCart: () => change({ isCartShown: false }),
    dismissNotice: () => change({ notice: '' }),

    update(nextPage) {
      const hasSameRules =
        nextPage.orderType === page.orderType && nextPage.fixedConfig.version === page.fixedConfig.version;
      // The label may still lie there, and what was typed counts its piece.
      if (page.isCartEdited && !nextPage.isCartEdited && lastTaken) lastTaken.time = performance.now();
      page = nextPage;
      if (hasSameRules) return;
      lastTaken = undefined;
      lookups.clear();
    },

    start() {
      closing = new AbortController();
      isLocked = false;
      return () => {
        closing.abort();
        clearTimeout(unlocking);
        clearTimeout(settling);
      };
    },
  };
}

function productInfoOf(answer: ApiEnvelope | undefined): Record<string, unknown> {
  // The server hasn't said that there is no such product.
  if (answer instanceof Error) throw new ScanRefusal(t('data_acquisition_failed_please_check_the_network'));
  if (Number(answer?.status) === 1 && isRecord(answer?.rs)) return answer.rs;
  throw new ScanRefusal(failureText(answer, t('No such product')));
}

type ScannedAmount = Pick<CartAddProductOptions, 'quantity' | 'barcodeTarget' | 'limitByStock'> &
  Required<Pick<CartAddProductOptions, 'colorId' | 'sizeId'>>;

/** One piece or pack; where no label names a pack, purchases and returns go by the quantity on the label. */
function scannedAmount(
  info: Record<string, unknown>,
  { orderType, fixedConfig }: ProductScannerPage,
): ScannedAmount {
  const { quantity, colorId, sizeId } = productInfoToBarcodeCartOptions(info);
  const limitByStock = shouldCheckSaleStorageForBarcodeScan(orderType);
  const scanned = { colorId, sizeId, limitByStock };
  const { configType } = resolveOrderProductConfig(orderType, fixedConfig.objectForNestedKeyPath);
  if (configType !== 'QUANTITY_COLOR_SIZE') {
    return limitByStock ? { ...scanned, quantity: 1, barcodeTarget: 'single' } : { ...scanned, quantity };
  }
  const barcodeTarget = resolveProductBarcodeTarget(scanned);
  if (!barcodeTarget) throw new ScanRefusal(t('Data error'));
  return { ...scanned, quantity: 1, barcodeTarget };
}

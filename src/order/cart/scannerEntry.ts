/*
 * Runs the barcode scanner on top of the shared product entry. Opening begins a session and shows
 * the scanner, but the order's lines come into the cart later, when `followContext` finds a
 * context that the session isn't prepared for. Preparing may take two rounds, as reading the
 * currency changes the context and so calls for another. Closing commits to the draft first and
 * then drops the session. The flags on the session record how far it has come.
 */
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import {
  currencySymbolForIdOrNo,
  fetchStockInOrderCurrencyById,
  isUsableCurrencyId,
} from '#/order/lines/currencies';
import { firstTextValue } from '#/order/lines/orderTexts';
import { latestOnly } from '#/utils/latestOnly';
import { trimmedText } from '#/utils/textOf';
import type { OrderProductEntryFlow } from './OrderProductEntryFlow';
import type { ProductEntryCore, ProductEntrySession } from './ProductEntryCore';

/** The barcode scanner, whose cart holds the order's lines from the start. */
export interface ScannerEntry {
  operations: Pick<
    OrderProductEntryFlow,
    'prepareBarcodeScanner' | 'openBarcodeScanner' | 'commitBarcodeCartToDraft' | 'closeBarcodeScanner'
  >;
  /** To be called once the cart knows the entry's supplier and currency. */
  followContext(): void;
}

export function createScannerEntry(entry: ProductEntryCore): ScannerEntry {
  // Starting a preparation makes the one before it outdated.
  const preparations = latestOnly();

  function prepareBarcodeScanner(): void {
    // Opening the scanner tries again.
    entry.page.preloadScanner().catch(() => {});
  }

  function openBarcodeScanner(productEntryOpenContext?: ProductEntryOpenContext): void {
    // What is still pending from the former selection has to reach the order before a new session
    // begins.
    entry.flushPendingSelectionCommit();
    const own = entry.begin('barcode-scanner');
    // `null` differs from a context that is `undefined`, so `followContext` prepares the cart even
    // when the scanner was opened without one.
    own.preparedFor = null;
    // Where prices are still awaited, the cart is set up in `prepareScannerCart`, after they have
    // come.
    if (!entry.awaitsPrices) emptyScannerCart(own);
    entry.change({
      productEntryOpenContext,
      barcodeScannerPreparing: true,
      barcodeScannerVisible: true,
    });
    prepareBarcodeScanner();
    entry.page.setActiveTab('selected');
    entry.page.onBarcodeScannerVisibleChange?.(true);
  }

  function emptyScannerCart(own: ProductEntrySession): void {
    entry.prepareCart(own);
    const { multiWarehouseEnabled, defaultWarehouseId, selectWarehouse } = entry.cart;
    if (multiWarehouseEnabled && defaultWarehouseId) selectWarehouse(defaultWarehouseId);
  }

  /** The cart takes the order's lines, so that a scan adds to them. It may run anew: the currency completes the context. */
  async function prepareScannerCart(own: ProductEntrySession): Promise<void> {
    const context = entry.state.productEntryOpenContext;
    // Noted before the first wait, so that a further `followContext` with the same context doesn't
    // start a second run.
    own.preparedFor = context;
    const isLatest = preparations.next();
    // To be asked after each wait: once a newer run has begun or the session has ended, this one
    // must leave cart and state alone.
    const isWanted = () => isLatest() && entry.isRunning(own);
    if (!own.isCartPrepared) {
      await entry.latePrices();
      if (!isWanted()) return;
      emptyScannerCart(own);
    }
    if (!own.isCurrencyRead && entry.isOrderType('stock-in-order') && lacksCurrencyTexts(context)) {
      // Set before the query, so it is tried once per session. If it fails or finds no symbol, the
      // next round goes on regardless instead of asking for ever.
      own.isCurrencyRead = true;
      const currency = await fetchStockInOrderCurrencyById(entry.page.executeSql, context?.currencyId).catch(
        () => undefined,
      );
      if (!isWanted()) return;
      // The context's own text goes first, then the one that was read. With neither, an id of "2"
      // also serves as the name, and the symbol is looked up by that name.
      const currencyName = firstTextValue(context?.currencyName, currency?.value, context?.currencyId);
      const currencySymbol = firstTextValue(
        context?.currencySymbol,
        currency?.symbol,
        currencySymbolForIdOrNo(currencyName),
      );
      // The cart has it once it is drawn.
      entry.change({ productEntryOpenContext: { ...context, currencyName, currencySymbol } });
      // The changed context is a new object and no longer equals `preparedFor`, so the next
      // `followContext` starts the round that fills the cart.
      return;
    }
    try {
      // A failure here is logged and the scanner still becomes ready; otherwise
      // `barcodeScannerPreparing` would stay on.
      await entry.restore(own, entry.linesToEnter(), {
        restoreFromDraft: !entry.isOrderType('stock-in-order'),
        // What is scanned comes from the default warehouse, wherever the order's lines do.
        selectedWarehouseId: entry.cart.selectedWarehouseId,
      });
    } catch (error) {
      // What the cart lacks stays in the order as it is.
      console.warn('[productEntry]', error);
    }
    if (!isWanted()) return;
    entry.cart.showAllSkuRows();
    // Taken after the lines are in and the rows are shown, so the version stands for the cart as
    // it was filled and not for something scanned.
    own.committedVersion = entry.cart.changeVersion;
    entry.change({ barcodeScannerPreparing: false });
  }

  function commitBarcodeCartToDraft(): boolean {
    // Without prices nothing is committed, and `false` keeps `closeBarcodeScanner` from closing.
    if (!entry.hasPrices()) return false;
    if (entry.session) entry.commitSession(entry.session);
    entry.cart.discardUnselectedProductPrices();
    return true;
  }

  function closeBarcodeScanner(): void {
    if (!entry.state.barcodeScannerVisible || !commitBarcodeCartToDraft()) return;
    // The commit above needs the session, so it may be ended no earlier than here.
    entry.session?.closing.abort();
    entry.session = undefined;
    entry.change({
      barcodeScannerVisible: false,
      barcodeScannerPreparing: false,
      productEntryOpenContext: undefined,
      cartFocusTarget: undefined,
    });
    entry.page.onBarcodeScannerVisibleChange?.(false);
    entry.page.onProductMasterRefreshRequest?.();
  }

  return {
    operations: {
      prepareBarcodeScanner,
      openBarcodeScanner,
      commitBarcodeCartToDraft,
      closeBarcodeScanner,
    },

    followContext() {
      const { session, state } = entry;
      // Compared by identity: the same context object does nothing, while a new one prepares again
      // even if its contents are equal.
      if (state.barcodeScannerVisible && session && session.preparedFor !== state.productEntryOpenContext) {
        void prepareScannerCart(session);
      }
    },
  };
}

/**
 * One blank text is enough. Without a usable id there is nothing to look up by, so blanks are then
 * accepted.
 */
function lacksCurrencyTexts(context: ProductEntryOpenContext | undefined): boolean {
  return (
    isUsableCurrencyId(context?.currencyId) &&
    (trimmedText(context?.currencyName) === '' || trimmedText(context?.currencySymbol) === '')
  );
}

/*
 * Gives the product entry of an order page its screenless controller. One shared entry core holds
 * the page and the state; the sheet, the scanner and the stock-in upkeep work beside it, and
 * callers act through the operations while they watch through read and subscribe. A caller hands
 * each newly drawn page to update, and calls the function that start returns when the page ends.
 * What is still pending is settled before the session is aborted.
 */
import { productSupplierData } from '#/order/lines/cartProduct';
import { isLockedByFunds, type OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { createStockInLineUpkeep } from './draftLineUpkeep';
import type { OrderProductEntryFlow } from './OrderProductEntryFlow';
import { sameSupplier } from './orderLineIdentities';
import { ProductEntryCore, type ProductEntryPage, type ProductEntryState } from './ProductEntryCore';
import { createProductSheet } from './productSheet';
import type { SaleHistoryRecord } from './saleHistory';
import { saleHistoryTarget } from './saleHistoryTarget';
import { createScannerEntry } from './scannerEntry';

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

export function createOrderProductEntryFlow(firstPage: ProductEntryPage): ProductEntryController {
  const entry = new ProductEntryCore(firstPage);
  const sheet = createProductSheet(entry);
  const scanner = createScannerEntry(entry);
  const upkeep = createStockInLineUpkeep();
  let upkeptLines: readonly OrderItem[] | undefined;

  // Answers with a message only for a stock-in order where no supplier was chosen and the
  // product's own supplier already has a line locked by funds; undefined means the product may be
  // chosen.
  async function getProductSelectionBlockedMessage({ id }: { id: string }): Promise<string | undefined> {
    // A supplier who was chosen by hand has been checked there.
    if (!entry.isOrderType('stock-in-order') || entry.supplier()) return undefined;
    const locked = entry.page.getDraft().items.filter(isLockedByFunds);
    const product = locked.length > 0 ? await entry.cart.getProductById(id) : null;
    const own = product && productSupplierData(product);
    return own && locked.some(line => sameSupplier(line, own)) ? t('supplier_product_locked') : undefined;
  }

  function handleSaleHistoryItemPress(record: SaleHistoryRecord, productId?: string): void {
    const target = saleHistoryTarget(record, productId, {
      orderType: entry.page.config.orderType,
      fixedConfig: entry.page.fixedConfig,
      isLegacySaleDetail: () => entry.page.resolveSalesOrderPage('view') === 'legacy-rn',
    });
    if (target === 'notice') entry.change({ returnHistoryNoticeVisible: true });
    else if (target === 'no-right') {
      useAppStore.getState().actions.showToast({ message: t('No permissions') });
    } else if (target) {
      // What was picked goes into the draft before another screen is opened.
      entry.commitProductCartToDraft();
      const { navigation } = entry.page;
      (navigation?.push ?? navigation?.navigate)?.(...target);
    }
  }

  return {
    read: entry.memory.getState,
    subscribe: entry.memory.subscribe,
    operations: {
      ...sheet,
      ...scanner.operations,
      commitProductCartToDraft: () => entry.commitProductCartToDraft(),
      getProductSelectionBlockedMessage,
      async handleProductSelectionContentLoadingStart() {},
      handleProductAdded: () => entry.page.setActiveTab('selected'),
      dismissReturnHistoryNotice: () => entry.change({ returnHistoryNoticeVisible: false }),
      handleSaleHistoryItemPress,
      // The key goes up by one each time, 1 and then 2, so asking twice for the same target still
      // changes the state.
      handleBarcodeProductAddedFocusTarget: target =>
        entry.change({
          cartFocusTarget: { ...target, requestKey: (entry.state.cartFocusTarget?.requestKey ?? 0) + 1 },
        }),
    },

    update(nextPage) {
      // The page must be replaced first: the draft and the upkeep below are read from entry.page.
      entry.page = nextPage;
      scanner.followContext();
      entry.commitStockAdjustment();
      entry.commitLatePrices();
      const { items } = entry.page.getDraft();
      // Compared by identity: a redraw with the same items array runs no upkeep, while the first
      // update does run it.
      if (items !== upkeptLines) {
        upkeptLines = items;
        upkeep.run({ ...entry.page, cart: entry.cart });
      }
    },

    settle: () => entry.settle(),

    start() {
      scanner.operations.prepareBarcodeScanner();
      return () => {
        // Settling comes before the abort, so that what is still pending reaches the order while
        // the session is open.
        entry.settle();
        entry.session?.closing.abort();
        upkeep.stop();
        entry.page.onBarcodeScannerVisibleChange?.(false);
      };
    },
  };
}

/*
 * Opens and closes the sheet that edits an order's products, with each opening kept as a session
 * in the shared entry core. Restoring puts the order's existing lines into the cart, either for
 * one product at a time or for a chosen block. Since the user may close the sheet or open another
 * during a wait, the session is checked again before its state is changed. Closing aborts the
 * session's signal at once, but the order is written and the session cleared only when the page is
 * at rest.
 */
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import { orderItemsHaveSameProduct, productWithFallbackOrderItem } from '#/order/lines/cartProduct';
import { orderItemCartRowIdentity } from '#/order/lines/skuRows';
import type { ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { withLoadingToast } from '#/store/withLoadingToast';
import type { OrderProductEntryFlow } from './OrderProductEntryFlow';
import { ORDER_PRODUCT_CART_REQUEST_CANCELLED } from './orderProductCartErrors';
import type { ProductEntryCore } from './ProductEntryCore';
import { blockLines, linesOfProductGroup } from './productEntryLines';

/** The sheet in which products are chosen, or those of the order are entered anew. */
export type ProductSheet = Pick<
  OrderProductEntryFlow,
  | 'openProductSelection'
  | 'prepareProductSelectionCart'
  | 'openProductSelectionWithOrderItems'
  | 'closeProductSelection'
>;

export function createProductSheet(entry: ProductEntryCore): ProductSheet {
  function openProductSelection(productEntryOpenContext?: ProductEntryOpenContext): void {
    // A sheet closed just before may still have its finish waiting in pendingCommit. Run after
    // begin, it would clear the new session.
    entry.flushPendingSelectionCommit();
    const own = entry.begin('product-list');
    entry.change({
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
    const own = entry.session;
    // Throws the cancelled error unless the session exists, still runs and, where a signal is
    // given, is the one that owns it. It is called again after each wait that comes before the
    // restore.
    const ensureRunning = () => {
      if (!own || !entry.isRunning(own) || (signal && signal !== own.closing.signal)) {
        throw new Error(ORDER_PRODUCT_CART_REQUEST_CANCELLED);
      }
      return own;
    };
    const running = ensureRunning();
    // The cart is emptied when the user gets other warehouses: typed anew, its lines would stand beside the old ones.
    const isInCart = entry.cart.selectedProducts.some(({ product }) => product.id === restoreProductId);
    // Skipped only when the product was restored in this session and is still in the cart;
    // otherwise it is entered again.
    if (isInCart && running.restoredProductIds.has(restoreProductId)) return;
    if (entry.awaitsPrices) {
      await entry.latePrices();
      ensureRunning();
    }
    if (!running.isCartPrepared) entry.prepareCart(running);
    try {
      let lines = entry.linesToEnter();
      if (entry.isOrderType('return-order') && entry.page.mode === 'edit') {
        const { getProductById } = entry.cart;
        lines = await linesOfProductGroup(lines, restoreProductId, restoreProductNo, getProductById);
        ensureRunning();
      }
      const namesProduct = entry.isOrderType('sales-order', 'return-order') && restoreProductNo !== undefined;
      await entry.restore(running, lines, {
        restoreFromDraft: true,
        restoreProductId,
        ...(namesProduct && { restoreProductNo, selectedWarehouseId: entry.cart.selectedWarehouseId }),
      });
      // Reached only if restore didn't throw, so a failed product is tried again at the next call.
      if (entry.isRunning(running)) running.restoredProductIds.add(restoreProductId);
    } finally {
      // Runs after a failure too, so the sheet doesn't stay in its preparing state; another
      // session's state is left alone.
      if (entry.isRunning(running)) {
        entry.cart.showAllSkuRows();
        entry.change({ productSelectionPreparing: false });
      }
    }
  }

  async function openProductSelectionWithOrderItems(payload: ProductHeaderPressPayload): Promise<void> {
    entry.flushPendingSelectionCommit();
    entry.change({ productEntryOpenContext: undefined });
    if (entry.awaitsPrices) {
      const before = entry.session;
      await withLoadingToast(entry.latePrices());
      // The user has opened something else meanwhile.
      if (entry.session !== before) return;
    }
    // They may have been drawn before the last sheet's products were written.
    const current = new Map(entry.page.getDraft().items.map(line => [orderItemCartRowIdentity(line), line]));
    // Lines are taken as the draft has them now, and those no longer in it drop out: of three
    // pressed with one deleted since, two are entered. With none left, no session begins.
    const items = payload.items.flatMap(line => current.get(orderItemCartRowIdentity(line)) ?? []);
    if (items.length === 0) return;
    const own = entry.begin('product-block');
    const isReturn = entry.isOrderType('return-order');
    entry.prepareCart(own);
    // A return shows its sheet at once as preparing; other orders get theirs only at the end, when
    // the restore is over.
    entry.change({
      productSelectionSignal: own.closing.signal,
      productSelectionInitialStep: 'cart',
      productSelectionPreparing: isReturn,
      productSelectionVisible: isReturn,
    });

    const { lines, block, headerWarehouseId } = blockLines(
      { ...payload, items },
      {
        orderType: entry.page.config.orderType,
        mode: entry.page.mode,
        items: entry.page.getDraft().items,
        cart: entry.cart,
      },
    );
    // A failed restore counts as nothing restored: the sheet still opens, without the refresh
    // below.
    const restored = await entry
      .restore(own, lines, {
        originalItems: entry
          .originalItems()
          .filter(item => lines.some(line => orderItemsHaveSameProduct(item, line))),
        restoreFromDraft: true,
        refreshNetwork: isReturn,
        ...(headerWarehouseId && { selectedWarehouseId: headerWarehouseId }),
      })
      .catch(() => []);
    if (!entry.isRunning(own)) return;
    if (restored.length > 0) entry.cart.showAllSkuRows();
    // Recorded so that prepareProductSelectionCart doesn't enter these products a second time
    // while they are in the cart.
    for (const { id } of restored) own.restoredProductIds.add(id);
    own.committedVersion = entry.cart.changeVersion;

    const product = restored.at(-1);
    const line = block.at(-1);
    if (product && line) {
      const options = {
        quantity: 0,
        signal: own.closing.signal,
        ...(headerWarehouseId && { warehouseId: headerWarehouseId }),
      };
      try {
        // Stock-in orders look the product up first and combine it with the block's last line; if
        // nothing is found, the restored product is used.
        if (entry.isOrderType('stock-in-order')) {
          const stored = await entry.cart.getProductById(product.id, headerWarehouseId || undefined);
          const known = stored ? productWithFallbackOrderItem(stored, line, true) : product;
          await entry.cart.addProduct(known, options);
        } else await entry.cart.addProductById(product.id, product, options);
      } catch {
        // The lines are in the cart; only its figures are not the newest.
      }
    }
    if (entry.isRunning(own))
      entry.change({ productSelectionPreparing: false, productSelectionVisible: true });
  }

  // Answers false only when the sheet has to stay open for its prices; with no sheet open the
  // answer is true.
  function closeProductSelection(): boolean {
    const { productSelectionVisible, productSelectionPreparing } = entry.state;
    const own = entry.session;
    if (!productSelectionVisible || !own) return true;
    // While the cart is still being prepared, prices don't hold the sheet open, as finish then
    // commits nothing.
    if (!productSelectionPreparing && !entry.hasPrices()) return false;
    own.closing.abort();
    // The order's page draws anew with its lines, which would hold up the sheet that slides away.
    const finish = () => {
      // finish acts only while it is the one waiting, and takes itself out first, so a second call
      // does nothing and a later sheet isn't touched.
      if (entry.pendingCommit !== finish) return;
      entry.pendingCommit = undefined;
      if (!productSelectionPreparing) entry.commitSession(own);
      entry.session = undefined;
      entry.change({ productSelectionCommitPending: false, productEntryOpenContext: undefined });
      entry.page.onProductMasterRefreshRequest?.();
    };
    entry.pendingCommit = finish;
    entry.change({
      productSelectionVisible: false,
      productSelectionPreparing: false,
      productSelectionCommitPending: true,
    });
    entry.page.whenAtRest(finish);
    return true;
  }

  return {
    openProductSelection,
    prepareProductSelectionCart,
    openProductSelectionWithOrderItems,
    closeProductSelection,
  };
}

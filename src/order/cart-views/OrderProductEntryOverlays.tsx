/*
 * Draws the two ways of filling an order's cart, the selection sheet and the barcode scanner, and
 * wires both to one flow. It holds no state: what is visible, what is being prepared and what a
 * close does all come from the flow, and user actions go back to it through the callbacks.
 */
import { Suspense } from 'react';
import { LazyOrderBarcodeScanner, OrderBarcodeScannerFallback } from '#/order/cart/LazyOrderBarcodeScanner';
import type { OrderProductEntryFlow } from '#/order/cart/OrderProductEntryFlow';
import type { ProductSaleHistoryContext } from '#/order/cart/saleHistory';
import type { OrderType } from '#/order/lines/saleInfo';
import { OrderProductSelectionSheet } from './OrderProductSelectionSheet';
import { ScannedProductCart } from './ScannedProductCart';

interface Props {
  flow: OrderProductEntryFlow;
  orderType: OrderType;
  historyContext: ProductSaleHistoryContext;
}

/** The sheet and the scanner over an order's page. */
export function OrderProductEntryOverlays({ flow, orderType, historyContext }: Props) {
  // These go to the sheet and the scanner alike, so both work on the same cart, apply the same
  // check that can block a product and treat a press on a past sale the same way.
  const { productCart, cartFocusTarget, getProductSelectionBlockedMessage, handleSaleHistoryItemPress } =
    flow;
  // The sheet stays mounted and is switched by its visible prop, which lets it follow its own
  // opening and closing. The scanner is mounted just while it is visible, so its state ends with
  // each closing; Suspense shows the fallback until its component can be drawn. Closing the
  // scanner and closing its cart are separate callbacks, since the cart's lines are committed to
  // the draft by the latter.
  return (
    <>
      <OrderProductSelectionSheet
        orderType={orderType}
        visible={flow.productSelectionVisible}
        interactionDisabled={flow.productSelectionPreparing}
        initialStep={flow.productSelectionInitialStep}
        selectionSignal={flow.productSelectionSignal}
        cart={productCart}
        cartFocusTarget={cartFocusTarget}
        historyContext={historyContext}
        onClose={flow.closeProductSelection}
        onContentLoadingStart={flow.handleProductSelectionContentLoadingStart}
        onBeforeCartOpen={flow.prepareProductSelectionCart}
        onProductAdded={flow.handleProductAdded}
        getProductSelectionBlockedMessage={getProductSelectionBlockedMessage}
        onBeforeWarehouseChange={flow.commitProductCartToDraft}
        onSaleHistoryItemPress={handleSaleHistoryItemPress}
      />
      {flow.barcodeScannerVisible && (
        <Suspense fallback={<OrderBarcodeScannerFallback />}>
          <LazyOrderBarcodeScanner
            CartView={ScannedProductCart}
            cart={productCart}
            supplierId={flow.barcodeSupplierId}
            preparing={flow.barcodeScannerPreparing}
            cartFocusTarget={cartFocusTarget}
            historyContext={historyContext}
            getProductSelectionBlockedMessage={getProductSelectionBlockedMessage}
            onClose={flow.closeBarcodeScanner}
            onCartClose={flow.commitBarcodeCartToDraft}
            onProductAddedFocusTarget={flow.handleBarcodeProductAddedFocusTarget}
            onSaleHistoryItemPress={handleSaleHistoryItemPress}
          />
        </Suspense>
      )}
    </>
  );
}

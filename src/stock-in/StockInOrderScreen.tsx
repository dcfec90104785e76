/*
 * Sets up the stock-in screen: the order's configuration, the tagging and the workflow provider
 * around the page. The tagging hook runs outside the provider, so the provider can take its save
 * and overlay callbacks; the page inside hands the order back to it. The supplier popup and the
 * import panel lie over the page as overlays and share that same tagging state.
 */
import { useEffect, useState } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { tellOpener } from '#/order/saved/tellOpener';
import { documentViewActions } from '#/order/workflow/documentViewActions';
import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { OrderWorkflowProvider } from '#/order/workflow/OrderWorkflowProvider';
import { resolveOrderMode } from '#/order/workflow/orderRoute';
import { showToast } from '#/store/showToast';
import type { ScreenProps } from '#/ui/ScreenProps';
import { StockInImportPanel } from './StockInImportPanel';
import { StockInOrderPage } from './StockInOrderPage';
import { StockInSupplierSelectionPopup } from './StockInSupplierSelectionPopup';
import { runStockInDocumentAction } from './stockInDocumentActions';
import { stockInOrderConfig } from './stockInOrderConfig';
import { stockInWarehouseEnabled } from './stockInWarehouses';
import { useStockInTags } from './useStockInTags';

interface StockInOrderParams extends OrderScreenParams {
  /** The same as `id`; only the list sends it. */
  instock_id?: string | number;
  /** For the first new order of the screen. */
  receiptNo?: string;
  /** The scanned sale brought no new product. */
  saleProductAlreadyExists?: boolean;
  /** After each save, and after the order has been deleted. */
  onRefresh?: () => void;
}

/**
 * Adds this screen to the shared route table, which is what gives `ScreenProps<'StockInOrder'>`
 * its parameters. They may be undefined, so the code below reads them with `?.`.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    StockInOrder: StockInOrderParams | undefined;
  }
}

/**
 * Built once for all renders. The first callback shares the order by WeChat and the second prints
 * it, both through the same runner that the page uses.
 */
const viewActions = documentViewActions(
  (_, draft) => runStockInDocumentAction(draft, 'wechat'),
  draft => runStockInDocumentAction(draft, 'print'),
);

export function StockInOrderScreen({ navigation, route }: ScreenProps<'StockInOrder'>) {
  const { params } = route;
  const { objectForNestedKeyPath } = useAppFixedConfig();
  // One for the screen's life: the order is loaded anew whenever the configuration is another.
  const [config] = useState(() => withReceiptNoOnce(stockInOrderConfig));
  // The copy turns missing parameters into an empty object, so the hook need not deal with
  // undefined.
  const tags = useStockInTags(resolveOrderMode(params?.mode), { ...params });
  useExistingProductNotice(params?.saleProductAlreadyExists === true);
  return (
    <OrderWorkflowProvider
      config={config}
      navigation={navigation}
      route={route}
      viewActions={viewActions}
      renderHeaderInScreen={true}
      onBlockingOverlayChange={tags.onBlockingOverlayChange}
      beforeSave={tags.beforeSave}
      externalOverlay={
        <>
          <StockInSupplierSelectionPopup {...tags.supplierPopup} />
          <StockInImportPanel tags={tags} />
        </>
      }
    >
      <StockInOrderPage
        navigation={navigation}
        tags={tags.controls}
        warehouseEnabled={stockInWarehouseEnabled(objectForNestedKeyPath)}
        onDocumentAction={runStockInDocumentAction}
        onDeleted={() => void tellOpener(params?.onRefresh)}
      />
    </OrderWorkflowProvider>
  );
}

/** A scanned receipt's number belongs to the first order that is begun here, not to the next one. */
function withReceiptNoOnce(config: OrderWorkflowConfig): OrderWorkflowConfig {
  // The flag lives in this closure, so wrapping the configuration again on a later render would
  // forget that the number was used; that is why the screen keeps the result in state. The shared
  // configuration is copied, not changed.
  const { loadCreateDraft } = config;
  let isUsed = false;
  return {
    ...config,
    // The first load gets the route parameters whole, for instance with `receiptNo` 'A1'; a later
    // one gets `further`, the same without the number. The other parameters are passed on each
    // time.
    async loadCreateDraft(request) {
      const { receiptNo, ...further } = request.routeParams;
      const defaults = await loadCreateDraft?.({
        ...request,
        routeParams: isUsed ? further : request.routeParams,
      });
      // Set only after the load has succeeded: if it throws, the number is still there for the
      // next try.
      isUsed = true;
      return defaults;
    },
  };
}

function useExistingProductNotice(isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => showToast(t('instock_scan_sale_product_already_exists'), 1000), 1000);
    return () => clearTimeout(timer);
  }, [isWanted]);
}

/*
 * Entry point of the sales order route: it turns the route params into a workflow and places the
 * order page inside it. Tag reading is set up here, above the provider, because the provider needs
 * its hooks for saving and overlays, while the page below gets the controls. The panel of tag
 * exceptions is drawn as an overlay of the provider and is fed from that same tag state.
 */
import { useEffect, useState } from 'react';
import { AppShare } from '#/bridge/AppShare';
import { StorageImportAssociation } from '#/import-association/StorageImportAssociation';
import { salesOrderRfidExceptionsToImportedGroups } from '#/import-association/soldTagGroups';
import { documentViewActions } from '#/order/workflow/documentViewActions';
import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { OrderWorkflowProvider } from '#/order/workflow/OrderWorkflowProvider';
import { resolveOrderMode } from '#/order/workflow/orderRoute';
import type { ScreenProps } from '#/ui/ScreenProps';
import { trimmedText } from '#/utils/textOf';
import { SalesOrderPage } from './SalesOrderPage';
import { salesOrderConfig } from './salesOrderConfig';
import { useSalesOrderTags } from './useSalesOrderTags';

interface SalesOrderParams extends OrderScreenParams {
  copy_sale_order?: string;
  copySaleOrder?: string;
  /** Begun on the page of this customer. */
  fromClientDetail?: boolean;
  clientID?: string | number;
  clientName?: string;
  /** Told by the sale history. */
  fromSaleHistory?: unknown;
}

/**
 * Makes SalesOrder a known route, so that its params are type-checked. They may be undefined,
 * hence the params?. reads below.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    SalesOrder: SalesOrderParams | undefined;
  }
}

/**
 * Built once for the module, so the provider gets the same object on each render.
 */
const viewActions = documentViewActions(id =>
  AppShare.share({ resource: { type: 'salesOrder', id }, target: 'wechat' }),
);

export function SalesOrderScreen({ navigation, route }: ScreenProps<'SalesOrder'>) {
  const { params } = route;
  // Callers spell this param in three ways. The first one that is neither null nor undefined wins:
  // productID '7' with product_id '8' gives '7'.
  const productId = params?.productId ?? params?.productID ?? params?.product_id;
  const [deleteConfirmationRequested, setDeleteConfirmationRequested] = useState(false);
  // The mode is worked out from the params directly, since the workflow context doesn't exist yet
  // at this level.
  const tags = useSalesOrderTags(resolveOrderMode(params?.mode));
  // Logs the names of the params, not their values, again whenever the params object changes.
  useEffect(() => console.log('[SalesOrderScreen] enter', Object.keys(params ?? {})), [params]);
  // With a product id, the workflow finds it under the one name productId, whichever spelling came
  // in; without one, the params object is passed on untouched. For the page a blank id becomes
  // undefined, so no product is focused.
  return (
    <OrderWorkflowProvider
      config={salesOrderConfig}
      navigation={navigation}
      route={{ params: productId === undefined ? params : { ...params, productId } }}
      viewActions={viewActions}
      renderHeaderInScreen={true}
      onBlockingOverlayChange={tags.onBlockingOverlayChange}
      beforeSave={tags.beforeSave}
      externalOverlay={
        <StorageImportAssociation
          visible={tags.isPanelOpen}
          closeDuration={0}
          onClose={tags.closePanel}
          importedLabel="已售"
          importedCount={tags.exceptions.length}
          importedGroups={salesOrderRfidExceptionsToImportedGroups(tags.exceptions)}
          showFooter={false}
          onAddImportedProducts={tags.accept}
        />
      }
    >
      <SalesOrderPage
        navigation={navigation}
        tags={tags.controls}
        deleteConfirmationRequested={deleteConfirmationRequested}
        onDeleteConfirmationChange={setDeleteConfirmationRequested}
        focusProductId={trimmedText(productId) || undefined}
      />
    </OrderWorkflowProvider>
  );
}

/*
 * Sets up the workflow around the page of one return order: configuration, saving hooks, the panel
 * of returned tags and the state of its popups. The workflow provider gets the configuration and
 * the tag hooks, and the page inside it gets the controls. Two switches live here because they are
 * set in one place and read in another: the picker is opened by a field of the configuration but
 * drawn by the page. After a deletion the page reports here, and the opener is told through the
 * route's onRefresh.
 */
import { useEffect, useState } from 'react';
import { AppShare } from '#/bridge/AppShare';
import { StorageImportAssociation } from '#/import-association/StorageImportAssociation';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { documentViewActions } from '#/order/workflow/documentViewActions';
import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { OrderWorkflowProvider } from '#/order/workflow/OrderWorkflowProvider';
import { resolveOrderMode } from '#/order/workflow/orderRoute';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { trimmedText } from '#/utils/textOf';
import { ReturnOrderPage } from './ReturnOrderPage';
import { returnOrderConfig } from './returnOrderConfig';
import { useReturnedTagGroups } from './useReturnedTagGroups';
import { useReturnOrderTags } from './useReturnOrderTags';

interface ReturnOrderParams extends OrderScreenParams {
  /** Without a kind after each save. */
  onRefresh?: (kind?: 'deleted') => void;
}

/**
 * Adds the route to the app-wide list, which is what lets ScreenProps<'ReturnOrder'> type the
 * params. They may be missing, hence the optional access below.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ReturnOrder: ReturnOrderParams | undefined;
  }
}

/**
 * Made once outside the component, so the provider gets the same object on each drawing.
 */
const viewActions = documentViewActions(id =>
  AppShare.share({ resource: { type: 'returnSaleOrder', id }, target: 'wechat' }),
);

export function ReturnOrderScreen({ navigation, route }: ScreenProps<'ReturnOrder'>) {
  const t = useTranslate();
  const { params } = route;
  const [isPickerOpen, setPickerOpen] = useState(false);
  const [deleteConfirmationRequested, setDeleteConfirmationRequested] = useState(false);
  // Its exceptions feed the panel below, its two hooks go to the provider and its controls to the
  // page, so all of them must come from this one call.
  const tags = useReturnOrderTags(resolveOrderMode(params?.mode));
  // One for the screen's life: the order is loaded anew whenever the configuration is another.
  const [config] = useState(() => withRelatedSalesPress(returnOrderConfig, () => setPickerOpen(true)));
  const returnedGroups = useReturnedTagGroups(tags.exceptions, tags.isPanelOpen);
  // Logs the names of the params, not their values, on entering and whenever the params change.
  useEffect(() => console.log('[ReturnOrderScreen] enter', Object.keys(params ?? {})), [params]);

  // The product to focus may come under three spellings, of which the first that is neither null
  // nor undefined counts; a blank one ends up as undefined.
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
        <StorageImportAssociation
          visible={tags.isPanelOpen}
          onClose={tags.closePanel}
          unlinkedCount={0}
          importedCount={tags.exceptions.length}
          importedGroups={returnedGroups}
          importedGroupOrder="source"
          importedLabel={t('refunded')}
          showImportedAdd={true}
          compactImportedProducts={true}
          showFooter={false}
          requireSupplierForImportedAdd={false}
          onAddImportedProducts={tags.accept}
        />
      }
    >
      <ReturnOrderPage
        navigation={navigation}
        focusProductId={
          trimmedText(params?.productId ?? params?.productID ?? params?.product_id) || undefined
        }
        tags={tags.controls}
        relatedSalesOrderPickerVisible={isPickerOpen}
        onCloseRelatedSalesOrderPicker={() => setPickerOpen(false)}
        deleteConfirmationRequested={deleteConfirmationRequested}
        onDeleteConfirmationChange={setDeleteConfirmationRequested}
        onDeleted={() => {
          // Route params are only typed, not checked at run time, so the callback is tested before
          // the call.
          if (typeof params?.onRefresh === 'function') params.onRefresh('deleted');
        }}
      />
    </OrderWorkflowProvider>
  );
}

/**
 * Copies the configuration down to the one field instead of changing it, since returnOrderConfig
 * is shared and would otherwise keep the handler of one screen. The other fields are passed on as
 * the same objects. A configuration without a moreForm stays without one.
 */
function withRelatedSalesPress(config: OrderWorkflowConfig, onPress: () => void): OrderWorkflowConfig {
  return {
    ...config,
    moreForm: config.moreForm?.map(section => ({
      ...section,
      fields: section.fields.map(field =>
        // Labels follow the language, which a copy would not.
        field.key === 'relatedSalesOrders' ? { ...field, onPress } : field,
      ),
    })),
  };
}

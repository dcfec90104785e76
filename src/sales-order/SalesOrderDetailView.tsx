/*
 * Puts together the page of a saved sales order: its lines and sums, the sheet of actions, the
 * question before deletion and the image preview. A loading overlay stands in until the config is
 * loaded or has failed to load. With `popupOnly` the sheet is returned alone. Deletion runs from
 * the sheet through the hook to a request, and success is then published.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppEvent } from '#/bridge/AppEvent';
import { openPageWithContext } from '#/bridge/nativeRouter';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { type DeletionRequests, useSavedOrderDeletion } from '#/order/saved/useSavedOrderDeletion';
import { useImagePreview } from '#/order/workflow/page/useImagePreview';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { textOf, trimmedText } from '#/utils/textOf';
import { publishSourceOfSalesOrder } from './publishSavedSalesOrder';
import { SalesOrderDetailLines } from './SalesOrderDetailLines';
import { SalesOrderSheet, type SalesOrderSheetProps } from './SalesOrderSheet';
import { deleteSaleOrder } from './saleOrderService';

interface Props extends SalesOrderSheetProps, DeletionRequests {
  /** The product to begin with. */
  focusProductId?: string;
}

/** A saved sales order, to be read, printed, shared, changed, copied and deleted; or only the sheet after a save. */
export function SalesOrderDetailView({
  deleteConfirmationRequested,
  onDeleteConfirmationDismissed,
  focusProductId,
  ...sheet
}: Props) {
  const { draft, navigation, popupOnly = false } = sheet;
  const newestConfig = useAppFixedConfig();
  // Settings that change while the order is read would move what the user looks at.
  const [config, setConfig] = useState(newestConfig);
  // Setting state during the render makes React start it over with the new value. The comparison
  // ends that cycle, and once a config with data is held, later ones are ignored.
  if (!config.rawData && config !== newestConfig) setConfig(newestConfig);
  const { preview, showImages } = useImagePreview();
  const { askToDelete, deleteQuestion } = useSavedOrderDeletion({
    orderId: trimmedText(draft.document.meta.id),
    navigation,
    deleteConfirmationRequested,
    onDeleteConfirmationDismissed,
    remove: id => removeOrder(id, draft),
  });

  // A failed load goes on without data, as waiting longer would leave the user with the overlay.
  if (!config.rawData && !config.loadFailed) return <LoadingOverlay visible={true} />;
  const read = config.objectForNestedKeyPath;
  const actions = <SalesOrderSheet {...sheet} read={read} onDelete={askToDelete} />;
  if (popupOnly) return actions;

  return (
    <View style={styles.view}>
      <SalesOrderDetailLines
        draft={draft}
        config={config}
        navigation={navigation}
        focusProductId={focusProductId}
        onPreview={showImages}
        onProductPress={openProduct}
      />
      {actions}
      {deleteQuestion}
      {preview}
    </View>
  );
}

/**
 * Passes on only the fields that hold text, so id "3" with an empty number sends the id alone.
 * With neither, no page is opened.
 */
function openProduct({ productId, productNo }: { productId?: unknown; productNo?: unknown }): void {
  const product = {
    ...(trimmedText(productId) !== '' && { productId }),
    ...(trimmedText(productNo) !== '' && { productNo }),
  };
  if (Object.keys(product).length === 0) return;
  // No caller waits for this promise, so a failure is caught and logged here.
  openPageWithContext('NativeSaleOrderDetail', 'toProductDeAction', product).catch(error =>
    console.warn('[SalesOrderDetailView]', error),
  );
}

/** The request shows its failure itself. */
async function removeOrder(id: string, draft: OrderDraft): Promise<boolean> {
  const { status } = await deleteSaleOrder({ id });
  // Any status but "1" counts as not deleted: the caller gets false and nothing is published.
  if (textOf(status) !== '1') return false;
  // Published only after the server has confirmed, first for the order itself and then for its
  // source.
  await AppEvent.publish({ name: 'sales-order.changed', payload: { id, action: 'deleted' } });
  await publishSourceOfSalesOrder(draft);
  return true;
}

const styles = StyleSheet.create({
  view: { flex: 1 },
});

import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppEvent } from '#/bridge/AppEvent';
import { openPageWithContext } from '#/bridge/nativeRouter';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import {
  type ImagePreview,
  SelectedProductImagePreview,
} from '#/order/workflow/page/SelectedProductImagePreview';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { textOf, trimmedText } from '#/utils/textOf';
import { publishSourceOfSalesOrder } from './publishSavedSalesOrder';
import { SalesOrderDetailLines } from './SalesOrderDetailLines';
import { SalesOrderSheet, type SalesOrderSheetProps } from './SalesOrderSheet';
import { deleteSaleOrder } from './saleOrderService';

interface Props extends SalesOrderSheetProps {
  /** Asked from outside whether to delete the order. */
  deleteConfirmationRequested?: boolean;
  onDeleteConfirmationDismissed?: () => void;
  /** The product to begin with. */
  focusProductId?: string;
}

/** A saved sales order, to be read, printed, shared, changed, copied and deleted; or only the sheet after a save. */
export function SalesOrderDetailView({
  deleteConfirmationRequested = false,
  onDeleteConfirmationDismissed,
  focusProductId,
  ...sheet
}: Props) {
  const { draft, navigation, popupOnly = false } = sheet;
  const t = useTranslate();
  const newestConfig = useAppFixedConfig();
  // Settings that change while the order is read would move what the user looks at.
  const [config, setConfig] = useState(newestConfig);
  if (!config.rawData && config !== newestConfig) setConfig(newestConfig);
  const [preview, setPreview] = useState<ImagePreview>();
  const [asksToDelete, setAsksToDelete] = useState(false);
  const deleteOrder = useDeleteOrder(draft, navigation);

  if (!config.rawData && !config.loadFailed) return <LoadingOverlay visible={true} />;
  const read = config.objectForNestedKeyPath;
  const actions = <SalesOrderSheet {...sheet} read={read} onDelete={() => setAsksToDelete(true)} />;
  if (popupOnly) return actions;

  function dismissQuestion() {
    setAsksToDelete(false);
    if (deleteConfirmationRequested) onDeleteConfirmationDismissed?.();
  }

  return (
    <View style={styles.view}>
      <SalesOrderDetailLines
        draft={draft}
        config={config}
        navigation={navigation}
        focusProductId={focusProductId}
        onPreview={(urls, index) => setPreview({ images: urls.map(productOriginalImageUrl), index })}
        onProductPress={openProduct}
      />
      {actions}
      <ConfirmDialog
        visible={asksToDelete || deleteConfirmationRequested}
        message={t('sure_to_delete_it')}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={dismissQuestion}
        onConfirm={() => {
          dismissQuestion();
          void deleteOrder();
        }}
      />
      {preview && <SelectedProductImagePreview preview={preview} onClose={() => setPreview(undefined)} />}
    </View>
  );
}

function openProduct({ productId, productNo }: { productId?: unknown; productNo?: unknown }): void {
  const product = {
    ...(trimmedText(productId) !== '' && { productId }),
    ...(trimmedText(productNo) !== '' && { productNo }),
  };
  if (Object.keys(product).length === 0) return;
  openPageWithContext('NativeSaleOrderDetail', 'toProductDeAction', product).catch(error =>
    console.warn('[SalesOrderDetailView]', error),
  );
}

/** Deletes the order, tells the other pages and leaves. The request shows its failure itself. */
function useDeleteOrder(draft: OrderDraft, navigation: AppNavigation | undefined): () => Promise<void> {
  const { smartGoBack } = useAppBridge();
  const isUnderWay = useRef(false);
  return async () => {
    const id = trimmedText(draft.document.meta.id);
    if (id === '' || isUnderWay.current) return;
    isUnderWay.current = true;
    const isDone = await isDeleted(id);
    isUnderWay.current = false;
    if (!isDone) return;
    await AppEvent.publish({ name: 'sales-order.changed', payload: { id, action: 'deleted' } });
    await publishSourceOfSalesOrder(draft);
    if (navigation) smartGoBack(navigation);
  };
}

async function isDeleted(id: string): Promise<boolean> {
  try {
    const { status } = await deleteSaleOrder({ id });
    return textOf(status) === '1';
  } catch (error) {
    console.warn('[SalesOrderDetailView]', error);
    return false;
  }
}

const styles = StyleSheet.create({
  view: { flex: 1 },
});

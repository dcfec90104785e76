/*
 * Joins the saved return's lines with the sheet of actions, the question before deletion and the
 * image preview. Pressing delete in the sheet only asks; the shared deletion hook calls remove,
 * which sends the request. With popupOnly the sheet is all that is drawn.
 */
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { isAccepted } from '#/network/answers';
import { type DeletionRequests, useSavedOrderDeletion } from '#/order/saved/useSavedOrderDeletion';
import { useImagePreview } from '#/order/workflow/page/useImagePreview';
import { trimmedText } from '#/utils/textOf';
import { ReturnOrderDetailLines } from './ReturnOrderDetailLines';
import { ReturnOrderSheet, type ReturnOrderSheetProps } from './ReturnOrderSheet';
import { deleteReturnOrder } from './returnOrderApi';

interface Props extends ReturnOrderSheetProps, DeletionRequests {
  /** The product to begin with. */
  focusProductId?: string;
  /**
   * Called only after the server has accepted the deletion.
   */
  onDeleted?: () => void;
}

/** A saved return order, to be read, printed, shared, changed and deleted; or only the sheet after a save. */
export function ReturnOrderDetailView({
  deleteConfirmationRequested,
  onDeleteConfirmationDismissed,
  focusProductId,
  onDeleted,
  ...sheet
}: Props) {
  const { draft, navigation, popupOnly = false } = sheet;
  const config = useAppFixedConfig();
  const { preview, showImages } = useImagePreview();
  const { askToDelete, deleteQuestion } = useSavedOrderDeletion({
    orderId: trimmedText(draft.document.meta.id),
    navigation,
    deleteConfirmationRequested,
    onDeleteConfirmationDismissed,
    async remove(id) {
      // A refused deletion returns false to the hook, and the owner isn't told that the order is
      // gone.
      const isGone = isAccepted(await deleteReturnOrder({ id }));
      if (isGone) onDeleted?.();
      return isGone;
    },
  });

  const actions = <ReturnOrderSheet {...sheet} read={config.objectForNestedKeyPath} onDelete={askToDelete} />;
  // This return has to stay below the hooks, which React needs to run in the same order on every
  // render.
  if (popupOnly) return actions;
  return (
    <View style={styles.view}>
      <ReturnOrderDetailLines
        draft={draft}
        config={config}
        navigation={navigation}
        focusProductId={focusProductId}
        onPreview={showImages}
      />
      {actions}
      {deleteQuestion}
      {preview}
    </View>
  );
}

const styles = StyleSheet.create({
  view: { flex: 1 },
});

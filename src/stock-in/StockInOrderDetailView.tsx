/*
 * Joins the saved order's lines with its action sheet, the question before deleting and the image
 * preview. Both the lines and the sheet get the same configuration, held from the first render. A
 * deletion asked for in the sheet goes through the shared deletion hook, which is given the
 * request to the server and the notices that follow it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppStockInOrder } from '#/bridge/AppStockInOrder';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { isAccepted } from '#/network/answers';
import { useSavedOrderDeletion } from '#/order/saved/useSavedOrderDeletion';
import { useImagePreview } from '#/order/workflow/page/useImagePreview';
import type { AppNavigation } from '#/ui/ScreenProps';
import { trimmedText } from '#/utils/textOf';
import { StockInOrderDetailLines } from './StockInOrderDetailLines';
import { StockInOrderSheet, type StockInOrderSheetProps } from './StockInOrderSheet';
import { deleteStorage } from './storageApi';

interface Props extends StockInOrderSheetProps {
  /** Before the page is left. */
  onDeleted: () => void;
  navigation: AppNavigation;
}

/** A saved stock-in, to be read, printed, shared, changed and deleted. */
export function StockInOrderDetailView({ onDeleted, navigation, ...sheet }: Props) {
  const { draft } = sheet;
  // Settings that change while the order is read would move what the user looks at.
  const [config] = useState(useAppFixedConfig());
  const { preview, showImages } = useImagePreview();
  const { askToDelete, deleteQuestion } = useSavedOrderDeletion({
    orderId: trimmedText(draft.document.meta.id),
    question: `确定删除 ${draft.orderNo}？`,
    navigation,
    // The order of steps matters: a refused deletion returns false before anyone is told. After an
    // accepted one the host is notified first, then the opener, and only then does true report
    // success.
    async remove(orderId) {
      if (!isAccepted(await deleteStorage({ id: orderId }))) return false;
      await AppStockInOrder.notifyChanged({ action: 'deleted', orderId });
      onDeleted();
      return true;
    },
  });
  // `config` and `onDelete` stand after the spread, so they win over anything of the same name in
  // the sheet's props.
  return (
    <View style={styles.view}>
      <StockInOrderDetailLines draft={draft} config={config} onPreview={showImages} />
      <StockInOrderSheet {...sheet} config={config} onDelete={askToDelete} />
      {deleteQuestion}
      {preview}
    </View>
  );
}

const styles = StyleSheet.create({
  view: { flex: 1 },
});

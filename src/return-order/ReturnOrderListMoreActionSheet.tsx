/*
 * Shows the menu for one listed return and carries out what is picked there. Sharing and printing
 * are done here, while editing and deleting go back to the caller. Each choice first tells the
 * sheet to close. Deleting is held back in a ref until the sheet has closed, so that its question
 * does not come up while the menu is still there.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import {
  deletePicture,
  editPicture,
  printInvoicePicture,
  printOrderPicture,
  wechatPicture,
  whatsappPicture,
} from '#/assets/appPictures';
import { AppPrint } from '#/bridge/AppPrint';
import { AppShare } from '#/bridge/AppShare';
import { quietly } from '#/order/saved/useSavedOrderSheet';
import { useTranslate } from '#/ui/language/useTranslate';
import { MoreActionSheet, type MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import type { ReturnOrderListItem } from './returnOrderListItem';

interface Props {
  item: ReturnOrderListItem;
  canEdit: boolean;
  canDelete: boolean;
  /** The sheet has gone. */
  onClose: () => void;
  onEdit: () => void;
  /** After `onClose`. */
  onRequestDelete: () => void;
}

/** What can be done with a listed return. It opens as soon as it is drawn. */
export function ReturnOrderListMoreActionSheet({
  item,
  canEdit,
  canDelete,
  onClose,
  onEdit,
  onRequestDelete,
}: Props) {
  const t = useTranslate();
  const sheet = useRef<MoreActionSheetHandle>(null);
  // Carries the choice from `press` to `closed`. A ref will do, since nothing drawn depends on it.
  const asksToDelete = useRef(false);
  // Lives as long as this component, so a sheet mounted anew starts with 'cn' again.
  const [language, setLanguage] = useState('cn');
  const resource = { type: 'returnSaleOrder', id: item.id } as const;

  // Waits a frame before opening. The cleanup cancels that frame if the component goes away first.
  useEffect(() => {
    const frame = requestAnimationFrame(() => sheet.current?.open({ animated: true }));
    return () => cancelAnimationFrame(frame);
  }, []);

  function closed() {
    runAfterStableLayout(() => {
      // Before the delete request, as `onRequestDelete` promises its caller.
      onClose();
      if (asksToDelete.current) onRequestDelete();
      asksToDelete.current = false;
    });
  }

  function press(key: string) {
    // Set before closing, because `closed` reads it. Any other key sets it to false.
    asksToDelete.current = key === 'delete';
    sheet.current?.handleClose();
    // Does not wait for the sheet to be gone, unlike deleting.
    if (key === 'edit') onEdit();
    if (key === 'wechat' || key === 'whatsapp') void quietly(() => AppShare.share({ resource, target: key }));
  }

  // The chosen language goes along with the order print alone; the invoice is requested without
  // one.
  function print(key: string) {
    sheet.current?.handleClose();
    void quietly(() =>
      AppPrint.print(
        key === 'order'
          ? { resource, printType: 'order', language }
          : { resource, printType: 'returnInvoice' },
      ),
    );
  }

  return (
    <MoreActionSheet ref={sheet} onClose={closed} popupStyle={styles.sheet}>
      <MoreActionSheetMenuContent
        actions={[
          ...(canEdit ? [{ key: 'edit', label: t('Edit'), icon: editPicture }] : []),
          ...(canDelete ? [{ key: 'delete', label: t('delete'), icon: deletePicture }] : []),
          { key: 'wechat', label: t('wechat_friend'), icon: wechatPicture },
          { key: 'whatsapp', label: 'WhatsApp', icon: whatsappPicture },
        ]}
        printActions={[
          { key: 'order', label: t('return_order'), icon: printOrderPicture },
          { key: 'returnInvoice', label: t('return_invoice'), icon: printInvoicePicture },
        ]}
        printTitle={t('Print')}
        language={language}
        onLanguageChange={setLanguage}
        onActionPress={({ key }) => press(key)}
        onPrintActionPress={({ key }) => print(key)}
      />
    </MoreActionSheet>
  );
}

const styles = StyleSheet.create({
  sheet: { backgroundColor: normalColors.pageBg, borderTopLeftRadius: 8, borderTopRightRadius: 8 },
});

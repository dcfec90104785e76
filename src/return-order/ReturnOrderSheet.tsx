/*
 * Offers what can be done with a saved return order: edit, delete, share and print, and right
 * after a save also where to go next. useSavedOrderSheet runs the opening and closing; the
 * functions here only decide what follows a press. Most presses go through leaveFor, deletion
 * through closeToDelete, and the choices after a save close the sheet themselves. A print request
 * from the owner skips the sheet and goes to the same print function.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import {
  deletePicture,
  editPicture,
  printInvoicePicture,
  printOrderPicture,
  wechatPicture,
  whatsappPicture,
} from '#/assets/appPictures';
import { AppPrint } from '#/bridge/AppPrint';
import { AppShare, type ShareRequest } from '#/bridge/AppShare';
import { type ConfigReader, firstConfigList } from '#/order/lines/configReading';
import { salesOrderSavedActions } from '#/order/saved/salesOrderSheetActions';
import { quietly, type SavedOrderSheetRequests, useSavedOrderSheet } from '#/order/saved/useSavedOrderSheet';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { MoreActionSheet } from '#/ui/sheet/MoreActionSheet';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import { trimmedText } from '#/utils/textOf';

export interface ReturnOrderSheetProps extends SavedOrderSheetRequests {
  /** Prints the order at once, without the sheet. */
  printRequested?: boolean;
  /**
   * Called before the printing starts, whether or not it succeeds. The owner should set
   * printRequested back here, or a later request goes unnoticed.
   */
  onPrintRequestHandled?: () => void;
  onStartNewOrder?: () => void;
  /** Without it the order can't be edited from here. */
  onEdit?: () => void;
  /**
   * Needed only for the way to the list after a save; without it that choice just closes the
   * sheet.
   */
  navigation?: AppNavigation;
}

interface Props extends ReturnOrderSheetProps {
  read: ConfigReader;
  onDelete: () => void;
}

/** The sheet of all that can be done with a saved return order. */
export function ReturnOrderSheet(props: Props) {
  const { draft, read, navigation, printRequested = false, onEdit } = props;
  const t = useTranslate();
  // Applies to the order print alone and is also what a print at once uses.
  const [language, setLanguage] = useState('cn');
  const { sheet, frame, isAfterSave, close, closeToDelete, leaveFor } = useSavedOrderSheet(props);
  const rights = firstConfigList(read, ['purview.ReturnSaleOrder']);
  const id = trimmedText(draft.document.meta.id);

  // Editing needs both the handler and the 'update' right, deleting only its right, while sharing
  // is there for everyone. With the rights ['delete'] the sheet shows delete, WeChat and WhatsApp,
  // even if onEdit is given.
  const actions = [
    ...(onEdit && rights.includes('update') ? [{ key: 'edit', label: t('Edit'), icon: editPicture }] : []),
    ...(rights.includes('delete') ? [{ key: 'delete', label: t('delete'), icon: deletePicture }] : []),
    { key: 'wechat', label: t('wechat_friend'), icon: wechatPicture },
    { key: 'whatsapp', label: 'WhatsApp', icon: whatsappPicture },
  ];
  const printActions = [
    { key: 'order', label: t('return_order'), icon: printOrderPicture },
    { key: 'returnInvoice', label: t('return_invoice'), icon: printInvoicePicture },
  ];

  function share(target: ShareRequest['target']) {
    // An order without an id has nothing to share yet, so the press does nothing. The two sharing
    // keys double as the targets, which is what the cast in pressAction relies on; a new action
    // needs a branch of its own there.
    if (id !== '') return AppShare.share({ resource: { type: 'returnSaleOrder', id }, target });
  }

  function print(printType: 'order' | 'returnInvoice') {
    if (id === '') return;
    const resource = { type: 'returnSaleOrder', id } as const;
    // The language is left out for the return invoice, not sent as undefined.
    return AppPrint.print({ resource, printType, ...(printType === 'order' && { language }) });
  }

  // An effect event sees the newest props and language without being a dependency, so a change of
  // either doesn't print again.
  const printAtOnce = useEffectEvent(() => {
    props.onPrintRequestHandled?.();
    quietly(() => print('order'));
  });
  // Runs when the request changes: going from false to true prints once, and staying true prints
  // no more.
  useEffect(() => {
    if (printRequested) printAtOnce();
  }, [printRequested]);

  function pressAction(key: string) {
    if (key === 'edit') leaveFor(() => onEdit?.());
    else if (key === 'delete') closeToDelete();
    else leaveFor(() => share(key as ShareRequest['target']));
  }

  // Staying on the order just closes the sheet. The other two close it with isTold first and then
  // move on; any key but 'detail' and 'list' starts a new order.
  function pressAfterSave(key: string) {
    if (key === 'detail') {
      close();
      return;
    }
    close({ isTold: true });
    if (key === 'list') navigation?.popTo('ReturnOrderList');
    else props.onStartNewOrder?.();
  }

  return (
    <MoreActionSheet ref={sheet} {...frame}>
      <MoreActionSheetMenuContent
        primaryActions={isAfterSave ? salesOrderSavedActions(t) : undefined}
        actions={actions}
        printActions={printActions}
        printTitle={t('Print')}
        language={language}
        onLanguageChange={setLanguage}
        onPrimaryActionPress={({ key }) => pressAfterSave(key)}
        onActionPress={({ key }) => pressAction(key)}
        onPrintActionPress={({ key }) => leaveFor(() => print(key as 'order' | 'returnInvoice'))}
      />
    </MoreActionSheet>
  );
}

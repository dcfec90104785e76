/*
 * Carries out what the user picks for a saved stock-in, and lists the picks for sharing and
 * printing. Printing goes straight to the print bridge, while the other actions open the host's
 * detail page and tell it by name what to do there.
 */
import { printOrderPicture, wechatPicture, whatsappPicture } from '#/assets/appPictures';
import { AppPrint } from '#/bridge/AppPrint';
import { openNativePage } from '#/bridge/nativeRouter';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { MoreActionSheetAction } from '#/ui/sheet/ActionGrid';
import { trimmedText } from '#/utils/textOf';

/** Where a saved stock-in can be sent, or looked at in the host's pages. */
export type StockInDocumentAction = 'list' | 'wechat' | 'whatsapp' | 'print';

/**
 * Print is missing here because it opens no page; the lookup below relies on print having returned
 * before.
 */
const hostActions = {
  list: 'listAction',
  wechat: 'wechatShareAction',
  whatsapp: 'whatsappShareAction',
};

/** Nothing happens for an order that the server doesn't know. */
export async function runStockInDocumentAction(
  { document, orderNo }: OrderDraft,
  action: StockInDocumentAction,
): Promise<void> {
  const id = trimmedText(document.meta.id);
  // A draft that was never saved has no id to print or open.
  if (id === '') return;
  if (action === 'print') {
    await AppPrint.print({ resource: { type: 'stockInOrder', id }, printType: 'order' });
    return;
  }
  await openNativePage('NativeInstockOrderDetail', hostActions[action], {
    instockId: id,
    instockNo: trimmedText(orderNo),
  });
}

type Translate = (key: string) => string;

/**
 * The keys are action names that runStockInDocumentAction takes, here and in the print list.
 */
export function stockInShareActions(t: Translate): MoreActionSheetAction[] {
  return [
    { key: 'wechat', label: t('wechat_friend'), icon: wechatPicture },
    { key: 'whatsapp', label: 'WhatsApp', icon: whatsappPicture },
  ];
}

export function stockInPrintActions(t: Translate): MoreActionSheetAction[] {
  return [{ key: 'print', label: t('Purchase_order'), icon: printOrderPicture }];
}

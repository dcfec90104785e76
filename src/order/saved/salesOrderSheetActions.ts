/*
 * Builds the entries that a sales order's sheets offer, and picks the language it is printed in.
 * Rights and switches come through the `read` passed in and labels through `t`, so a result holds
 * only for the configuration at the time of the call. Entries carry a key and no handler: whoever
 * draws the sheet acts on the key, so renaming one here breaks that match.
 */
import {
  copyPicture,
  deletePicture,
  editPicture,
  printInvoicePicture,
  printOrderPicture,
  wechatPicture,
  whatsappPicture,
} from '#/assets/appPictures';
import { type ConfigReader, firstConfigList, isOneSwitch } from '#/order/lines/configReading';
import type { MoreActionSheetAction } from '#/ui/sheet/ActionGrid';
import { textOf, trimmedText } from '#/utils/textOf';

type Translate = (key: string) => string;

/** What the sheet of a sales order offers, as far as the user and the company may. */
export function salesOrderDocumentActions(read: ConfigReader, t: Translate): MoreActionSheetAction[] {
  const rights = firstConfigList(read, ['purview.SaleOrder']);
  return [
    ...(rights.includes('edit') ? [{ key: 'edit', label: t('Edit'), icon: editPicture }] : []),
    ...(rights.includes('delete') ? [{ key: 'delete', label: t('delete'), icon: deletePicture }] : []),
    ...(rights.includes('add') ? [{ key: 'add', label: t('copy'), icon: copyPicture }] : []),
    { key: 'wechat', label: t('wechat_friend'), icon: wechatPicture },
    { key: 'whatsapp', label: 'WhatsApp', icon: whatsappPicture },
  ];
}

export function salesOrderPrintActions(
  read: ConfigReader,
  returnOrderId: string,
  t: Translate,
): MoreActionSheetAction[] {
  const printsCmr = isOneSwitch(read('config.is_show_print_cmr'));
  // Both an empty id and '0' mean that there is no return order.
  const hasReturn = returnOrderId !== '' && returnOrderId !== '0';
  // The order written here is the order shown, since `Object.entries` keeps it for such keys.
  // Spreading `false` adds nothing, so a switched-off entry leaves no gap.
  const labels = {
    sticker: t('stickerList'),
    ...(printsSalesOrderWaybills(read) && { waybill: t('waybill') }),
    ...(printsCmr && { invoice: t('sales_invoice') }),
    ...(printsCmr && hasReturn && { returnInvoice: t('return_invoice') }),
    ...(printsCmr && { cmr: 'CMR' }),
    order: t('SalesOrder'),
  };
  // Matches 'invoice' and, through the i flag, 'returnInvoice'.
  return Object.entries(labels).map(([key, label]) => ({
    key,
    label,
    icon: /invoice$/i.test(key) ? printInvoicePicture : printOrderPicture,
  }));
}

export function salesOrderSavedActions(t: Translate): MoreActionSheetAction[] {
  return [
    { key: 'list', label: t('List') },
    { key: 'detail', label: t('details') },
    { key: 'nextCustomer', label: t('next_customer'), emphasized: true },
  ];
}

/**
 * Needs both switches; either one alone hides the waybill.
 */
export function printsSalesOrderWaybills(read: ConfigReader): boolean {
  return (
    isOneSwitch(read('config.sale.is_open_waybill')) && isOneSwitch(read('config.is_show_print_waybill'))
  );
}

/** The company's print language, else the user's. */
export function salesOrderPrintLanguage(read: ConfigReader, session: Record<string, unknown> = {}): string {
  const configured = trimmedText(read('config.sale_print_lang'));
  if (configured !== '' && configured !== 'system') return configured;
  // The configuration names the session field that holds the language; without a name it is 'l'.
  return trimmedText(session[textOf(read('config.var_language')) || 'l']);
}

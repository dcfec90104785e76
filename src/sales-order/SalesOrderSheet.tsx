/*
 * Runs what a user can do with a saved sales order: edit, copy, share, delete, print, and go on
 * after a save. The menu reports pressed keys, which are sent to an action that opens a host page
 * where one is set up and otherwise a screen of the app. Most actions go through leaveFor or close
 * of the shared sheet hook. Print counts and waybill paging come from one hook, whose state the
 * menu, the page question and the print call share. An order can also be printed without opening
 * the sheet.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { AppPrint, type PrintRequest } from '#/bridge/AppPrint';
import { AppShare, type ShareRequest } from '#/bridge/AppShare';
import { openPageWithContext, resolveSalesOrderPage, type SalesOrderAction } from '#/bridge/nativeRouter';
import type { ConfigReader } from '#/order/lines/configReading';
import {
  printsSalesOrderWaybills,
  salesOrderDocumentActions,
  salesOrderPrintActions,
  salesOrderPrintLanguage,
  salesOrderSavedActions,
} from '#/order/saved/salesOrderSheetActions';
import { quietly, type SavedOrderSheetRequests, useSavedOrderSheet } from '#/order/saved/useSavedOrderSheet';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { MoreActionSheet } from '#/ui/sheet/MoreActionSheet';
import { trimmedText } from '#/utils/textOf';
import { SalesOrderMoreMenu } from './SalesOrderMoreMenu';
import { SalesOrderWaybillPages } from './SalesOrderWaybillPages';
import { isSalesPrintCopiesKey, normalizeSalesPrintCopies } from './salesOrderPrintCopies';
import { useSalesOrderPrintCopies } from './useSalesOrderPrintCopies';

export interface SalesOrderSheetProps extends SavedOrderSheetRequests {
  /** Prints the order at once, without the sheet. */
  printRequested?: boolean;
  /**
   * Called before the print starts. The owner should take printRequested back then: if it stayed
   * true, a later reload of the counts would make the order print again.
   */
  onPrintRequestHandled?: () => void;
  /** Copies the order within the same screen. */
  onCopySavedOrder?: () => void;
  onStartNewOrder?: () => void;
  onEdit?: () => void;
  navigation?: AppNavigation;
}

interface Props extends SalesOrderSheetProps {
  read: ConfigReader;
  onDelete: () => void;
}

/** The sheet of all that can be done with a saved sales order. */
export function SalesOrderSheet(props: Props) {
  const { draft, read, navigation, popupOnly = false, printRequested = false } = props;
  const t = useTranslate();
  const session = useAppStore(({ settings }) => settings.baseQuery);
  const [chosenLanguage, setChosenLanguage] = useState<string>();
  const [asksForPage, setAsksForPage] = useState(false);

  // An order without an id gives '', and edit, copy, share, print and delete then do nothing.
  const orderId = trimmedText(draft.document.meta.id);
  const systemId = trimmedText(read('login_user.sys_id')) || trimmedText(read('sys_id'));
  const { invoiceId, returnSaleOrderId } = draft.document.modules.sales ?? {};
  const printCopies = useSalesOrderPrintCopies(orderId, printsSalesOrderWaybills(read));
  const { sheet, frame, isAfterSave, close, closeToDelete, leaveFor } = useSavedOrderSheet({
    ...props,
    onOpen: () => void printCopies.refresh(),
    // Without this reset, a page question left open would be back at the next opening of the
    // sheet.
    onClosed() {
      printCopies.close();
      setAsksForPage(false);
    },
  });
  // Until the user picks a language, the default is worked out anew on each render; a pick then
  // holds for as long as the component is mounted.
  const language = chosenLanguage ?? salesOrderPrintLanguage(read, session);

  // A host page comes first, then the owner's onEdit, and last a new screen. The host takes the id
  // as orderID, the app's own route as id and sale_order_id.
  function edit() {
    if (orderId === '') return;
    const params = { id: orderId, sale_order_id: orderId, sys_id: systemId };
    if (isHostPage('edit')) {
      return openPageWithContext('NativeSaleOrder', 'editAction', { orderID: orderId, sys_id: systemId });
    }
    if (props.onEdit) props.onEdit();
    else navigation?.push('SalesOrder', { mode: 'edit', ...params });
  }

  function copy() {
    if (orderId === '') return;
    if (isHostPage('copy')) {
      const params = { orderID: orderId, sale_order_id: orderId, sys_id: systemId };
      return openPageWithContext('NativeSaleOrder', 'copyAction', params);
    }
    // The copy opens as a new order that knows the original by sourceId.
    navigation?.push('SalesOrder', {
      mode: 'create',
      source: 'copy-sale-order',
      sourceId: orderId,
      sys_id: systemId,
      order_type: '9',
      copy_sale_order: '1',
    });
  }

  function share(target: ShareRequest['target']) {
    if (orderId !== '') return AppShare.share({ resource: { type: 'salesOrder', id: orderId }, target });
  }

  // Sends one print job. Conditional spreads leave a field out altogether when it doesn't apply,
  // so that for example a language goes along with 'order' and with no other type.
  function print(printType: PrintRequest['printType'], page?: number) {
    if (orderId === '') return;
    // A waybill on small paper is printed by page instead of by copies: page 3 is sent as pageNo
    // '3' without printCopies.
    const hasCopies =
      isSalesPrintCopiesKey(printType) && !(printType === 'waybill' && printCopies.waybill.smallPaper);
    return AppPrint.print({
      resource: { type: 'salesOrder', id: orderId },
      printType,
      ...(hasCopies && { printCopies: normalizeSalesPrintCopies(printType, printCopies.copies[printType]) }),
      ...(printType === 'order' && language !== '' && { language }),
      ...(page !== undefined && { pageNo: String(page) }),
      ...(printType === 'invoice' && { invoiceId: trimmedText(invoiceId) }),
      ...(printType === 'returnInvoice' && { returnSaleOrderId: trimmedText(returnSaleOrderId) }),
    });
  }

  // As an effect event it reads the props, language and counts of the latest render, without
  // making the effect below run again when they change.
  const printAtOnce = useEffectEvent(() => {
    props.onPrintRequestHandled?.();
    quietly(() => print('order'));
  });
  // Waits for the counts, so that the order is printed in the loaded number of copies. The effect
  // fires when this turns true, and again only after it has been false.
  const canPrint = printRequested && !printCopies.loading;
  useEffect(() => {
    if (canPrint) printAtOnce();
  }, [canPrint]);

  function pressAction(key: string) {
    if (key === 'edit') leaveFor(edit);
    else if (key === 'add') {
      // In a popup the copy is made on the screen below, if the owner supports that and no host
      // page takes it over. Otherwise the sheet is left and a copy is opened elsewhere.
      if (popupOnly && props.onCopySavedOrder && !isHostPage('copy')) {
        close({ isTold: true });
        props.onCopySavedOrder();
      } else leaveFor(copy);
    } else if (key === 'delete') {
      // Whatever key reaches the last branch is taken for a share target, so a new document action
      // needs a branch of its own before it.
      if (orderId !== '') closeToDelete();
    } else leaveFor(() => share(key as ShareRequest['target']));
  }

  // Called from the menu without a page, and from the page question with one. With small paper and
  // 3 pages, the first call opens the question; choosing 2 calls again, isByPage is then false,
  // and page 2 is printed.
  function pressPrint(key: string, chosenPage?: number) {
    // The menu disables these prints too, but a page chosen in the question arrives here without
    // passing the menu.
    if (isSalesPrintCopiesKey(key) && printCopies.loading) return;
    const { smallPaper, pageCount } = printCopies.waybill;
    const isByPage = key === 'waybill' && smallPaper && chosenPage === undefined;
    if (isByPage && pageCount > 1) {
      setAsksForPage(true);
      return;
    }
    // A single page needs no question and is printed as page 1. With a count of 0 the page stays
    // undefined and no pageNo is sent.
    const page = isByPage && pageCount === 1 ? 1 : chosenPage;
    const step = () => print(key as PrintRequest['printType'], page);
    // Chosen pages are printed one after the other, with the sheet still open.
    if (chosenPage !== undefined && !popupOnly) quietly(step);
    else leaveFor(step);
  }

  // 'list' and 'detail' are named; any other key starts a new order, on the host page if there is
  // one and otherwise through onStartNewOrder.
  function pressAfterSave(key: string) {
    if (key === 'list') {
      close();
      quietly(() =>
        openPageWithContext('NativeSaleOrder', 'saleListAction', { returnToPreviousSaleList: true }),
      );
    } else if (key === 'detail') close();
    else if (isHostPage('create')) {
      leaveFor(() => openPageWithContext('NativeSaleOrder', 'newSaleAction'));
    } else {
      close({ isTold: true });
      props.onStartNewOrder?.();
    }
  }

  return (
    <MoreActionSheet ref={sheet} {...frame}>
      <SalesOrderMoreMenu
        printCopies={printCopies}
        primaryActions={isAfterSave ? salesOrderSavedActions(t) : undefined}
        actions={salesOrderDocumentActions(read, t)}
        printActions={salesOrderPrintActions(read, trimmedText(returnSaleOrderId), t)}
        printTitle={t('Print')}
        language={language}
        onLanguageChange={setChosenLanguage}
        onPrimaryActionPress={({ key }) => pressAfterSave(key)}
        onActionPress={({ key }) => pressAction(key)}
        onPrintActionPress={({ key }) => pressPrint(key)}
      />
      <SalesOrderWaybillPages
        visible={asksForPage}
        pageCount={printCopies.waybill.pageCount}
        nativeModal={popupOnly}
        onClose={() => setAsksForPage(false)}
        onSelect={page => pressPrint('waybill', page)}
      />
    </MoreActionSheet>
  );
}

/**
 * Asked anew at each press, separately for edit, copy and create, so one of them may open a host
 * page while another stays in the app.
 */
function isHostPage(action: SalesOrderAction): boolean {
  return resolveSalesOrderPage(action) === 'native';
}

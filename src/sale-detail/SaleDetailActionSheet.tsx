/*
 * Shows the menu of a saved order and carries out what is pressed in it. The parent opens it
 * through the ref; each press arrives as a key, which is passed to the host's pages except for
 * editing, deleting and some waybills. A waybill of several pages on small paper first asks for
 * the page, within the sheet. The question before a deletion lies outside the sheet, which is
 * closed by the time it is asked.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { openHostPage } from '#/bridge/openHostPage';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ServerFields } from '#/data/serverValues';
import { isAccepted } from '#/network/answers';
import {
  printsSalesOrderWaybills,
  salesOrderDocumentActions,
  salesOrderPrintActions,
} from '#/order/saved/salesOrderSheetActions';
import { useSavedOrderDeletion } from '#/order/saved/useSavedOrderDeletion';
import { SalesOrderMoreMenu } from '#/sales-order/SalesOrderMoreMenu';
import { SalesOrderWaybillPages } from '#/sales-order/SalesOrderWaybillPages';
import { deleteSaleOrder } from '#/sales-order/saleOrderService';
import { isSalesPrintCopiesKey, normalizeSalesPrintCopies } from '#/sales-order/salesOrderPrintCopies';
import { useSalesOrderPrintCopies } from '#/sales-order/useSalesOrderPrintCopies';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { MoreActionSheet, type MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import { openSaleDetailHostPage } from './openSaleDetailHostPage';

export interface SaleDetailActionSheetHandle {
  open(): void;
}

interface Props {
  ref: Ref<SaleDetailActionSheetHandle>;
  orderId: string;
  /** Absent until it is loaded. */
  order?: ServerFields;
  /** By which the host finds the page's view. */
  rnTag?: number;
  printLanguage: string;
  onLanguageChange: (key: string) => void;
  onDeleted: () => void;
}

/**
 * Milliseconds for which a press beside the page choice is ignored after it has opened.
 */
const MASK_GUARD = 300;
/** The screen stays as long. */
export const SUCCESS_SHOWN = 1000;

/** All that can be done with the order. The host does it on pages of its own, but for the deletion. */
export function SaleDetailActionSheet({
  ref,
  orderId,
  order = {},
  rnTag,
  printLanguage,
  onLanguageChange,
  onDeleted,
}: Props) {
  const t = useTranslate();
  const read = useAppFixedConfig().objectForNestedKeyPath;
  const sheet = useRef<MoreActionSheetHandle>(null);
  const printCopies = useSalesOrderPrintCopies(orderId, printsSalesOrderWaybills(read));
  /** Since when the user is asked for a waybill's page. */
  const [asksForPageSince, setAsksForPageSince] = useState<number>();
  // Holds the client's id from the moment the deletion is asked for, since the host is told of it
  // only after the order is gone. A ref does, as nothing drawn depends on it.
  const deletedClientId = useRef('');
  const { askToDelete, deleteQuestion } = useSavedOrderDeletion({
    orderId,
    async remove(id) {
      // An answer that isn't accepted ends here with false: no success is shown, the host hears
      // nothing and the page stays.
      if (!isAccepted(await deleteSaleOrder({ id }))) return false;
      showToast(t('Operation succeeded'), SUCCESS_SHOWN);
      openSaleDetailHostPage('deleted', id, { clientID: deletedClientId.current, rnTag });
      onDeleted();
      return true;
    },
  });

  useImperativeHandle(ref, () => ({
    open() {
      // Not awaited, so the sheet opens at once while the numbers of copies are still loading.
      // pressPrint ignores the entries concerned until they are there.
      void printCopies.refresh();
      sheet.current?.open();
    },
  }));

  const close = () => sheet.current?.handleClose();

  function pressAction(key: string) {
    close();
    if (key === 'edit') {
      const { sys_id } = useAppStore.getState().fixConfiguration;
      openHostPage('NativeSaleOrder', 'editAction', { orderID: orderId, sale_order_id: orderId, sys_id });
    } else if (key === 'delete') {
      // Before the order is loaded it is an empty object, so client_id may be undefined here;
      // textOf makes it text for the ref.
      deletedClientId.current = textOf(order.client_id);
      askToDelete();
    } else openSaleDetailHostPage(key, orderId, { rnTag });
  }

  function pressPrint(key: string) {
    // Only entries with a number of copies have to wait for the loading; others go ahead, with
    // copies left undefined.
    if (isSalesPrintCopiesKey(key) && printCopies.loading) return;
    const copies = isSalesPrintCopiesKey(key)
      ? normalizeSalesPrintCopies(key, printCopies.copies[key])
      : undefined;
    // Comes before close(), because the choice of a page is drawn inside the sheet and would
    // vanish with it.
    if (key === 'waybill') {
      pressWaybill(copies);
      return;
    }
    close();
    // Spreading false adds nothing, so language, invoice and return order are sent only with the
    // key they belong to.
    openSaleDetailHostPage(key, orderId, {
      ...(key === 'order' && { lang: printLanguage }),
      ...(key === 'invoice' && { invoiceId: order.invoice_id }),
      ...(key === 'returnInvoice' && { returnSaleOrderId: order.return_sale_order_id }),
      printCopies: copies,
      rnTag,
    });
  }

  /** On small paper page by page, where the number of copies means nothing. */
  function pressWaybill(copies: string | undefined) {
    const { smallPaper, pageCount } = printCopies.waybill;
    if (smallPaper && pageCount > 1) {
      // The time serves both as the sign that the choice is open and as the start of the guard.
      // Opened at 5000, a press beside it at 5200 does nothing, and one at 5300 closes it.
      setAsksForPageSince(performance.now());
      return;
    }
    close();
    // On small paper a single page is asked for as page 1. With a pageCount of 0 no page is named.
    if (!smallPaper) openSaleDetailHostPage('waybill', orderId, { rnTag, printCopies: copies });
    else printWaybillPage(pageCount === 1 ? 1 : undefined);
  }

  // Serves the direct print and the choice of a page alike; it sends no number of copies.
  function printWaybillPage(page_no: number | undefined) {
    openSaleDetailHostPage('waybill', orderId, { rnTag, page_no });
  }

  // Also runs when the sheet closes, so that the choice of a page isn't still open the next time.
  const closePages = () => setAsksForPageSince(undefined);

  return (
    <>
      <MoreActionSheet
        ref={sheet}
        popupStyle={{ backgroundColor: normalColors.pageBg }}
        onClose={() => {
          printCopies.close();
          closePages();
        }}
      >
        <SalesOrderMoreMenu
          printCopies={printCopies}
          actions={salesOrderDocumentActions(read, t).filter(({ key }) => key !== 'add')}
          printActions={salesOrderPrintActions(read, textOf(order.return_sale_order_id), t)}
          printTitle={t('Print')}
          language={printLanguage}
          onLanguageChange={onLanguageChange}
          onPrimaryActionPress={() => {}}
          onActionPress={({ key }) => pressAction(key)}
          onPrintActionPress={({ key }) => pressPrint(key)}
        />
        <SalesOrderWaybillPages
          visible={asksForPageSince !== undefined}
          pageCount={printCopies.waybill.pageCount}
          nativeModal={false}
          title={t('select_print_page_no')}
          onClose={closePages}
          onMaskPress={() => {
            // The press that has opened it may still be falling.
            if (performance.now() - (asksForPageSince ?? 0) >= MASK_GUARD) closePages();
          }}
          onSelect={printWaybillPage}
        />
      </MoreActionSheet>
      {deleteQuestion}
    </>
  );
}

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { AppPrint, type PrintRequest } from '#/bridge/AppPrint';
import { AppShare, type ShareRequest } from '#/bridge/AppShare';
import { openPageWithContext, resolveSalesOrderPage, type SalesOrderAction } from '#/bridge/nativeRouter';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { ConfigReader } from '#/order/lines/configReading';
import { useAppStore } from '#/store/useAppStore';
import { SaveSuccessIcon } from '#/ui/icons/SaveSuccessIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { MoreActionSheet, type MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';
import { SalesOrderMoreMenu } from './SalesOrderMoreMenu';
import { SalesOrderWaybillPages } from './SalesOrderWaybillPages';
import { isSalesPrintCopiesKey, normalizeSalesPrintCopies } from './salesOrderPrintCopies';
import {
  printsSalesOrderWaybills,
  salesOrderDocumentActions,
  salesOrderPrintActions,
  salesOrderPrintLanguage,
  salesOrderSavedActions,
} from './salesOrderSheetActions';
import { useSalesOrderPrintCopies } from './useSalesOrderPrintCopies';

export interface SalesOrderSheetProps {
  draft: OrderDraft;
  /** The sheet stands alone, over the header too: what is chosen is done once the saved order is shown. */
  popupOnly?: boolean;
  moreRequested?: boolean;
  onMoreRequestHandled?: () => void;
  /** Prints the order at once, without the sheet. */
  printRequested?: boolean;
  onPrintRequestHandled?: () => void;
  /** Not 0: the order has just been saved, and the sheet says so. */
  saveSuccessRequestId?: number;
  /** The sheet has closed; gets what is to be done next, if anything. */
  onSaveSuccessHandled?: (followUp?: () => unknown) => void;
  /** Copies the order within the same screen. */
  onCopySavedOrder?: () => void;
  onStartNewOrder?: () => void;
  /** Asks the whole view whether to delete. */
  onRequestDeleteConfirmation?: () => void;
  onEdit?: () => void;
  navigation?: AppNavigation;
}

interface Props extends SalesOrderSheetProps {
  read: ConfigReader;
  onDelete: () => void;
}

/** What follows once the sheet has closed. */
interface Closing {
  followUp?: () => unknown;
  /** Whoever closed it has told the page already. */
  isTold?: boolean;
  asksToDelete?: boolean;
}

/** The sheet of all that can be done with a saved sales order. */
export function SalesOrderSheet(props: Props) {
  const { draft, read, navigation, popupOnly = false, saveSuccessRequestId = 0 } = props;
  const { moreRequested = false, printRequested = false } = props;
  const t = useTranslate();
  const session = useAppStore(({ settings }) => settings.baseQuery);
  const sheet = useRef<MoreActionSheetHandle>(null);
  const isOpen = useRef(false);
  const closing = useRef<Closing>({});
  const [chosenLanguage, setChosenLanguage] = useState<string>();
  const [asksForPage, setAsksForPage] = useState(false);

  const orderId = trimmedText(draft.document.meta.id);
  const systemId = trimmedText(read('login_user.sys_id')) || trimmedText(read('sys_id'));
  const { invoiceId, returnSaleOrderId } = draft.document.modules.sales ?? {};
  const printCopies = useSalesOrderPrintCopies(orderId, printsSalesOrderWaybills(read));
  const isAfterSave = saveSuccessRequestId !== 0;

  const open = useEffectEvent(() => {
    if (moreRequested) props.onMoreRequestHandled?.();
    if (isOpen.current) return;
    isOpen.current = true;
    void printCopies.refresh();
    requestAnimationFrame(() => sheet.current?.open({ animated: !isAfterSave }));
  });
  const isWanted = moreRequested || isAfterSave;
  useEffect(() => {
    if (isWanted) open();
  }, [isWanted]);

  const language = chosenLanguage ?? salesOrderPrintLanguage(read, session);

  function closed() {
    const { followUp, isTold, asksToDelete } = closing.current;
    closing.current = {};
    isOpen.current = false;
    printCopies.close();
    setAsksForPage(false);
    if (!isTold) props.onSaveSuccessHandled?.(followUp);
    if (asksToDelete) props.onDelete();
  }

  function close(next: Closing = {}) {
    closing.current = next;
    sheet.current?.handleClose();
  }

  /** Closes the sheet and does the step, after the change of page where there is one. */
  function leaveFor(step: () => unknown) {
    close(popupOnly ? { followUp: () => quietly(step) } : {});
    if (!popupOnly) quietly(step);
  }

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

  function print(printType: PrintRequest['printType'], page?: number) {
    if (orderId === '') return;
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

  const printAtOnce = useEffectEvent(() => {
    props.onPrintRequestHandled?.();
    quietly(() => print('order'));
  });
  const canPrint = printRequested && !printCopies.loading;
  useEffect(() => {
    if (canPrint) printAtOnce();
  }, [canPrint]);

  function pressAction(key: string) {
    if (key === 'edit') leaveFor(edit);
    else if (key === 'add') {
      if (popupOnly && props.onCopySavedOrder && !isHostPage('copy')) {
        close({ isTold: true });
        props.onCopySavedOrder();
      } else leaveFor(copy);
    } else if (key === 'delete') {
      if (orderId === '') return;
      close(popupOnly ? { followUp: props.onRequestDeleteConfirmation } : { asksToDelete: true });
    } else leaveFor(() => share(key as ShareRequest['target']));
  }

  function pressPrint(key: string, chosenPage?: number) {
    if (isSalesPrintCopiesKey(key) && printCopies.loading) return;
    const { smallPaper, pageCount } = printCopies.waybill;
    const isByPage = key === 'waybill' && smallPaper && chosenPage === undefined;
    if (isByPage && pageCount > 1) {
      setAsksForPage(true);
      return;
    }
    const page = isByPage && pageCount === 1 ? 1 : chosenPage;
    const step = () => print(key as PrintRequest['printType'], page);
    // Chosen pages are printed one after the other, with the sheet still open.
    if (chosenPage !== undefined && !popupOnly) quietly(step);
    else leaveFor(step);
  }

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
    <MoreActionSheet
      ref={sheet}
      onClose={closed}
      coverNavigation={popupOnly}
      overlayOpacity={isAfterSave ? 0.58 : undefined}
      showCloseButton={!isAfterSave}
      popupStyle={styles.sheet}
      overlayContent={isAfterSave && <SavedMessage orderNo={draft.orderNo} />}
    >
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

function SavedMessage({ orderNo }: { orderNo: string }) {
  const t = useTranslate();
  return (
    <>
      <SaveSuccessIcon />
      <Text style={normalStyles.saveSuccessTitle}>{t('Saved successfully')}</Text>
      {orderNo !== '' && <Text style={normalStyles.saveSuccessNo}>{orderNo}</Text>}
    </>
  );
}

function isHostPage(action: SalesOrderAction): boolean {
  return resolveSalesOrderPage(action) === 'native';
}

/** The host tells its own failures. */
async function quietly(step: () => unknown): Promise<void> {
  try {
    await step();
  } catch (error) {
    console.warn('[SalesOrderSheet]', error);
  }
}

const styles = StyleSheet.create({
  sheet: { backgroundColor: normalColors.pageBg, borderTopLeftRadius: 8, borderTopRightRadius: 8 },
});

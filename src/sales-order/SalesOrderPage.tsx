import { useEffect } from 'react';
import { useReportOrderBottomSheet } from '#/order/form/OrderBottomSheetScope';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { saleAdvanceEnabled } from '#/order/lines/salesOrderPolicies';
import type { OrderFooterPaymentAction, OrderPrimaryField } from '#/order/workflow/OrderPageSettings';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { useScreenReappear } from '#/order/workflow/useScreenReappear';
import { SalesOrderPaymentPopupTrigger } from '#/payments/SalesOrderPaymentPopup';
import { RfidDeductionToggle } from '#/rfid/RfidDeductionToggle';
import { RfidScanControl } from '#/rfid/RfidScanControl';
import { releaseDeletedSalesOrderRfidEpcsPatch } from '#/rfid/salesOrderRfidMerge';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { renamedCustomer } from './renamedCustomer';
import { SalesOrderCustomerField } from './SalesOrderCustomerField';
import { SalesOrderDetailView } from './SalesOrderDetailView';
import type { SalesOrderTagControls } from './useSalesOrderTags';

interface Props {
  navigation: AppNavigation;
  tags: SalesOrderTagControls;
  /** Of the screen, since it outlives the change from the sheet after a save to the saved order. */
  deleteConfirmationRequested: boolean;
  onDeleteConfirmationChange: (requested: boolean) => void;
  focusProductId?: string;
}

const customerField: OrderPrimaryField = { render: args => <SalesOrderCustomerField {...args} /> };

const payment: OrderFooterPaymentAction = {
  visible: saleAdvanceEnabled,
  render: args => <SalesOrderPaymentPopupTrigger {...args} />,
};

/** The sales order inside its screen: typed on the shared page, or shown as saved. */
export function SalesOrderPage({
  navigation,
  tags,
  deleteConfirmationRequested,
  onDeleteConfirmationChange,
  focusProductId,
}: Props) {
  const t = useTranslate();
  const workflow = useOrderWorkflow();
  const { mode, draft, getDraft, onDraftChange, viewAction, dismissViewAction } = workflow;
  const { onOrderChange } = tags;
  const isJustSaved = workflow.saveSuccessRequestId !== 0;
  useReportOrderBottomSheet(isJustSaved);

  useEffect(
    () => onOrderChange({ mode, getDraft, onDraftChange }),
    [onOrderChange, mode, draft, getDraft, onDraftChange],
  );
  useEffect(() => () => onOrderChange(undefined), [onOrderChange]);

  // The customer may have been renamed on a page of the host.
  useScreenReappear(navigation, async () => {
    if (mode !== 'view') return;
    const shown = getDraft();
    const patch = await renamedCustomer(shown);
    if (patch && getDraft() === shown) onDraftChange(patch, { source: 'system' });
  });

  function refuseWithoutCurrency(): boolean {
    if (isUsableCurrencyId(getDraft().currencyId)) return false;
    showToast(t('please_select_currency_first'));
    return true;
  }

  const scanControl = () =>
    tags.isReaderShown && (
      <RfidScanControl
        scanActive={tags.isScanning}
        showDeduction={false}
        onScanPress={() => {
          if (!refuseWithoutCurrency()) tags.onScanPress();
        }}
      />
    );
  const deductionToggle = () =>
    tags.isReaderShown && (
      <RfidDeductionToggle
        checked={tags.isDeducting}
        onPress={() => tags.onDeductionChange(!tags.isDeducting)}
      />
    );

  return (
    <>
      {mode === 'view' ? (
        <SalesOrderDetailView
          draft={draft}
          navigation={navigation}
          focusProductId={focusProductId}
          moreRequested={viewAction?.action.key === 'more'}
          onMoreRequestHandled={dismissViewAction}
          printRequested={viewAction?.action.key === 'print'}
          onPrintRequestHandled={dismissViewAction}
          deleteConfirmationRequested={deleteConfirmationRequested}
          onDeleteConfirmationDismissed={() => onDeleteConfirmationChange(false)}
          onEdit={workflow.onEnterEdit}
        />
      ) : (
        <OrderPage
          {...workflow}
          primaryField={customerField}
          footerPaymentAction={payment}
          onBeforeProductSelection={refuseWithoutCurrency}
          rfidExceptionCount={tags.exceptionCount}
          onRfidExceptionPress={tags.onExceptionPress}
          renderProductEntryAccessory={scanControl}
          renderProductEntryTabAccessory={deductionToggle}
          buildDeleteSelectedItemsPatch={releaseDeletedSalesOrderRfidEpcsPatch}
          selectedProductsPerformanceOptimized={false}
        />
      )}
      {isJustSaved && (
        <SalesOrderDetailView
          popupOnly={true}
          draft={workflow.saveSuccessDraft ?? draft}
          navigation={navigation}
          saveSuccessRequestId={1}
          onSaveSuccessHandled={workflow.dismissSaveSuccess}
          onRequestDeleteConfirmation={() => onDeleteConfirmationChange(true)}
          onEdit={workflow.onEnterEdit}
          onCopySavedOrder={workflow.onCopySavedOrder}
          onStartNewOrder={workflow.onStartNewOrder}
        />
      )}
    </>
  );
}

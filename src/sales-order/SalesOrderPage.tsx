import { useReportOrderBottomSheet } from '#/order/form/OrderBottomSheetScope';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { saleAdvanceEnabled } from '#/order/lines/salesOrderPolicies';
import type { OrderFooterPaymentAction, OrderPrimaryField } from '#/order/workflow/OrderPageSettings';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { useScreenReappear } from '#/order/workflow/useScreenReappear';
import { SalesOrderPaymentPopupTrigger } from '#/payments/SalesOrderPaymentPopup';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { renamedCustomer } from './renamedCustomer';
import { SalesOrderCustomerField } from './SalesOrderCustomerField';
import { SalesOrderDetailView } from './SalesOrderDetailView';

interface Props {
  navigation: AppNavigation;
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
  deleteConfirmationRequested,
  onDeleteConfirmationChange,
  focusProductId,
}: Props) {
  const t = useTranslate();
  const workflow = useOrderWorkflow();
  const { mode, draft, getDraft, viewAction, dismissViewAction } = workflow;
  const isJustSaved = workflow.saveSuccessRequestId !== 0;
  useReportOrderBottomSheet(isJustSaved);

  // The customer may have been renamed on a page of the host.
  useScreenReappear(navigation, async () => {
    if (mode !== 'view') return;
    const shown = getDraft();
    const patch = await renamedCustomer(shown);
    if (patch && getDraft() === shown) workflow.onDraftChange(patch, { source: 'system' });
  });

  function refuseWithoutCurrency(): boolean {
    if (isUsableCurrencyId(getDraft().currencyId)) return false;
    showToast(t('please_select_currency_first'));
    return true;
  }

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

/*
 * Shows a sales order either as the saved document or on the shared order page, depending on the
 * mode of the workflow. The workflow comes from context, so this has to be rendered below
 * OrderWorkflowProvider. Tag reading is owned further up and arrives as a set of controls, which
 * are turned into the scan button and the deduction toggle of the order page and are told of
 * changes to the order. Scanning and choosing products pass through the same currency check.
 */
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { saleAdvanceEnabled } from '#/order/lines/salesOrderPolicies';
import { type SavedOrderPageProps, useSavedOrderViews } from '#/order/saved/useSavedOrderViews';
import type { OrderFooterPaymentAction, OrderPrimaryField } from '#/order/workflow/OrderPageSettings';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { useScreenReappear } from '#/order/workflow/useScreenReappear';
import { SalesOrderPaymentPopupTrigger } from '#/payments/SalesOrderPaymentPopup';
import { RfidDeductionToggle } from '#/rfid/RfidDeductionToggle';
import { RfidScanControl } from '#/rfid/RfidScanControl';
import { releaseDeletedSalesOrderRfidEpcsPatch } from '#/rfid/salesOrderRfidMerge';
import { useTaggedOrder } from '#/rfid/useTaggedOrder';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import { useSameFunction } from '#/utils/useSameFunction';
import { renamedCustomer } from './renamedCustomer';
import { SalesOrderCustomerField } from './SalesOrderCustomerField';
import { SalesOrderDetailView } from './SalesOrderDetailView';
import type { SalesOrderTagControls } from './useSalesOrderTags';

interface Props extends SavedOrderPageProps {
  tags: SalesOrderTagControls;
}

/**
 * Kept outside the component, like the payment action below, so that the page gets the same object
 * on each render.
 */
const customerField: OrderPrimaryField = { render: args => <SalesOrderCustomerField {...args} /> };

const payment: OrderFooterPaymentAction = {
  visible: saleAdvanceEnabled,
  render: args => <SalesOrderPaymentPopupTrigger {...args} />,
};

/** The sales order inside its screen: typed on the shared page, or shown as saved. */
export function SalesOrderPage({ tags, ...page }: Props) {
  const t = useTranslate();
  const workflow = useOrderWorkflow();
  const { mode, getDraft, onDraftChange } = workflow;
  // saved feeds the view mode. justSaved adds a second detail view after the page, whatever the
  // mode, and that one can copy the order within this screen.
  const { saved, justSaved } = useSavedOrderViews(page);
  useTaggedOrder(workflow, tags.onOrderChange);

  // The customer may have been renamed on a page of the host.
  useScreenReappear(page.navigation, async () => {
    // An order that is being typed is left alone, so a rename elsewhere can't change it under the
    // user's hands.
    if (mode !== 'view') return;
    const shown = getDraft();
    const patch = await renamedCustomer(shown);
    // The lookup takes time. If the draft has been replaced by another object meanwhile, the patch
    // belongs to an outdated order and is dropped.
    if (patch && getDraft() === shown) onDraftChange(patch, { source: 'system' });
  });

  // True means refused: the toast has been shown and the caller must stop. False lets it go on.
  function refuseWithoutCurrency(): boolean {
    if (isUsableCurrencyId(getDraft().currencyId)) return false;
    showToast(t('please_select_currency_first'));
    return true;
  }

  // The same for good: tags change the order several times a second, and these controls only call them.
  const scan = useSameFunction(() => {
    if (!refuseWithoutCurrency()) tags.onScanPress();
  });
  const toggleDeduction = useSameFunction(() => tags.onDeductionChange(!tags.isDeducting));
  // Unlike the press handlers, this function and the next are new on each render, because they
  // close over isReaderShown, isScanning and isDeducting and have to draw their present values.
  // Without a shown reader both give false, which renders nothing.
  const scanControl = () =>
    tags.isReaderShown && (
      <RfidScanControl scanActive={tags.isScanning} showDeduction={false} onScanPress={scan} />
    );
  const deductionToggle = () =>
    tags.isReaderShown && <RfidDeductionToggle checked={tags.isDeducting} onPress={toggleDeduction} />;

  return (
    <>
      {mode === 'view' ? (
        <SalesOrderDetailView {...saved} />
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
      {justSaved && <SalesOrderDetailView {...justSaved} onCopySavedOrder={workflow.onCopySavedOrder} />}
    </>
  );
}

/*
 * Puts together the return order page from the shared order workflow, the tag reader controls and
 * the parts that returns alone need. In view mode it shows the saved order; otherwise it shows the
 * form with its sales order picker and remark popup. Changes go into the draft through
 * `onDraftChange` as partial patches. After saving, the detail view of the new order is added
 * beside the form, and starting another order from there clears the tags first. State of its own
 * is limited to the product whose remark is being edited.
 */
import { useContext, useEffect, useState } from 'react';
import { BottomTextInputPopup } from '#/order/form/BottomTextInputPopup';
import {
  OrderBottomSheetPresence,
  OrderBottomSheetRegistrationContext,
} from '#/order/form/OrderBottomSheetScope';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { saleAdvanceEnabled } from '#/order/lines/salesOrderPolicies';
import { type SavedOrderPageProps, useSavedOrderViews } from '#/order/saved/useSavedOrderViews';
import type { OrderSelectedProductGroup } from '#/order/selected-list/selectedProductsModel';
import type { OrderFooterPaymentAction, OrderPrimaryField } from '#/order/workflow/OrderPageSettings';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { formatMoney } from '#/payments/moneyTexts';
import { RfidDeductionToggle } from '#/rfid/RfidDeductionToggle';
import { RfidScanControl } from '#/rfid/RfidScanControl';
import { releaseDeletedReturnOrderRfidEpcsPatch } from '#/rfid/returnOrderRfidMerge';
import { useTaggedOrder } from '#/rfid/useTaggedOrder';
import { useTranslate } from '#/ui/language/useTranslate';
import { ReturnOrderCustomerField } from './ReturnOrderCustomerField';
import { ReturnOrderDetailView } from './ReturnOrderDetailView';
import { ReturnOrderProductRemarkFooter, returnOrderProductRemark } from './ReturnOrderProductRemarkFooter';
import { ReturnOrderRefundAction } from './ReturnOrderRefundAction';
import { ReturnOrderRelatedSalesOrderPicker } from './ReturnOrderRelatedSalesOrderPicker';
import type { ReturnOrderTagControls } from './useReturnOrderTags';

interface Props extends SavedOrderPageProps {
  /**
   * Owned by the screen around this page. The page reads its flags and reports presses, order
   * changes and cleared products back to it.
   */
  tags: ReturnOrderTagControls;
  /**
   * Held by the parent, so the picker can be opened from outside the page and closes through the
   * callback below.
   */
  relatedSalesOrderPickerVisible: boolean;
  onCloseRelatedSalesOrderPicker: () => void;
  onDeleted: () => void;
}

/**
 * Outside the component, like `refund` below, so the form gets the same object at each drawing.
 */
const customerField: OrderPrimaryField = { render: args => <ReturnOrderCustomerField {...args} /> };

const refund: OrderFooterPaymentAction = {
  visible: saleAdvanceEnabled,
  // Reads the received amount from the draft passed in at drawing time, so the text follows the
  // draft.
  render: args => <ReturnOrderRefundAction {...args} amountText={formatMoney(args.draft.receivedAmount)} />,
};

/** The return order inside its screen: typed on the shared page, or shown as saved. */
export function ReturnOrderPage({
  tags,
  relatedSalesOrderPickerVisible,
  onCloseRelatedSalesOrderPicker,
  onDeleted,
  ...page
}: Props) {
  const t = useTranslate();
  const workflow = useOrderWorkflow();
  // `draft` is the state of this drawing. `getDraft` is for callbacks that run later and need the
  // state of that moment.
  const { mode, draft, getDraft, onDraftChange } = workflow;
  // Set while the remark popup is open. Its `onClose` puts it back to undefined, and that hides
  // the popup.
  const [remarked, setRemarked] = useState<RemarkedProduct>();
  const { saved, justSaved } = useSavedOrderViews(page);
  // Passes the workflow on together with the handler through which the tags learn of order
  // changes.
  useTaggedOrder(workflow, tags.onOrderChange);

  function productRemark(group: OrderSelectedProductGroup) {
    // One remark stands for all lines of the group. A group without one gets no footer, so this is
    // a way to change a remark, not to add the first.
    const remark = returnOrderProductRemark(group.sourceItems);
    if (remark === '') return null;
    const [first] = group.sourceItems;
    // Judged by the first line of the group. A group with no lines counts as unknown.
    const isKnown = Boolean(first?.productId || first?.orderProductId);
    return (
      <ReturnOrderProductRemarkFooter
        remark={remark}
        onPress={() => {
          // The remark is shown for an unknown product too, but pressing it does nothing. For a
          // known one the keys of all its lines are kept, so that the new text reaches each of
          // them.
          if (isKnown) setRemarked({ lineKeys: group.sourceItems.map(orderItemKey), remark });
        }}
      />
    );
  }

  return (
    <>
      {mode === 'view' ? (
        <ReturnOrderDetailView {...saved} onDeleted={onDeleted} />
      ) : (
        <>
          <OrderPage
            {...workflow}
            primaryField={customerField}
            footerPaymentAction={refund}
            rfidExceptionCount={tags.exceptionCount}
            onRfidExceptionPress={tags.onExceptionPress}
            onProductsCleared={tags.onProductsCleared}
            renderProductEntryAccessory={({ onShowSelectedProducts }) =>
              tags.isReaderShown && (
                <ScanControl tags={tags} onShowSelectedProducts={onShowSelectedProducts} />
              )
            }
            renderProductEntryTabAccessory={() =>
              tags.isReaderShown && (
                <RfidDeductionToggle
                  checked={tags.onlySold}
                  label={t('only_scan_sold_items')}
                  accessibilityLabel="return-order-rfid-only-sold"
                  onPress={() => tags.onOnlySoldChange(!tags.onlySold)}
                />
              )
            }
            buildDeleteSelectedItemsPatch={releaseDeletedReturnOrderRfidEpcsPatch}
            renderSelectedProductFooter={productRemark}
          />
          <ReturnOrderRelatedSalesOrderPicker
            visible={relatedSalesOrderPickerVisible}
            customerId={draft.customerId}
            basicId={draft.basicId}
            currencyId={draft.currencyId}
            selectedOrders={draft.relatedSalesOrders}
            onClose={onCloseRelatedSalesOrderPicker}
            onConfirm={relatedSalesOrders => {
              // Replaces the whole selection in the draft; the picker itself does not write there.
              onDraftChange({ relatedSalesOrders });
              onCloseRelatedSalesOrderPicker();
            }}
          />
          <ProductRemarkPopup
            remark={remarked?.remark}
            onClose={() => setRemarked(undefined)}
            onConfirm={remark => {
              // Takes the lines from `getDraft` at the moment of confirming. Those of an earlier
              // drawing could undo what has changed in the meantime, as the patch replaces the
              // whole list.
              if (remarked)
                onDraftChange({ items: withProductRemark(getDraft().items, remarked.lineKeys, remark) });
            }}
          />
        </>
      )}
      {justSaved && (
        <ReturnOrderDetailView
          {...justSaved}
          onStartNewOrder={() => {
            // Comes first, so that the new order does not begin with tags from the one just saved.
            tags.onProductsCleared();
            justSaved.onStartNewOrder();
          }}
          onDeleted={onDeleted}
        />
      )}
    </>
  );
}

interface ScanControlProps {
  tags: ReturnOrderTagControls;
  onShowSelectedProducts: () => void;
}

/**
 * A component of its own because it needs an effect, which the render callback of the form cannot
 * hold.
 */
function ScanControl({ tags, onShowSelectedProducts }: ScanControlProps) {
  const { onShowSelectedReady } = tags;
  // What `onShowSelectedReady` returns serves as the cleanup, so the old handler is let go before
  // a new one is registered and when the control disappears.
  useEffect(() => onShowSelectedReady(onShowSelectedProducts), [onShowSelectedReady, onShowSelectedProducts]);
  return (
    <RfidScanControl scanActive={tags.isScanning} showDeduction={false} onScanPress={tags.onScanPress} />
  );
}

/**
 * Returns a new array and leaves the given lines untouched. Lines outside the keys keep their
 * identity, and the others become copies with the trimmed text: " red " is stored as "red".
 */
function withProductRemark(
  items: readonly OrderItem[],
  lineKeys: readonly string[],
  remark: string,
): OrderItem[] {
  return items.map(item =>
    lineKeys.includes(orderItemKey(item)) ? { ...item, productRemark: remark.trim() } : item,
  );
}

interface RemarkedProduct {
  /**
   * Keys and not the lines themselves, since changes to the draft replace the line objects.
   */
  lineKeys: readonly string[];
  remark: string;
}

interface RemarkProps {
  /** None while nothing is edited. */
  remark: string | undefined;
  onClose: () => void;
  onConfirm: (remark: string) => void;
}

function ProductRemarkPopup({ remark, onClose, onConfirm }: RemarkProps) {
  const t = useTranslate();
  // Without a surrounding sheet scope there is nothing to register with, and the popup goes
  // without the accessory.
  const register = useContext(OrderBottomSheetRegistrationContext);
  // Compared with undefined and not tested for truth, so an empty remark would still show the
  // popup.
  return (
    <BottomTextInputPopup
      visible={remark !== undefined}
      title={t('Remarks')}
      value={remark}
      headerButtonTextAutoFit={true}
      portalAccessory={register && <OrderBottomSheetPresence register={register} />}
      onClose={onClose}
      onConfirm={onConfirm}
    />
  );
}

/*
 * Shows the customer's row with the currency tab beside it and turns every change in either into a
 * patch for the order draft. What is drawn comes from the draft in the props, while the handlers
 * fetch the latest one through getDraft and build their patches on that. Typing a name by hand
 * also drops the related sales orders.
 */
import { lastCustomerId, typedCustomerPatch } from '#/order/customer/formerCustomer';
import { canEditSalesOrderCurrency } from '#/order/lines/salesOrderPolicies';
import type { OrderPrimaryFieldArgs } from '#/order/workflow/OrderPageSettings';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { SalesOrderCurrencyTab } from '#/sales-order/SalesOrderCurrencyTab';
import { trimmedText } from '#/utils/textOf';
import { ReturnOrderHeaderTitle } from './ReturnOrderHeaderTitle';
import { returnOrderCurrencyPatch, returnOrderCustomerPatch } from './returnOrderCustomer';

/** The customer at the top of a return order, with the currency beside it. */
export function ReturnOrderCustomerField(props: OrderPrimaryFieldArgs) {
  const { mode, draft, onDraftChange } = props;
  const { getDraft } = useOrderWorkflow();
  return (
    <ReturnOrderHeaderTitle
      customerId={draft.customerId}
      customerTypeName={draft.customerTypeName}
      customerName={draft.customerName}
      autoLoadDefaultCustomer={false}
      onInteractionChange={props.onInteractionChange}
      onCustomerChange={(customer, meta) => {
        // Fetched when the customer changes, as the draft of this render may be out of date by
        // then.
        const current = getDraft();
        // Picking the same customer again isn't a change and must not bring the discount anew.
        const isAnother = trimmedText(customer?.id) !== lastCustomerId(current);
        // A customer filled in as the automatic default brings no discount either, even when it
        // differs from the last one.
        const bringsDiscount = isAnother && meta?.source !== 'autoDefault';
        onDraftChange(returnOrderCustomerPatch(current, customer, { bringsDiscount }));
      }}
      onCustomerInputChange={name =>
        onDraftChange({ ...typedCustomerPatch(getDraft(), name), relatedSalesOrders: [] })
      }
      rightAccessory={
        // Also where there is nothing to choose: it gives the order its currency's code and symbol.
        <SalesOrderCurrencyTab
          draft={draft}
          mode={mode}
          editable={canEditSalesOrderCurrency(draft, mode)}
          preserveDraftValues={props.preserveDraftValues}
          preserveProductPrices={props.preserveProductPrices}
          onDraftChange={(patch, options) =>
            onDraftChange(returnOrderCurrencyPatch(getDraft(), patch), options)
          }
        />
      }
    />
  );
}

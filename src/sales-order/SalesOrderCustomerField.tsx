/*
 * Joins the customer input at the head of the order, and the currency tab beside it, to the draft.
 * A choice reads the draft, waits for the customer's address, reads the draft again and writes a
 * single patch, while typing writes at once. Choosing, typing and a change of mode raise the same
 * counter, so an address that arrives for an outdated choice is dropped.
 */
import { useEffect, useRef } from 'react';
import { lastCustomerId, typedCustomerPatch } from '#/order/customer/formerCustomer';
import type { CustomerChangeMeta } from '#/order/customer/SalesOrderCustomerPicker';
import { SalesOrderHeaderTitle } from '#/order/customer/SalesOrderHeaderTitle';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { CustomerSelection } from '#/order/lines/customerPatches';
import { buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import {
  canEditSalesOrderCurrency,
  canEditSalesOrderCustomer,
  salesOrderUsesMultipleCurrencies,
} from '#/order/lines/salesOrderPolicies';
import type { OrderPrimaryFieldArgs } from '#/order/workflow/OrderPageSettings';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { SalesOrderCurrencyTab } from './SalesOrderCurrencyTab';
import { addressOfNewCustomer, salesOrderCustomerPatch } from './salesOrderCustomer';

/** The customer at the top of a sales order. Discount, tax, salesman and address follow the choice. */
export function SalesOrderCustomerField(props: OrderPrimaryFieldArgs) {
  const { mode, draft, preserveDraftValues, onDraftChange } = props;
  const { getDraft } = useOrderWorkflow();
  /** Each choice looks up an address; only the newest counts. */
  const newestChange = useRef(0);
  // A lookup begun in the former mode finds its number outdated and writes nothing.
  useEffect(() => {
    newestChange.current += 1;
  }, [mode]);

  async function choose(customer: CustomerSelection | null, meta?: CustomerChangeMeta) {
    newestChange.current += 1;
    // If the first choice takes number 2 and a second one raises the counter to 3 before the
    // address is there, the first ends without a change.
    const change = newestChange.current;
    // Read through the getter, as the draft in the props stays that of the render in which the
    // choice was made.
    const before = getDraft();
    const isDefault = meta?.source === 'autoDefault';
    const formerCustomerId = lastCustomerId(before);
    const address = await addressOfNewCustomer(before, customer, {
      formerCustomerId,
      isCreate: mode === 'create',
      isDefault,
    });

    const now = getDraft();
    // The second test catches a customer changed by something that does not raise the counter.
    if (change !== newestChange.current || now.customerId !== before.customerId) return;
    // An address edited during the wait wins over the one looked up. Building on the newest draft
    // keeps other edits made meanwhile.
    const isAddressChanged = now.shippingAddress !== before.shippingAddress;
    // Neither a default customer nor the last customer chosen again brings a discount, so picking
    // customer 3 after customer 3 leaves it out.
    const patch = salesOrderCustomerPatch(now, customer, {
      shippingAddress: isAddressChanged ? now.shippingAddress : address,
      bringsDiscount: !isDefault && customer?.id !== formerCustomerId,
    });
    onDraftChange(
      buildSalesOrderAmountPatch<OrderDraft>(now, patch),
      isDefault ? { source: 'system' } : undefined,
    );
  }

  // Not the whole order: the field would be drawn again with each change of its lines.
  const { currencyId, currencyName, currencySymbol } = draft;
  const isCurrencyEditable = canEditSalesOrderCurrency(draft, mode);
  return (
    <SalesOrderHeaderTitle
      customerId={draft.customerId}
      customerTypeName={draft.customerTypeName}
      customerName={draft.customerName}
      customerEditable={canEditSalesOrderCustomer(draft, mode)}
      customerInputTwoLineLayout={true}
      useEffectiveTaxRate={true}
      autoLoadDefaultCustomer={mode === 'create' && props.createDraftReady && !preserveDraftValues}
      onInteractionChange={props.onInteractionChange}
      onCustomerChange={choose}
      onCustomerInputChange={name => {
        // Typing outdates a choice still waiting for its address, which would otherwise overwrite
        // the typed name.
        newestChange.current += 1;
        onDraftChange(typedCustomerPatch(getDraft(), name));
      }}
      rightAccessory={
        salesOrderUsesMultipleCurrencies() && (
          <SalesOrderCurrencyTab
            draft={{ currencyId, currencyName, currencySymbol }}
            mode={mode}
            editable={isCurrencyEditable}
            preserveDraftValues={preserveDraftValues}
            preserveProductPrices={props.preserveProductPrices}
            onDraftChange={onDraftChange}
          />
        )
      }
    />
  );
}

import { SalesOrderHeaderTitle } from '#/order/customer/SalesOrderHeaderTitle';
import { customerInputTextPatch, customerSelectionPatch } from '#/order/lines/customerPatches';
import type { OrderPrimaryField, OrderPrimaryFieldArgs } from './OrderPageSettings';
import { useOrderWorkflow } from './useOrderWorkflow';

/** The customer at the top of an order, for order types where nothing else follows from the choice. */
export const orderCustomerField: OrderPrimaryField = { render: args => <OrderCustomerField {...args} /> };

function OrderCustomerField({ mode, draft, onDraftChange, onInteractionChange }: OrderPrimaryFieldArgs) {
  // A chosen customer's details arrive after a look-up.
  const { getDraft } = useOrderWorkflow();
  return (
    <SalesOrderHeaderTitle
      customerId={draft.customerId}
      customerTypeName={draft.customerTypeName}
      customerName={draft.customerName}
      autoLoadDefaultCustomer={mode === 'create'}
      onInteractionChange={onInteractionChange}
      onCustomerChange={(customer, meta) =>
        onDraftChange(
          customerSelectionPatch(getDraft(), customer),
          meta?.source === 'autoDefault' ? { source: 'system' } : undefined,
        )
      }
      onCustomerInputChange={name => onDraftChange(customerInputTextPatch(name))}
    />
  );
}

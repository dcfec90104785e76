import { useEffect } from 'react';
import { SalesOrderHeaderTitle } from '#/order/customer/SalesOrderHeaderTitle';
import { customerInputTextPatch, customerSelectionPatch } from '#/order/lines/customerPatches';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { OrderPageFromWorkflow } from './OrderPageFromWorkflow';
import type { OrderPrimaryField, OrderPrimaryFieldArgs } from './OrderPageSettings';
import type { OrderScreenParams } from './OrderScreenParams';
import { OrderWorkflowProvider } from './OrderWorkflowProvider';
import { preOrderConfig } from './preOrderConfig';
import { useOrderWorkflow } from './useOrderWorkflow';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    PreOrder: OrderScreenParams | undefined;
  }
}

export function PreOrderScreen({ navigation, route }: ScreenProps<'PreOrder'>) {
  const config = preOrderConfig(useTranslate());
  const { params } = route;
  useEffect(() => console.log('[PreOrderScreen] enter', params), [params]);
  return (
    <OrderWorkflowProvider config={config} navigation={navigation} route={route} renderHeaderInScreen={true}>
      <OrderPageFromWorkflow primaryField={customerField} />
    </OrderWorkflowProvider>
  );
}

const customerField: OrderPrimaryField = { render: args => <PreOrderCustomerField {...args} /> };

function PreOrderCustomerField({ mode, draft, onDraftChange, onInteractionChange }: OrderPrimaryFieldArgs) {
  // A chosen customer's details arrive after a look-up.
  const { getDraft } = useOrderWorkflow();
  return (
    <SalesOrderHeaderTitle
      customerId={draft.customerId}
      customerTypeName={draft.customerTypeName}
      customerName={draft.customerName}
      autoLoadDefaultCustomer={mode === 'create'}
      onInteractionChange={onInteractionChange}
      onCustomerChange={customer => onDraftChange(customerSelectionPatch(getDraft(), customer))}
      onCustomerInputChange={name => onDraftChange(customerInputTextPatch(name))}
    />
  );
}

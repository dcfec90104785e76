/*
 * Opens the order workflow with the pre-order configuration and the customer as primary field. The
 * configuration is built on each render from the current translate function, and the PreOrder
 * route is added to the shared RouteParams type, from which the screen's props are typed.
 */
import { useEffect } from 'react';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { OrderPageFromWorkflow } from './OrderPageFromWorkflow';
import type { OrderScreenParams } from './OrderScreenParams';
import { OrderWorkflowProvider } from './OrderWorkflowProvider';
import { orderCustomerField } from './orderCustomerField';
import { preOrderConfig } from './preOrderConfig';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    PreOrder: OrderScreenParams | undefined;
  }
}

export function PreOrderScreen({ navigation, route }: ScreenProps<'PreOrder'>) {
  const config = preOrderConfig(useTranslate());
  const { params } = route;
  // Logs the names of the parameters without their values, again whenever the params object is
  // another one.
  useEffect(() => console.log('[PreOrderScreen] enter', Object.keys(params ?? {})), [params]);
  return (
    <OrderWorkflowProvider config={config} navigation={navigation} route={route} renderHeaderInScreen={true}>
      <OrderPageFromWorkflow primaryField={orderCustomerField} />
    </OrderWorkflowProvider>
  );
}

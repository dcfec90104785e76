import { useEffect } from 'react';
import { OrderPageFromWorkflow } from '#/order/workflow/OrderPageFromWorkflow';
import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { OrderWorkflowProvider } from '#/order/workflow/OrderWorkflowProvider';
import { orderCustomerField } from '#/order/workflow/orderCustomerField';
import type { ScreenProps } from '#/ui/ScreenProps';
import { salesOrderConfig } from './salesOrderConfig';

interface SalesOrderParams extends OrderScreenParams {
  copy_sale_order?: string;
  copySaleOrder?: string;
  /** Begun on the page of this customer. */
  fromClientDetail?: boolean;
  clientID?: string | number;
  clientName?: string;
  /** Told by the sale history. */
  fromSaleHistory?: unknown;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    SalesOrder: SalesOrderParams | undefined;
  }
}

/** Shows the saved order at once. */
const config = { ...salesOrderConfig, shouldShowSaveSuccessPopup: () => false };

export function SalesOrderScreen({ navigation, route }: ScreenProps<'SalesOrder'>) {
  const { params } = route;
  useEffect(() => console.log('[SalesOrderScreen] enter', params), [params]);
  return (
    <OrderWorkflowProvider config={config} navigation={navigation} route={route} renderHeaderInScreen={true}>
      <OrderPageFromWorkflow primaryField={orderCustomerField} />
    </OrderWorkflowProvider>
  );
}

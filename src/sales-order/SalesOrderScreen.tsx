import { useEffect, useState } from 'react';
import { AppShare } from '#/bridge/AppShare';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { OrderWorkflowProvider } from '#/order/workflow/OrderWorkflowProvider';
import { ChatIcon } from '#/ui/icons/ChatIcon';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import { PrintIcon } from '#/ui/icons/PrintIcon';
import type { ScreenProps } from '#/ui/ScreenProps';
import { trimmedText } from '#/utils/textOf';
import { SalesOrderPage } from './SalesOrderPage';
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

const viewActions: readonly OrderViewAction[] = [
  { key: 'wechat', labelKey: 'wechat', icon: ChatIcon, onPress: shareByWechat },
  { key: 'print', labelKey: 'Print', icon: PrintIcon, handledByView: true },
  { key: 'more', labelKey: 'more', icon: MoreIcon, handledByView: true },
];

export function SalesOrderScreen({ navigation, route }: ScreenProps<'SalesOrder'>) {
  const { params } = route;
  const productId = params?.productId ?? params?.productID ?? params?.product_id;
  const [deleteConfirmationRequested, setDeleteConfirmationRequested] = useState(false);
  useEffect(() => console.log('[SalesOrderScreen] enter', params), [params]);
  return (
    <OrderWorkflowProvider
      config={salesOrderConfig}
      navigation={navigation}
      route={{ params: productId === undefined ? params : { ...params, productId } }}
      viewActions={viewActions}
      renderHeaderInScreen={true}
    >
      <SalesOrderPage
        navigation={navigation}
        deleteConfirmationRequested={deleteConfirmationRequested}
        onDeleteConfirmationChange={setDeleteConfirmationRequested}
        focusProductId={trimmedText(productId) || undefined}
      />
    </OrderWorkflowProvider>
  );
}

async function shareByWechat({ document }: OrderDraft): Promise<void> {
  const id = trimmedText(document.meta.id);
  if (id === '') return;
  try {
    await AppShare.share({ resource: { type: 'salesOrder', id }, target: 'wechat' });
  } catch (error) {
    console.warn('[SalesOrderScreen]', error);
  }
}

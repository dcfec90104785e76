import type { OrderPageSettings } from './OrderPageSettings';
import { OrderPage } from './page/OrderPage';
import { useOrderWorkflow } from './useOrderWorkflow';

/** The shared page for order types that add nothing else to it. */
export function OrderPageFromWorkflow(
  settings: Pick<OrderPageSettings, 'primaryField' | 'footerPaymentAction'>,
) {
  return <OrderPage {...useOrderWorkflow()} {...settings} />;
}

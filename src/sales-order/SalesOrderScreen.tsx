import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { PendingScreen } from '#/ui/PendingScreen';

interface SalesOrderParams extends OrderScreenParams {
  copy_sale_order?: string;
  copySaleOrder?: string;
  /** Told by the sale history. */
  fromSaleHistory?: unknown;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    SalesOrder: SalesOrderParams | undefined;
  }
}

export const SalesOrderScreen = PendingScreen;

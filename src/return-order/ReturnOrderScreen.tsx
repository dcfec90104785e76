import type { OrderScreenParams } from '#/order/workflow/OrderScreenParams';
import { PendingScreen } from '#/ui/PendingScreen';

interface ReturnOrderParams extends OrderScreenParams {
  /** Without a kind after each save. */
  onRefresh?: (kind?: 'deleted') => void;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ReturnOrder: ReturnOrderParams | undefined;
  }
}

export const ReturnOrderScreen = PendingScreen;

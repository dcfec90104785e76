import { PendingScreen } from '#/ui/PendingScreen';
import type { OrderScreenParams } from './OrderScreenParams';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    PreOrder: OrderScreenParams | undefined;
  }
}

export const PreOrderScreen = PendingScreen;

import { PendingScreen } from '#/ui/PendingScreen';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ReturnOrderList: undefined;
  }
}

export const ReturnOrderListScreen = PendingScreen;

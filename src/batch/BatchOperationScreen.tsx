import { PendingScreen } from '#/ui/PendingScreen';

export interface BatchOperationParams {
  products?: unknown;
  productPayloadKey?: string;
  pricePermission?: boolean;
  discountPermission?: boolean;
  getProducts?: () => unknown;
  onFinish?: (rows: readonly unknown[], signal?: AbortSignal) => unknown;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    BatchOperation: BatchOperationParams | undefined;
  }
}

export const BatchOperationScreen = PendingScreen;

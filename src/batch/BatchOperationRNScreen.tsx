import { PendingScreen } from '#/ui/PendingScreen';
import type { BatchOperationParams } from './BatchOperationScreen';

interface BatchOperationRNParams extends BatchOperationParams {
  warehousePermission?: boolean;
  saleOrderId?: string | number;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    BatchOperationRN: BatchOperationRNParams | undefined;
  }
}

export const BatchOperationRNScreen = PendingScreen;

import type { ProcessFlowItem } from './processFlow';
import type { YarnProduction } from './yarnProduction';

/** How detail and form tell the list from which they were opened what has become of an order. */
export type ProductionListCallbacks = {
  /** Of the list's day; with a product, only that product's row. */
  onDelete?: (date: string, id: string, productId?: string) => void;
  onComplete?: (id: string, processes: ProcessFlowItem[]) => void;
  onUpdateProcessList?: (id: string, order: YarnProduction) => void;
};

export type ProductionDetailParams = ProductionListCallbacks & {
  id: string;
  /** The list's day. */
  date?: string;
  /** The process to open first, or "unique" for the production itself. */
  activeId?: string;
  /** The form has just stored an edit. */
  type?: 'edit';
};

export type NewProductionParams = ProductionListCallbacks & {
  /** Nothing for an empty order. */
  type?: 'edit' | 'copy';
  id?: string;
  date?: string;
  onRefresh?: () => void;
};

export type ProductionListParams = {
  /** Yarn production orders in place of production orders. */
  isYarn?: unknown;
  productionDateStart?: string;
  productionDateEnd?: string;
  productionOrderNo?: string;
  productId?: string;
  productNo?: string;
  /** These four count together alone. */
  notificationProductionOrderId?: string;
  notificationProductionOrderNo?: string;
  notificationProductId?: string;
  notificationProductNo?: string;
};

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ProductList: ProductionListParams | undefined;
    ProductionDetail: ProductionDetailParams;
    newProduct: NewProductionParams | undefined;
  }
}

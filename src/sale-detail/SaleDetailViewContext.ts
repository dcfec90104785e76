import { createContext, use } from 'react';
import type { SaleDetailDisplayFlags } from './saleDetailDisplayFlags';

/** What all rows of one order share. */
export interface SaleDetailView {
  flags: SaleDetailDisplayFlags;
  /** Of the columns beside a picture: headings stand over them. */
  colorInfoWidth: number;
  enableFold: boolean;
  /** Folds a product or a colour, or unfolds it. */
  onToggle: (key: string) => void;
  onPreview: (urls: string[], index: number) => void;
  onClientPress: (client: { client_id: string; client_name: string; client_type_name: string }) => void;
  onProductPress: (product: { product_id: string; product_no: string }) => void;
}

export const SaleDetailViewContext = createContext<SaleDetailView | undefined>(undefined);

export function useSaleDetailView(): SaleDetailView {
  const view = use(SaleDetailViewContext);
  if (!view) throw new Error('This row belongs into the view of a sales order');
  return view;
}

import { createContext, use } from 'react';
import type { SelectedProductsActions } from './selectedProductsActions';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

export interface SelectedProductsColors {
  productHeaderBackgroundColor?: string;
  sectionHeaderBackgroundColor?: string;
  productNoColor?: string;
}

/** What all rows of a list share. It must stay the same object while lines and totals change. */
export interface SelectedProductsRowContextValue {
  model: Pick<
    OrderSelectedProductsModel,
    'orderType' | 'layout' | 'quantityLabelKey' | 'showMoney' | 'permission'
  >;
  colors: SelectedProductsColors;
  /** Of the columns beside a picture. */
  infoWidth: number;
  actions: SelectedProductsActions;
  allowColorGroupToggle: boolean;
  /** Folds or unfolds the product of this key, or the colour of this render key. */
  onToggle: (key: string) => void;
}

export const SelectedProductsRowContext = createContext<SelectedProductsRowContextValue | null>(null);

export function useSelectedProductsRow(): SelectedProductsRowContextValue {
  const shared = use(SelectedProductsRowContext);
  if (!shared) throw new Error('This row belongs into a selected-products list');
  return shared;
}

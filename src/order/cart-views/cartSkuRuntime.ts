import { createContext, use } from 'react';
import type { SkuRow } from '#/order/lines/skuRow';
import type { CartQuantityScope } from './skuQuantityActions';

/** What the rows and headings of the product in the cart share. */
export interface CartSkuRuntime extends CartQuantityScope {
  /** Off while the stock of another warehouse is on its way. */
  inventoryVisible: boolean;
  allowNegativeQuantity: boolean;
  /** Told by ear: the eyes are on the goods. */
  numberInputConfirmSound: boolean;
  /** Absent where cartons aren't split. */
  onSplitSku?: (row: SkuRow) => void;
  onShowProductFit: (colorId: string) => void;
}

export const CartSkuRuntimeContext = createContext<CartSkuRuntime | null>(null);

export function useCartSkuRuntime(): CartSkuRuntime {
  const runtime = use(CartSkuRuntimeContext);
  if (!runtime) throw new Error('useCartSkuRuntime must be used within CartSkuRuntimeContext');
  return runtime;
}

/** Quantities also stand outside the cart's rows: there the pad is silent. */
export function useNumberInputConfirmSound(): boolean {
  return use(CartSkuRuntimeContext)?.numberInputConfirmSound ?? false;
}

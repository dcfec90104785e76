import { createStore, type StoreApi } from 'zustand/vanilla';
import type { SkuKey } from '#/order/lines/skuKeys';

/** The marks that wander over a product's rows. Each row follows its own: the list isn't drawn again. */
export interface CartSkuMarks {
  /** The row that offers to take over what the row above it just got. */
  dittoTarget: { skuKey: SkuKey; quantity: number } | null;
  /** The row that something outside the cart points at; a new request flashes it again. */
  highlightedSku: { skuKey: SkuKey; requestKey: number } | null;
  /** Of the colour that the list was last sent to. */
  colorKey: string;
}

export type CartSkuDynamicStore = StoreApi<CartSkuMarks>;

export function createCartSkuDynamicStore(): CartSkuDynamicStore {
  return createStore(() => ({ dittoTarget: null, highlightedSku: null, colorKey: '' }));
}

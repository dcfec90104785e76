import { useSyncExternalStore } from 'react';
import type { LiveCart, OrderProductCart } from './OrderProductCart';

/**
 * A figure of the cart as it is now: whoever asks redraws only when it changes. `select` picks, it builds nothing new:
 * `useLiveCart(cart.live, ({ activeProduct }) => activeProduct?.skuQuantities[skuKey])`.
 */
export function useLiveCart<Value>(live: LiveCart, select: (cart: OrderProductCart) => Value): Value {
  return useSyncExternalStore(live.subscribe, () => select(live.latest()));
}

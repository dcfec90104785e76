import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { cartSettings, type OrderProductCartContext } from './cartSettings';
import { createOrderProductCart } from './createOrderProductCart';
import type { OrderProductCart } from './OrderProductCart';
import type { OnProductOptionsChanged } from './productCartOptions';

/**
 * The one cart of an order page, for as long as the page lives. Quantities alone don't redraw it: views follow them with
 * `useLiveCart`.
 */
export function useOrderProductCart(
  context: OrderProductCartContext,
  onProductOptionsChanged: OnProductOptionsChanged,
): OrderProductCart {
  const settings = cartSettings(context, useAppFixedConfig());
  const { executeSql } = useAppNativeChannel();
  const { syncDataWithServer } = useAppBridge();
  const host = { executeSql, syncDataWithServer, onProductOptionsChanged };
  const [cart] = useState(() => createOrderProductCart(settings, host));

  useLayoutEffect(() => cart.configure(settings, host));
  useEffect(() => cart.start(), [cart]);
  return useSyncExternalStore(cart.subscribe, cart.drawn);
}

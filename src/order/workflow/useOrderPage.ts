import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { AppState, Keyboard } from 'react-native';
import { useAppBridge } from '#/bridge/useAppBridge';
import { FIELDS_SETTLE } from '#/network/useSave';
import { orderChoicesMade } from '#/order/form/orderChoices';
import { keyValueStorageAdapter } from '#/store/keyValueStorage';
import { createOrderPage } from './createOrderPage';
import type { OrderPageController, OrderPageInput } from './OrderPageController';

/** Runs an order's page for as long as its screen lives. */
export function useOrderPage(input: OrderPageInput): OrderPageController {
  const { smartGoBack } = useAppBridge();
  const [page] = useState(() =>
    createOrderPage(input, {
      storage: keyValueStorageAdapter,
      goBack: smartGoBack,
      async settleFields() {
        Keyboard.dismiss();
        await new Promise(resolve => setTimeout(resolve, FIELDS_SETTLE));
        await orderChoicesMade();
      },
    }),
  );
  const controller = useSyncExternalStore(page.subscribe, page.read);
  const { items } = controller.draft;

  useLayoutEffect(() => page.update(input));
  useLayoutEffect(() => page.linesDrawn(items), [page, items]);
  useEffect(() => {
    page.open();
    return page.close;
  }, [page]);
  useEffect(() => {
    // The phone may end an app that nobody sees. An open cart hears of it later, but is to be stored, too; timers may rest.
    const subscription = AppState.addEventListener('change', () => void Promise.resolve().then(page.settle));
    return () => subscription.remove();
  }, [page]);

  return controller;
}

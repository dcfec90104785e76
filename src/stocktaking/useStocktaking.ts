/*
 * Creates the count once for the mounted screen and ties it to the reader, the configuration, the
 * route parameters and the navigation. The count lives outside React: effects pass changes into
 * it, and useSyncExternalStore brings its state back for drawing.
 */
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { inventoryUserIdFromConfig } from '#/order/lines/inventoryUser';
import { multiWarehouseEnabled } from '#/order/lines/orderValueHelpers';
import type { RfidDeviceSession } from '#/rfid/rfidDeviceSession';
import { preloadStockInRfidSounds } from '#/rfid/stockInRfidSound';
import { useRfidDeviceSession } from '#/rfid/useRfidDeviceSession';
import type { ScreenProps } from '#/ui/ScreenProps';
import { createStocktaking } from './createStocktaking';
import { readDefaultWarehouse, readLockedProducts, type StocktakingParams } from './stocktakingParams';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    Stocktaking: StocktakingParams | undefined;
  }
}

interface Surroundings {
  reader: RfidDeviceSession;
  onCleared: () => void;
}

/** The screen's count with its reader, from the first drawing until the locks are given back. */
export function useStocktaking(
  { navigation, route: { params = {} } }: ScreenProps<'Stocktaking'>,
  onCleared: () => void,
) {
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const userId = inventoryUserIdFromConfig(objectForNestedKeyPath) ?? '';
  const hasWarehouses = multiWarehouseEnabled(objectForNestedKeyPath);

  // The count needs the reader and the reader's options need the count. The count therefore gets
  // functions that look up `latest` when they are called, which mustn't happen before the first
  // adopt. The default warehouse is read here once; later parameters don't change it.
  const [{ count, adopt }] = useState(() => {
    let latest: Surroundings;
    return {
      count: createStocktaking(
        {
          reader: () => latest.reader,
          onCleared: () => latest.onCleared(),
        },
        readDefaultWarehouse(params),
      ),
      adopt: (next: Surroundings) => {
        latest = next;
      },
    };
  });
  const reader = useRfidDeviceSession({
    powerProfile: 'stocktaking',
    hardwareTriggerEnabled: true,
    shouldHandleHardwareTrigger: count.shouldHandleHardwareTrigger,
    logTagEvents: false,
    onTag: ({ epc }) => count.receiveTag(epc),
    onError: error => console.warn('[Stocktaking][RFID] bridge error:', error),
  });
  // Without a dependency list it runs after each commit, so the count sees the newest reader and
  // callback. Layout effects run before the plain effects below, so `latest` is set by the time
  // count.open() is called.
  useLayoutEffect(() => adopt({ reader, onCleared }));

  useEffect(preloadStockInRfidSounds, []);
  useEffect(() => count.open(), [count]);
  useEffect(() => count.setHasWarehouses(hasWarehouses), [count, hasWarehouses]);
  // The text is the dependency because `params` may be a new object at each drawing.
  const { lockedProductListJson } = params;
  useEffect(
    () => count.setLockRecords(readLockedProducts(lockedProductListJson), userId),
    [count, lockedProductListJson, userId],
  );
  useEffect(
    () =>
      navigation.addListener('beforeRemove', event => {
        const { action } = event.data;
        // The removal is held back, and the count gets a function that repeats it.
        event.preventDefault();
        // The same action passes without a further event.
        void count.leave(() => navigation.dispatch(action));
      }),
    [count, navigation],
  );

  const state = useSyncExternalStore(count.subscribe, count.current);
  useEffect(() => count.groupsDrawn(state.groups), [count, state.groups]);
  return { count, state, isScanning: reader.scanning, hasWarehouses, userId };
}

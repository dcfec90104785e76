import { useMemo } from 'react';
import { useAppBridgeContext } from './AppBridgeContext';
import {
  createAppBridgeDataRepository,
  createAppBridgeFixedConfig,
  createAppBridgeSound,
  createAppBridgeSql,
  subscribeAppNativeEvent,
} from './appChannels';
import { createAppBridgeRouter } from './nativeRouter';

export { AppEvent } from './AppEvent';
export {
  getAppConfig,
  getAppFixedConfig,
  getPicPathConfiguration,
  loginOut,
  playSound,
  scanQRCodeFromImage,
  syncDataWithServer,
} from './appChannels';
export { openNativePage, resolveSalesOrderPage } from './nativeRouter';
export { appLogger } from './platform';

/** The whole bridge for a screen, bound to its context. */
export function useAppBridge(): AppBridge {
  const context = useAppBridgeContext();
  // Screens redo work whenever the bridge changes, so it must be the same while the context is.
  return useMemo(() => createAppBridge(context), [context]);
}

export type AppBridge = ReturnType<typeof createAppBridge>;

function createAppBridge(context: unknown) {
  return {
    ...createAppBridgeRouter(context),
    ...createAppBridgeDataRepository(context),
    ...createAppBridgeFixedConfig(context),
    ...createAppBridgeSql(context),
    ...createAppBridgeSound(context),
    subscribeNativeEvent: subscribeAppNativeEvent,
  };
}

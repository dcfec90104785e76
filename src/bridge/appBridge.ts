/** The whole bridge at one address, for code that needs several of its roads. */
export * from './AppBridgeContext';
export { AppEvent } from './AppEvent';
export * from './analytics';
export {
  getAppConfig,
  getAppFixedConfig,
  getPicPathConfiguration,
  loginOut,
  playSound,
  scanQRCodeFromImage,
  syncDataWithServer,
} from './appChannels';
export {
  goBackWithContext,
  openNativePage,
  openNativePageWithContext,
  openPageWithContext,
  openUrlWithContext,
  resolveSalesOrderPage,
  smartGoBackWithContext,
} from './nativeRouter';
export {
  appLogger,
  callNativeMethod,
  callNativeMethodSync,
  executeNativeSql,
  getNativeData,
  subscribeNativeEvent,
} from './platform';
export { useAppBridge } from './useAppBridge';

/** The whole bridge at one address, for code that needs several of its roads. */
export * from './AppBridgeContext';
export * from './analytics';
export {
  goBackWithContext,
  openNativePageWithContext,
  openPageWithContext,
  openUrlWithContext,
  smartGoBackWithContext,
} from './nativeRouter';
export {
  callNativeMethod,
  callNativeMethodSync,
  executeNativeSql,
  getNativeData,
  subscribeNativeEvent,
} from './platform';
export * from './useAppBridge';

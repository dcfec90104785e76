import { lazy } from 'react';
import { StyleSheet, View } from 'react-native';

type ScannerModule = typeof import('./OrderBarcodeScanner');

let loading: Promise<ScannerModule> | undefined;

/** The scanner's code with its camera is large, and most orders are typed. */
export function preloadOrderBarcodeScanner(): Promise<ScannerModule> {
  loading ??= import('./OrderBarcodeScanner').catch(error => {
    loading = undefined;
    throw error;
  });
  return loading;
}

export const LazyOrderBarcodeScanner = lazy(async () => ({
  default: (await preloadOrderBarcodeScanner()).OrderBarcodeScanner,
}));

/** Stands in its place while it loads. */
export function OrderBarcodeScannerFallback() {
  return <View pointerEvents="none" style={styles.cover} />;
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, zIndex: 50, backgroundColor: '#000000' },
});

import { useImperativeHandle } from 'react';
import { View } from 'react-native';
import type { CameraViewProps } from 'react-native-vision-camera';
import type { BarcodeScannerOutputOptions } from 'react-native-vision-camera-barcode-scanner';

/** Tests scan with `fireEvent(getByTestId('camera'), 'barcodeScanned', [{ rawValue, format }])`. */
export function Camera({ ref, outputs, isActive, onStarted, onStopped }: CameraViewProps) {
  const [scanner] = outputs as unknown as BarcodeScannerOutputOptions[];
  useImperativeHandle(ref, () => ({ focusTo, controller: { setTorchMode } }) as never);
  const events = {
    onStarted,
    onStopped,
    onBarcodeScanned: scanner?.onBarcodeScanned,
    onError: scanner?.onError,
  };
  return <View testID="camera" {...{ isActive, barcodeFormats: scanner?.barcodeFormats, ...events }} />;
}

/** What the app asked of the camera. */
export const focusTo = jest.fn(async (_point: { x: number; y: number }) => {});
export const setTorchMode = jest.fn(async (_mode: 'on' | 'off') => {});

/** The phone's cameras and its user's answer; a test replaces what it needs otherwise. */
export const getDefaultCameraDevice = jest.fn(async (_position: string) => ({
  hasTorch: true,
  supportsLowLightBoost: false,
}));
export const useCameraPermission = jest.fn(() => ({
  hasPermission: true,
  canRequestPermission: false,
  requestPermission: async () => true,
}));
export const useBarcodeScannerOutput = (options: BarcodeScannerOutputOptions) => options;

/*
 * Draws a plain View in place of the phone's camera and lets tests fire its events. The scanner
 * hook hands its options straight back, so the component finds the scanner's callbacks in its
 * first output and hangs them on the View. Torch and low-light boost share one module variable,
 * which the mocks change and cameraLight reads.
 */
import { useEffect, useImperativeHandle, useState } from 'react';
import { View } from 'react-native';
import type { CameraViewProps } from 'react-native-vision-camera';
import type { BarcodeScannerOutputOptions } from 'react-native-vision-camera-barcode-scanner';
import { hasCamera, setUpCamera } from '../host/cameraHolder';

/** Tests scan with `fireEvent(getByTestId('camera'), 'barcodeScanned', [{ rawValue, format }])`. */
export function Camera({
  ref,
  outputs,
  isActive,
  enableLowLightBoost,
  onStarted,
  onStopped,
}: CameraViewProps) {
  const [scanner] = outputs as unknown as BarcodeScannerOutputOptions[];
  useImperativeHandle(ref, () => ({ focusTo, controller: { configure, setTorchMode } }) as never);
  // One object for each mounted camera, the same through all its renders: setUpCamera and
  // hasCamera know the camera by it.
  const [self] = useState({});
  useEffect(() => setUpCamera(self), [self]);
  useEffect(() => {
    if (enableLowLightBoost !== undefined) void configure({ enableLowLightBoost });
    // Runs before the next value is applied as well as at unmount, so no light outlasts the
    // setting that it came from.
    return () => {
      light = 'none';
    };
  }, [enableLowLightBoost]);
  const events = {
    onStarted: () => hasCamera(self) && onStarted?.(),
    onStopped,
    onBarcodeScanned: (codes: never) => hasCamera(self) && scanner?.onBarcodeScanned(codes),
    onError: scanner?.onError,
  };
  return <View testID="camera" {...{ isActive, barcodeFormats: scanner?.barcodeFormats, ...events }} />;
}

let light: 'none' | 'torch' | 'brightened' = 'none';

/** The torch, or the phone's own way to brighten a dark picture: it refuses both at once. */
export const cameraLight = () => light;

/** What the app asked of the camera. */
export const focusTo = jest.fn(async (_point: { x: number; y: number }) => {});
export const setTorchMode = jest.fn(async (mode: 'on' | 'off') => {
  if (mode === 'on' && light === 'brightened') throw new Error('The picture is brightened');
  // Switching off puts out a torch only; a brightened picture stays brightened.
  if (light !== 'brightened') light = mode === 'on' ? 'torch' : 'none';
});
async function configure({ enableLowLightBoost }: { enableLowLightBoost: boolean }) {
  // Brightening takes the place of a lit torch, while ending it leaves a torch alone.
  if (enableLowLightBoost) light = 'brightened';
  else if (light === 'brightened') light = 'none';
}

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

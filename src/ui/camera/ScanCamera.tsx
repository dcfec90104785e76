import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Camera, type CameraDevice, type CameraRef } from 'react-native-vision-camera';
import {
  type Barcode,
  type TargetBarcodeFormat,
  useBarcodeScannerOutput,
} from 'react-native-vision-camera-barcode-scanner';
import { latestOnly } from '#/utils/latestOnly';

/** The codes on the company's own labels. */
export const PRODUCT_CODE_FORMATS: TargetBarcodeFormat[] = ['code-128', 'code-39', 'ean-13', 'ean-8'];
/** The code on a supplier's order. */
export const ORDER_CODE_FORMATS: TargetBarcodeFormat[] = ['qr-code'];

export interface ScanCameraHandle {
  /** A point of the view. Fails while the camera isn't ready. */
  focusTo(x: number, y: number): Promise<void>;
  setTorch(isOn: boolean): Promise<void>;
}

interface Props {
  ref?: Ref<ScanCameraHandle>;
  device: CameraDevice;
  /** The same list for good: for a new one the camera starts anew. */
  formats: TargetBarcodeFormat[];
  isActive: boolean;
  /**
   * The text of the first readable code in sight, empty if there is none; told again with each picture, many times
   * a second.
   */
  onScan: (text: string) => void;
  onScanFailure: (error: Error) => void;
  onStarted?: () => void;
  onStopped?: () => void;
}

/** The back camera over the whole screen, reading codes. Only screens that are loaded when they open may import it. */
export function ScanCamera({
  ref,
  device,
  formats,
  isActive,
  onScan,
  onScanFailure,
  onStarted,
  onStopped,
}: Props) {
  const camera = useRef<CameraRef>(null);
  const [torchChanges] = useState(latestOnly);
  const output = useBarcodeScannerOutput({
    barcodeFormats: formats,
    outputResolution: 'full',
    onBarcodeScanned(codes) {
      if (codes.length > 0) onScan(codes.map(textOfCode).find(Boolean) ?? '');
    },
    onError: onScanFailure,
  });
  useImperativeHandle(ref, () => ({
    async focusTo(x, y) {
      await camera.current?.focusTo({ x, y });
    },
    async setTorch(isOn) {
      const controller = camera.current?.controller;
      const isNewest = torchChanges.next();
      // While a phone brightens the picture itself, it refuses the torch: one takes the place of the other.
      const canBrighten = device.supportsLowLightBoost;
      if (canBrighten && isOn) await controller?.configure({ enableLowLightBoost: false });
      if (isNewest()) await controller?.setTorchMode(isOn ? 'on' : 'off');
      if (canBrighten && !isOn && isNewest()) await controller?.configure({ enableLowLightBoost: true });
    },
  }));
  return (
    <Camera
      ref={camera}
      style={StyleSheet.absoluteFill}
      device={device}
      outputs={[output]}
      isActive={isActive}
      // Phones without it take even a false for a wish, and log an error.
      enableLowLightBoost={device.supportsLowLightBoost || undefined}
      enableNativeTapToFocusGesture={true}
      onStarted={onStarted}
      onStopped={onStopped}
    />
  );
}

function textOfCode({ rawValue, displayValue }: Barcode): string {
  return (rawValue || displayValue || '').trim();
}

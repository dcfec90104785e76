import { StyleSheet } from 'react-native';
import type { TargetBarcodeFormat } from 'react-native-vision-camera-barcode-scanner';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { ScanCamera } from './ScanCamera';
import { ScanFrame } from './ScanFrame';
import { ScanMask } from './ScanMask';
import type { useScanCamera } from './useScanCamera';

type View = ReturnType<typeof useScanCamera>['view'];

interface Props extends View {
  /** The same list for good, as `PRODUCT_CODE_FORMATS`: for a new one the camera starts anew. */
  formats: TargetBarcodeFormat[];
  /** See `ScanCamera`. */
  onScan: (text: string) => void;
  /** A code is being handled: the light rests. */
  isBusy?: boolean;
  lineWidth?: number;
}

/** What the camera sees, over the whole screen, dimmed but for the frame; a press on the frame focuses it. */
export function ScanView({
  camera,
  device,
  isActive,
  frame,
  onFramePress,
  screenName,
  isBusy = false,
  lineWidth,
  ...reading
}: Props) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  return (
    <>
      {device && (
        <ScanCamera
          {...reading}
          ref={camera}
          device={device}
          isActive={isActive}
          onScanFailure={error => {
            console.warn(`[${screenName}] camera scan failed:`, error);
            showToast({ message: t('instock_scan_failed_retry') });
          }}
        />
      )}
      <ScanMask {...frame} />
      <Pressable onPress={onFramePress} style={[styles.frame, frame]}>
        <ScanFrame
          width={frame.width}
          height={frame.height}
          isActive={isActive && !isBusy}
          lineWidth={lineWidth}
        />
      </Pressable>
    </>
  );
}

const styles = StyleSheet.create({ frame: { position: 'absolute' } });

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type PermissionState, useCameraPermission } from 'react-native-vision-camera';
import { useAppActive } from '#/utils/useAppActive';
import { useInFront } from '../useScreenFocused';
import type { ScanCameraHandle } from './ScanCamera';
import { useBackCamera } from './useBackCamera';
import { useCameraTorch } from './useCameraTorch';
import { type ScanFrameArea, useFrameFocus } from './useFrameFocus';

interface Options {
  /** For the log. */
  screenName: string;
  /** Where codes are held, and what is focused. */
  frame: ScanFrameArea;
  /** The picture stands still. */
  isPaused?: boolean;
  /** Off while another device reads the codes. */
  asksPermission?: boolean;
}

/** The phone's camera for a screen that reads codes, while nothing covers it; `ScanView` draws it. */
export function useScanCamera({ screenName, frame, isPaused = false, asksPermission = true }: Options) {
  const permission = useCameraPermission();
  const { device, isProbed } = useBackCamera(screenName);
  const hasNone = isProbed && device === undefined;
  useAskedPermission(permission, asksPermission && !hasNone, screenName);
  const hasCamera = permission.hasPermission && device !== undefined;
  const isInFront = useInFront();
  const isActive = useAppActive() && isInFront && !isPaused && hasCamera;
  const camera = useRef<ScanCameraHandle>(null);
  const focusFrame = useFrameFocus(camera, isActive, frame);
  const [torchOn, setTorchOn] = useState(false);
  const { canToggleTorch, onCameraStarted, onCameraStopped } = useCameraTorch(
    camera,
    isActive,
    device?.hasTorch === true,
    torchOn,
    setTorchOn,
  );
  return {
    permission,
    device,
    isProbed,
    /** There is one, and it may be used. */
    hasCamera,
    isActive,
    /** For the `ScanView`. */
    view: {
      camera,
      // Android has one camera for all pages: set up by one, it stays black on the others until they begin anew.
      device: hasCamera && isInFront ? device : undefined,
      isActive,
      frame,
      onFramePress: focusFrame,
      onStarted: onCameraStarted,
      onStopped: onCameraStopped,
      screenName,
    },
    /** For the `TorchButton`. */
    torch: { isOn: torchOn, canToggle: canToggleTorch, onPress: () => setTorchOn(!torchOn) },
  };
}

/** Asks the user without being told to, as often as the phone allows. */
function useAskedPermission(
  { hasPermission, canRequestPermission, requestPermission }: PermissionState,
  asks: boolean,
  screenName: string,
) {
  const ask = useEffectEvent(() => {
    requestPermission().catch(error =>
      console.warn(`[${screenName}] request camera permission failed:`, error),
    );
  });
  useEffect(() => {
    if (asks && !hasPermission && canRequestPermission) ask();
  }, [asks, hasPermission, canRequestPermission]);
}

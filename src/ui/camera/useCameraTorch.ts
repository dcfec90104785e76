/*
 * Passes the caller's torch wish on to the camera while it is active, started and has a light, and
 * sets the wish back to off when one of these ends or the camera refuses.
 */
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { ScanCameraHandle } from './ScanCamera';

/** Keeps the torch as the switch says, and the switch off while there is no light to switch. */
export function useCameraTorch(
  camera: RefObject<ScanCameraHandle | null>,
  isActive: boolean,
  hasTorch: boolean,
  torchOn: boolean,
  setTorchOn: (isOn: boolean) => void,
) {
  const [isStarted, setStarted] = useState(false);
  const canToggleTorch = isActive && isStarted && hasTorch;
  // Numbers each run of the effect below, so that a late failure of change 1 can't switch off what
  // change 2 has asked for since.
  const newestChange = useRef(0);

  const darken = useEffectEvent(() => setTorchOn(false));
  useEffect(() => {
    if (!isActive) setStarted(false);
    if (!isActive || !hasTorch) darken();
  }, [isActive, hasTorch]);

  const failed = useEffectEvent((change: number, error: unknown) => {
    if (change !== newestChange.current) return;
    setTorchOn(false);
    console.warn('[CameraTorch] set torch failed:', error);
  });
  useEffect(() => {
    newestChange.current += 1;
    const change = newestChange.current;
    if (canToggleTorch) camera.current?.setTorch(torchOn).catch(error => failed(change, error));
  }, [camera, canToggleTorch, torchOn]);

  return {
    canToggleTorch,
    // A start reported while inactive doesn't count, so the torch stays locked.
    onCameraStarted: () => setStarted(isActive),
    onCameraStopped() {
      setStarted(false);
      setTorchOn(false);
    },
  };
}

import { type RefObject, useEffect } from 'react';
import type { ScanCameraHandle } from './ScanCamera';

/** Where on the screen codes are held. */
export interface ScanFrameArea {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** A camera that has only just started doesn't focus yet. */
const FOCUS_DELAY = 400;

/** Focuses on the frame's centre soon after the camera has become active, and whenever asked to. */
export function useFrameFocus(
  camera: RefObject<ScanCameraHandle | null>,
  isActive: boolean,
  { left, top, width, height }: ScanFrameArea,
): () => void {
  const [x, y] = [left + width / 2, top + height / 2];
  useEffect(() => {
    if (!isActive) return;
    const timer = setTimeout(() => focus(camera.current, x, y), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, [camera, isActive, x, y]);
  return () => focus(camera.current, x, y);
}

function focus(camera: ScanCameraHandle | null, x: number, y: number): void {
  // The camera goes on focusing by itself.
  camera?.focusTo(x, y).catch(() => {});
}

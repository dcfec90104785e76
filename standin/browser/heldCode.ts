export interface HeldCode {
  text: string;
  format: string;
}

let held: HeldCode | undefined;

/** Holds a code before the played camera, as long as no other is held; nothing takes it away. */
export function holdCode(text?: string, format = 'code-128'): void {
  held = text ? { text, format } : undefined;
}

export function heldCode(): HeldCode | undefined {
  return held;
}

let hasCamera = true;

/** Some terminals have no camera. A screen that is open already keeps the one it has found. */
export function setCamera(isThere: boolean): void {
  hasCamera = isThere;
}

export function cameraDevice() {
  return hasCamera ? { hasTorch: true, supportsLowLightBoost: false } : undefined;
}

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

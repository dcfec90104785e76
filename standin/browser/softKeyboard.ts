import { DeviceEventEmitter } from 'react-native-web';

/** A phone's keyboard: it covers the window's bottom and tells so. */

const USUAL_HEIGHT = 260;
/** Moving from one field to the next doesn't close it. */
const CLOSE_DELAY = 60;

let height = 0;
let usualHeight = USUAL_HEIGHT;
let closeTimer: ReturnType<typeof setTimeout> | undefined;
let openDelay = 0;
let openTimer: ReturnType<typeof setTimeout> | undefined;

function coordinates() {
  return { screenX: 0, screenY: window.innerHeight - height, width: window.innerWidth, height };
}

export function softKeyboardHeight(): number {
  return height;
}

/** Shows the keyboard at this height, which it keeps for later fields; 0 closes it. */
export function setSoftKeyboard(next: number): void {
  clearTimeout(closeTimer);
  if (next > 0) usualHeight = next;
  if (next === height) return;
  height = next;
  DeviceEventEmitter.emit(next > 0 ? 'keyboardDidShow' : 'keyboardDidHide', {
    endCoordinates: coordinates(),
    duration: 0,
    easing: 'keyboard',
  });
}

/** A phone takes some 250 ms to slide it in; tests that don't look at that needn't wait. */
export function delaySoftKeyboard(delay: number): void {
  openDelay = delay;
}

export function fieldFocused(): void {
  clearTimeout(closeTimer);
  clearTimeout(openTimer);
  // Never within the tap itself: the field would move away from under it, and the tap end on what lies behind.
  openTimer = setTimeout(() => setSoftKeyboard(usualHeight), height === 0 ? openDelay : 0);
}

export function fieldBlurred(): void {
  clearTimeout(closeTimer);
  clearTimeout(openTimer);
  closeTimer = setTimeout(() => setSoftKeyboard(0), CLOSE_DELAY);
}

export const Keyboard = {
  addListener: (event: string, listener: (event: unknown) => void) =>
    DeviceEventEmitter.addListener(event, listener),
  removeAllListeners: (event: string) => DeviceEventEmitter.removeAllListeners(event),
  isVisible: () => height > 0,
  metrics: () => (height > 0 ? coordinates() : undefined),
  scheduleLayoutAnimation() {},
  dismiss() {
    const field = document.activeElement;
    if (field instanceof HTMLElement && isField(field)) field.blur();
    setSoftKeyboard(0);
  },
};

export function isField(element: Element): boolean {
  return element.tagName === 'INPUT' || element.tagName === 'TEXTAREA';
}

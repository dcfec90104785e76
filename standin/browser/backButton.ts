import { Keyboard, softKeyboardHeight } from './softKeyboard';

type BackListener = () => boolean | null | undefined;

const listeners: BackListener[] = [];

/** The hardware back button, played by Escape: the listener added last is asked first. */
export const BackHandler = {
  addEventListener(_event: string, listener: BackListener) {
    listeners.push(listener);
    return {
      remove() {
        const at = listeners.lastIndexOf(listener);
        if (at >= 0) listeners.splice(at, 1);
      },
    };
  },
  exitApp() {},
};

/** Only what lies on top hears of it. */
export function pressBackButton(): void {
  const box = topmost<HTMLDialogElement>('dialog.alert');
  const hostPage = topmost<HTMLDialogElement>('dialog.host-page[open]');
  if (box) box.dispatchEvent(new Event('cancel', { cancelable: true }));
  else if (softKeyboardHeight() > 0) Keyboard.dismiss();
  else if (hostPage) hostPage.close();
  // The browser's React Native closes its topmost modal itself.
  else if (topmost('[aria-modal="true"]'))
    document.dispatchEvent(new KeyboardEvent('keyup', { key: 'Escape' }));
  else [...listeners].reverse().some(listener => listener());
}

function topmost<Shown extends Element>(selector: string): Shown | undefined {
  return [...document.querySelectorAll<Shown>(selector)].at(-1);
}

/** Heard before the field that has the focus, which keeps its keys to itself. */
export function playBackButton(): void {
  window.addEventListener(
    'keydown',
    event => {
      if (event.key !== 'Escape') return;
      event.preventDefault();
      pressBackButton();
    },
    true,
  );
  window.addEventListener(
    'keyup',
    event => {
      if (event.key === 'Escape' && event.isTrusted) event.stopPropagation();
    },
    true,
  );
}

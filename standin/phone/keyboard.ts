import { screen } from './screen';
import type { Tasks } from './tasks';

const HEIGHT = 260;
/** The keyboard comes slower than it goes. */
const COMES_AFTER = 250;
const GOES_AFTER = 60;

interface Settings {
  tasks: Tasks;
  emit: (event: string, payload?: unknown) => void;
}

/** The keyboard, in a window that doesn't shrink for it. */
export function createKeyboard({ tasks, emit }: Settings) {
  let isShown = false;
  let planned = 0;

  function plan(show: boolean): void {
    tasks.cancel(planned);
    if (isShown === show) return;
    planned = tasks.after(show ? COMES_AFTER : GOES_AFTER, () => {
      isShown = show;
      const height = show ? HEIGHT : 0;
      emit(show ? 'keyboardDidShow' : 'keyboardDidHide', {
        duration: 0,
        easing: 'keyboard',
        endCoordinates: { screenX: 0, screenY: screen.height - height, width: screen.width, height },
      });
    });
  }

  return {
    show: () => plan(true),
    hide: () => plan(false),
    isShown: () => isShown,
    covers: (y: number) => isShown && y >= screen.height - HEIGHT,
  };
}

export type Keyboard = ReturnType<typeof createKeyboard>;

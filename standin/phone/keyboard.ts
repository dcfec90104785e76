import { screen } from './screen';
import type { Tasks } from './tasks';

/** Above the navigation bar. */
const HEIGHT = 260;
const TOP = screen.height - screen.navigationBar - HEIGHT;
/** The keyboard comes slower than it goes. */
const COMES_AFTER = 250;
const GOES_AFTER = 60;

interface Settings {
  tasks: Tasks;
  emit: (event: string, payload?: unknown) => void;
}

/** The keyboard, in windows that don't shrink for it: each root has one of its own. */
export function createKeyboard({ tasks, emit }: Settings) {
  let isShown = false;
  let planned = 0;

  function plan(show: boolean): void {
    tasks.cancel(planned);
    if (isShown === show) return;
    planned = tasks.after(show ? COMES_AFTER : GOES_AFTER, () => {
      isShown = show;
      emit(show ? 'keyboardDidShow' : 'keyboardDidHide', {
        duration: 0,
        easing: 'keyboard',
        endCoordinates: {
          screenX: 0,
          screenY: show ? TOP : screen.height,
          width: screen.width,
          height: show ? HEIGHT : 0,
        },
      });
    });
  }

  return {
    show: () => plan(true),
    hide: () => plan(false),
    /** It goes with its window, and nobody is told. */
    leaveWindow(): void {
      tasks.cancel(planned);
      isShown = false;
    },
    isShown: () => isShown,
    covers: (y: number) => isShown && y >= TOP,
  };
}

export type Keyboard = ReturnType<typeof createKeyboard>;

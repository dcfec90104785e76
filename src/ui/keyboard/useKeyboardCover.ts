import { useAppStore } from '#/store/useAppStore';
import { useKeyboardToolbarBounds } from './KeyboardToolbarWindow';

/** How much of the window's bottom lies under the keyboard and its toolbar. */
export function useKeyboardCover(): number {
  const toolbar = useKeyboardToolbarBounds();
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  return toolbar ? toolbar.keyboardHeight + toolbar.height : keyboardHeight;
}

import { Keyboard } from 'react-native';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';

/** Puts the keyboard away first: what the action measures would move as it goes. */
export function afterKeyboard(action: () => void): void {
  if (!Keyboard.isVisible()) {
    action();
    return;
  }
  const hidden = Keyboard.addListener('keyboardDidHide', () => {
    hidden.remove();
    runAfterStableLayout(action);
  });
  Keyboard.dismiss();
}

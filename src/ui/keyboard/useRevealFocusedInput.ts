import { useEffect, useEffectEvent, useState } from 'react';
import { Keyboard } from 'react-native';
import {
  createRevealFocusedInput,
  type RevealActions,
  type RevealFocusedInputOptions,
  type RevealState,
} from './revealFocusedInput';

/**
 * Keeps the input being edited, and what it opens below itself, clear of the keyboard. Its functions stay the same for
 * the caller's lifetime. The form is padded by the greater of `keyboardHeight` and `overlaySpacerHeight`.
 * Take the refs out by name, `const { scrollViewRef, contentRef, ...reveal }`: the React Compiler refuses to read from an
 * object whose member is a ref.
 */
export function useRevealFocusedInput(options: RevealFocusedInputOptions = {}): RevealActions & RevealState {
  const [state, draw] = useState<RevealState>({
    keyboardHeight: 0,
    overlaySpacerHeight: 0,
    revealVersion: 0,
  });
  const latestOptions = useEffectEvent(() => options);
  const [controller] = useState(() => createRevealFocusedInput(() => latestOptions(), draw));

  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', event =>
      controller.keyboardShown(event.endCoordinates),
    );
    const hidden = Keyboard.addListener('keyboardDidHide', controller.keyboardHidden);
    return () => {
      shown.remove();
      hidden.remove();
      controller.end();
    };
  }, [controller]);

  return { ...controller.actions, ...state };
}

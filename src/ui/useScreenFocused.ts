import { NavigationContext } from '@react-navigation/native';
import { useContext, useState, useSyncExternalStore } from 'react';

/** As a screen gets it, or whatever is drawn in one finds it. */
interface ScreenNavigation {
  isFocused(): boolean;
  addListener(event: 'focus' | 'blur', listener: () => void): () => void;
  /** The root. */
  getParent?(): { isFocused(): boolean } | undefined;
}

/** Whether the screen is the one on top. */
export function useScreenFocused(navigation: ScreenNavigation | undefined): boolean {
  return useSyncExternalStore(
    onChange => follow(navigation, onChange),
    () => navigation?.isFocused() ?? true,
  );
}

/** The same for the screen around; outside of any, nothing lies above. */
export function useInFront(): boolean {
  return useScreenFocused(useContext(NavigationContext));
}

/** Whether the screen is the one on top in its own root, whatever covers that. */
export function useTopOfRoot(navigation: ScreenNavigation | undefined): boolean {
  const [isOnTop] = useState(() => topOfRoot(navigation));
  return useSyncExternalStore(onChange => follow(navigation, onChange), isOnTop);
}

/** In a covered root all stays as it was. */
function topOfRoot(navigation: ScreenNavigation | undefined): () => boolean {
  let isOnTop = true;
  return () => {
    if (navigation?.getParent?.()?.isFocused() !== false) isOnTop = navigation?.isFocused() ?? true;
    return isOnTop;
  };
}

function follow(navigation: ScreenNavigation | undefined, onChange: () => void): () => void {
  const stopListening = [
    navigation?.addListener('focus', onChange),
    navigation?.addListener('blur', onChange),
  ];
  return () => {
    for (const stop of stopListening) stop?.();
  };
}

import { useSyncExternalStore } from 'react';
import type { AppNavigation } from './ScreenProps';

/** Whether the screen is the one on top. */
export function useScreenFocused(navigation: AppNavigation): boolean {
  return useSyncExternalStore(
    onChange => {
      const stopListening = [
        navigation.addListener('focus', onChange),
        navigation.addListener('blur', onChange),
      ];
      return () => {
        for (const stop of stopListening) stop();
      };
    },
    () => navigation.isFocused(),
  );
}

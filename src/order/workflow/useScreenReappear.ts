import { useEffect, useEffectEvent, useRef } from 'react';
import type { AppNavigation } from '#/ui/ScreenProps';
import { useScreenFocused } from '#/ui/useScreenFocused';
import { useAppActive } from '#/utils/useAppActive';

/** Tells each time that the user is back from another screen or another app. */
export function useScreenReappear(navigation: AppNavigation, onReappear: () => void): void {
  const isFocused = useScreenFocused(navigation);
  const isActive = useAppActive();
  const isVisible = isFocused && isActive;
  const wasSeen = useRef(false);
  const reappear = useEffectEvent(onReappear);

  useEffect(() => {
    if (!isVisible) return;
    if (wasSeen.current) reappear();
    wasSeen.current = true;
  }, [isVisible]);
}

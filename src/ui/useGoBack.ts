import { useEffect, useEffectEvent, useState } from 'react';
import { type GoBackNavigation, smartGoBack } from '#/bridge/nativeHelpers';
import { useBackButton } from './useBackButton';

/**
 * Back from a screen that also leaves by itself, so many milliseconds after `leavesAfter` is set: long enough to read why.
 * Whoever is quicker goes back alone, since the host would close the page below, too. The screen's own back buttons have
 * to call what comes back.
 */
export function useGoBack(navigation: GoBackNavigation, leavesAfter: number | undefined): () => void {
  const [hasLeft, setLeft] = useState(false);
  function goBack(): void {
    setLeft(true);
    smartGoBack(navigation);
  }
  const isWaiting = leavesAfter !== undefined && !hasLeft;
  useBackButton(isWaiting, goBack);
  const leave = useEffectEvent(goBack);
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(() => leave(), leavesAfter);
    return () => clearTimeout(timer);
  }, [isWaiting, leavesAfter]);
  return goBack;
}

/*
 * Counts the notices of `appLang` in one module-wide number, which the calling views share through
 * a single host subscription.
 */
import { useSyncExternalStore } from 'react';

let revision = 0;
const listeners = new Set<() => void>();
let unsubscribeFromHost: (() => void) | null = null;

/** A number that every language switch raises; the calling view redraws with it. */
export function useAppLanguageRevision(): number {
  return useSyncExternalStore(subscribe, currentRevision);
}

function currentRevision(): number {
  return revision;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  unsubscribeFromHost ??= appLang.subscribe(notifyLanguageChanged);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    unsubscribeFromHost?.();
    unsubscribeFromHost = null;
  };
}

function notifyLanguageChanged(): void {
  // Raised before the listeners run: React compares the number when it is told, and an unchanged
  // one causes no redraw.
  revision += 1;
  // Goes over a copy, since a listener may be added or removed while the others are still being
  // told.
  for (const listener of [...listeners]) listener();
}

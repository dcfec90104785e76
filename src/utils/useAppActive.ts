/*
 * Reads `AppState` afresh at each change event; the component redraws only when the yes or no
 * differs.
 */
import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

/**
 * Kept outside the hook: a new function at each render would make React subscribe again.
 */
function subscribe(onChange: () => void): () => void {
  const subscription = AppState.addEventListener('change', onChange);
  return () => subscription.remove();
}

/** Whether the app is in the foreground. */
export function useAppActive(): boolean {
  return useSyncExternalStore(subscribe, () => AppState.currentState === 'active');
}

/*
 * Gathers the store's modules behind one import and adds helpers that all work on the same app
 * store: one hook for components, and plain functions for code outside them.
 */
import { type AppStoreState, useAppActions, useAppSettings, useAppStore, useAppUI } from './useAppStore';

/** The store's public entry. */
export * from './createStoreWithMiddleware';
export * from './keyValueStorage';
export * from './useAppStore';

export function useCombinedStore() {
  const appActions = useAppActions();
  return { settings: useAppSettings(), ui: useAppUI(), appActions, reset: appActions.reset };
}

export function resetAllStores(): void {
  useAppStore.getState().actions.reset();
}

export function exportAllStates(): { app: AppStoreState; timestamp: Date } {
  return { app: useAppStore.getState(), timestamp: new Date() };
}

/**
 * The returned function ends the subscription.
 */
export function subscribeToStores(listener: (state: AppStoreState) => void): () => void {
  return useAppStore.subscribe(listener);
}

import { useAppStore } from './useAppStore';

/** The duration is in milliseconds. */
export function showToast(message: string, duration = 1400): void {
  useAppStore.getState().actions.showToast({ message, duration });
}

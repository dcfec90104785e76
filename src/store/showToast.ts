import { useAppStore } from './useAppStore';

const DURATION = 1400;

export function showToast(message: string): void {
  useAppStore.getState().actions.showToast({ message, duration: DURATION });
}

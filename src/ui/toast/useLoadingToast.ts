import { useEffect } from 'react';
import { useAppStore } from '#/store/useAppStore';

/** Shown for as long as there is a text. A message that has taken its place meanwhile stays. */
export function useLoadingToast(text: string | undefined): void {
  useEffect(() => {
    if (text === undefined) return;
    const shownId = () => useAppStore.getState().ui.toast?.id;
    useAppStore.getState().actions.showLoadingToast(text);
    const id = shownId();
    return () => {
      if (shownId() === id) useAppStore.getState().actions.hideToast();
    };
  }, [text]);
}

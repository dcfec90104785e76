import { useAppStore } from '#/store/useAppStore';

/** Tags that were read just before the press on save belong to the order too. */
export async function submitWithTags<Saved>(
  reader: { stop(): Promise<void> },
  finishTags: () => Promise<void>,
  submit: () => Promise<Saved>,
): Promise<Saved> {
  const { showLoadingToast, hideToast } = useAppStore.getState().actions;
  showLoadingToast(t('Loading'));
  try {
    await reader.stop().catch(error => console.warn('[submitWithTags] RFID stop failed:', error));
    await finishTags();
  } finally {
    hideToast();
  }
  return submit();
}

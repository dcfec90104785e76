import { useAppStore } from './useAppStore';

/** Says that the app is busy until the work has ended, however it ends. */
export async function withLoadingToast<Answer>(
  work: Promise<Answer>,
  message = t('Loading'),
): Promise<Answer> {
  const { showLoadingToast, hideToast } = useAppStore.getState().actions;
  showLoadingToast(message);
  try {
    return await work;
  } finally {
    hideToast();
  }
}

/** The list that opened the page reads its order anew; the save doesn't depend on it. */
export async function tellOpener(onRefresh: unknown): Promise<void> {
  try {
    if (typeof onRefresh === 'function') await onRefresh();
  } catch (error) {
    console.warn('[tellOpener]', error);
  }
}

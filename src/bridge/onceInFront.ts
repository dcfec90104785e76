interface Page {
  isFocused?(): boolean;
  addListener?(event: 'focus', listener: () => void): () => void;
}

/** Now or, where something covers the page, as soon as the user sees it again; never once it has been left. */
export function onceInFront(page: Page, act: () => void): void {
  if (page.isFocused?.() !== false) {
    act();
    return;
  }
  const stopListening = page.addListener?.('focus', () => {
    stopListening?.();
    act();
  });
}

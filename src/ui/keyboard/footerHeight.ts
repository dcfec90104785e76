/** What a field needs below it: the keyboard, room for a second one, or a dropdown over the keyboard. */
export type FooterMode = 'keyboard' | 'doubleKeyboard' | { dropdownMaxHeight: number; gap: number };

/** The empty space that a form appends, so that its lowest field can be scrolled clear. */
export function footerHeight(mode: FooterMode, keyboardHeight: number, toolbarHeight: number): number {
  const covered = keyboardHeight + toolbarHeight;
  if (mode === 'keyboard') return covered;
  if (mode === 'doubleKeyboard') return covered + keyboardHeight;
  return covered + mode.dropdownMaxHeight + mode.gap;
}

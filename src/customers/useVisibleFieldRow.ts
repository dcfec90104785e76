/*
 * Scrolls a form so that the focused row clears the keyboard, or the footer while no keyboard is
 * up. `focusRow` remembers the row and checks it at once, and the keyboard's appearance checks it
 * again. The screen must report its scroll position through `followOffset`, since `scrollTo` needs
 * an absolute target.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, type ScrollView, type View } from 'react-native';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';

const FOOTER_HEIGHT = 76;
const GAP = 12;
const FURTHER = 40;

/** Keeps the row of the focused field above the keyboard. */
export function useVisibleFieldRow(scrollView: RefObject<ScrollView | null>) {
  const [keyboardHeight, setKeyboardHeight] = useState(0);
  const offset = useRef(0);
  const focusedRow = useRef<View>(null);

  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', event => {
      setKeyboardHeight(event.endCoordinates.height);
      keepVisible(focusedRow, scrollView, offset);
    });
    const hidden = Keyboard.addListener('keyboardDidHide', () => setKeyboardHeight(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, [scrollView]);

  return {
    /** Height of the spacer that lets the last row come up. */
    keyboardHeight,
    followOffset(next: number) {
      offset.current = next;
    },
    focusRow(row: View | null) {
      focusedRow.current = row;
      keepVisible(focusedRow, scrollView, offset);
    },
  };
}

function keepVisible(
  row: RefObject<View | null>,
  scrollView: RefObject<ScrollView | null>,
  offset: RefObject<number>,
): void {
  // The spacer grows with the keyboard height, so measuring waits until the layout has settled.
  runAfterStableLayout(() =>
    requestAnimationFrame(() => {
      row.current?.measureInWindow((_x, y, _width, height) => {
        const keyboardHeight = Keyboard.metrics()?.height ?? 0;
        const covered = keyboardHeight > 0 ? keyboardHeight : FOOTER_HEIGHT;
        // With a window of 800 and a keyboard of 300 the limit is 488. A row at 470 with height 50
        // ends at 520 and overlaps by 32; from offset 100 the view scrolls to 172.
        const overlap = y + height - (Dimensions.get('window').height - covered - GAP);
        if (overlap <= 0) return;
        scrollView.current?.scrollTo({ y: Math.max(0, offset.current + overlap + FURTHER), animated: true });
      });
    }),
  );
}

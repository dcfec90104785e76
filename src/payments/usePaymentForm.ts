/*
 * Joins the scrolling that reveals a focused input with a spacer that makes the form long enough
 * to scroll. `useCoveredHeight` measures how much of the form the keyboard hides, and a layout
 * during that time triggers a new measurement. Rows report when they gain and lose focus, which
 * sets and clears the extra room below them.
 */
import { type RefObject, useEffect, useState } from 'react';
import { Keyboard, type ScrollView, type View } from 'react-native';
import { measureView } from '#/ui/anchored/useAnchorFrame';
import {
  measurableView,
  type RevealFocusedInputOptions,
  resolveKeyboardViewportTop,
} from '#/ui/keyboard/revealFocusedInput';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';

/** The popup stands still for the keyboard: its form grows by what lies under it, and by the room for a list. */
export function usePaymentForm() {
  const { scrollViewRef, contentRef, ...form } = useRevealFocusedInput({
    align: 'nearest',
    extraOffset: 8,
    animated: false,
    restoreOnKeyboardHide: true,
    restoreAnimated: false,
  });
  const { keyboardHeight, overlaySpacerHeight } = form;
  // Only a counter: its change reruns the measuring effect, its value means nothing.
  const [layouts, setLayouts] = useState(0);
  const covered = useCoveredHeight(scrollViewRef, keyboardHeight, layouts);
  const [listRoom, setListRoom] = useState(0);
  const isCovered = keyboardHeight > 0 || overlaySpacerHeight > 0;
  return {
    scrollViewRef,
    contentRef,
    revealVersion: form.revealVersion,
    onScroll: form.onScroll,
    onContentSizeChange: form.onContentSizeChange,
    onLayout() {
      if (keyboardHeight > 0) setLayouts(count => count + 1);
    },
    spacerHeight: isCovered ? Math.max(covered, overlaySpacerHeight) + listRoom : 0,
    // The room is set before revealing and replaced at each call, so a row without `bottomOffset`
    // drops what the row before it asked for.
    revealRow(row: RefObject<View | null>, options?: RevealFocusedInputOptions) {
      setListRoom(options?.bottomOffset ?? 0);
      form.reveal(row, { align: 'nearest', ...options });
    },
    leaveRow() {
      setListRoom(0);
      form.clearActiveTarget();
    },
  };
}

function useCoveredHeight(
  scrollViewRef: RefObject<ScrollView | null>,
  keyboardHeight: number,
  layouts: number,
): number {
  const [covered, setCovered] = useState(0);
  useEffect(() => {
    // A window that makes way for the keyboard may shrink the form only after that has come up.
    void layouts;
    if (keyboardHeight === 0) return;
    // Cancelling the frame cannot stop a measurement already awaited, so this flag discards a late
    // result.
    let isWanted = true;
    const frame = requestAnimationFrame(async () => {
      const form = await measureView(measurableView(scrollViewRef.current));
      const keyboard = Keyboard.metrics();
      if (!isWanted || !form) return;
      const bottom = form.y + form.height;
      // With the form ending at 800 and the resolved keyboard top at 500, 300 is covered; a form
      // ending above it gives 0, not a negative height.
      setCovered(keyboard ? Math.max(0, bottom - resolveKeyboardViewportTop(keyboard.screenY, bottom)) : 0);
    });
    return () => {
      isWanted = false;
      cancelAnimationFrame(frame);
    };
  }, [scrollViewRef, keyboardHeight, layouts]);
  // The state keeps its last measurement after the keyboard goes, so that is masked here.
  return keyboardHeight === 0 ? 0 : covered;
}

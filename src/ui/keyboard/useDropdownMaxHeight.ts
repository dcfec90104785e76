import { useState } from 'react';
import { Dimensions, type LayoutChangeEvent } from 'react-native';
import { useActualDimensions } from '../portal/ActualDimensions';

interface Options {
  minHeight?: number;
  /** Of the field that the dropdown hangs from. */
  inputHeight?: number;
  /** Stays free besides the field. */
  gap?: number;
  keyboardHeight?: number;
  /** The keyboard's upper edge on the screen; counts in place of its height. */
  keyboardY?: number;
  keyboardVisible?: boolean;
  initialContainerHeight?: number;
}

/** How tall a dropdown may be to fit between its field and the keyboard. */
export function useDropdownMaxHeight({
  minHeight = 80,
  inputHeight = 30,
  gap = 50,
  keyboardHeight = 0,
  keyboardY,
  keyboardVisible = true,
  initialContainerHeight = 0,
}: Options = {}) {
  const { height: screenHeight } = useActualDimensions();
  const [halfWindow] = useState(() => Dimensions.get('window').height / 2);
  const [containerHeight, setContainerHeight] = useState(initialContainerHeight);
  const [onContainerLayout] = useState(() => (event: LayoutChangeEvent) => {
    const { height } = event.nativeEvent.layout;
    // Else a dropdown whose height follows the container's could start an endless round of layouts.
    setContainerHeight(current => (Math.abs(current - height) < 1 ? current : height));
  });

  const covered = Math.max(0, keyboardY === undefined ? keyboardHeight : screenHeight - keyboardY);
  const room = containerHeight - (keyboardVisible ? covered : 0) - inputHeight - gap;
  return {
    containerHeight,
    dropdownMaxHeight: Math.min(Math.max(minHeight, room), halfWindow),
    onContainerLayout,
    setContainerHeight,
  };
}

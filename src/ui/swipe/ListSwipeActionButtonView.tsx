/*
 * Draws one button of a list row and runs its action on a press. A plain result reports `onDone`
 * at once; a promise-like one shows the spinner until it settles, and reports then, whether it
 * succeeded or failed.
 */
import { useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { isPromiseLike } from '#/utils/isPromiseLike';
import { normalColors } from '../theme';
import { SwipeButton, type SwipeButtonLook } from './SwipeButton';

/**
 * Also the row's default when it works out how far it opens: two buttons make 180.
 */
export const LIST_SWIPE_BUTTON_WIDTH = 90;

export interface ListSwipeActionButton extends SwipeButtonLook {
  /**
   * May return anything, but only a promise-like result makes the button wait.
   */
  onPress: () => unknown;
}

interface Props {
  rowId: string;
  button: ListSwipeActionButton;
  buttonStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** After the action, whatever came of it. */
  onDone?: () => void;
}

export function ListSwipeActionButtonView({ rowId, button, buttonStyle, textStyle, onDone }: Props) {
  // A list gives the view to another row while the answer for this one is on its way.
  const [busyRowId, setBusyRowId] = useState<string | null>(null);

  const press = () => {
    const result = button.onPress();
    if (!isPromiseLike(result)) {
      onDone?.();
      return;
    }
    setBusyRowId(rowId);
    const finish = () => {
      onDone?.();
      // Clears only its own mark. If row A's answer comes after the view has passed to row B and
      // was pressed there, the mark is B's and stays.
      setBusyRowId(busy => (busy === rowId ? null : busy));
    };
    // What failed is told by the action itself.
    result.then(finish, finish);
  };

  return (
    <SwipeButton
      button={button}
      isBusy={busyRowId === rowId}
      onPress={press}
      frameStyle={[styles.frame, buttonStyle]}
      labelStyle={[styles.label, textStyle]}
      busySign={<ActivityIndicator size="small" color={normalColors.white} style={styles.spinner} />}
    />
  );
}

const styles = StyleSheet.create({
  frame: { width: LIST_SWIPE_BUTTON_WIDTH, height: '100%', paddingHorizontal: 15, flexDirection: 'row' },
  spinner: { marginRight: 5 },
  label: { color: normalColors.white, fontSize: 15, lineHeight: 20, textAlign: 'center' },
});

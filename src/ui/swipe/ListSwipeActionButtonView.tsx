import { type ReactNode, useState } from 'react';
import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { Text } from '../Text';
import { normalColors } from '../theme';

export const LIST_SWIPE_BUTTON_WIDTH = 90;

export interface ListSwipeActionButton {
  text: string | ReactNode;
  onPress: () => unknown;
  backgroundColor?: string;
  color?: string;
  disabled?: boolean;
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
}

interface Props {
  button: ListSwipeActionButton;
  buttonStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** After the action, whatever came of it. */
  onDone?: () => void;
}

export function ListSwipeActionButtonView({ button, buttonStyle, textStyle, onDone }: Props) {
  const [isBusy, setBusy] = useState(false);
  const { text, onPress, backgroundColor, color, numberOfLines, style } = button;
  const isDisabled = button.disabled === true || isBusy;

  const press = () => {
    const result = onPress();
    if (!isPromise(result)) {
      onDone?.();
      return;
    }
    setBusy(true);
    const finish = () => {
      onDone?.();
      setBusy(false);
    };
    // What failed is told by the action itself.
    result.then(finish, finish);
  };

  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={typeof text === 'string' ? text : undefined}
      accessibilityState={{ busy: isBusy, disabled: isDisabled }}
      disabled={isDisabled}
      onPress={press}
      style={({ pressed }) => [styles.button, buttonStyle, { backgroundColor }, pressed && styles.pressed]}
    >
      {isBusy && <ActivityIndicator size="small" color={normalColors.white} />}
      {typeof text === 'string' ? (
        <Text
          numberOfLines={numberOfLines}
          style={[styles.label, textStyle, style, color ? { color } : null, isBusy && styles.besideSpinner]}
        >
          {text}
        </Text>
      ) : (
        text
      )}
    </Pressable>
  );
}

function isPromise(value: unknown): value is Promise<unknown> {
  return typeof (value as Promise<unknown> | null)?.then === 'function';
}

const styles = StyleSheet.create({
  button: {
    width: LIST_SWIPE_BUTTON_WIDTH,
    height: '100%',
    paddingHorizontal: 15,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.8 },
  label: { color: normalColors.white, fontSize: 15, lineHeight: 20, textAlign: 'center' },
  besideSpinner: { marginLeft: 5 },
});

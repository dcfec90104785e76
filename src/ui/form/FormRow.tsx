/*
 * Draws the frame that the other form rows share: a label, starred when required, followed by the
 * control passed as children.
 */
import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTranslate } from '../language/useTranslate';
import { Text } from '../Text';
import { formStyles as styles } from './formStyles';
import { smallBeyond } from './smallBeyond';

export interface FormRowProps {
  /** A key of the language table. */
  label: string;
  /** The label is no key, but the same in every language. */
  plainLabel?: boolean;
  required?: boolean;
  /** Longer texts are drawn small. */
  longestLabel?: number;
  /**
   * TextRow also sets this when it shows a unit.
   */
  wideLabel?: boolean;
  labelStyle?: StyleProp<TextStyle>;
  /**
   * Reacts to the label only; touches on the children are theirs to handle.
   */
  onLabelPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function FormRow({ label, plainLabel, required, longestLabel, wideLabel, ...props }: FormRowProps) {
  const t = useTranslate();
  // Resolved before the size is chosen, so longestLabel applies to the translated text and not to
  // its key.
  const text = plainLabel ? label : t(label);
  return (
    <View style={[styles.row, props.style]}>
      <Text
        onPress={props.onLabelPress}
        style={[
          wideLabel ? styles.wideLabel : styles.label,
          smallBeyond(text, longestLabel),
          props.labelStyle,
        ]}
      >
        {text}
        {required && <Text style={styles.required}> *</Text>}
      </Text>
      {props.children}
    </View>
  );
}

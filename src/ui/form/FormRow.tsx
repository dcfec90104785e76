import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTranslate } from '../language/useTranslate';
import { Text } from '../Text';
import { formStyles as styles } from './formStyles';
import { smallBeyond } from './smallBeyond';

interface Props {
  /** A key of the language table. */
  label: string;
  required?: boolean;
  /** Longer texts are drawn small. */
  longestLabel?: number;
  wideLabel?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function FormRow({ label, required, longestLabel, wideLabel, style, children }: Props) {
  const t = useTranslate();
  const text = t(label);
  return (
    <View style={[styles.row, style]}>
      <Text style={[wideLabel ? styles.wideLabel : styles.label, smallBeyond(text, longestLabel)]}>
        {text}
        {required && <Text style={styles.required}> *</Text>}
      </Text>
      {children}
    </View>
  );
}

import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { TextInput, type TextInputProps } from '../input/TextInput';
import { useTranslate } from '../language/useTranslate';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { FormRow, type FormRowProps } from './FormRow';
import { formStyles as styles } from './formStyles';

export interface TextRowProps extends Omit<FormRowProps, 'style' | 'children'>, TextInputProps {
  /** A key of the language table. What is counted in it is short, and leaves the room to the label. */
  unit?: string;
  rowStyle?: StyleProp<ViewStyle>;
  /** Stands behind the text. */
  children?: ReactNode;
}

/** A row whose text is typed. */
export function TextRow(props: TextRowProps) {
  const {
    label,
    plainLabel,
    required,
    longestLabel,
    unit,
    wideLabel,
    labelStyle,
    onLabelPress,
    rowStyle,
    children,
    style,
    ...input
  } = props;
  const t = useTranslate();
  return (
    <FormRow
      label={label}
      plainLabel={plainLabel}
      required={required}
      longestLabel={longestLabel}
      wideLabel={wideLabel || unit !== undefined}
      labelStyle={labelStyle}
      onLabelPress={onLabelPress}
      style={rowStyle}
    >
      <TextInput
        accessibilityLabel={plainLabel ? label : t(label)}
        placeholderTextColor={normalColors.placeholderGray}
        {...input}
        style={[unit === undefined ? styles.input : styles.shortInput, style]}
      />
      {unit !== undefined && <Text style={styles.unit}>{t(unit)}</Text>}
      {children}
    </FormRow>
  );
}

/*
 * Draws the parts from which a form is put together: labelled rows, checkboxes and the content of
 * dropdown buttons. None of them keeps state, so values and handlers come in as props. Rows
 * translate their own label, while the other parts expect text that is ready to show.
 */
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalStyles } from '#/ui/theme';
import { userPermissionStyles as styles } from './userPermissionStyles';

interface FormRowProps {
  /** A key of the language table. */
  label: string;
  /**
   * Adds the star and nothing more; no value is checked here.
   */
  required?: boolean;
  /** Longer texts are drawn small. */
  longestLabel?: number;
  /**
   * Replaces the usual label style instead of adding to it.
   */
  wideLabel?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * The translated text is measured, not its key, so a row may be small in one language and normal
 * in another. The star isn't counted.
 */
export function FormRow({ label, required, longestLabel, wideLabel, style, children }: FormRowProps) {
  const t = useTranslate();
  const text = t(label);
  return (
    <View style={[styles.formRow, style]}>
      <Text style={[wideLabel ? styles.wideLabel : styles.formLabel, smallBeyond(text, longestLabel)]}>
        {text}
        {required && <Text style={styles.required}> *</Text>}
      </Text>
      {children}
    </View>
  );
}

interface TickProps {
  label: string;
  checked: boolean;
  onPress: () => void;
}

export function Tick({ label, checked, onPress }: TickProps) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      accessibilityState={{ checked }}
      onPress={onPress}
      style={styles.tick}
    >
      <TickBox checked={checked} filled={true} />
      <Text style={styles.tickLabel}>{label}</Text>
    </Pressable>
  );
}

interface ChoiceProps {
  label?: string;
  placeholder: string;
}

/** What a dropdown's button shows. */
export function ChoiceText({ label, placeholder }: ChoiceProps) {
  return (
    <>
      <Text style={[styles.limitText, !label && styles.placeholder]}>{label ?? placeholder}</Text>
      <ChevronDownIcon />
    </>
  );
}

/**
 * Gives false for a text that fits, which React Native skips in a style array. With a limit of 4,
 * four characters stay normal and five turn small; without a limit every text stays normal.
 */
export function smallBeyond(text: string, longest = Number.POSITIVE_INFINITY) {
  return text.length > longest && normalStyles.smallText;
}

/*
 * Draws a group of radio buttons for a small set of options. The parent owns the choice: a tap
 * only reports the option's value through onChoose, and the mark moves when the parent passes the
 * new value back.
 */
import { View } from 'react-native';
import { DefaultRadioIndicator } from '#/ui/DefaultRadioIndicator';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { settingStyles as styles } from './settingStyles';

interface Props {
  options: readonly { value: string; label: string }[];
  /**
   * Compared strictly with the options' texts: a number 1 would not match '1'. If it matches none,
   * or is undefined, no radio is marked.
   */
  value: string | undefined;
  /**
   * Also called for a tap on the option that is chosen already, so a caller that saves should
   * compare first.
   */
  onChoose: (value: string) => void;
  disabled?: boolean;
  /** Of the chosen one's label. */
  chosenColor?: string;
}

/** One of a few, at the end of a row; those that don't fit go on below. */
export function RadioChoices({ options, value, onChoose, disabled = false, chosenColor }: Props) {
  return (
    <View accessibilityRole="radiogroup" style={styles.radios}>
      {options.map(option => {
        const checked = option.value === value;
        return (
          <Pressable
            key={option.value}
            accessibilityRole="radio"
            accessibilityLabel={option.label}
            aria-checked={checked}
            disabled={disabled}
            onPress={() => onChoose(option.value)}
            style={[styles.radio, disabled && styles.dimmed]}
          >
            <DefaultRadioIndicator isOn={checked} />
            <Text
              numberOfLines={2}
              style={[styles.radioLabel, checked && chosenColor && { color: chosenColor }]}
            >
              {option.label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/*
 * Wraps the general text input in the look and keyboard settings of a search, with an icon before
 * the text and a button that empties it after. The text belongs to the owner: typing and clearing
 * both go through `onChangeText`, and clearing sends an empty string. The one state kept here is
 * whether the field has the focus, which can decide if the button shows.
 */
import { useState } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { SearchIcon } from '../icons/SearchIcon';
import { normalColors } from '../theme';
import { ClearButton } from './ClearButton';
import { TextInput, type TextInputProps } from './TextInput';

/**
 * The props left out are set by this component itself, or, like `defaultValue`, make no sense
 * beside a required `value`.
 */
interface Props
  extends Omit<TextInputProps, 'prefix' | 'suffix' | 'containerStyle' | 'style' | 'defaultValue'> {
  value: string;
  onChangeText: (text: string) => void;
  hasIcon?: boolean;
  /** The button that empties the field goes when the field is left. */
  clearsWhileEditing?: boolean;
  clearLabel?: string;
  /** Of the field's frame. */
  style?: StyleProp<ViewStyle>;
}

/** The field over a list. Its owner waits for a pause in typing by `useDebounce`. */
export function SearchField({
  value,
  onChangeText,
  hasIcon = true,
  clearsWhileEditing = false,
  clearLabel,
  style,
  inputStyle,
  onFocus,
  onBlur,
  ...input
}: Props) {
  const [isEdited, setEdited] = useState(false);
  // An empty field has no button. With `clearsWhileEditing` the text 'abc' shows one during focus
  // and none after blur; without it the focus doesn't matter.
  const canClear = value !== '' && (isEdited || !clearsWhileEditing);
  return (
    <TextInput
      placeholderTextColor={normalColors.grayText}
      autoCorrect={false}
      spellCheck={false}
      autoCapitalize="none"
      returnKeyType="search"
      {...input}
      value={value}
      onChangeText={onChangeText}
      onFocus={event => {
        setEdited(true);
        onFocus?.(event);
      }}
      onBlur={event => {
        setEdited(false);
        onBlur?.(event);
      }}
      prefix={hasIcon ? <SearchIcon width={18} height={18} /> : null}
      suffix={canClear ? <ClearButton label={clearLabel} onPress={() => onChangeText('')} size={16} /> : null}
      containerStyle={[styles.field, style]}
      inputStyle={[styles.input, inputStyle]}
    />
  );
}

/**
 * The radius of 19 is half the height of 38, which makes the ends round; change them together.
 */
const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 38,
    paddingHorizontal: 12,
    borderRadius: 19,
    backgroundColor: normalColors.pageBg,
  },
  input: { flex: 1, height: '100%', paddingVertical: 0, fontSize: 15, color: normalColors.emphasis },
});

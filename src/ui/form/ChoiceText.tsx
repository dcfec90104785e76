/*
 * Draws the text and arrow of a dropdown's button, with the placeholder in its own style when
 * label is undefined.
 */
import { ChevronDownIcon } from '../icons/ChevronDownIcon';
import { Text } from '../Text';
import { formStyles as styles } from './formStyles';

interface Props {
  label?: string;
  placeholder: string;
}

/** What a dropdown's button shows. */
export function ChoiceText({ label, placeholder }: Props) {
  return (
    <>
      <Text style={[styles.choice, !label && styles.placeholder]}>{label ?? placeholder}</Text>
      <ChevronDownIcon />
    </>
  );
}

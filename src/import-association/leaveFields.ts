import { Keyboard } from 'react-native';

/** Within this time after the keyboard leaves, the field in use has handed over its text. */
const FIELDS_SETTLE = 150;

/** Ends typing. What was typed last has reached its owner once this settles. */
export async function leaveFields(): Promise<void> {
  Keyboard.dismiss();
  await new Promise(resolve => setTimeout(resolve, FIELDS_SETTLE));
}

/*
 * Draws a button in a white strip; what it says, whether it can be pressed and what it does come
 * from the screen.
 */
import { StyleSheet, View } from 'react-native';
import { Button } from '#/ui/Button';
import { normalColors } from '#/ui/theme';

interface Props {
  text: string;
  disabled?: boolean;
  onPress: () => void;
}

/** The one button at the bottom of the address screens. */
export function AddressFooterButton({ text, disabled = false, onPress }: Props) {
  return (
    <View style={styles.footer}>
      <Button text={text} disabled={disabled} onPress={onPress} style={styles.button} />
    </View>
  );
}

/**
 * The radius is half the height of 46, which makes the ends full half circles.
 */
const styles = StyleSheet.create({
  footer: { padding: 15, backgroundColor: normalColors.white },
  button: { height: 46, borderRadius: 23 },
});

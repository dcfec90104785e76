import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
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
      <Pressable
        accessibilityRole="button"
        accessibilityState={{ disabled }}
        onPress={onPress}
        style={({ pressed }) => [styles.button, (pressed || disabled) && styles.pressed]}
      >
        <Text style={styles.text}>{text}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  footer: { padding: 15, backgroundColor: normalColors.white },
  button: {
    height: 46,
    borderRadius: 23,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: normalColors.themePrimary,
  },
  pressed: { opacity: 0.75 },
  text: { color: normalColors.white, fontSize: 16 },
});

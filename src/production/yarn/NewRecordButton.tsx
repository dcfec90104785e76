import { Keyboard, StyleSheet } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/** The field in use hands over its text when the keyboard leaves. */
const FIELD_SETTLES = 50;

/** Stands below a field's suggestions, for a record that isn't among them. */
export function NewRecordButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => {
        Keyboard.dismiss();
        setTimeout(onPress, FIELD_SETTLES);
      }}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Text numberOfLines={1} style={styles.text}>
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: 8,
    backgroundColor: normalColors.themePrimary,
  },
  pressed: { opacity: 0.75 },
  text: { fontSize: 14, textAlign: 'center', color: normalColors.white },
});

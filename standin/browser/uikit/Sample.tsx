/*
 * Gives the samples a common frame: a scrolling column of controls with a line of text beneath it,
 * and a uniform button.
 */
import type { ReactNode, Ref } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '#/ui/Button';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/** A page of samples, with the last thing that a part told its owner. */
export function SamplePage({ told = '', children }: { told?: string; children: ReactNode }) {
  // The text sits outside the scroll view, so it stays in view however long the samples are.
  // Handled taps reach a button even while the keyboard is open.
  return (
    <View style={styles.page}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.samples}>
        {children}
      </ScrollView>
      <Text testID="told" style={styles.told}>
        {told}
      </Text>
    </View>
  );
}

interface ButtonProps {
  /**
   * Lets a caller reach the native view of the button.
   */
  ref?: Ref<View>;
  label: string;
  onPress: () => void;
}

export function SampleButton({ ref, label, onPress }: ButtonProps) {
  return <Button ref={ref} text={label} outlined={true} onPress={onPress} style={styles.button} />;
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  samples: { padding: 15, gap: 12 },
  told: { padding: 10, fontSize: 13, color: normalColors.grayText, backgroundColor: normalColors.pageBg },
  button: { minHeight: 44, alignItems: 'flex-start' },
});

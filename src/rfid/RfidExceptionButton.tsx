import { StyleSheet } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { RfidExceptionIcon } from './RfidExceptionIcon';

interface Props {
  height?: number;
  /** At the top right of what it lies on. */
  overlay?: boolean;
  onPress?: () => void;
}

export function RfidExceptionButton({ height, overlay = false, onPress }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="order-rfid-exceptions"
      hitSlop={8}
      onPress={onPress}
      style={[styles.button, height !== undefined && { height }, overlay && styles.overlay]}
    >
      <RfidExceptionIcon size={20} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { width: 34, alignItems: 'center', justifyContent: 'center' },
  overlay: { position: 'absolute', top: 8, right: 0, height: 34, alignItems: 'flex-end', paddingRight: 7 },
});

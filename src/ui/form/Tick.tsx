/*
 * Draws a labelled checkbox row whose whole surface takes the press. It keeps no state: the owner
 * passes `checked` and must change it in `onPress`, or the tick stays as it was.
 */
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { TickBox } from '../TickBox';
import { formStyles as styles } from './formStyles';

interface Props {
  label: string;
  checked: boolean;
  onPress: () => void;
}

export function Tick({ label, checked, onPress }: Props) {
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

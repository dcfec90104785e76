/*
 * Draws the round check mark of a row from two flags, with size and gap taken from the shared row
 * styles.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { MARK_GAP, MARK_SIZE } from './batchRowStyles';

interface Props {
  checked: boolean;
  disabled?: boolean;
}

/** Only the picture: the row around it takes the press. */
export function RowCheckCircle({ checked, disabled = false }: Props) {
  // Locked wins over checked: a row that is both shows the gray circle without a tick, so it does
  // not look chosen.
  const isTicked = checked && !disabled;
  return (
    <View style={[styles.circle, isTicked && styles.checked, disabled && styles.disabled]}>
      {isTicked && <Text style={styles.tick}>✓</Text>}
    </View>
  );
}

/**
 * Half of the size as radius makes the square a circle, and it stays one if MARK_SIZE changes.
 */
const styles = StyleSheet.create({
  circle: {
    width: MARK_SIZE,
    height: MARK_SIZE,
    marginRight: MARK_GAP,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: '#b5b5b5',
    borderRadius: MARK_SIZE / 2,
    backgroundColor: normalColors.white,
  },
  checked: { borderColor: normalColors.themePrimary, backgroundColor: normalColors.themePrimary },
  disabled: { borderColor: '#d9d9d9', backgroundColor: '#f3f3f3' },
  tick: { fontSize: 13, lineHeight: 15, fontWeight: 'bold', color: normalColors.white },
});

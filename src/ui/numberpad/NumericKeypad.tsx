/*
 * Draws a digit pad that holds no value of its own: keys go out as text through `onKey`, and what
 * they do to the number is left to the owner. The digits take three quarters of the width, the
 * column with delete and confirm the rest. The laid-out height is reported through `onHeight`, so
 * that the owner can place the pad by its real size.
 */
import { StyleSheet, View } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

interface Props {
  /**
   * Off, the point key is not drawn and 0 fills its whole row.
   */
  decimalAllowed: boolean;
  confirmText: string;
  /** The side that joins the caret has no border. */
  openSide?: 'top' | 'bottom' | 'left' | 'right';
  /**
   * Gets a digit, "." or "del".
   */
  onKey: (key: string) => void;
  onConfirm: () => void;
  onHeight: (height: number) => void;
}

const digitRows = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
];

/**
 * The outer view claims touches that no key takes, so they don't go on to a view around it. The
 * open side's style comes last, or the border on all four sides would win.
 */
export function NumericKeypad({ decimalAllowed, confirmText, openSide, onKey, onConfirm, onHeight }: Props) {
  return (
    <View
      onStartShouldSetResponder={() => true}
      onLayout={event => onHeight(event.nativeEvent.layout.height)}
      style={[styles.keypad, openSide && openSides[openSide]]}
    >
      <View style={styles.grid}>
        {digitRows.map(row => (
          <View key={row[0]} style={styles.row}>
            {row.map(digit => (
              <Key key={digit} label={digit} onPress={() => onKey(digit)} />
            ))}
          </View>
        ))}
        <View style={styles.row}>
          <Key label="0" share={decimalAllowed ? 2 : 3} onPress={() => onKey('0')} />
          {decimalAllowed && <Key label="." onPress={() => onKey('.')} />}
        </View>
      </View>
      <View style={styles.side}>
        <Key label="⌫" name={t('delete')} primary={true} onPress={() => onKey('del')} />
        <Key label={confirmText} primary={true} share={3} minHeight={132} onPress={onConfirm} />
      </View>
    </View>
  );
}

interface KeyProps {
  label: string;
  /** For screen readers, where the label is only a sign. */
  name?: string;
  /**
   * The flex share within the parent: of the width in a digit row, of the height in the side
   * column.
   */
  share?: number;
  minHeight?: number;
  primary?: boolean;
  onPress: () => void;
}

/**
 * The smallest heights of both columns agree: four rows of 44 make 176, as do delete with 44 and
 * confirm with 132.
 */
function Key({ label, name = label, share = 1, minHeight = 44, primary = false, onPress }: KeyProps) {
  return (
    <Pressable
      kind="number pad"
      accessibilityRole="button"
      accessibilityLabel={name}
      onPress={onPress}
      style={({ pressed }) => [styles.key, { flex: share, minHeight }, pressed && styles.pressed]}
    >
      <Text style={[styles.label, primary && styles.primary]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  keypad: {
    flex: 1,
    minHeight: 198,
    flexDirection: 'row',
    borderWidth: 1,
    borderColor: '#d9d9d9',
    borderRadius: 6,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  grid: { flex: 3 },
  side: { flex: 1 },
  row: { flex: 1, flexDirection: 'row' },
  key: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.hairlineSeparator },
  label: { fontSize: 20, color: normalColors.emphasis },
  primary: { fontSize: 17, color: normalColors.themePrimary },
});

const openSides = StyleSheet.create({
  top: { borderTopWidth: 0 },
  bottom: { borderBottomWidth: 0 },
  left: { borderLeftWidth: 0 },
  right: { borderRightWidth: 0 },
});

/*
 * Draws a labelled switch whose colour, text and knob position all follow one flag. It keeps no
 * state: a press only calls the handler, and the switch moves when its owner passes the other
 * value.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { orderSelectedProductsStyles } from './selectedProductsStyles';

interface Props {
  /**
   * Also announced as the checked state, so what is heard agrees with what is seen.
   */
  isAvailable: boolean;
  onPress: () => void;
  accessibilityLabel: string;
}

/** Whether returned goods may be sold again. */
export function ReturnAvailabilitySwitch({ isAvailable, onPress, accessibilityLabel }: Props) {
  const t = useTranslate();
  // One element placed on either side of the text: after it when available, before it when not.
  // The order of the children alone moves the knob.
  const knob = <View style={styles.knob} />;
  // The touch area reaches 8 beyond each edge, so a switch of the least height, 25, can be hit
  // over 41.
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={accessibilityLabel}
      aria-checked={isAvailable}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [
        styles.switch,
        isAvailable ? styles.available : styles.unavailable,
        pressed && orderSelectedProductsStyles.pressed,
      ]}
    >
      {!isAvailable && knob}
      <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.75} style={styles.text}>
        {t(isAvailable ? 'available' : 'unavailable')}
      </Text>
      {isAvailable && knob}
    </Pressable>
  );
}

/**
 * The sizes belong together: a knob of 21 and a padding of 2 above and below make the least height
 * of 25, and a radius of 13 is just over half of that, which rounds the ends fully. Change one and
 * the others have to follow. The text may shrink and wrap to two lines, so a long translation
 * stays within the greatest width.
 */
const styles = StyleSheet.create({
  switch: {
    minWidth: 70,
    maxWidth: 130,
    minHeight: 25,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 4,
    padding: 2,
    borderRadius: 13,
  },
  available: { backgroundColor: normalColors.themePrimary },
  unavailable: { backgroundColor: normalColors.danger },
  knob: { width: 21, height: 21, borderRadius: 10.5, backgroundColor: normalColors.white },
  text: {
    flexShrink: 1,
    // In the middle of what the knob leaves. Growing there would stretch the switch to its greatest width.
    marginHorizontal: 'auto',
    paddingHorizontal: 3,
    fontSize: 13,
    fontWeight: 'bold',
    textAlign: 'center',
    color: normalColors.white,
  },
});

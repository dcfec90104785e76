/*
 * Draws a small icon button that passes its tap straight to the function it is given and keeps no
 * state.
 */
import { StyleSheet } from 'react-native';
import { MoreIcon } from '#/ui/icons/MoreIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';

export function MoreButton({ onPress }: { onPress: () => void }) {
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('more')}
      // In an order's detail another button stands before it.
      hitSlop={{ top: 20, bottom: 20, left: 10, right: 20 }}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <MoreIcon color={normalColors.grayText} />
    </Pressable>
  );
}

/**
 * With the slop of the button a touch counts on 10 + 32 + 20 = 62 points across and 20 + 24 + 20 =
 * 64 down.
 */
const styles = StyleSheet.create({
  button: { width: 32, height: 24, alignItems: 'flex-end', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
});

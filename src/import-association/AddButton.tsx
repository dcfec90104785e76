/*
 * Draws a plus on a green disc and shows a spinner in its place while the work begun by a press is
 * running. `isBusy` drives the spinner, the disabled state and what a screen reader is told, so
 * the three can't disagree.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';

interface Props {
  /** What it adds, for those who can't see the row. */
  what: string;
  /** Mustn't reject. */
  onPress?: () => unknown;
}

/** Takes no press until what it began has ended. */
export function AddButton({ what, onPress }: Props) {
  const t = useTranslate();
  const [isBusy, setBusy] = useState(false);
  // A handler that returns no promise is over at once, as `await` takes plain values too. A
  // rejection would skip the last step and leave the button busy, hence the rule on `onPress`.
  async function press() {
    setBusy(true);
    await onPress?.();
    setBusy(false);
  }
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${t('add')} ${what}`}
      accessibilityState={{ busy: isBusy, disabled: isBusy }}
      disabled={isBusy}
      onPress={press}
      style={styles.touchArea}
    >
      {({ pressed }) => (
        <View style={[styles.disc, pressed && styles.pressed]}>
          {isBusy ? (
            <ActivityIndicator size="small" color={normalColors.white} />
          ) : (
            <PlusIcon width={18} height={18} />
          )}
        </View>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  /** Larger than it looks, for a thumb. */
  touchArea: {
    alignSelf: 'stretch',
    width: 52,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  disc: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: '#2fb457',
  },
  pressed: { opacity: 0.6 },
});

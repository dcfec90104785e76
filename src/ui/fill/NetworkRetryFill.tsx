/*
 * Shows the network picture and a caption on a page-sized button, so a tap beside the picture
 * retries too. It has no loading state: until the owner replaces it, a further tap calls onRetry
 * again.
 */
import { StyleSheet, View } from 'react-native';
import { networkPicture } from '#/assets/appPictures';
import { Pressable } from '../Pressable';
import { normalColors } from '../theme';
import { EmptyFill } from './EmptyFill';

interface Props {
  text: string;
  onRetry: () => void;
}

/** A whole page that loads again when it is tapped. */
export function NetworkRetryFill({ text, onRetry }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onRetry}
      style={({ pressed }) => [styles.page, pressed && styles.pressed]}
    >
      <View style={styles.block}>
        <EmptyFill image={networkPicture} text={text} />
      </View>
    </Pressable>
  );
}

/**
 * The block takes 90% of the height, so the picture sits slightly above the middle.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: normalColors.white },
  pressed: { opacity: 0.7 },
  block: { height: '90%', alignItems: 'center', justifyContent: 'center' },
});

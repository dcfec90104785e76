/*
 * Shows a picture, a message and an optional hint where an order has no lines. View props other
 * than the style go to the outer block, so touch handlers cover its whole area.
 */
import { Image, StyleSheet, View, type ViewProps } from 'react-native';
import { noSelectedProductsPicture } from '#/assets/appPictures';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props extends ViewProps {
  /**
   * When undefined, the translated default is shown; an empty string counts as given and stays
   * empty.
   */
  text?: string;
  hint?: string;
}

/** What stands in place of the lines of an order without any. */
export function EmptySelectedProducts({ text, hint, style, ...touches }: Props) {
  const t = useTranslate();
  return (
    <View {...touches} testID="order-selected-products-empty" style={[styles.block, style]}>
      <View style={styles.message}>
        <Image source={noSelectedProductsPicture} resizeMode="contain" style={styles.picture} />
        <Text style={styles.text}>{text ?? t('no_data', 'No data')}</Text>
        {hint !== undefined && <Text style={[styles.text, styles.hint]}>{hint}</Text>}
      </View>
    </View>
  );
}

/**
 * The message is placed absolutely and adds no height, so the block needs its minimum. At 330 the
 * message ends 191.4 above the bottom edge (58%), which leaves 138.6 above that line for picture
 * and texts.
 */
const styles = StyleSheet.create({
  block: { minHeight: 330, backgroundColor: normalColors.white },
  /** A little above the middle, where a keyboard leaves it in sight. */
  message: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: '58%',
    alignItems: 'center',
    paddingHorizontal: 30,
  },
  picture: { width: 80, height: 80, marginBottom: 10 },
  text: { fontSize: 14, fontWeight: '500', textAlign: 'center', color: normalColors.grayText },
  hint: { marginTop: 10 },
});

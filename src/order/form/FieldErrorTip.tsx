/*
 * Draws a short message as a bordered bubble with a small arrow on its top edge. The arrow is two
 * stacked triangles, one in the border's colour and a smaller one in the fill's, so that the
 * bubble's outline seems to run around it. `align` picks the side for bubble, arrow and text
 * alike.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '#/ui/Text';

interface Props {
  /** Nothing is drawn without one. */
  message?: string | null;
  /**
   * Applied last, so a margin given here wins over the one that comes with the side.
   */
  style?: StyleProp<ViewStyle>;
  align?: 'left' | 'right';
}

/** A speech bubble below a field that was refused. */
export function FieldErrorTip({ message, style, align = 'right' }: Props) {
  // An empty string counts as no message, just like null and undefined.
  if (!message) return null;
  const isLeft = align === 'left';
  return (
    <View style={[styles.bubble, isLeft ? styles.left : styles.right, style]}>
      <View style={[styles.arrow, styles.outline, isLeft ? styles.outlineLeft : styles.outlineRight]} />
      <View style={[styles.arrow, styles.filling, isLeft ? styles.fillingLeft : styles.fillingRight]} />
      <Text
        accessibilityRole="alert"
        accessibilityLiveRegion="polite"
        style={[styles.text, { textAlign: align }]}
      >
        {message}
      </Text>
    </View>
  );
}

const FILL = '#FFF1F0';
const BORDER = '#FFCCC7';
/**
 * Where the outline starts. The filling is 6 to each side of its tip instead of 7, so it starts
 * one further in to share the middle: 22 + 7 = 23 + 6 = 29.
 */
const ARROW_INSET = 22;

const styles = StyleSheet.create({
  bubble: {
    maxWidth: '72%',
    marginVertical: 8,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: 1,
    borderColor: BORDER,
    borderRadius: 6,
    backgroundColor: FILL,
  },
  left: { alignSelf: 'flex-start', marginLeft: 14 },
  right: { alignSelf: 'flex-end', marginRight: 14 },
  /** Triangles are borders of boxes without a size. */
  arrow: {
    position: 'absolute',
    width: 0,
    height: 0,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  },
  outline: {
    top: -8,
    borderLeftWidth: 7,
    borderRightWidth: 7,
    borderBottomWidth: 8,
    borderBottomColor: BORDER,
  },
  outlineLeft: { left: ARROW_INSET },
  outlineRight: { right: ARROW_INSET },
  /** One point lower and in: it covers the bubble's own border. */
  filling: {
    top: -7,
    borderLeftWidth: 6,
    borderRightWidth: 6,
    borderBottomWidth: 7,
    borderBottomColor: FILL,
  },
  fillingLeft: { left: ARROW_INSET + 1 },
  fillingRight: { right: ARROW_INSET + 1 },
  text: { color: '#A8071A', fontSize: 13, lineHeight: 18 },
});

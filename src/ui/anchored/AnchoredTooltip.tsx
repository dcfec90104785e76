/*
 * Gives the popover a dark look without a border, and lets a press on it ask the owner to close
 * it. These settings stand before the caller's, so each can be replaced, the press included.
 */
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '../Text';
import { AnchoredPopover, type AnchoredPopoverProps } from './AnchoredPopover';

interface Props extends AnchoredPopoverProps {
  /**
   * Also the accessibility label, even where `children` are drawn in its place.
   */
  text?: string;
  textColor?: string;
  textStyle?: StyleProp<TextStyle>;
}

/** The popover as a dark hint; a tap on it closes it. */
export function AnchoredTooltip({ text, textColor = '#ffffff', textStyle, children, ...popover }: Props) {
  // A setting passed as `undefined` still replaces the one here: `borderWidth={undefined}` ends in
  // the popover's own default of 1, not in 0.
  return (
    <AnchoredPopover
      width={200}
      backgroundColor="#000000bf"
      borderColor="transparent"
      borderWidth={0}
      borderRadius={5}
      accessibilityRole="button"
      accessibilityLabel={text}
      onPress={popover.onRequestClose}
      contentStyle={styles.content}
      {...popover}
    >
      {children ?? <Text style={[styles.text, { color: textColor }, textStyle]}>{text}</Text>}
    </AnchoredPopover>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 12, paddingVertical: 10 },
  text: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
});

/*
 * Draws a coloured bubble with a triangular arrow on one of its four sides, placed absolutely in
 * its parent. The direction picks three things together: which border of the arrow is coloured,
 * which is removed, and whether the arrow is laid out before or after the bubble.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Pressable } from './Pressable';
import { Text } from './Text';
import { normalColors } from './theme';

interface Props {
  visible: boolean;
  /** Without children. */
  text?: string;
  /**
   * Takes the place of the text unless it is null or undefined.
   */
  children?: ReactNode;
  onPress?: () => void;
  /** Where the bubble stands in its parent. */
  style?: StyleProp<ViewStyle>;
  arrowDirection?: Direction;
  /** For an arrow above or below. */
  arrowAlign?: 'start' | 'center' | 'end';
  maxWidth?: number;
  backgroundColor?: string;
}

type Direction = 'up' | 'down' | 'left' | 'right';

/** Points at what the user may need next. */
export function GuideBubble({
  visible,
  text,
  children,
  onPress,
  style,
  arrowDirection = 'down',
  arrowAlign = 'end',
  maxWidth = 220,
  backgroundColor = normalColors.themePrimary,
}: Props) {
  if (!visible) return null;
  // An empty box of no size, whose borders meet at a slant: one coloured border between
  // transparent ones shows as a triangle. For 'down' the top border is coloured and the bottom one
  // has no width, which gives a tip 8 below a base of 16.
  const arrow = (
    <View
      style={[
        styles.arrow,
        arrows[arrowDirection],
        { [coloredSides[arrowDirection]]: backgroundColor },
        (arrowDirection === 'up' || arrowDirection === 'down') && alignments[arrowAlign],
      ]}
    />
  );
  const isBeside = arrowDirection === 'left' || arrowDirection === 'right';
  // Up and left put the arrow before the bubble, so that it points away from it.
  const comesFirst = arrowDirection === 'up' || arrowDirection === 'left';
  return (
    <Pressable
      accessibilityRole={onPress && 'button'}
      disabled={!onPress}
      onPress={onPress}
      style={[styles.place, isBeside && styles.row, style]}
    >
      {comesFirst && arrow}
      <View style={[styles.bubble, { maxWidth, backgroundColor }]}>
        {children ?? <Text style={styles.text}>{text}</Text>}
      </View>
      {!comesFirst && arrow}
    </Pressable>
  );
}

/** The side of the frame that shows as a triangle. */
const coloredSides = {
  up: 'borderBottomColor',
  down: 'borderTopColor',
  left: 'borderRightColor',
  right: 'borderLeftColor',
} as const;

const styles = StyleSheet.create({
  place: { position: 'absolute', zIndex: 1000, alignItems: 'flex-end' },
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  bubble: { paddingHorizontal: 12, paddingVertical: 10, borderRadius: 8 },
  text: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: normalColors.white },
  arrow: { width: 0, height: 0, borderWidth: 8, borderColor: 'transparent' },
});

const arrows = StyleSheet.create({
  up: { borderTopWidth: 0, borderBottomWidth: 10 },
  down: { borderBottomWidth: 0 },
  left: { top: '40%', borderLeftWidth: 0 },
  right: { top: '40%', borderRightWidth: 0 },
});

/**
 * Used only for arrows above or below, where alignSelf moves them sideways; beside the bubble it
 * would move the arrow vertically.
 */
const alignments = StyleSheet.create({
  start: { alignSelf: 'flex-start', marginLeft: 16 },
  center: { alignSelf: 'center' },
  end: { alignSelf: 'flex-end', marginRight: 16 },
});

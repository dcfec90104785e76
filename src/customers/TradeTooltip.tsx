/*
 * Shows the figures of a touched day on a card, with a vertical line at the day's place, and fades
 * both in and out. isOpen is what the chart wants, while isShown keeps the content mounted until
 * the fade out has finished. It takes no touches, so the chart beneath goes on receiving them.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ShownDay } from './TradeChart';

interface Props {
  /**
   * The chart leaves the last day set when it closes the card, so the figures stay in place during
   * the fade out.
   */
  day?: ShownDay;
  isOpen: boolean;
  /**
   * Holds the card on the surface: it is 160 wide and starts at most at surfaceWidth - 170. On a
   * surface of 390, a touch at 300 puts it at 220, ending 10 points before the edge.
   */
  surfaceWidth: number;
  lineColor: string;
}

/** The figures of one day, with a line at its place. */
export function TradeTooltip({ day, isOpen, surfaceWidth, lineColor }: Props) {
  const t = useTranslate();
  const [isShown, setShown] = useState(isOpen);
  const opacity = useSharedValue(0);
  const fadeStyle = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  // Set while rendering, so the card is mounted in the same pass that opens it and the effect has
  // something to fade in.
  if (isOpen && !isShown) setShown(true);

  useEffect(() => {
    if (isOpen) opacity.set(withTiming(1, { duration: 150 }));
    else {
      opacity.set(
        withTiming(0, { duration: 100 }, finished => {
          // finished is false when a new opening interrupts the fade, and then the card must stay.
          // The callback runs on the UI thread, so the state has to be set through scheduleOnRN.
          if (finished) scheduleOnRN(setShown, false);
        }),
      );
    }
  }, [isOpen, opacity]);

  if (!isShown || !day) return null;
  const { point } = day;
  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, fadeStyle]}>
      <View style={[styles.crosshair, { left: day.dayX }]} />
      <View style={[styles.card, { left: Math.min(day.touchX, surfaceWidth - 170) }]}>
        <Text style={styles.date}>{point.date}</Text>
        <Row label={t('Sales orders')} value={point.orderCount} />
        <Row label={t('transaction_amount')} value={point.amountText} color={lineColor} />
        <Row label={t('transaction_volume')} value={point.quantity} />
      </View>
    </Animated.View>
  );
}

/**
 * A color also makes the value bold, which marks the figure that the chart's line is drawn in.
 */
function Row({ label, value, color }: { label: string; value: string; color?: string }) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <Text style={[styles.value, color ? { color, fontWeight: 'bold' } : null]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  crosshair: {
    position: 'absolute',
    top: 25,
    bottom: 18,
    width: 1,
    backgroundColor: normalColors.grayText,
  },
  card: {
    position: 'absolute',
    top: 15,
    width: 160,
    padding: 10,
    gap: 4,
    borderRadius: 8,
    backgroundColor: normalColors.white,
    boxShadow: '0 2px 10px rgba(0, 0, 0, 0.18)',
    elevation: 4,
  },
  date: { fontSize: 13, fontWeight: 'bold', color: normalColors.emphasis },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  label: { fontSize: 12, color: normalColors.grayText, flexShrink: 1 },
  value: { fontSize: 12, color: normalColors.emphasis },
});

/*
 * Draws the scan and clear buttons in one frame and passes their presses on. It keeps no state:
 * label and colours follow `isScanning`, so they change when the owner reports that scanning has
 * begun or ended, not at the press itself.
 */
import { StyleSheet, View } from 'react-native';
import { ScanSignal } from '#/rfid/ScanSignal';
import { TrashIcon } from '#/ui/icons/TrashIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  isScanning: boolean;
  onScanPress: () => void;
  onClearPress: () => void;
}

const GREEN = '#22b275';

/** Starts and stops the count, and begins it anew. */
export function StocktakingActionBar({ isScanning, onScanPress, onClearPress }: Props) {
  const t = useTranslate();
  // For the icon and the text of the clear button, which turn green along with the frame while
  // scanning.
  const color = isScanning ? GREEN : '#3E4666';
  // The touch areas reach 30 outwards, left for scan and right for clear, but not towards each
  // other, so they do not overlap.
  return (
    <View style={styles.bar}>
      <View style={[styles.frame, isScanning && styles.scanningFrame]}>
        <Pressable
          accessibilityRole="button"
          hitSlop={{ top: 8, bottom: 8, left: 30 }}
          onPress={onScanPress}
          style={({ pressed }) => [styles.scan, isScanning && styles.scanning, pressed && styles.pressed]}
        >
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit={true}
            minimumFontScale={0.7}
            style={[styles.text, isScanning && styles.scanningText]}
          >
            {t(isScanning ? 'stop_scanning' : 'scan_rfid')}
          </Text>
          {isScanning && <ScanSignal />}
        </Pressable>
        <Pressable
          accessibilityRole="button"
          hitSlop={{ top: 8, bottom: 8, right: 30 }}
          onPress={onClearPress}
          style={({ pressed }) => [styles.clear, pressed && styles.pressed]}
        >
          <TrashIcon width={16} height={16} color={color} />
          <Text numberOfLines={1} style={[styles.text, { color }]}>
            {t('Clear')}
          </Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The frame is 206 wide with a border of 1 on each side, which leaves 204: scan takes 119 and
 * clear the remaining 85. As scan cannot grow, a long label shrinks instead, from 15 down to 10.5
 * at the scale of 0.7.
 */
const styles = StyleSheet.create({
  bar: { alignItems: 'center', paddingVertical: 10 },
  frame: {
    width: 206,
    height: 40,
    flexDirection: 'row',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: '#C7DEFE',
    borderRadius: 6,
  },
  scanningFrame: { borderColor: GREEN },
  scan: {
    width: 119,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    backgroundColor: '#E6F0FF',
  },
  scanning: { backgroundColor: GREEN },
  clear: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4 },
  pressed: { opacity: 0.7 },
  text: { fontSize: 15, fontWeight: '500', color: normalColors.themePrimary },
  scanningText: { color: normalColors.white },
});

/*
 * Shows how to scan, below the frame, and for orders the button that opens the album. The texts
 * come from scanTypeOptions and the position from the same frame constants that CodeScanner gives
 * to the camera, so both move together. The containers let touches through to what lies beneath;
 * only the album button takes them.
 */
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { SCAN_TYPE_TABS_HEIGHT } from './ScanTypeTabs';
import { labelFrame, orderFrame } from './scanFrame';
import { type ScanType, scanTypeOptions } from './scanTypes';

interface Props {
  type: ScanType;
  /**
   * Disables and fades the button, so a second tap can't ask for the album while it is open.
   */
  isAlbumOpen: boolean;
  onAlbumPress: () => void;
}

/** What is scanned and how, below the frame; an order's code may also come from a photo. */
export function ScanTips({ type, isAlbumOpen, onAlbumPress }: Props) {
  const t = useTranslate();
  // Has to make the same choice as CodeScanner does for the camera, or the tips would be placed
  // for the other frame.
  const { top, height } = type === 'product' ? labelFrame : orderFrame;
  // The first key is the title and the others are lines: three keys give a title and two lines.
  // The lines also serve as React keys, so they must differ within a type.
  const [title = '', ...lines] = scanTypeOptions[type].tipLineKeys;
  return (
    <View pointerEvents="box-none" style={styles.place}>
      {/* Gives way on a small screen, where the album would lie under the tabs. */}
      <View pointerEvents="none" style={[styles.frame, { height: top + height + 28 }]} />
      <View pointerEvents="box-none" style={styles.tips}>
        <Text style={styles.title}>{t(title)}</Text>
        {lines.map(line => (
          <Text key={line} style={styles.line}>
            {t(line)}
          </Text>
        ))}
        {type !== 'product' && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Open album"
            accessibilityState={{ disabled: isAlbumOpen }}
            disabled={isAlbumOpen}
            onPress={onAlbumPress}
            style={({ pressed }) => [styles.album, (pressed || isAlbumOpen) && styles.faint]}
          >
            <Icon width={24} height={24} color={normalColors.white} viewBox="0 0 24 24">
              <Path d="M3 5h18v14H3ZM3 16l5-5 4 4 3-3 6 5M16 9v.1" />
            </Icon>
            <Text style={styles.label}>{t('select_albums')}</Text>
          </Pressable>
        )}
      </View>
    </View>
  );
}

/**
 * The place ends above the tabs. Only the empty frame view may shrink, so on a low screen the tips
 * move up at full size. A frame with top 150 and height 200 would ask for 378 of space.
 */
const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    top: 0,
    bottom: SCAN_TYPE_TABS_HEIGHT,
    left: 0,
    right: 0,
    alignItems: 'center',
  },
  frame: { flexShrink: 1 },
  tips: { width: 250, alignItems: 'center', gap: 6 },
  title: { fontSize: 15, textAlign: 'center', color: normalColors.white },
  line: { fontSize: 13, textAlign: 'center', color: normalColors.placeholderGray },
  album: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    marginTop: 14,
    paddingHorizontal: 12,
  },
  label: { fontSize: 15, color: normalColors.white },
  faint: { opacity: 0.5 },
});

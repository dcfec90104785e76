/*
 * Draws one tab for each scan type along the bottom edge and marks the current one. It keeps no
 * state: a press only reports the type, and the mark moves once the parent passes a new current.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';
import { type ScanType, scanTypeOptions } from './scanTypes';

interface Props {
  /**
   * With an empty list the bar has no height and so can't be seen.
   */
  types: readonly ScanType[];
  current: ScanType;
  onChoose: (type: ScanType) => void;
}

/**
 * Shared with ScanTips, which ends this far above the bottom so as not to lie under the tabs.
 */
export const SCAN_TYPE_TABS_HEIGHT = 64;
/**
 * Longest label that keeps the full font size: 8 characters stay at 18, 9 get the small text
 * style.
 */
const LONG_LABEL = 8;

/** Along the bottom, for the thumb: what is scanned. */
export function ScanTypeTabs({ types, current, onChoose }: Props) {
  const t = useTranslate();
  return (
    <View accessibilityRole="tablist" style={styles.tabs}>
      {types.map(type => {
        // The translated text is measured, so one tab may be small in one language and full size
        // in another.
        const label = t(scanTypeOptions[type].labelKey);
        const isCurrent = type === current;
        return (
          <Pressable
            key={type}
            accessibilityRole="tab"
            accessibilityState={{ selected: isCurrent }}
            onPress={() => onChoose(type)}
            style={styles.tab}
          >
            <Text
              numberOfLines={1}
              style={[
                styles.label,
                label.length > LONG_LABEL && normalStyles.smallText,
                isCurrent && styles.current,
              ]}
            >
              {label}
            </Text>
            <View style={[styles.indicator, isCurrent && styles.shown]} />
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * The indicator takes its 3 of height on each tab and merely has no colour when not current, so
 * labels don't jump as the choice moves.
 */
const styles = StyleSheet.create({
  tabs: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    backgroundColor: normalColors.ink,
  },
  tab: {
    flex: 1,
    height: SCAN_TYPE_TABS_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 4,
  },
  label: { fontSize: 18, color: normalColors.placeholderGray },
  current: { color: normalColors.white },
  indicator: { width: 28, height: 3, borderRadius: 2 },
  shown: { backgroundColor: normalColors.themePrimary },
});

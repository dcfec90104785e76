/*
 * Draws a two-part switch between products and single lines. The parent owns the chosen tab: a
 * press only reports the other tab through onChange, and the look changes once the new value comes
 * back as a prop.
 */
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

export type BatchTab = 'product' | 'sku';

interface Props {
  tab: BatchTab;
  onChange: (tab: BatchTab) => void;
}

/**
 * The order is that on screen and has to fit the rounded corners, which go left for 'product' and
 * right for anything else. `as const` keeps the names as literals, so they pass as BatchTab.
 */
const tabs = [
  { tab: 'product', label: 'By Product' },
  { tab: 'sku', label: 'by_sku' },
] as const;

/** In the header's middle: whether whole products or single lines are chosen. */
export function BatchHeaderTabs({ tab, onChange }: Props) {
  const t = useTranslate();
  // Follows rotation and resizing. A window 400 wide gives a row of 240 and tabs of at most 120.
  const { width } = useWindowDimensions();
  return (
    <View accessibilityRole="tablist" style={[styles.tabs, { width: width * 0.6 }]}>
      {tabs.map(entry => {
        const isActive = entry.tab === tab;
        return (
          <Pressable
            key={entry.tab}
            accessibilityRole="tab"
            accessibilityState={{ selected: isActive }}
            hitSlop={{ top: 8, bottom: 8 }}
            onPress={() => {
              // Pressing the chosen tab reports nothing, so onChange stands for a real change.
              if (!isActive) onChange(entry.tab);
            }}
            style={[
              styles.tab,
              { maxWidth: width * 0.3 },
              entry.tab === 'product' ? styles.left : styles.right,
              isActive && styles.active,
            ]}
          >
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit={true}
              minimumFontScale={0.6}
              style={[styles.label, isActive && styles.activeLabel]}
            >
              {t(entry.label)}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * The right tab drops its left border, or the line between the two would be double. Tabs are 30
 * high; hitSlop brings the touch area to 46.
 */
const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', justifyContent: 'center' },
  tab: {
    flex: 1,
    minWidth: 76,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderWidth: 1,
    borderColor: normalColors.white,
  },
  left: { borderTopLeftRadius: 4, borderBottomLeftRadius: 4 },
  right: { borderTopRightRadius: 4, borderBottomRightRadius: 4, borderLeftWidth: 0 },
  active: { backgroundColor: normalColors.white },
  label: { fontSize: 15, color: normalColors.white },
  activeLabel: { color: normalColors.themePrimary },
});

/*
 * Draws the controls above the lists of users and roles: two tabs with counts and a button for
 * adding a record. Neither keeps state of its own; the parent passes in what to show and hears of
 * presses through callbacks.
 */
import { useWindowDimensions, View } from 'react-native';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { userPermissionStyles as styles } from './userPermissionStyles';

export type PermissionTab = 'user' | 'role';

interface TabsProps {
  active: PermissionTab;
  /**
   * Shown in brackets after the translated tab name, as in 'Users(12)'.
   */
  counts: Record<PermissionTab, number>;
  onSelect: (tab: PermissionTab) => void;
}

export function PermissionTabs({ active, counts, onSelect }: TabsProps) {
  const t = useTranslate();
  // Limits each tab to 30 % of the window, for example 117 of 390. A longer label stays on one
  // line and shrinks to 0.7 of its size at the least.
  const { width } = useWindowDimensions();
  return (
    <View accessibilityRole="tablist" style={styles.tabs}>
      {(['user', 'role'] as const).map(tab => {
        const isActive = tab === active;
        return (
          <Pressable
            key={tab}
            accessibilityRole="tab"
            accessibilityState={{ selected: isActive }}
            hitSlop={{ top: 6, bottom: 6 }}
            onPress={() => onSelect(tab)}
            style={[
              styles.tab,
              { maxWidth: width * 0.3 },
              tab === 'user' ? styles.firstTab : styles.lastTab,
              isActive && styles.activeTab,
            ]}
          >
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit={true}
              minimumFontScale={0.7}
              style={[styles.tabText, isActive && styles.activeTabText]}
            >
              {`${t(tab)}(${counts[tab]})`}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

interface AddProps {
  label: string;
  onPress: () => void;
}

/**
 * `label` is not drawn. It is there for screen readers, since the button shows just a plus.
 */
export function AddRecordButton({ label, onPress }: AddProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      // The lists' tabs begin right below.
      hitSlop={{ top: 10, left: 10, right: 10 }}
      onPress={onPress}
      style={styles.addButton}
    >
      <PlusIcon width={22} height={22} color={normalColors.white} />
    </Pressable>
  );
}

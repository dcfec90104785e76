/*
 * Draws a row of joined tabs from a list that the owner supplies. The owner also holds which tab
 * is active: a press only reports an id through `onChange`, and the marking moves once `active`
 * comes back changed. The type parameter ties the tabs, `active` and `onChange` to the same set of
 * ids.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

export interface HeaderTab<Id extends string> {
  id: Id;
  label: string;
}

interface Props<Id extends string> {
  tabs: readonly HeaderTab<Id>[];
  active: Id;
  /** Never for the active one. */
  onChange: (tab: Id) => void;
}

/** In a coloured header's middle: which of a few lists shows below it. */
export function HeaderTabs<Id extends string>({ tabs, active, onChange }: Props<Id>) {
  // The hook redraws the row when the window changes size. At a width of 400 the row takes 240 and
  // a tab at most 120, so two tabs fill it, while a single one stands in the middle.
  const { width } = useWindowDimensions();
  return (
    <View accessibilityRole="tablist" style={[styles.tabs, { width: width * 0.6 }]}>
      {tabs.map(({ id, label }, at) => {
        const isActive = id === active;
        return (
          <Pressable
            key={id}
            accessibilityRole="tab"
            accessibilityState={{ selected: isActive }}
            hitSlop={{ top: 8, bottom: 8 }}
            onPress={() => {
              if (!isActive) onChange(id);
            }}
            style={[
              styles.tab,
              { maxWidth: width * 0.3 },
              at === 0 && styles.first,
              at === tabs.length - 1 && styles.last,
              isActive && styles.active,
            ]}
          >
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit={true}
              minimumFontScale={0.6}
              style={[styles.label, isActive && styles.activeLabel]}
            >
              {label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * Tabs drop their left border so that neighbours share one line, and `first` puts it back at the
 * row's start. A single tab gets both `first` and `last`, so all four corners are round.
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
    borderLeftWidth: 0,
    borderColor: normalColors.white,
  },
  first: { borderLeftWidth: 1, borderTopLeftRadius: 4, borderBottomLeftRadius: 4 },
  last: { borderTopRightRadius: 4, borderBottomRightRadius: 4 },
  active: { backgroundColor: normalColors.white },
  label: { fontSize: 15, color: normalColors.white },
  activeLabel: { color: normalColors.themePrimary },
});

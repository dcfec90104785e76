/*
 * Draws a row of reminder buttons that scrolls sideways, with a title and a quantity on each. It
 * keeps no state of its own: the filters passed in decide which buttons are lit, and a press only
 * hands the item to the parent. A button therefore changes its look when the parent passes other
 * filters, not by being pressed.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ProductionListFilters } from './productionListFilters';
import { isRemindActive, type RemindSummaryItem } from './remindSummary';

interface Props {
  items: readonly RemindSummaryItem[];
  filters: ProductionListFilters;
  /**
   * Called alike for lit and unlit buttons; the parent decides whether the press adds a filter,
   * removes it or opens a page.
   */
  onPress: (item: RemindSummaryItem) => void;
}

/** Work that waits, by where it waits. */
export function RemindSummaryBar({ items, filters, onPress }: Props) {
  return (
    <View style={styles.bar}>
      <ScrollView
        horizontal={true}
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.items}
      >
        {items.map((item, at) => {
          // Worked out anew for each item, so nothing here limits the lit buttons to one. The
          // cross drawn on a lit button has no handler of its own: pressing it is pressing the
          // button.
          const isActive = isRemindActive(item, filters);
          return (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: the entries have neither ids nor state.
              key={at}
              accessibilityRole="button"
              accessibilityState={{ selected: isActive }}
              onPress={() => onPress(item)}
              style={[styles.item, isActive && styles.active]}
            >
              <Text style={[styles.title, isActive && styles.activeText]}>{item.title}</Text>
              <Text style={[styles.quantity, isActive && styles.activeText]}>{item.quantity}</Text>
              {isActive && (
                <View style={styles.mark}>
                  <CloseIcon width={8} height={8} color={normalColors.white} />
                </View>
              )}
            </Pressable>
          );
        })}
      </ScrollView>
    </View>
  );
}

/**
 * Unlit buttons have a border too, in their background colour, so lighting one doesn't change its
 * size. The mark is placed absolutely for the same reason, and its offset of -1 lays it over the
 * border of width 1, with the same corner radius of 6.
 */
const styles = StyleSheet.create({
  bar: {
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  items: { gap: 8, paddingHorizontal: 12, paddingVertical: 8 },
  item: {
    minWidth: 76,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderWidth: 1,
    borderRadius: 6,
    borderColor: normalColors.pageBgColor,
    backgroundColor: normalColors.pageBgColor,
  },
  active: { borderColor: normalColors.themePrimary, backgroundColor: normalColors.white },
  title: { fontSize: 12, color: normalColors.grayText },
  quantity: { fontSize: 15, fontWeight: 'bold', color: normalColors.emphasis },
  activeText: { color: normalColors.themePrimary },
  mark: {
    position: 'absolute',
    top: -1,
    right: -1,
    width: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopRightRadius: 6,
    borderBottomLeftRadius: 6,
    backgroundColor: normalColors.themePrimary,
  },
});

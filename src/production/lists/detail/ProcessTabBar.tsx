/*
 * Draws a horizontally scrolling row of chips, one for each tab, and keeps the open one in view.
 * The wrapper of each chip reports its left edge on layout into a ref; an effect then waits for a
 * stable layout and scrolls to the edge noted for the active process. What a press means is left
 * to the parent, which gets the whole tab.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import type { YarnProduction } from '../../yarn/yarnProduction';
import { Chip } from '../ProcessChips';
import { type ProcessTab, tabChip } from './processTabs';

interface Props {
  order: YarnProduction;
  tabs: readonly ProcessTab[];
  activeProcess: string;
  processes: Parameters<typeof tabChip>[2]['processes'];
  onPress: (tab: ProcessTab) => void;
}

/** Of the tab before, so much stays in sight. */
const BEFORE_OPEN_TAB = 80;

/** The way of the goods through the order's processes, each a tab of the detail. */
export function ProcessTabBar({ order, tabs, activeProcess, processes, onPress }: Props) {
  const scroller = useRef<ScrollView>(null);
  // Left edge of a tab, by its id. Kept in a ref, since a new measurement needs no new drawing: it
  // is only read when the bar scrolls.
  const edges = useRef<Record<string, number>>({});

  useEffect(() => {
    // A changed order may have other tabs before the open one.
    void order;
    runAfterStableLayout(() => {
      const edge = edges.current[activeProcess];
      // A tab at 300 scrolls the bar to 220; one at 12 would give -68 and so stays at 0. Without a
      // measured edge for the active process the bar stays where it is.
      if (edge !== undefined) scroller.current?.scrollTo({ x: Math.max(0, edge - BEFORE_OPEN_TAB) });
    });
  }, [order, activeProcess]);

  return (
    <View style={styles.bar}>
      <ScrollView
        ref={scroller}
        horizontal={true}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.tabs}
      >
        {tabs.map((tab, at) => (
          <View
            key={tab.id}
            onLayout={({ nativeEvent }) => {
              edges.current[tab.id] = nativeEvent.layout.x;
            }}
            style={styles.tab}
          >
            <Chip
              at={at}
              {...tabChip(tab, order, { activeProcess, processes })}
              onPress={() => onPress(tab)}
            />
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: normalColors.white,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
    boxShadow: '0 2px 4px rgba(0, 0, 0, 0.06)',
  },
  tabs: { flexGrow: 1, minHeight: 68, paddingHorizontal: 12, paddingTop: 8, paddingBottom: 4 },
  tab: { flexDirection: 'row' },
});

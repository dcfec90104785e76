import { createContext, type ReactNode, type Ref, useContext, useImperativeHandle, useRef } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedRef,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { normalColors } from '#/ui/theme';

export interface WideTableHandle {
  scrollToEnd(): void;
  /** What the header covers of the page while it stays at the top. */
  headerHeight(): number;
}

/** Where the table stands in a page that scrolls over it. */
export interface TablePage {
  offset: SharedValue<number>;
  /** Of what stands above the table. */
  heightAbove: SharedValue<number>;
}

interface Props {
  ref?: Ref<WideTableHandle>;
  /** The cells between the first and the last; so are those of `WideRow`. */
  header: RowCells;
  /** The header then stays at the page's top while the table is there. */
  page?: TablePage;
  firstWidth?: number;
  lastWidth?: number;
  /** Shows at the bottom how far the table has moved. */
  hasIndicator?: boolean;
  /** `WideRow`s. */
  children: ReactNode;
}

interface RowCells {
  first: ReactNode;
  last: ReactNode;
  children: ReactNode;
}

/** Of the last rows the header leaves so much free. */
const ROOM_BELOW_HEADER = 50;

type AnimatedStyle = ReturnType<typeof useAnimatedStyle>;

interface Columns {
  firstWidth: number;
  lastWidth: number;
  firstStyle: AnimatedStyle;
  lastStyle: AnimatedStyle;
}

const ColumnsContext = createContext<Columns | undefined>(undefined);

/**
 * A table that scrolls sideways between its first and its last column. These are plain cells of its rows, which the UI
 * thread moves back as far as the table has moved: so all cells of a row are level, and each field is there once.
 */
export function WideTable({
  ref,
  header,
  page,
  firstWidth = 50,
  lastWidth = 70,
  hasIndicator = false,
  children,
}: Props) {
  const scroller = useAnimatedRef<Animated.ScrollView>();
  const moved = useSharedValue(0);
  const width = useSharedValue(0);
  const contentWidth = useSharedValue(0);
  const height = useSharedValue(0);
  const headerHeight = useSharedValue(0);
  const lastContentWidth = useRef(0);

  useImperativeHandle(
    ref,
    () => ({
      scrollToEnd: () => scroller.current?.scrollToEnd(),
      headerHeight: () => headerHeight.get(),
    }),
    [scroller, headerHeight],
  );

  const onScroll = useAnimatedScrollHandler(event => {
    moved.set(event.contentOffset.x);
  });
  const firstStyle = useAnimatedStyle(() => {
    const room = Math.max(0, contentWidth.get() - width.get());
    return { transform: [{ translateX: Math.min(Math.max(0, moved.get()), room) }] };
  });
  const lastStyle = useAnimatedStyle(() => {
    const room = Math.max(0, contentWidth.get() - width.get());
    return { transform: [{ translateX: Math.min(Math.max(0, moved.get()), room) - room }] };
  });
  const headerStyle = useAnimatedStyle(() => {
    if (!page) return {};
    const room = height.get() - headerHeight.get() - ROOM_BELOW_HEADER;
    const covered = page.offset.get() - page.heightAbove.get();
    return { transform: [{ translateY: Math.max(0, Math.min(covered, room)) }] };
  });
  const indicatorStyle = useAnimatedStyle(() => {
    const track = width.get() - firstWidth - lastWidth;
    const room = contentWidth.get() - width.get();
    if (room <= 1 || track <= 0) return { width: 0 };
    const bar = (track * track) / (track + room);
    const share = Math.min(Math.max(0, moved.get() / room), 1);
    return { width: bar, transform: [{ translateX: share * (track - bar) }] };
  });

  /** Fewer columns would leave the reader beside the table. */
  function changeContentWidth(next: number): void {
    if (next < lastContentWidth.current) scroller.current?.scrollTo({ x: 0, animated: false });
    lastContentWidth.current = next;
    contentWidth.set(next);
  }

  return (
    <ColumnsContext value={{ firstWidth, lastWidth, firstStyle, lastStyle }}>
      <View style={styles.table}>
        <Animated.ScrollView
          ref={scroller}
          horizontal={true}
          bounces={false}
          overScrollMode="never"
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          scrollEventThrottle={16}
          onScroll={onScroll}
          onLayout={({ nativeEvent: { layout } }: LayoutChangeEvent) => {
            width.set(layout.width);
            height.set(layout.height);
          }}
          onContentSizeChange={changeContentWidth}
          contentContainerStyle={styles.content}
        >
          <View style={styles.rows}>
            <Animated.View
              onLayout={({ nativeEvent }) => headerHeight.set(nativeEvent.layout.height)}
              style={[styles.header, headerStyle]}
            >
              <WideRow isHeader={true} first={header.first} last={header.last}>
                {header.children}
              </WideRow>
            </Animated.View>
            {children}
          </View>
        </Animated.ScrollView>
        {hasIndicator && (
          <View pointerEvents="none" style={[styles.track, { left: firstWidth, right: lastWidth }]}>
            <Animated.View style={[styles.indicator, indicatorStyle]} />
          </View>
        )}
      </View>
    </ColumnsContext>
  );
}

export function WideRow({ first, last, isHeader = false, children }: RowCells & { isHeader?: boolean }) {
  const columns = useContext(ColumnsContext);
  if (!columns) throw new Error('WideRow stands in a WideTable');
  const { firstWidth, lastWidth, firstStyle, lastStyle } = columns;
  const color = isHeader ? wideTableStyles.headerCell : wideTableStyles.plainCell;
  return (
    <View style={styles.row}>
      <Animated.View style={[wideTableStyles.cell, color, styles.fixed, { width: firstWidth }, firstStyle]}>
        {first}
      </Animated.View>
      {children}
      <Animated.View
        style={[wideTableStyles.cell, color, styles.fixed, styles.last, { width: lastWidth }, lastStyle]}
      >
        {last}
      </Animated.View>
    </View>
  );
}

export const HEADER_BLUE = '#e8f3ff';
const line = { borderColor: '#cfd6de' } as const;

/** For the cells between the first and the last, and what stands in any of them. */
export const wideTableStyles = StyleSheet.create({
  /** Give it the width that it has at least: what is left of the table's width is shared out. */
  cell: {
    minHeight: 44,
    flexShrink: 0,
    justifyContent: 'center',
    alignItems: 'center',
    padding: 4,
    borderRightWidth: 1,
    borderBottomWidth: 1,
    ...line,
  },
  growing: { flexGrow: 1 },
  headerCell: { backgroundColor: HEADER_BLUE },
  plainCell: { backgroundColor: normalColors.white },
  text: { fontSize: 14, textAlign: 'center' },
});

const styles = StyleSheet.create({
  table: { borderLeftWidth: 1, borderTopWidth: 1, ...line },
  /** Stretched, all rows would be laid out twice for each typed key. */
  content: { flexGrow: 1, alignItems: 'flex-start' },
  rows: { flexGrow: 1 },
  header: { zIndex: 2 },
  row: { flexDirection: 'row', alignItems: 'stretch' },
  fixed: { zIndex: 1 },
  last: { borderLeftWidth: 1, marginLeft: -1 },
  track: { position: 'absolute', bottom: 2, height: 3 },
  indicator: { height: 3, borderRadius: 2, backgroundColor: 'rgba(0, 0, 0, 0.35)' },
});

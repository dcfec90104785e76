/*
 * Lays an overlay of held headings over a FlashList and keeps the two in step. Scrolling writes
 * the offset to a shared value on the UI thread and then schedules a reading of row frames on the
 * React Native thread. That reading publishes the frames near the current headings and tells the
 * overlay which headings are in effect. It also runs after the list commits a layout, since rows
 * can change height without a scroll.
 */
import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type Ref, useImperativeHandle, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { type HeadingsInEffect, NestedStickyHeader } from './NestedStickyHeader';
import {
  headingInEffect,
  type NestedHeading,
  nestedHeadings,
  type RowFrame,
  type RowFrames,
} from './nestedHeadings';
import type { SelectedListItem } from './selectedListItems';
import { orderSelectedProductsStyles } from './selectedProductsStyles';

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

interface Props extends FlashListProps<SelectedListItem> {
  ref?: Ref<FlashListRef<SelectedListItem>>;
  data: readonly SelectedListItem[];
  onScroll?: (event: ScrollEvent) => void;
}

/**
 * Made once outside the component, so its type stays the same between renders. The cast gives back
 * the generic item type that the animated wrapper loses.
 */
const AnimatedList = Animated.createAnimatedComponent(FlashList) as unknown as typeof FlashList;

/** A list that keeps the supplier and the product being read at its top. The UI thread places both headings. */
export function NestedStickyProductsList({ ref, data, onScroll, ...rest }: Props) {
  const list = useRef<FlashListRef<SelectedListItem>>(null);
  useImperativeHandle(ref, () => list.current as FlashListRef<SelectedListItem>, []);
  const scrolled = useSharedValue(0);
  /** Of the headings near the top of the screen. */
  const frames = useSharedValue<RowFrames>({});
  const show = useRef<(now: HeadingsInEffect) => void>(null);
  // The last published reading as text. Equal readings stop there, which spares the overlay a draw
  // for most small steps of a scroll.
  const last = useRef('');
  const headings = nestedHeadings(data);

  /** Rows grow and shrink, so the frames are read again also whenever the list has laid out. */
  const readFrames = (offset: number) => {
    const view = list.current;
    if (!view) return;
    // Layouts count from the first item, scroll offsets from the top of the content, so the
    // header's share is added: y 120 with a first item offset of 50 gives 170. A row without a
    // layout yields undefined.
    const frameOf = (index: number): RowFrame | undefined => {
      const layout = view.getLayout(index);
      return layout && { top: layout.y + view.getFirstItemOffset(), height: layout.height };
    };
    // A negative result, before any heading has taken effect, becomes place 0.
    const now = {
      supplier: Math.max(0, headingInEffect(headings.suppliers, frameOf, offset)),
      product: Math.max(0, headingInEffect(headings.products, frameOf, offset)),
    };
    const near: Record<number, RowFrame | undefined> = {};
    const readNear = (level: readonly NestedHeading[], at: number) => {
      // The current heading and its neighbours, the same three the overlay keeps ready. At place 3
      // these are 2, 3 and 4; at place 0 the lower bound is held at 0, since a negative start
      // would make slice count from the end.
      for (const { index, under, next, last: end } of level.slice(Math.max(0, at - 1), at + 2)) {
        for (const row of [index, under, next, end]) if (row !== undefined) near[row] = frameOf(row);
      }
    };
    readNear(headings.suppliers, now.supplier);
    readNear(headings.products, now.product);
    const state = JSON.stringify([now, near]);
    if (state === last.current) return;
    last.current = state;
    frames.set(near);
    show.current?.(now);
  };

  const afterScroll = (nativeEvent: NativeScrollEvent) => {
    // The owner's handler runs after the frames are read and gets an object with nativeEvent
    // alone, so it can't rely on other members of an event.
    readFrames(nativeEvent.contentOffset.y);
    onScroll?.({ nativeEvent } as ScrollEvent);
  };
  const handleScroll = useAnimatedScrollHandler(event => {
    // Set on the UI thread first, so the headings follow the finger without waiting for the
    // scheduled work.
    scrolled.set(event.contentOffset.y);
    scheduleOnRN(afterScroll, event as NativeScrollEvent);
  });

  return (
    <View style={orderSelectedProductsStyles.list}>
      <AnimatedList
        {...rest}
        ref={list}
        data={data}
        onScroll={handleScroll as never}
        onCommitLayoutEffect={() => readFrames(list.current?.getAbsoluteLastScrollOffset() ?? 0)}
        maintainVisibleContentPosition={{ disabled: true }}
      />
      <NestedStickyHeader ref={show} {...{ items: data, headings, scrolled, frames }} />
    </View>
  );
}

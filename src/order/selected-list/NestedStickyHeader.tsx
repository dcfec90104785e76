import { type Ref, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { heldTop, type NestedHeading, type NestedHeadings, type RowFrames } from './nestedHeadings';
import { SelectedListRow } from './SelectedListRow';
import type { SelectedListItem } from './selectedListItems';

/** The headings in effect, by their place among those of their level. */
export interface HeadingsInEffect {
  supplier: number;
  product: number;
}

interface Props {
  ref: Ref<(now: HeadingsInEffect) => void>;
  items: readonly SelectedListItem[];
  headings: NestedHeadings;
  scrolled: SharedValue<number>;
  frames: SharedValue<RowFrames>;
}

/**
 * The supplier and the product that are being read, over the top of their list. It draws by itself: another
 * heading must not draw the list anew.
 */
export function NestedStickyHeader({ ref, items, headings, scrolled, frames }: Props) {
  const [now, setNow] = useState<HeadingsInEffect>({ supplier: 0, product: 0 });
  useImperativeHandle(ref, () => setNow, []);

  /** The neighbours stand ready, so that a change of heading needn't wait for React. */
  const layers = (level: readonly NestedHeading[], current: number) =>
    [current - 1, current, current + 1].map(at => {
      const heading = level[at];
      const item = heading && items[heading.index];
      return item ? (
        <HeldHeading
          key={`${heading.isSupplier} ${at % 3}`}
          {...{ heading, item, scrolled, frames }}
          isCurrent={at === current}
        />
      ) : null;
    });

  return (
    <View
      pointerEvents="box-none"
      testID="order-selected-products-nested-sticky"
      style={[StyleSheet.absoluteFill, styles.window]}
    >
      {layers(headings.products, now.product)}
      {layers(headings.suppliers, now.supplier)}
    </View>
  );
}

interface HeldProps extends Pick<Props, 'scrolled' | 'frames'> {
  heading: NestedHeading;
  item: SelectedListItem;
  isCurrent: boolean;
}

function HeldHeading({ heading, item, isCurrent, scrolled, frames }: HeldProps) {
  const place = useAnimatedStyle(() => {
    const top = heldTop(heading, frames.get(), scrolled.get());
    return { opacity: top === undefined ? 0 : 1, transform: [{ translateY: top ?? -1000 }] };
  });
  return (
    <Animated.View
      pointerEvents={heading.isSupplier || !isCurrent ? 'none' : 'box-none'}
      aria-hidden={!isCurrent}
      testID={
        isCurrent
          ? `order-selected-products-sticky-${heading.isSupplier ? 'supplier' : 'product'}-layer`
          : undefined
      }
      style={[styles.layer, place]}
    >
      <SelectedListRow item={item} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { overflow: 'hidden' },
  layer: { position: 'absolute', top: 0, left: 0, right: 0 },
});

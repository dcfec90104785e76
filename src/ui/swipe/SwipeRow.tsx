/*
 * Joins the motion of one row to the drag recogniser around it and to the scope that tracks the
 * open row. The motion object reports an offset, which moves the content and mounts the button
 * pane, and a state, which `follow` passes on to the area and the scope. The pane reports its
 * measured width back to the motion, which needs it as the limit of the drag. Once the row is at
 * rest the offset is undefined and the pane is unmounted.
 */
import { type ReactNode, use, useEffect, useLayoutEffect, useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { useSameFunction } from '#/utils/useSameFunction';
import { countTap } from '../quickTaps';
import { RenderActions } from './RenderActions';
import { useSingleOpenSwipe, useSingleOpenSwipeEnabled } from './SingleOpenSwipe';
import type { SwipeActionButton } from './SwipeActionButtonView';
import { SwipeArea, SwipeAreaContext, type SwipeAreaController } from './SwipeArea';
import { createSwipeMotion, type SwipeMotion, type SwipeState } from './swipeMotion';

interface Props {
  children: ReactNode;
  buttons: SwipeActionButton[];
  styles?: { actionButton?: StyleProp<ViewStyle>; actionText?: StyleProp<TextStyle> };
  /** What the row shows: lists draw other things in the same row, which must not begin open. */
  shownKey: string;
}

/** A row with buttons under its right end. Until it is dragged, it is nothing but two views. */
export function SwipeRow(props: Props) {
  // A row outside any area wraps itself in one. The inner `SwipeRow` then finds that context, so
  // the recursion ends after one step.
  const area = use(SwipeAreaContext);
  if (area) return <RowInArea {...props} area={area} />;
  return (
    <SwipeArea>
      <SwipeRow {...props} />
    </SwipeArea>
  );
}

function RowInArea({ area, children, buttons, styles, shownKey }: Props & { area: SwipeAreaController }) {
  const scope = useSingleOpenSwipe();
  const isEnabled = useSingleOpenSwipeEnabled();
  const [offset, setOffset] = useState<number>();
  const [isOpen, setOpen] = useState(false);

  // The area is told only when openness changes: a drag that starts from closed and falls back to
  // closed passes through 'opening' and 'closed' without touching it.
  const follow = useSameFunction((row: SwipeMotion, state: SwipeState) => {
    if (state === 'opening') scope.closePrevious(row);
    if (state === 'closed') scope.clearActive(row);
    const isNowOpen = state === 'open';
    if (isNowOpen !== isOpen) area.setRowOpen(isNowOpen);
    setOpen(isNowOpen);
  });
  const [row] = useState(() => createSwipeMotion(setOffset, follow));

  // `reset` is returned as the cleanup, not called here. It therefore runs when `shownKey` changes
  // or the row unmounts, and not on mount.
  useEffect(() => row.reset, [row, shownKey]);

  return (
    <View
      style={offset !== undefined && layout.opening}
      onStartShouldSetResponderCapture={() => {
        // The capture phase runs from the outermost view inwards, so with nested rows the
        // innermost one is noted last and wins. Returning false leaves the touch to the children.
        if (isEnabled) area.touch(row);
        return false;
      }}
    >
      {offset !== undefined && (
        <SwipePane offset={offset} onWidth={row.setWidth} {...{ buttons, styles }} onDone={row.close} />
      )}
      <View
        pointerEvents={isOpen ? 'box-only' : 'auto'}
        onStartShouldSetResponder={() => isOpen}
        onResponderRelease={event => {
          countTap(row, event);
          row.close();
        }}
        style={offset !== undefined && { transform: [{ translateX: -offset }] }}
      >
        {children}
      </View>
    </View>
  );
}

interface PaneProps extends Pick<Props, 'buttons' | 'styles'> {
  offset: number;
  onWidth: (width: number) => void;
  onDone: () => void;
}

function SwipePane({ offset, onWidth, ...pane }: PaneProps) {
  const [width, setWidth] = useState(0);
  const progress = useSharedValue(0);
  // An offset of 45 over a width of 180 gives 0.25. Before the first measurement the width is 0,
  // and the check avoids dividing by it.
  useLayoutEffect(() => progress.set(width > 0 ? offset / width : 0), [progress, offset, width]);
  return (
    <View style={layout.pane}>
      <View
        style={layout.buttons}
        onLayout={({ nativeEvent }) => {
          // The width is needed twice: here for the progress, and in the motion, which clamps its
          // offset to 0 until it knows the width and resumes opening if the row was released
          // before that.
          setWidth(nativeEvent.layout.width);
          onWidth(nativeEvent.layout.width);
        }}
      >
        <RenderActions side="right" progress={progress} {...pane} />
      </View>
    </View>
  );
}

/**
 * `row-reverse` packs the buttons against the right end, and the absolute fill keeps the pane from
 * adding to the row's height.
 */
const layout = StyleSheet.create({
  opening: { overflow: 'hidden' },
  pane: { ...StyleSheet.absoluteFill, flexDirection: 'row-reverse' },
  buttons: { flexDirection: 'row' },
});

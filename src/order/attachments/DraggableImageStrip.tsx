/*
 * Lays out pictures in a scrolling row, with an add button before it, and lets one be dragged to
 * another place. One pan gesture covers the whole row and works out from the finger's position
 * which picture is meant. During a drag three shared values carry its state to the pictures, which
 * move on the UI thread without a React render. At the end `drop` reports the move to the parent,
 * and the drag state is cleared only when the new order has been rendered.
 */
import { useLayoutEffect, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';
import { AddImageIcon } from './AddImageIcon';
import { DraggableImageStripImage } from './DraggableImageStripImage';
import { dragTarget, IMAGE_SLOT } from './imageDrag';

export interface ImageStripItem {
  /**
   * Must be unique and stay with its picture through a move, so that React moves the view instead
   * of reusing it for another picture.
   */
  key: string;
  uri: string;
}

interface Props<Item extends ImageStripItem> {
  items: readonly Item[];
  editable?: boolean;
  canAdd?: boolean;
  /** Pictures are just being added. */
  selecting?: boolean;
  contentBottomPadding?: number;
  onAdd?: () => void;
  onDelete?: (item: Item) => void;
  onPress?: (item: Item, index: number) => void;
  /**
   * Both are places in `items`; `toIndex` is the one the picture has after the move.
   */
  onMove?: (fromIndex: number, toIndex: number) => void;
  addAccessibilityLabel?: string;
  imageAccessibilityLabel?: string;
  deleteAccessibilityLabel?: string;
}

/**
 * In milliseconds. The gesture and the pictures' own presses share it, so a press is either a tap
 * or a pick-up.
 */
const LONG_PRESS = 260;

/** Small pictures in a row. A long press picks one up, to be put elsewhere. */
export function DraggableImageStrip<Item extends ImageStripItem>(props: Props<Item>) {
  const { items, editable = false, selecting = false, contentBottomPadding = 10 } = props;
  const { onPress, onDelete, onMove } = props;
  const count = items.length;
  // A single picture has nowhere to go, so the gesture stays off.
  const canDrag = editable && onMove !== undefined && count > 1;

  const from = useSharedValue(-1);
  const to = useSharedValue(-1);
  const offset = useSharedValue(0);
  // Kept in state to hand the pictures the same object at every render.
  const [drag] = useState(() => ({ from, to, offset }));
  const [drops, setDrops] = useState(0);

  // Runs on the React side. The parent's new order and the counter are set in one go, so they are
  // rendered together. The counter also changes when the picture lands where it began, because the
  // drag state has to be cleared then too.
  function drop(start: number, target: number) {
    if (start !== target) onMove?.(start, target);
    setDrops(drops + 1);
  }
  // Together with the new order, else the picture would jump back for a moment.
  useLayoutEffect(() => {
    // The value doesn't matter; a changed counter is what makes the effect run.
    void drops;
    from.set(-1);
    offset.set(0);
  }, [drops, from, offset]);

  const pan = usePanGesture({
    enabled: canDrag,
    activateAfterLongPress: LONG_PRESS,
    onActivate: event => {
      'worklet';
      // Finds the picture under the finger, as if the first one were dragged there from its
      // middle. At 2.5 slots the way is 2 slots, which gives place 2.
      const start = dragTarget(0, event.x - IMAGE_SLOT / 2, count);
      to.set(start);
      offset.set(0);
      // Set last, as this value starts the drag for the pictures, and the other two should fit by
      // then.
      from.set(start);
    },
    onUpdate: event => {
      'worklet';
      offset.set(event.translationX);
      // The target follows from the place at the start and the whole way since, not from the
      // previous target.
      to.set(dragTarget(from.get(), event.translationX, count));
    },
    onDeactivate: () => {
      'worklet';
      // Gestures end on the UI thread, while `drop` calls React code. `from` stays set until the
      // effect above, so the picture waits at the finger's last position.
      scheduleOnRN(drop, from.get(), to.get());
    },
  });

  return (
    <View style={styles.strip}>
      {props.canAdd && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={props.addAccessibilityLabel ?? 'draggable-image-strip-add'}
          accessibilityState={{ disabled: selecting, busy: selecting }}
          disabled={selecting}
          onPress={props.onAdd}
          style={({ pressed }) => [styles.add, pressed && styles.pressed]}
        >
          {selecting ? <ActivityIndicator color={normalColors.themePrimary} /> : <AddImageIcon />}
        </Pressable>
      )}
      <ScrollView
        horizontal={true}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ minHeight: IMAGE_SLOT + contentBottomPadding }}
      >
        <GestureDetector gesture={pan} touchAction={canDrag ? 'pan-y' : 'auto'}>
          <View collapsable={false} style={styles.images}>
            {items.map((item, index) => (
              <DraggableImageStripImage
                key={item.key}
                uri={item.uri}
                index={index}
                drag={drag}
                dragDelay={canDrag ? LONG_PRESS : undefined}
                onPress={onPress && (() => onPress(item, index))}
                onDelete={editable && onDelete ? () => onDelete(item) : undefined}
                imageAccessibilityLabel={props.imageAccessibilityLabel ?? 'draggable-image-strip-image'}
                deleteAccessibilityLabel={props.deleteAccessibilityLabel ?? 'draggable-image-strip-delete'}
              />
            ))}
          </View>
        </GestureDetector>
      </ScrollView>
    </View>
  );
}

/**
 * Pictures of 68 with a gap of 8 stand 76 apart. `IMAGE_SLOT` has to agree with that distance, or
 * a drag would hit the wrong place.
 */
const styles = StyleSheet.create({
  strip: { flexDirection: 'row', alignItems: 'flex-start' },
  add: {
    width: 68,
    height: 68,
    marginTop: 8,
    marginRight: 8,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: normalColors.hairlineSeparator,
    borderRadius: 4,
  },
  pressed: { opacity: 0.72 },
  // Room for the buttons on the pictures' corners.
  images: { flexDirection: 'row', alignSelf: 'flex-start', gap: 8, paddingTop: 8, paddingRight: 8 },
});

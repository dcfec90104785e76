/*
 * Shows one picture of the strip, with a delete button on its corner if it can be removed. Its
 * position during a drag comes from the shared values in `drag`: the dragged picture follows the
 * finger, and the others step aside towards the gap it left. The strip's gesture writes these
 * values; here they are only read.
 */
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { ProductImage } from '#/ui/image/ProductImage';
import { Pressable } from '#/ui/Pressable';
import { normalColors } from '#/ui/theme';
import { roomMade } from './imageDrag';

/** -1 while no thumbnail is dragged. */
export interface ImageDrag {
  /**
   * The place where the drag began, the place where it would end now, and the finger's way in
   * between.
   */
  from: SharedValue<number>;
  to: SharedValue<number>;
  offset: SharedValue<number>;
}

interface Props {
  uri: string;
  /**
   * Must be the picture's current place in the strip, since it is compared with `from`.
   */
  index: number;
  drag: ImageDrag;
  /** So long a press picks the thumbnail up, and is no tap. */
  dragDelay?: number;
  onPress?: () => void;
  onDelete?: () => void;
  imageAccessibilityLabel: string;
  deleteAccessibilityLabel: string;
}

const ROOM_DURATION = 120;

export function DraggableImageStripImage(props: Props) {
  const { uri, index, drag, dragDelay, onPress, onDelete } = props;
  // Runs again on the UI thread when one of the shared values it reads changes.
  const placeStyle = useAnimatedStyle(() => {
    const from = drag.from.get();
    if (from === index) {
      // Follows the finger directly, without an animation that would lag behind, and lies above
      // its neighbours.
      return { zIndex: 1, opacity: 0.72, transform: [{ translateX: drag.offset.get() }, { scale: 0.96 }] };
    }
    // After a drop the new order already puts the picture in its place, so the shift goes to 0 at
    // once. Animating it back would show the picture sliding in from the wrong spot.
    const room = from < 0 ? 0 : withTiming(roomMade(index, from, drag.to.get()), { duration: ROOM_DURATION });
    return { zIndex: 0, opacity: 1, transform: [{ translateX: room }, { scale: 1 }] };
  });

  // The empty long-press handler makes a press held for `dragDelay` end without `onPress`, so
  // picking a picture up doesn't open it.
  return (
    <Animated.View style={placeStyle}>
      <Pressable
        accessibilityRole="imagebutton"
        accessibilityLabel={props.imageAccessibilityLabel}
        disabled={!onPress}
        delayLongPress={dragDelay}
        onLongPress={dragDelay === undefined ? undefined : () => {}}
        onPress={onPress}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <ProductImage imageId={uri} imageSize="original" style={styles.image} />
      </Pressable>
      {onDelete && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={props.deleteAccessibilityLabel}
          hitSlop={8}
          onPress={onDelete}
          style={({ pressed }) => [styles.delete, pressed && styles.pressed]}
        >
          <CloseIcon width={12} height={12} color={normalColors.white} />
        </Pressable>
      )}
    </Animated.View>
  );
}

/**
 * The delete button sticks out by 8, for which the strip leaves padding and gaps of the same size.
 */
const styles = StyleSheet.create({
  image: { width: 68, height: 68, borderRadius: 4, backgroundColor: normalColors.pageBg },
  pressed: { opacity: 0.72 },
  delete: {
    position: 'absolute',
    top: -8,
    right: -8,
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: normalColors.danger,
  },
});

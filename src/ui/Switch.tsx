/*
 * Draws an on/off switch that blocks itself while a change is being worked on. A press hands the
 * opposite state to `onChange`; if that returns a promise, the switch is busy until it settles,
 * and `onPress` hears only of success. The state shown is the owner's if given, else its own. Two
 * animated values move the thumb, one sliding it with the state and one widening it under a
 * finger, while the measured track width sets how far it slides.
 */
import { useEffect, useState } from 'react';
import {
  ActivityIndicator,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { isPromiseLike } from '#/utils/isPromiseLike';
import { Pressable } from './Pressable';
import { Text } from './Text';
import { normalColors } from './theme';

const TRACK_WIDTH = 55;
const THUMB_SIZE = 27;
/**
 * Kept free on both sides of the thumb, and above and below it too: 27 + 2 × 2 gives the track's
 * height of 31.
 */
const THUMB_GAP = 2;
/** A text never lies under the thumb. */
const THUMB_SPACE = THUMB_SIZE + THUMB_GAP;
const SLIDE = { duration: 160, easing: Easing.out(Easing.cubic) };
const STRETCH = { duration: 100 };

interface Props extends Omit<PressableProps, 'onPress' | 'style' | 'children' | 'disabled'> {
  /** The owner keeps the state; without it the switch does. */
  checked?: boolean;
  defaultChecked?: boolean;
  disabled?: boolean;
  /** Replaces the switch's own busy state. */
  loading?: boolean;
  /** May take its time: until then the switch is busy. */
  onChange?: (checked: boolean) => unknown;
  /** After `onChange` has succeeded. */
  onPress?: (checked: boolean) => void;
  color?: string;
  trackColor?: { true?: string; false?: string };
  thumbColor?: string;
  thumbTintColor?: string;
  checkedChildren?: string;
  unCheckedChildren?: string;
  style?: StyleProp<ViewStyle>;
}

export function Switch({
  checked,
  defaultChecked = false,
  disabled = false,
  loading,
  onChange,
  onPress,
  color,
  trackColor,
  thumbColor = normalColors.white,
  thumbTintColor = normalColors.white,
  checkedChildren,
  unCheckedChildren,
  style,
  ...rest
}: Props) {
  const [ownChecked, setOwnChecked] = useState(checked ?? defaultChecked);
  const [isWaiting, setWaiting] = useState(false);
  const [trackWidth, setTrackWidth] = useState(TRACK_WIDTH);
  // Setting state while rendering makes React render again at once, and the comparison ends that
  // after one round. The own state thus follows the owner, and if `checked` is later left out, the
  // switch goes on from the last value shown.
  if (checked !== undefined && checked !== ownChecked) setOwnChecked(checked);
  const isOn = checked ?? ownChecked;
  // Even `loading={false}` counts as given: a pending promise then no longer makes the switch
  // busy.
  const isBusy = loading ?? isWaiting;
  const isDisabled = disabled || isBusy;

  // Starts at the end that fits the first state, so nothing slides when the switch appears.
  const position = useSharedValue(isOn ? 1 : 0);
  const pressWidth = useSharedValue(0);
  useEffect(() => {
    position.set(withTiming(isOn ? 1 : 0, SLIDE));
  }, [isOn, position]);
  // A long text widens the track; the thumb still goes to its end.
  const onOffset = trackWidth - THUMB_SPACE;
  // On the usual track the thumb travels from 2 to 55 - 29 = 26, and 26 + 27 again leaves 2 at the
  // end.
  const thumbStyle = useAnimatedStyle(() => ({
    width: interpolate(pressWidth.get(), [0, 1], [THUMB_SIZE, 32]),
    transform: [{ translateX: interpolate(position.get(), [0, 1], [THUMB_GAP, onOffset]) }],
  }));

  const press = () => {
    if (isDisabled) return;
    // Flips before `onChange` is called, so the thumb moves at once even if the change takes long.
    // With an owner nothing moves until `checked` does.
    if (checked === undefined) setOwnChecked(!isOn);
    return reportChange(!isOn, { onChange, onPress, setWaiting });
  };
  const trackFill = isOn ? (color ?? trackColor?.true ?? '#108ee9') : (trackColor?.false ?? '#ccc');
  const label = isOn ? checkedChildren : unCheckedChildren;

  return (
    <Pressable
      hitSlop={8}
      {...rest}
      accessibilityRole="switch"
      aria-busy={isBusy}
      aria-checked={isOn}
      disabled={isDisabled}
      onPress={press}
      onPressIn={event => {
        // This handler replaces the one in `rest`, as those for release and layout do, so each
        // must pass its event on itself.
        pressWidth.set(withTiming(1, STRETCH));
        rest.onPressIn?.(event);
      }}
      onPressOut={event => {
        pressWidth.set(withTiming(0, STRETCH));
        rest.onPressOut?.(event);
      }}
      onLayout={event => {
        // A track that a text has widened to 80 puts the thumb at 80 - 29 = 51 when on.
        setTrackWidth(Math.max(TRACK_WIDTH, event.nativeEvent.layout.width));
        rest.onLayout?.(event);
      }}
      style={[styles.track, { backgroundColor: trackFill }, isDisabled && styles.dimmed, style]}
    >
      {label ? <Text style={[styles.label, isOn ? styles.onLabel : styles.offLabel]}>{label}</Text> : null}
      <Animated.View
        style={[styles.thumb, { backgroundColor: isOn ? thumbTintColor : thumbColor }, thumbStyle]}
      >
        {isBusy && <ActivityIndicator size="small" color={trackFill} />}
      </Animated.View>
    </Pressable>
  );
}

interface Owner extends Pick<Props, 'onChange' | 'onPress'> {
  setWaiting: (isWaiting: boolean) => void;
}

/** A failed change goes on to the caller, and nobody hears of a press. */
async function reportChange(checked: boolean, { onChange, onPress, setWaiting }: Owner): Promise<void> {
  // If this throws at once, the async function turns that into a rejected promise, just as for a
  // change that fails later.
  const result = onChange?.(checked);
  // Without a promise there is no wait, and `onPress` follows within the same press.
  if (isPromiseLike(result)) {
    setWaiting(true);
    try {
      await result;
    } finally {
      // Runs after a failure too; otherwise the switch would stay busy and take no further press.
      setWaiting(false);
    }
  }
  onPress?.(checked);
}

/**
 * The label's wide margin of 29 changes sides with the thumb, and the text with its margins is
 * what widens the track.
 */
const styles = StyleSheet.create({
  track: { minWidth: TRACK_WIDTH, height: 31, borderRadius: 16, justifyContent: 'center' },
  dimmed: { opacity: 0.6 },
  thumb: {
    position: 'absolute',
    left: 0,
    height: THUMB_SIZE,
    borderRadius: THUMB_SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 1px 3px rgba(0, 0, 0, 0.25)',
  },
  label: { color: normalColors.white, fontSize: 12 },
  onLabel: { marginLeft: 7, marginRight: THUMB_SPACE },
  offLabel: { marginLeft: THUMB_SPACE, marginRight: 7 },
});

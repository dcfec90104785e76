/*
 * Lays four unseen views around the anchor's frame and leaves a gap over the anchor, so touches
 * there reach what lies beneath. A press on one of the four goes through the tap counter before it
 * reports to `onPressOutside`.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Frame } from '../inputpanel/panelPlacement';
import { countTap, forgetTaps } from '../quickTaps';

interface Props {
  anchor: Frame;
  style?: StyleProp<ViewStyle>;
  onPressOutside?: () => void;
}

/** Catches touches everywhere but on the anchor, which goes on working. */
export function PortalTouchThroughBackdrop({ anchor, style, onPressOutside }: Props) {
  const { x, y } = anchor;
  const width = Math.max(0, anchor.width);
  const height = Math.max(0, anchor.height);
  // For an anchor at x 20, y 100, 50 by 40, `above` ends at 100, `below` starts at 140, `before`
  // is 20 wide and `after` starts at 70.
  const areas: Record<string, ViewStyle> = {
    above: { left: 0, top: 0, right: 0, height: Math.max(0, y) },
    below: { left: 0, top: y + height, right: 0, bottom: 0 },
    before: { left: 0, top: y, width: Math.max(0, x), height },
    after: { left: x + width, top: y, right: 0, height },
  };
  // `area` stands last in the style list, so a passed `style` can't move the gap.
  return Object.entries(areas).map(([name, area]) => (
    <View
      key={name}
      onStartShouldSetResponder={() => true}
      onResponderGrant={event => {
        if (!countTap(onPressOutside, event)) return;
        // As with an `UnseenLayer`, the next tap is meant for what lies beneath.
        forgetTaps();
        onPressOutside?.();
      }}
      style={[styles.area, style, area]}
    />
  ));
}

const styles = StyleSheet.create({ area: { position: 'absolute', zIndex: 999 } });

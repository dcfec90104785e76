import { StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { SCAN_FRAME_RADIUS as R } from './ScanFrame';
import type { ScanFrameArea } from './useFrameFocus';

/** Larger than any screen, so that none has to be measured. */
const EVERYTHING = 'M0 0H9999V9999H0Z';

/** Dims what the camera sees outside the frame. */
export function ScanMask({ left, top, width, height }: ScanFrameArea) {
  const [across, down] = [width - 2 * R, height - 2 * R];
  const opening =
    `M${left + R} ${top}h${across}q${R} 0 ${R} ${R}v${down}q0 ${R} ${-R} ${R}` +
    `h${-across}q${-R} 0 ${-R} ${-R}v${-down}q0 ${-R} ${R} ${-R}Z`;
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%">
        <Path d={EVERYTHING + opening} fillRule="evenodd" fill="#000000" fillOpacity={0.58} />
      </Svg>
    </View>
  );
}

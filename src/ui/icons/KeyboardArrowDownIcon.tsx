import { Polygon, Svg, type SvgProps } from 'react-native-svg';
import { normalColors } from '../theme';

/** Stands beside the text of what opens a menu. */
export function KeyboardArrowDownIcon({
  color = normalColors.ink,
  width = 20,
  height = 20,
  ...rest
}: SvgProps) {
  return (
    <Svg width={width} height={height} viewBox="0 -960 960 960" {...rest}>
      <Polygon fill={color} points="480,-344 240,-584 296,-640 480,-456 664,-640 720,-584" />
    </Svg>
  );
}

/*
 * Draws a forward-pointing chevron from one vector path, filled and outlined in the same colour,
 * in a box of `size` by `size` unless a width or height is given.
 */
import { Path, Svg, type SvgProps } from 'react-native-svg';

interface Props extends SvgProps {
  color?: string;
  size?: number;
}

/** Stands after a value that opens something. */
export function ChevronForwardOutlineIcon({
  color = '#C7C7CC',
  size = 14,
  width = size,
  height = size,
  ...rest
}: Props) {
  return (
    <Svg {...rest} width={width} height={height} viewBox="0 0 76.1719 106.592">
      <Path
        d="M21 4 72 53.3 21 102.6 14 96 58 53.3 14 10.6Z"
        fill={color}
        stroke={color}
        strokeWidth={4}
        strokeLinejoin="round"
      />
    </Svg>
  );
}

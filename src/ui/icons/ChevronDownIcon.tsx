/*
 * Draws a chevron pointing down as a closed shape, so `color` is its fill and not a stroke. The
 * remaining props are spread last and can replace the `viewBox`.
 */
import Svg, { Path, type SvgProps } from 'react-native-svg';

interface Props extends SvgProps {
  color?: string;
  width?: number;
  height?: number;
}

/** The chevron of dropdown fields. */
export function ChevronDownIcon({ color = '#000', width = 12, height = 7, ...rest }: Props) {
  return (
    <Svg width={width} height={height} viewBox="0 0 106.641 64.7949" {...rest}>
      <Path
        d="M53.32 64.79a4.9 4.9 0 0 1-3.53-1.5L1.46 13.04a4.9 4.9 0 0 1 7.03-6.84l44.83 46.61L98.15 6.2a4.9 4.9 0 0 1 7.03 6.84L56.85 63.29a4.9 4.9 0 0 1-3.53 1.5Z"
        fill={color}
        fillOpacity={0.85}
      />
    </Svg>
  );
}

/*
 * Draws a magnifying glass, a ring with a handle to the lower right, in the theme's placeholder
 * grey by default.
 */
import { Circle, Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function SearchIcon({ width = 20, height = 20, color = normalColors.placeholderGray }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 20 20">
      <Circle cx={8.5} cy={8.5} r={6} />
      <Path d="m13 13 5 5" />
    </Icon>
  );
}

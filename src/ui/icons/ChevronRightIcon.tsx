/*
 * Draws a chevron pointing right through `Icon`, in the theme's placeholder grey by default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function ChevronRightIcon({
  width = 16,
  height = 16,
  color = normalColors.placeholderGray,
}: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 20 20">
      <Path d="m8 4 6 6-6 6" />
    </Icon>
  );
}

/*
 * Draws a chevron pointing left through `Icon`, on a 12 by 20 grid and white by default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function BackArrowIcon({ width = 12, height = 20, color = normalColors.white }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 12 20">
      <Path d="M10 2 2 10l8 8" />
    </Icon>
  );
}

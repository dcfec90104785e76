/*
 * Draws a bin with a lid, a handle and two upright lines, in the theme's grey text colour by
 * default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function TrashIcon({ width = 18, height = 18, color = normalColors.grayText }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Path d="M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13M10 11v5M14 11v5" />
    </Icon>
  );
}

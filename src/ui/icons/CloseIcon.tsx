/*
 * Draws a cross of two diagonal lines through `Icon`, in the theme's grey text colour by default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function CloseIcon({ width = 20, height = 20, color = normalColors.grayText }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 20 20">
      <Path d="m5 5 10 10M15 5 5 15" />
    </Icon>
  );
}

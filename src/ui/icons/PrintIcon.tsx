/*
 * Draws a printer with paper above and below its body, on a 24-unit grid shown at 21 by default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function PrintIcon({ width = 21, height = 21, color = normalColors.white }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Path d="M7 8V3h10v5M7 18H3V8h18v10h-4M7 14h10v7H7Z" />
    </Icon>
  );
}

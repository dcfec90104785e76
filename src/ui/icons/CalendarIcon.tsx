/*
 * Draws a rounded calendar sheet with a line below its top and two binding marks, on a 20-unit
 * grid shown at 15 by default.
 */
import { Path, Rect } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function CalendarIcon({ width = 15, height = 15, color = normalColors.placeholderGray }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 20 20">
      <Rect x={2} y={4} width={16} height={14} rx={2} />
      <Path d="M2 9h16M6 1.5V6M14 1.5V6" />
    </Icon>
  );
}

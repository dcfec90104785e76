/*
 * Draws a slanted pencil with a line across its upper end, on a 24-unit grid shown at 18 by
 * default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function EditIcon({ width = 18, height = 18, color = normalColors.grayText }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Path d="M4 20h4L19 9l-4-4L4 16ZM13 7l4 4" />
    </Icon>
  );
}

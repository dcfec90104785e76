/*
 * Draws a plus of two crossing lines through `Icon`, on a 24-unit grid and white by default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function PlusIcon({ width = 24, height = 24, color = normalColors.white }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Path d="M12 4v16M4 12h16" />
    </Icon>
  );
}

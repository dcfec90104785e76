/*
 * Draws a key outline that points left with a cross inside, stroked by `Icon` in the theme's
 * primary colour by default.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function BackspaceIcon({ width = 30, height = 30, color = normalColors.themePrimary }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 30 30">
      <Path d="M11 7h13a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2H11l-7-8Z" />
      <Path d="m14 12 6 6M20 12l-6 6" />
    </Icon>
  );
}

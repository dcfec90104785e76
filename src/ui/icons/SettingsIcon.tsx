/*
 * Draws a small ring with eight separate spokes around it, on a 24-unit grid shown at 20 and in
 * white by default.
 */
import { Circle, Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function SettingsIcon({ width = 20, height = 20, color = normalColors.white }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Circle cx={12} cy={12} r={3} />
      <Path d="M12 2v4M12 18v4M2 12h4M18 12h4M5 5l2.8 2.8M16.2 16.2 19 19M19 5l-2.8 2.8M7.8 16.2 5 19" />
    </Icon>
  );
}

/*
 * Draws a padlock and a clock face as SVG shapes inside the shared `Icon`; callers may override
 * size and colour, while the fixed `viewBox` lets the shapes scale to the width and height given.
 */
import { Circle, Path, Rect } from 'react-native-svg';
import { Icon, type IconProps } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

export function LockIcon({ width = 14, height = 16, color = normalColors.danger }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 21 24">
      <Rect x={2} y={10} width={17} height={12} rx={2} />
      <Path d="M5.5 10V7a5 5 0 0 1 10 0v3" />
    </Icon>
  );
}

export function ClockIcon({ width = 16, height = 16, color = normalColors.grayText }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Circle cx={12} cy={12} r={9} />
      <Path d="M12 7v5l3.5 2" />
    </Icon>
  );
}

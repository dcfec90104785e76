/*
 * Draws a question mark in a circle and two overlapping sheets as SVG shapes inside `Icon`. Their
 * coordinates belong to a 24 by 24 grid, whatever size is asked for: at width 20 the circle, 20
 * units across, comes out about 16.7 wide.
 */
import { Circle, Path, Rect } from 'react-native-svg';
import { Icon, type IconProps } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

export function QuestionIcon({ width = 20, height = 20, color = normalColors.themePrimary }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Circle cx={12} cy={12} r={10} />
      <Path d="M9 9.5a3 3 0 1 1 4.3 2.7c-.9.5-1.3 1-1.3 2M12 17.5v.1" />
    </Icon>
  );
}

export function CopyIcon({ width = 18, height = 18, color = normalColors.themePrimary }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Rect x={9} y={9} width={12} height={12} rx={2} />
      <Path d="M5 15H4a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1h10a1 1 0 0 1 1 1v1" />
    </Icon>
  );
}

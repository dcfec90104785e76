/*
 * Draws an open circular arrow whose head is filled with `filled` and hollow without it. A passed
 * `color` replaces both the primary and the grey line, so then only the head tells the states
 * apart.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

interface Props extends IconProps {
  /** There is something to put back. */
  filled?: boolean;
}

export function ResetIcon({ width = 24, height = 24, filled = false, color }: Props) {
  const line = color ?? (filled ? normalColors.themePrimary : normalColors.grayText);
  return (
    <Icon width={width} height={height} color={line} viewBox="0 0 24 24">
      <Path d="M5 11a7 7 0 1 1 2 6" />
      <Path d="m2 8 3 4 4-3" fill={filled ? line : 'none'} />
    </Icon>
  );
}

/*
 * Draws a funnel, hollow and grey by default, or filled and in the primary colour with `filled`. A
 * passed `color` wins in both states and colours the fill too.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

interface Props extends IconProps {
  /** A filter is at work. */
  filled?: boolean;
}

export function FilterIcon({ width = 24, height = 24, filled = false, color }: Props) {
  const line = color ?? (filled ? normalColors.themePrimary : normalColors.grayText);
  return (
    <Icon width={width} height={height} color={line} viewBox="0 0 24 24">
      <Path d="M4 5h16l-6 8v6l-4-2v-4Z" fill={filled ? line : 'none'} />
    </Icon>
  );
}

/*
 * Draws a box seen from one corner, its outline first and then the inner edges, 18 by 18 unless
 * told otherwise.
 */
import { Path } from 'react-native-svg';
import { Icon, type IconProps } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

/** A pack of several sizes. */
export function ProductFitIcon({ width = 18, height = 18, color = normalColors.themePrimary }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Path d="M3 8l9-5 9 5v9l-9 5-9-5ZM3 8l9 5 9-5M12 13v9" />
    </Icon>
  );
}

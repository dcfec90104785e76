/*
 * Draws a tag shape with a small circle in it, in the placeholder grey, scaled from 20 units to
 * 18.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

export function PriceTagIcon() {
  return (
    <Icon width={18} height={18} color={normalColors.placeholderGray} viewBox="0 0 20 20">
      <Path d="M2.5 10.5V3.5a1 1 0 0 1 1-1h7l7 7a1.4 1.4 0 0 1 0 2l-6 6a1.4 1.4 0 0 1-2 0z" />
      <Circle cx={6.8} cy={6.8} r={1} />
    </Icon>
  );
}

/*
 * Draws a circle inside an arrow that bends back, in gray, scaled from a 24-unit drawing to 14.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

/** Money that has been paid back. */
export function CoinHistoryIcon() {
  return (
    <Icon width={14} height={14} color={normalColors.grayText} viewBox="0 0 24 24">
      <Path d="M4 12a8 8 0 1 1 3 6.2M7 13l-3-2-2 3" />
      <Circle cx={12} cy={12} r={3} />
    </Icon>
  );
}

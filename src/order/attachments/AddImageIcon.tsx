/*
 * Draws a camera body with a round lens, in a view box equal to its size, so one path unit is one
 * layout unit.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

/** A camera. */
export function AddImageIcon() {
  return (
    <Icon width={32} height={28} color={normalColors.placeholderGray} viewBox="0 0 32 28">
      <Path d="M4 7h5l3-4h8l3 4h5a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2Z" />
      <Circle cx={16} cy={15.5} r={5} />
    </Icon>
  );
}

/*
 * Draws four equal squares for `large` and three rows of a box with a line for `small`. The keys
 * of `shapes` define which modes are accepted.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon } from './Icon';

const shapes = {
  large: 'M3 3h8v8H3zM13 3h8v8h-8zM3 13h8v8H3zM13 13h8v8h-8z',
  small: 'M3 4h5v4H3zM11 6h10M3 11h5v4H3zM11 13h10M3 18h5v4H3zM11 20h10',
};

export function DisplayModeIcon({ mode }: { mode: keyof typeof shapes }) {
  return (
    <Icon width={24} height={24} color={normalColors.themePrimary} viewBox="0 0 24 24">
      <Path d={shapes[mode]} />
    </Icon>
  );
}

/*
 * Draws one of two small tab pictures as vector shapes on a 24-unit grid, shown 20 wide and high,
 * in the theme's primary colour while active and in grey text colour otherwise.
 */
import { Circle, Polyline } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

interface Props {
  type: 'selected' | 'more';
  active: boolean;
}

/** A check mark for the chosen products, three dots for all else. */
export function TabIcon({ type, active }: Props) {
  const color = active ? normalColors.themePrimary : normalColors.grayText;
  return (
    <Icon width={20} height={20} viewBox="0 0 24 24" color={color}>
      {type === 'selected' ? (
        <Polyline points="20,6 9,17 4,12" strokeWidth={2.6} />
      ) : (
        [5, 12, 19].map(x => <Circle key={x} cx={x} cy={12} r={2} fill={color} stroke="none" />)
      )}
    </Icon>
  );
}

/*
 * Draws a chevron, white when it points up and in the primary colour when it points down, so
 * direction sets both shape and colour.
 */
import { Polyline } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

interface Props {
  /** Up opens the menu. */
  direction?: 'up' | 'down';
}

export function OperationToggleIcon({ direction = 'down' }: Props) {
  const isUp = direction === 'up';
  return (
    <Icon
      width={21}
      height={12}
      viewBox="0 0 21 12"
      color={isUp ? normalColors.white : normalColors.themePrimary}
    >
      <Polyline points={isUp ? '2,10 10.5,2 19,10' : '2,2 10.5,10 19,2'} />
    </Icon>
  );
}

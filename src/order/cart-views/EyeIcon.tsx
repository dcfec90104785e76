/*
 * Draws an eye in the theme colour, or in grey with a stroke from bottom left to top right when
 * closed.
 */
import { Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

/** Whether something is shown or hidden. */
export function EyeIcon({ isClosed }: { isClosed: boolean }) {
  return (
    <Icon
      width={22}
      height={22}
      color={isClosed ? normalColors.grayText : normalColors.themePrimary}
      viewBox="0 0 24 24"
    >
      <Path d="M2 12c5.5-8 14.5-8 20 0-5.5 8-14.5 8-20 0ZM9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0" />
      {isClosed && <Path d="M4 20 20 4" />}
    </Icon>
  );
}

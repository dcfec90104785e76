/*
 * Draws a small tick in the theme's primary colour; it takes no props, so showing or hiding it is
 * up to the caller.
 */
import { Polyline } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

/** Marks the chosen currency. */
export function CurrencyOptionCheck() {
  return (
    <Icon width={16} height={16} viewBox="0 0 24 24" color={normalColors.themePrimary}>
      <Polyline points="20,6 9,17 4,12" strokeWidth={2.4} />
    </Icon>
  );
}

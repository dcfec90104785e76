import { StackActions } from '@react-navigation/native';
import type { ScreenProps } from '#/ui/ScreenProps';

/**
 * Closes this screen and, with a `count`, those below it. Counts from this screen, not from the top: after a second
 * tap, or once the user has gone back, a plain pop would close the order page.
 */
export function closeScreens(navigation: ScreenProps['navigation'], count = 1): void {
  navigation.dispatch({ ...StackActions.pop(count), target: navigation.getState().key });
}

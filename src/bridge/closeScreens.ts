import { type NavigationAction, StackActions } from '@react-navigation/native';

interface StackNavigation {
  getState: () => { key: string };
  dispatch: (action: NavigationAction) => void;
}

/**
 * Closes this screen and, with a `count`, those below it. Counts from this screen, not from the top: after a second
 * tap, or once the user has gone back, a plain pop would close the page below. A screen that has gone already closes
 * nothing.
 */
export function closeScreens(navigation: StackNavigation, count = 1): void {
  navigation.dispatch({ ...StackActions.pop(count), target: navigation.getState().key });
}

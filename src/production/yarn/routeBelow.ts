import type { AppNavigation, RouteParams } from '#/ui/ScreenProps';

/** The screen to which going back leads; nothing at the stack's bottom. */
export function routeBelow(navigation: AppNavigation): keyof RouteParams | undefined {
  const { index, routes } = navigation.getState();
  return routes[index - 1]?.name;
}

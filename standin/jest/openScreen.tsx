import { act, configure, render, screen } from '@testing-library/react-native';
import { AppRoot } from '#/app/roots';
import { routes } from '#/app/routes';
import { serverDataCache } from '#/app/serverDataCache';
import type { AppNavigation, RouteParams, ScreenProps } from '#/ui/ScreenProps';
import type { withSampleCompany } from './host';

// The first screen of a file loads what it stands on, and its data comes over a real connection.
jest.setTimeout(60_000);
configure({ asyncUtilTimeout: 10_000 });
// What it keeps for a while would keep the test's process as well.
afterAll(() => serverDataCache.clear());

/**
 * Starts the app on this route, as the host does, for a user who has just signed in at the company's server. The
 * navigation is the screen's own: it opens further screens and knows which are open.
 */
export async function openScreen<Name extends keyof RouteParams>(
  company: ReturnType<typeof withSampleCompany>,
  route: Name,
  params?: ScreenProps<Name>['route']['params'],
): Promise<AppNavigation> {
  render(
    <AppRoot
      baseUrl={company.server.apiUrl}
      baseQuery={company.server.logIn()}
      initialRouteName={route}
      initialRouteParams={{ ...params }}
      initialStatusBarHeight={24}
    />,
  );
  await act(async () => {});
  const Screen = routes.find(({ name }) => name === route)?.load();
  if (!Screen) throw new Error(`No route ${route}`);
  return screen.UNSAFE_getByType(Screen).props.navigation;
}

import type { StackNavigationProp } from '@react-navigation/stack';

/**
 * The app's routes with their parameters. Each screen adds its own from its file:
 * `declare module '#/ui/ScreenProps' { interface RouteParams { AddressList: AddressListParams } }`.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the screens
export interface RouteParams {}

/** An alias, since the navigator's types refuse an interface. */
type Routes = { [Name in keyof RouteParams]: RouteParams[Name] };

export type AppNavigation = StackNavigationProp<Routes>;

/** What the navigator hands to a screen. The host may start any screen, so parameters can be missing. */
export interface ScreenProps<Name extends keyof RouteParams = keyof RouteParams> {
  navigation: AppNavigation;
  route: { key?: string; params?: Partial<NonNullable<RouteParams[Name]>> };
}

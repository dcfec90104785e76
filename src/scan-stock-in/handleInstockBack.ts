import { smartGoBack } from '#/bridge/nativeHelpers';
import type { AppNavigation, RouteParams } from '#/ui/ScreenProps';

/** Where a screen leads back to. "replace" stands for a screen that has given its place to this one. */
export type InstockBackRoute =
  | { screen: 'SelectSupplier' | 'ProductAssociation'; mode: 'goBack' }
  | { screen: 'SelectSupplier'; mode: 'replace'; params: RouteParams['SelectSupplier'] };

export function handleInstockBack(navigation: AppNavigation, backRoute?: InstockBackRoute): void {
  if (backRoute?.mode !== 'replace') smartGoBack(navigation);
  // From under another screen it would take the place of that one.
  else if (navigation.isFocused()) {
    navigation.replace(backRoute.screen, { ...backRoute.params, fromPrev: true });
  }
}

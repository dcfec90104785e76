import { AppRegistry } from 'react-native';
import { App } from '#/app/App';
import type { InitialProps } from '#/app/initialProps';
import { UiKitPage } from './UiKitPage';

/** The kit stands in the frame of the app: portal, keyboard, toasts, configuration and all. */
export function registerUiKit(): void {
  AppRegistry.registerComponent('UiKit', () => UiKitRoot);
}

function UiKitRoot(initialProps: InitialProps) {
  return (
    <App initialProps={initialProps}>
      <UiKitPage />
    </App>
  );
}

import { StatusBar as WebStatusBar } from 'react-native-web';
import { installedHostModule } from '../host/registry';

/** Answers for `react-native` in the browser: react-native-web, with what it leaves empty played here. */
export * from 'react-native-web';
export { Alert } from './alert';
export { TextInput } from './BrowserTextInput';
export { BackHandler } from './backButton';
export { Keyboard } from './softKeyboard';

/** Pages draw under the status bar of a phone. */
export const StatusBar = Object.assign(WebStatusBar, { currentHeight: 24 });

export const TurboModuleRegistry = {
  get: installedHostModule,
  getEnforcing(name: string) {
    const module = installedHostModule(name);
    if (!module) throw new Error(`The host offers no module ${name}`);
    return module;
  },
};

export const NativeModules = new Proxy(
  {},
  { get: (_, name) => installedHostModule(String(name)) ?? undefined },
);

/** The browser has no native views: the app draws its own in their place. */
export function requireNativeComponent(name: string): never {
  throw new Error(`The host offers no view ${name}`);
}

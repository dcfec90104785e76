import { UIManager, Image as WebImage, StatusBar as WebStatusBar } from 'react-native-web';
// @ts-expect-error: no types
import { getAssetByID } from 'react-native-web/dist/modules/AssetRegistry/index.js';
import { installedHostModule } from '../host/registry';

/** Answers for `react-native` in the browser: react-native-web, with what it leaves empty played here. */
export * from 'react-native-web';
export { Alert } from './alert';
export { Text } from './BrowserText';
export { TextInput } from './BrowserTextInput';
export { BackHandler } from './backButton';
export { Keyboard } from './softKeyboard';

/** Sounds and other files of the app are found by it as well. */
export const Image = Object.assign(WebImage, {
  resolveAssetSource(id: number) {
    const { httpServerLocation, name, type } = getAssetByID(id);
    return { uri: `${httpServerLocation}/${name}.${type}` };
  },
});

/** The host takes it for its own pages, of which none looks at the app's views. */
export const findNodeHandle = (view: unknown) => (view ? 1 : null);

/** Pages draw under the status bar of a phone. */
export const StatusBar = Object.assign(WebStatusBar, { currentHeight: 24 });

/** A phone answers at once, before the view that is measured may go. */
Object.assign(UIManager, {
  measure(view: HTMLElement | null, tell: (...frame: number[]) => void) {
    const parent = view?.parentElement;
    if (!view || !parent) return;
    const { offsetLeft, offsetTop } = view;
    const { left, top, width, height } = view.getBoundingClientRect();
    tell(offsetLeft + parent.clientLeft, offsetTop + parent.clientTop, width, height, left, top);
  },
  measureInWindow(view: Element | null, tell: (x: number, y: number, width: number, height: number) => void) {
    if (!view) return;
    const { left, top, width, height } = view.getBoundingClientRect();
    tell(left, top, width, height);
  },
  hasViewManagerConfig: () => false,
});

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

/** The user has been asked, and said yes. */
export const PermissionsAndroid = {
  PERMISSIONS: { CAMERA: 'android.permission.CAMERA' },
  RESULTS: { GRANTED: 'granted', DENIED: 'denied', NEVER_ASK_AGAIN: 'never_ask_again' },
  request: async () => 'granted',
};

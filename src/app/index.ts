import { AppRegistry } from 'react-native';
import { installPlatformGlobals } from '#/bridge/platform';
import { APP_NAME, PRELOAD_ROOT_NAME } from './rootNames';

installPlatformGlobals();

// The root, and with it every screen, loads only when the host starts it.
AppRegistry.registerComponent(APP_NAME, () => require('./roots').AppRoot);
AppRegistry.registerComponent(PRELOAD_ROOT_NAME, () => require('./roots').PreloadRoot);

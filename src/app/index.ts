import { AppRegistry, LogBox } from 'react-native';
import { installPlatformGlobals } from '#/bridge/platform';
import { APP_NAME, PRELOAD_ROOT_NAME } from './rootNames';

installPlatformGlobals();
// Screens hand their results back through callbacks; their state is never stored.
LogBox.ignoreLogs(['Non-serializable values']);
// The host's new properties for an open root would go to the device's log, with the session. `runApplication` does the
// same with them, and logs only the root's name.
Object.assign(AppRegistry, { setSurfaceProps: AppRegistry.runApplication });

// The root, and with it every screen, loads only when the host starts it.
AppRegistry.registerComponent(APP_NAME, () => require('./roots').AppRoot);
AppRegistry.registerComponent(PRELOAD_ROOT_NAME, () => require('./roots').PreloadRoot);

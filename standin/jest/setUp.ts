import '@shopify/flash-list/jestSetup';
import 'react-native-gesture-handler/jestSetup';
import { configure } from '@testing-library/react-native';
import { NativeModules, TextInput } from 'react-native';
import { setUpTests } from 'react-native-reanimated';
import { installPlatformGlobals } from '#/bridge/platform';
import { PhoneFormData } from '../host/phoneFormData';
import { installedHostModule } from '../host/registry';
import { installTestHost } from './host';

jest.mock('react-native/Libraries/TurboModule/TurboModuleRegistry', () => {
  const registry = jest.requireActual('react-native/Libraries/TurboModule/TurboModuleRegistry');
  const { installedHostModule } = jest.requireActual('#standin/host/registry');
  return {
    ...registry,
    get: (name: string) => installedHostModule(name) ?? registry.get(name),
    getEnforcing: (name: string) => installedHostModule(name) ?? registry.getEnforcing(name),
  };
});

// These packages look for their native part the old way.
for (const name of ['ImagePicker', 'RNSound']) {
  Object.defineProperty(NativeModules, name, { get: () => installedHostModule(name) });
}

setUpTests();
// Beside builds and other tests an answer may take longer than the usual second.
configure({ asyncUtilTimeout: 10_000 });

// The preset's text input lacks this call of the real one.
Object.assign(TextInput.prototype, { setSelection: jest.fn() });

// One line for each call of the host would bury what a failing test tells.
console.debug = () => {};
globalThis.FormData = PhoneFormData;
installTestHost();
installPlatformGlobals();

import 'react-native-gesture-handler/jestSetup';
import { TextInput } from 'react-native';
import { setUpTests } from 'react-native-reanimated';

setUpTests();

// The preset's text input lacks this call of the real one.
Object.assign(TextInput.prototype, { setSelection: jest.fn() });

/*
 * Builds the table of native modules, by name, that the app's JavaScript calls into. Most entries
 * answer with fixed values, and sizes and bars come from `screen`, so that what the app reads here
 * agrees with the layout. Errors are the exception: they leave through `onError`, which the caller
 * supplies.
 */
import { silent } from './bridge';
import type { AnyFunction } from './realm';
import { screen } from './screen';

type Methods = Record<string, AnyFunction>;

/**
 * Wraps plain values as a module whose `getConstants` hands out the same object on each call.
 */
const constants = (values: object): Methods => ({ getConstants: () => values });
/**
 * Physical sizes are the layout's units times the scale: 400 units at a scale of 2 are 800 pixels.
 * Android counts 160 dots per inch as a scale of 1, so 2 makes 320.
 */
const pixels = {
  width: screen.width * screen.scale,
  height: screen.height * screen.scale,
  scale: screen.scale,
  fontScale: 1,
  densityDpi: 160 * screen.scale,
};

interface Settings {
  onError: (message: string, stack: string) => void;
}

/**
 * Only the fields that are read here; a report may carry more.
 */
interface ReportedError {
  message: string;
  stack: { methodName: string; lineNumber: number }[];
}

/** The modules of React Native on Android and of packages, as far as the app asks for them. */
export function nativeModules({ onError }: Settings): Record<string, Methods> {
  return {
    AppState: {
      ...constants({ initialAppState: 'active' }),
      // The answer goes to a callback, not back as a result, and its key differs from the
      // constant's `initialAppState`.
      getCurrentAppState: (tell: AnyFunction) => tell({ app_state: 'active' }),
    },
    DeviceInfo: constants({ Dimensions: { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels } }),
    ExceptionsManager: {
      // Joins the stack into one line in the order it arrives: `render` at 10 and `App` at 3
      // become `render:10 < App:3`.
      reportException({ message, stack }: ReportedError) {
        onError(
          message,
          stack.map(({ methodName, lineNumber }) => `${methodName}:${lineNumber}`).join(' < '),
        );
      },
    },
    FastImageViewModule: silent('preload', 'clearMemoryCache', 'clearDiskCache'),
    FileReaderModule: {},
    ImageLoader: { getSize: async () => [100, 100] },
    PlatformConstants: constants({
      isTesting: false,
      reactNativeVersion: { major: 0, minor: 86, patch: 3, prerelease: null },
      Version: 34,
      Release: '14',
      Model: 'Phone',
      Brand: 'Phone',
      Manufacturer: 'Phone',
      uiMode: 'normal',
    }),
    RNCSafeAreaContext: constants({
      initialWindowMetrics: {
        frame: { x: 0, y: 0, width: screen.width, height: screen.height },
        insets: { top: screen.statusBar, right: 0, bottom: screen.navigationBar, left: 0 },
      },
    }),
    RNGestureHandlerModule: {
      ...silent(
        'createGestureHandler',
        'attachGestureHandler',
        'setGestureHandlerConfig',
        'updateGestureHandlerConfig',
        'configureRelations',
        'dropGestureHandler',
        'flushOperations',
      ),
      // Both answer at once with fixed values, not with promises.
      installUIRuntimeBindings: () => true,
      getModuleId: () => 1,
    },
    SourceCode: constants({ scriptURL: 'assets://index.android.bundle' }),
    StatusBarManager: {
      ...constants({ HEIGHT: screen.statusBar }),
      ...silent('setColor', 'setTranslucent', 'setStyle', 'setHidden'),
    },
    Vibration: silent('vibrate', 'vibrateByPattern', 'cancel'),
  };
}

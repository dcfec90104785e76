import Module from 'node:module';

type Listener = (payload: unknown) => void;

const listeners = new Map<string, Set<Listener>>();
let sendToApp: (event: string, payload: unknown) => void = () => {};

/** In this process the stand-in host takes its events from here: React Native itself only runs in the bundle. */
const reactNative = {
  DeviceEventEmitter: {
    addListener(event: string, listener: Listener) {
      const own = listeners.get(event) ?? new Set();
      listeners.set(event, own.add(listener));
      return { remove: () => own.delete(listener) };
    },
    emit(event: string, payload: unknown) {
      for (const listener of [...(listeners.get(event) ?? [])]) listener(payload);
      sendToApp(event, payload);
    },
  },
};

const file = require.resolve('react-native');
require.cache[file] = Object.assign(new Module(file), { filename: file, exports: reactNative, loaded: true });

/** Where the host's device events go. */
export function connectHostEvents(send: typeof sendToApp): void {
  sendToApp = send;
}

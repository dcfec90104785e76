import { DeviceEventEmitter } from 'react-native';
import type { HostPart } from './Phone';

export const appEvent: HostPart = {
  channel: {
    /** Other screens of the app learn of it as of the host's own events. */
    publish({ name, payload }) {
      DeviceEventEmitter.emit(`AppEventEmitter.${name}`, { payload });
    },
  },
};

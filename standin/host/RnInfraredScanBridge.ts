import { DeviceEventEmitter } from 'react-native';

/** The infrared scanner of a handheld terminal; a phone has none until `connect`. */
export function createInfraredScanner() {
  let isThere = false;
  let isRunning = false;
  return {
    module: {
      async start() {
        isRunning = isThere;
        return isRunning;
      },
      async stop() {
        isRunning = false;
      },
    },
    controls: {
      isThere: () => isThere,
      connect(): void {
        isThere = true;
      },
      disconnect(): void {
        isThere = false;
        isRunning = false;
      },
      /** Reads a code; false while the app isn't listening. */
      read(data: string): boolean {
        if (isRunning) DeviceEventEmitter.emit('infraredBarcodeScanned', { data });
        return isRunning;
      },
    },
  };
}

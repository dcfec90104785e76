import { createStore } from 'zustand/vanilla';
import { trimmedText } from '#/utils/textOf';
import { infraredScanBridge } from './infraredScanBridge';

interface ScanSourceState {
  source: 'camera' | 'infrared';
  isInfraredRunning: boolean;
  /** It isn't tried again while the screen lives. */
  hasInfraredFailed: boolean;
  /** It is known whether there is an infrared scanner. */
  isSettled: boolean;
}

/** What reads the codes: a terminal's infrared scanner wherever there is one, else the camera. */
export function createScanSource(onScan: (text: string) => void) {
  const store = createStore<ScanSourceState>(() => ({
    source: 'camera',
    isInfraredRunning: false,
    hasInfraredFailed: false,
    isSettled: false,
  }));

  return {
    read: store.getState,
    subscribe: store.subscribe,

    swap() {
      store.setState(({ source }) => ({ source: source === 'camera' ? 'infrared' : 'camera' }));
    },

    /** The infrared scanner reads until the call that this answers with. */
    arm(): () => void {
      let isArmed = true;
      let stopListening = () => {};

      async function start() {
        const isRunning = await infraredScanBridge.start().catch(error => {
          console.warn('[CodeScanner] start infrared barcode scanner failed:', error);
          return false;
        });
        if (!isArmed) return;
        store.setState({
          source: isRunning ? 'infrared' : 'camera',
          isInfraredRunning: isRunning,
          hasInfraredFailed: !isRunning,
          isSettled: true,
        });
        if (!isRunning) return;
        stopListening = infraredScanBridge.addScanListener(scan => {
          if (store.getState().source === 'infrared') onScan(trimmedText(scan?.data));
        });
      }

      store.setState({ isInfraredRunning: false });
      void start();
      return () => {
        isArmed = false;
        stopListening();
        store.setState({ isInfraredRunning: false });
        infraredScanBridge
          .stop()
          .catch(error => console.warn('[CodeScanner] stop infrared barcode scanner failed:', error));
      };
    },
  };
}

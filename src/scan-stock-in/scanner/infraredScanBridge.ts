import { hostModule, subscribeModuleEvent } from '#/bridge/platform';

const MODULE = 'RnInfraredScanBridge';
export const InfraredScanEventName = 'infraredBarcodeScanned';

interface InfraredScan {
  /** As the scanner has read it. */
  data?: unknown;
}

/** The scanner that is built into handheld terminals; a phone has none, and its host no such module. */
export const infraredScanBridge = {
  /** Answers whether there is one that reads now. */
  async start({ autoStart = false }: { autoStart?: boolean } = {}): Promise<boolean> {
    return (await hostModule(MODULE)?.start?.(autoStart)) === true;
  },

  async stop(): Promise<void> {
    await hostModule(MODULE)?.stop?.();
  },

  addScanListener(listener: (scan: InfraredScan | null) => void): () => void {
    return subscribeModuleEvent(InfraredScanEventName, listener);
  },
};

/*
 * Reads the host's test settings for the current bridge context and then follows its change
 * events, keeping the latest in state. A failed read is only logged.
 */
import { useEffect, useState } from 'react';
import { useAppBridgeContext } from '#/bridge/AppBridgeContext';
import {
  type AppRfidBulkScanTestSettings,
  getAppRfidBulkScanTestSettingsWithContext,
  subscribeAppRfidBulkScanTestChanged,
} from './AppRfidBulkScanTest';

/** The host's test settings, as long as the screen is there; mostly none. */
export function useBulkScanTest(): AppRfidBulkScanTestSettings | undefined {
  const bridgeContext = useAppBridgeContext();
  const [settings, setSettings] = useState<AppRfidBulkScanTestSettings>();
  useEffect(() => {
    // A change that arrives during the read is newer than its answer, so it turns this off; so
    // does the cleanup.
    let isWanted = true;
    const stop = subscribeAppRfidBulkScanTestChanged(changed => {
      isWanted = false;
      setSettings(changed);
    });
    getAppRfidBulkScanTestSettingsWithContext(bridgeContext)
      .then(found => {
        if (isWanted) setSettings(found);
      })
      .catch(error => console.warn('[StockInOrderScreen] read RFID bulk scan test settings failed:', error));
    return () => {
      isWanted = false;
      stop();
    };
  }, [bridgeContext]);
  return settings;
}

/*
 * Connects a terminal, a reader session and a count, and returns the means to drive them. Tags and
 * trigger presses go from the session to the count, which reads the session's latest view and
 * actions in turn.
 */
import { clearEpcSkuResolverCache } from '#/rfid/epcSkuResolver';
import { createRfidDeviceSession, noReader } from '#/rfid/rfidDeviceSession';
import { createStocktaking } from '#/stocktaking/createStocktaking';
import { lockRecords } from '../server/stocktakingActions';
import type { withSampleCompany } from './host';

export const STOCKTAKING_WAREHOUSE = { id: '2', value: 'Outlet' };

/** A count on a terminal, without its screen. */
export async function openStocktaking({ host, server }: ReturnType<typeof withSampleCompany>) {
  host.rfid.connect('xinda');
  clearEpcSkuResolverCache();
  let view = noReader;
  const session = createRfidDeviceSession({
    options: () => ({
      dedupeWindowMs: 0,
      // The count is created further down, so no tag may arrive before then; setUp is called only
      // after that.
      onTag: ({ epc }) => count.receiveTag(epc),
      shouldHandleHardwareTrigger: () => count.shouldHandleHardwareTrigger(),
    }),
    bridgeContext: () => undefined,
    show: next => {
      view = next;
    },
  });
  const count = createStocktaking(
    {
      reader: () => ({ ...view, ...session.actions }),
      onCleared: () => {},
    },
    STOCKTAKING_WAREHOUSE,
  );
  const endReader = session.setUp();
  await session.actions.refresh();
  // Lock records and the warehouse flag are set before the count opens.
  count.setLockRecords(lockRecords(server), '7');
  count.setHasWarehouses(true);
  const close = count.open();
  return {
    count,
    pressTrigger: session.triggerPressed,
    isScanning: () => view.scanning,
    async close() {
      close();
      endReader();
      await session.actions.stop();
    },
  };
}

import { syncDataWithServer } from '#/bridge/appChannels';

/**
 * Goods are offered for sale by the phone's own copy of the stock. What changes the stock has the host copy it anew;
 * a failure is logged under the caller's name and fails nothing.
 */
export async function copyStockAnew(caller: string): Promise<void> {
  try {
    await syncDataWithServer(['storage']);
  } catch (failure) {
    console.warn(`[${caller}] storage sync failed:`, failure);
  }
}

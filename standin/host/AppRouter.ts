/*
 * Opens pages through the phone and hands out the batch lines for a key. Going back, turning the
 * screen, finishing a batch and logging out are accepted without effect.
 */
import { batchLines } from './batchLines';
import type { HostPart, Phone } from './Phone';

export function appRouter({ openPage }: Phone): HostPart {
  return {
    module: {
      openUrl: async url => openPage(url),
      async goBack() {},
      async switchLandscape() {},
      async onShippingAddressSelected() {},
      getProductBatchOperationProducts: async key => batchLines(key),
      async productBatchOperationFinish() {},
    },
    channel: {
      loginOut() {},
      // The app tells its user itself.
      showAppUpgradeRequired: () => false,
      resolveSalesOrderPage: () => 'rn',
    },
  };
}

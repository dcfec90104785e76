import { attachmentActions } from './attachmentActions';
import type { Action } from './businessServer';
import { cartActions } from './cartActions';
import { clientActions } from './clientActions';
import { configurationActions } from './configurationActions';
import { productActions } from './productActions';
import { productionOrderActions } from './productionOrderActions';
import { returnOrderActions } from './returnOrderActions';
import { salesOrderActions } from './salesOrderActions';
import { materialStockInActions } from './scannedStockIn';
import { stockInActions } from './stockInActions';
import { stockInTagActions } from './stockInTagActions';
import { stocktakingActions } from './stocktakingActions';
import { supplierOrderActions } from './supplierOrderActions';
import { tagActions } from './tagActions';
import { userActions } from './userActions';
import { yarnProductionActions } from './yarnProductionActions';

/** Every action of the business server, by its path under the API entry. Each area adds its controllers. */
export const actions: Record<string, Action> = {
  ...attachmentActions,
  ...cartActions,
  ...clientActions,
  ...configurationActions,
  ...productActions,
  ...productionOrderActions,
  ...returnOrderActions,
  ...salesOrderActions,
  ...materialStockInActions,
  ...stockInActions,
  ...stockInTagActions,
  ...stocktakingActions,
  ...supplierOrderActions,
  ...tagActions,
  ...userActions,
  ...yarnProductionActions,
};

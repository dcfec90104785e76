import type { Action } from './businessServer';
import { clientActions } from './clientActions';

/** Every action of the business server, by its path under the API entry. Each area adds its controllers. */
export const actions: Record<string, Action> = {
  ...clientActions,
  '/AutoComplete/productionOrderNo': () => ({ data: [] }),
  '/AutoComplete/productionOrderRelationNo': () => ({ data: [] }),
};

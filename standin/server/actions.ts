import type { Action } from './businessServer';

/** Every action of the business server, by its path under the API entry. Each area adds its controllers. */
export const actions: Record<string, Action> = {
  '/AutoComplete/productionOrderNo': () => ({ data: [] }),
  '/AutoComplete/productionOrderRelationNo': () => ({ data: [] }),
};

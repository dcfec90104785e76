import type { Action } from './businessServer';
import { cartActions } from './cartActions';
import { clientActions } from './clientActions';
import { configurationActions } from './configurationActions';
import { productActions } from './productActions';
import { userActions } from './userActions';

/** Every action of the business server, by its path under the API entry. Each area adds its controllers. */
export const actions: Record<string, Action> = {
  ...cartActions,
  ...clientActions,
  ...configurationActions,
  ...productActions,
  ...userActions,
  '/AutoComplete/productionOrderNo': () => ({ data: [] }),
  '/AutoComplete/productionOrderRelationNo': () => ({ data: [] }),
};

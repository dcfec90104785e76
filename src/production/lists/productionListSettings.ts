import { hasRight } from '#/config/hasRight';
import { serverNumber } from '#/data/serverValues';
import { isFlagSet } from '#/utils/isFlagSet';
import { readProductionSettings } from '../yarn/productionSettings';
import { getProductionOrderStateKey } from './productionListFilters';

/** What the list needs to know of the company and of the signed-in user. */
export interface ProductionListSettings {
  stateKey: string;
  /** So many days before the goods are due the card warns. */
  remindDay: number;
  hasFactoryChain: boolean;
  /** The ids of those whose goods come back in retrieves. */
  retrievedProcesses: readonly string[];
  canAdd: boolean;
  canEdit: boolean;
  canDelete: boolean;
}

/** The rights are those over production orders; over yarn there are none. */
export function readProductionListSettings(
  fixConfiguration: Record<string, unknown>,
): ProductionListSettings {
  const may = (verb: string) => hasRight(fixConfiguration.purview, 'ProductionOrder', verb);
  return {
    stateKey: getProductionOrderStateKey(fixConfiguration),
    remindDay: serverNumber(fixConfiguration.unfinished_production_remind_day),
    hasFactoryChain: isFlagSet(fixConfiguration.is_open_factory_chain_module),
    retrievedProcesses: readProductionSettings(fixConfiguration)
      .processes.filter(({ isRetrieved }) => isRetrieved)
      .map(({ id }) => String(id)),
    canAdd: may('add'),
    canEdit: may('edit'),
    canDelete: may('delete'),
  };
}

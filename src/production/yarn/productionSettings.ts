import { recordOf, recordsOf, serverNumber } from '#/data/serverValues';
import { useAppStore } from '#/store/useAppStore';
import { userDateFormat } from '#/ui/date/userDateFormat';
import type { DateFormat } from '#/utils/DateFormatter';
import { textOf } from '#/utils/textOf';
import type { GreigeColor } from './colorRows';

/** A process as the company has set it up. */
export interface ProductionProcess {
  id: number;
  name: string;
  /** Its goods come back from the factory in retrieves. */
  isRetrieved: boolean;
  /** Retrieves are paid by weight. */
  isPaidByWeight: boolean;
  factoryClassId: string;
}

export interface ProductionSettings {
  /** In the company's order. */
  processes: ProductionProcess[];
  showsPrices: boolean;
  dateFormat: DateFormat;
  greige: GreigeColor;
  /** How many colour rows an empty grid has. */
  emptyRows: number;
}

/** Dyeing divides an order's colours among its factories, every other process their quantities. */
export const DYEING = 3;

export function useProductionSettings(): ProductionSettings {
  return readProductionSettings(useAppStore(state => state.fixConfiguration));
}

export function readProductionSettings(fixConfiguration: Record<string, unknown>): ProductionSettings {
  const greige = recordOf(fixConfiguration.yarnproduction_default_greige_cloth_color);
  return {
    processes: recordsOf(fixConfiguration.production_process).map(process => ({
      id: serverNumber(process.id),
      name: textOf(process.process_name),
      isRetrieved: textOf(process.is_retrieve) === '1',
      isPaidByWeight: textOf(process.costs_calculation_type) === '2',
      factoryClassId: textOf(process.process_factory_class_id),
    })),
    showsPrices: textOf(recordOf(fixConfiguration.login_user).process_order_price_rights) !== '1',
    dateFormat: userDateFormat(fixConfiguration),
    greige: {
      colorCode: textOf(greige.color_no),
      colorName: textOf(greige.color_name),
      colorId: textOf(greige.id),
    },
    emptyRows: serverNumber(fixConfiguration.cloth_fit_max_row) || 3,
  };
}

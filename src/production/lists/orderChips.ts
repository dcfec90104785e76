import type { t } from '#/bridge/platform';
import { serverNumber } from '#/data/serverValues';
import type { ProcessFlowItem } from '../yarn/processFlow';
import type { ProductionListItem } from './productionListItem';

/** A process on a card, as it is drawn. */
export interface ProcessChip {
  /** Absent where the order itself stands for it: the production of a production order. */
  process: ProcessFlowItem | undefined;
  state: ChipState;
  /** The goods have got as far as this: so does the line that leads here. */
  isReached: boolean;
  label: string;
  /** Empty where there is none to tell. */
  quantity: string;
  /** The process that the order is at. */
  isLocated: boolean;
  /** A tap leads on with what waits here. */
  hasWaiting: boolean;
  /** Who does it. */
  factoryName: string;
  /** Of the production: the whole order is completed. */
  isOrderCompleted: boolean;
}

export type ChipState = 'pending' | 'inProgress' | 'completed';

const PRODUCTION = '0';
const [PENDING, IN_PROGRESS, COMPLETED] = [1, 2, 3];

/** The names of a production order's processes. */
const processLabels: Record<string, string> = {
  '1': 'Cut',
  '2': 'Processing',
  '3': 'Dyeing washing',
  '4': 'Printing2',
  '5': 'Ironing',
  '6': 'washing_softening',
  '9': 'brushing',
};

export function yarnChips(order: ProductionListItem, retrievedProcesses: readonly string[]): ProcessChip[] {
  return order.process_list.map(process => {
    const isProduction = process.process_order_type === PRODUCTION;
    return {
      process,
      state: isProduction ? 'completed' : stateOf(process),
      isReached: isReached(process),
      label: process.process_name,
      quantity: serverNumber(process.edml_sum_quantity) > 0 ? quantityOf(process, retrievedProcesses) : '',
      isLocated: process.process_order_type === order.default_locate_process,
      hasWaiting: process.stay_outside_quantity > 0,
      factoryName: '',
      isOrderCompleted: false,
    };
  });
}

/** The production comes first, with what the order is for. */
export function productionOrderChips(
  order: ProductionListItem,
  retrievedProcesses: readonly string[],
  translate: typeof t,
): ProcessChip[] {
  const planned = order.fdml_sum_quantity || order.dml_sum_quantity || order.sum_quantity;
  const production: ProcessChip = {
    process: undefined,
    state: 'completed',
    isReached: true,
    label: translate('Production'),
    quantity: shown(planned),
    isLocated: false,
    hasWaiting: false,
    factoryName: '',
    isOrderCompleted: order.appState === 2 || order.appState === 3,
  };
  const processes = order.process_list.filter(({ process_order_type }) => process_order_type !== PRODUCTION);
  return [
    production,
    ...processes.map((process): ProcessChip => {
      const label = processLabels[process.process_order_type];
      return {
        process,
        state: stateOf(process),
        isReached: isReached(process),
        label: label ? translate(label) : process.process_name,
        quantity: process.process_state === PENDING ? '' : openQuantity(order, process, retrievedProcesses),
        isLocated: false,
        hasWaiting: process.stay_outside_quantity > 0 || isOpenHere(order, process),
        factoryName: process.factory_name,
        isOrderCompleted: false,
      };
    }),
  ];
}

/** Where a tap leads: to what waits, or to the detail of what was done; nowhere if there is nothing yet. */
export function yarnChipTarget(process: ProcessFlowItem): 'sendOut' | { activeId: string } | undefined {
  const { process_order_type, process_state, stay_outside_quantity, cancel_process_state } = process;
  if (stay_outside_quantity > 0) return 'sendOut';
  if (process_state === PENDING && cancel_process_state === 0) return undefined;
  if (cancel_process_state <= 0 && serverNumber(process.fdml_sum_quantity) <= 0) return undefined;
  const isProduction = [PRODUCTION, ''].includes(process_order_type);
  return { activeId: isProduction ? 'unique' : process_order_type };
}

/** In layout units: a row of chips begins where the order stands. */
export function computeFlowScrollOffset(
  chips: readonly ProcessChip[],
  locatedProcess: string,
  windowWidth: number,
): number {
  const visible = windowWidth - 2 * SCREEN_MARGIN - CARD_PADDING;
  const content = FIRST_CHIP + (chips.length - 1) * NEXT_CHIP;
  const located = chips.findIndex(({ process }) => process?.process_order_type === locatedProcess);
  if (located <= 0 || content <= visible) return 0;
  const furthest = Math.max(0, content - visible - 100);
  if (located === chips.length - 1) return furthest;
  const end = FIRST_CHIP + NEXT_CHIP * located + 25;
  return end < visible ? 0 : Math.min(end - visible, furthest);
}

const SCREEN_MARGIN = 15;
const CARD_PADDING = 24;
const FIRST_CHIP = 94;
const NEXT_CHIP = 137;

/** Of anything that tells a process's state. */
export function stateOf({ process_state }: Pick<ProcessFlowItem, 'process_state'>): ChipState {
  if (process_state === COMPLETED) return 'completed';
  return process_state === IN_PROGRESS ? 'inProgress' : 'pending';
}

export function isReached({ process_state }: Pick<ProcessFlowItem, 'process_state'>): boolean {
  return process_state === IN_PROGRESS || process_state === COMPLETED;
}

/** Of a completed process counts what has come back, if its goods do. */
function quantityOf(process: ProcessFlowItem, retrievedProcesses: readonly string[]): string {
  const { process_order_type, process_state, fdml_retrieve_quantity, fdml_sum_quantity } = process;
  const isBack = process_state === COMPLETED && retrievedProcesses.includes(process_order_type);
  return (isBack && fdml_retrieve_quantity) || fdml_sum_quantity;
}

function openQuantity(
  order: ProductionListItem,
  process: ProcessFlowItem,
  retrievedProcesses: readonly string[],
): string {
  const own = shown(quantityOf(process, retrievedProcesses));
  if (own !== '' || process.process_order_type !== order.default_locate_process) return own;
  return shown(order.recent_process?.open ?? '');
}

function isOpenHere(order: ProductionListItem, { process_order_type }: ProcessFlowItem): boolean {
  const { recent_process, default_locate_process } = order;
  const isCurrent = [default_locate_process, recent_process?.process_type].includes(process_order_type);
  return isCurrent && serverNumber(recent_process?.open) > 0;
}

/** As the server writes it, unless there is none. */
function shown(quantity: string): string {
  return serverNumber(quantity) > 0 ? quantity : '';
}

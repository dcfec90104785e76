import { serverNumber } from '#/data/serverValues';
import type { ProductionSettings } from '../../yarn/productionSettings';
import type {
  ColorLayout,
  SendOutRecord,
  StayOutside,
  YarnProcessEntry,
  YarnProduction,
} from '../../yarn/yarnProduction';
import { isReached, type ProcessChip, stateOf } from '../orderChips';

/** Of an order's detail: the production itself, or one of its processes. */
export interface ProcessTab {
  id: string;
  name: string;
  /** None for the production. */
  val: YarnProcessEntry | undefined;
}

export const PRODUCTION_TAB = 'unique';

type Processes = ProductionSettings['processes'];

/** In the company's order. A process that its settings don't know has none. */
export function processTabsOf(order: YarnProduction, processes: Processes): ProcessTab[] {
  const entries = order.yarn_production_process;
  if (Object.keys(entries).length === 0) return [];
  return [
    { id: PRODUCTION_TAB, name: '生产', val: undefined },
    ...processes.flatMap(({ id, name }) => {
      const val = entries[id];
      return val ? [{ id: String(id), name, val }] : [];
    }),
  ];
}

/** The tab that the server names, or that of the production. */
export function locatedTab({ default_locate_process }: YarnProduction): string {
  return ['', '0'].includes(default_locate_process) ? PRODUCTION_TAB : default_locate_process;
}

/** The open tab, unless nothing is left to show there, such as goods that a colleague has taken back. */
export function tabToKeep(order: YarnProduction, openId: string): string {
  const isFilled = openId === PRODUCTION_TAB || hasContents(order.yarn_production_process[openId]);
  return isFilled ? openId : locatedTab(order);
}

export function tabChip(
  { id, name, val }: ProcessTab,
  order: YarnProduction,
  { activeProcess, processes }: { activeProcess: string; processes: Processes },
): Omit<ProcessChip, 'process'> {
  const isSentOut = serverNumber(val?.sum_quantity) > 0;
  const isRetrieved = processes.some(process => String(process.id) === id && process.isRetrieved);
  return {
    state: val ? stateOf(val) : 'completed',
    isReached: !val || isReached(val),
    label: name,
    quantity: val ? (isSentOut ? quantityOf(val, isRetrieved) : '') : order.fdml_sum_quantity,
    isLocated: id === activeProcess,
    hasWaiting: !val || isSentOut || isWaiting(val),
    factoryName: '',
    isOrderCompleted: false,
  };
}

/** What a press on a tab does: "sendOut" also opens the popup for what waits. */
export function tabPress(
  { id, val }: ProcessTab,
  activeProcess: string,
): 'nothing' | 'refused' | 'open' | 'sendOut' {
  if (id === activeProcess && !val?.cancel) return 'nothing';
  if (isWaiting(val)) return 'sendOut';
  return !val || hasContents(val) ? 'open' : 'refused';
}

export type DetailListItem =
  | { type: 'processFlow' | 'production'; id: string }
  | { type: 'stayOutside'; id: string; item: StayOutside }
  | { type: 'cancel'; id: string; item: ColorLayout }
  | { type: 'outside'; id: string; item: SendOutRecord };

/** What stands below the order's header: the tabs, and what the open one holds. */
export function detailItemsOf(tabs: readonly ProcessTab[], activeProcess: string): DetailListItem[] {
  const bar: DetailListItem = { type: 'processFlow', id: 'processFlow' };
  if (activeProcess === PRODUCTION_TAB) return [bar, { type: 'production', id: 'production' }];
  const entry = tabs.find(({ id }) => id === activeProcess)?.val;
  if (!entry) return [bar];
  const { stay_outside, cancel, outside } = entry;
  return [
    bar,
    ...(stay_outside && isWaiting(entry)
      ? [{ type: 'stayOutside', id: 'stayOutside', item: stay_outside } as const]
      : []),
    ...(cancel ? [{ type: 'cancel', id: 'cancel', item: cancel } as const] : []),
    ...outside.map((item, at) => ({
      type: 'outside' as const,
      id: `outside-${item.process_order_no || at}-${at}`,
      item,
    })),
  ];
}

/** What waits for a process: by colours, or its total where the server says that colours don't count yet. */
export function pendingLayout(pending: StayOutside): ColorLayout {
  if (pending.show_stay_detail) return pending;
  const { quantity, dml_quantity, fdml_quantity, edml_quantity } = pending;
  return {
    cloth_fit: pending.cloth_fit.map(yarn => ({
      ...yarn,
      detail: [{ color_id: '', color_no: '', color_name: '' }],
    })),
    quantity_fit: [{ color_id: 'OUTINGLIMIT', quantity, dml_quantity, fdml_quantity, edml_quantity }],
  };
}

function hasContents(entry: YarnProcessEntry | undefined): boolean {
  return isWaiting(entry) || entry?.cancel !== undefined || (entry?.outside.length ?? 0) > 0;
}

function isWaiting(entry: YarnProcessEntry | undefined): boolean {
  return serverNumber(entry?.stay_outside?.edml_quantity) > 0;
}

/** Of a completed process counts what has come back, if its goods do. */
function quantityOf(entry: YarnProcessEntry, isRetrieved: boolean): string {
  const isBack = isRetrieved && stateOf(entry) === 'completed';
  return isBack ? entry.fdml_retrieve_quantity || entry.sum_quantity : entry.fdml_sum_quantity;
}

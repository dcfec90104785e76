import type { t } from '#/bridge/platform';
import { firstNumber, recordOf, recordsOf, serverNumber } from '#/data/serverValues';
import type { ApiEnvelope } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { readState, texts, type YarnProcessEntry, type YarnProduction } from './yarnProduction';

/** One process of an order's card. */
export interface ProcessFlowItem {
  /** The process id; "0" is the production itself. */
  process_order_type: string;
  process_name: string;
  /** 1 pending, 2 in progress, 3 completed. */
  process_state: number;
  sum_quantity: string;
  fdml_sum_quantity: string;
  edml_sum_quantity: string;
  fdml_retrieve_quantity: string;
  /** What waits to be sent out. */
  stay_outside_quantity: number;
  /** Above 0 if something of it was cancelled. */
  cancel_process_state: number;

  /** Told of production orders alone. */
  factory_name: string;
  /** "0" without one. */
  unfinished_process_order_id: string;
  flow: string;
  process_module: string;
}

/** The processes of yarn in the order in which goods pass through them, with the keys of their names. */
const yarnProcesses = [
  ['7', 'knit'],
  ['2', 'Processing'],
  ['3', 'Dyeing & washing'],
  ['6', 'washing_softening'],
  ['9', 'brushing'],
  ['5', 'Ironing'],
] as const;

export function readProcessFlow(value: unknown): ProcessFlowItem[] {
  return recordsOf(value).map(item => ({
    ...texts(item, [
      'process_order_type',
      'process_name',
      'sum_quantity',
      'fdml_sum_quantity',
      'edml_sum_quantity',
      'fdml_retrieve_quantity',
      'factory_name',
      'unfinished_process_order_id',
      'flow',
      'process_module',
    ]),
    process_state: readState(item.process_state) ?? 1,
    stay_outside_quantity: firstNumber(item.stay_outside_quantity, item.stay_outside),
    cancel_process_state: serverNumber(item.cancel_process_state),
  }));
}

/** The card's processes after the server has completed an order; nothing if its answer doesn't tell them. */
export function completedProcessFlow(answer: ApiEnvelope): ProcessFlowItem[] | undefined {
  const completed = recordOf(answer.data).success_list;
  if (!isRecord(completed) && !Array.isArray(completed)) return undefined;
  return readProcessFlow(recordOf(Object.values(completed)[0]).process_list);
}

/** The card's processes from the order itself. */
export function buildYarnProcessFlow(order: YarnProduction, translate: typeof t): ProcessFlowItem[] {
  const production: ProcessFlowItem = {
    ...quantitiesOf(order),
    ...noFactory,
    process_order_type: '0',
    process_name: translate('Production'),
    process_state: 3,
    fdml_retrieve_quantity: '0',
    stay_outside_quantity: 0,
    cancel_process_state: 0,
  };
  const processes = yarnProcesses.flatMap(([id, name]): ProcessFlowItem[] => {
    const entry = order.yarn_production_process[id];
    if (!entry) return [];
    return [
      {
        ...quantitiesOf(entry),
        ...noFactory,
        process_order_type: id,
        process_name: translate(name),
        process_state: entry.process_state,
        fdml_retrieve_quantity: entry.fdml_retrieve_quantity || '0',
        stay_outside_quantity: serverNumber(entry.stay_outside_quantity),
        cancel_process_state: entry.cancel_process_state,
      },
    ];
  });
  return [production, ...processes];
}

const noFactory = { factory_name: '', unfinished_process_order_id: '0', flow: '', process_module: '' };

function quantitiesOf({
  sum_quantity,
  fdml_sum_quantity,
  edml_sum_quantity,
}: YarnProduction | YarnProcessEntry) {
  return {
    sum_quantity: sum_quantity || '0',
    fdml_sum_quantity: fdml_sum_quantity || '0',
    edml_sum_quantity: edml_sum_quantity || '0',
  };
}

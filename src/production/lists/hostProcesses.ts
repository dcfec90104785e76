import { openHostPage } from '#/bridge/openHostPage';
import { isAccepted, isRefused, messageText } from '#/network/answers';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { latestOnly } from '#/utils/latestOnly';
import type { ProcessFlowItem } from '../yarn/processFlow';
import { selectStayProcessProduct } from '../yarn/productionApi';
import type { ProductionListItem } from './productionListItem';

/** The processes of production orders have pages of the host, each with a name of its own. */
export const PROCESS_FLOW_MODULES: Record<string, string> = {
  '1': 'Cut',
  '2': 'Machining',
  '3': 'Dyed',
  '4': 'Stamp',
  '5': 'Hot',
  '6': 'Washing',
  '9': 'Fluffing',
};

/** A second tap while the server is asked would open a second page. */
const openings = latestOnly();

export function getProcessModule(process: ProcessFlowItem): string | undefined {
  const { flow, process_module, process_order_type } = process;
  return flow || process_module || PROCESS_FLOW_MODULES[process_order_type];
}

interface Opener {
  isWanted: () => boolean;
  /** After a refusal: a colleague may have been quicker, and the list would go on offering the goods. */
  refresh: () => unknown;
}

/** Sends out what waits, takes back what is outside, or shows all that was done. */
export function openHostProcess(order: ProductionListItem, process: ProcessFlowItem, opener: Opener): void {
  if (process.stay_outside_quantity > 0) {
    void openCutProcessAdd(order, process, opener);
    return;
  }
  const flow = getProcessModule(process);
  const { unfinished_process_order_id } = process;
  if (!flow) tellMissingPage();
  else if (Number(unfinished_process_order_id) > 0) {
    openHostPage('NativeProcessOrder', 'retrieveAdd', {
      flow,
      process_order_id: unfinished_process_order_id,
      production_order_id: order.id,
    });
  } else {
    openHostPage('NativeProcessOrder', 'index', {
      flow,
      process_order_state: '-2',
      production_order_id: order.production_order_id || order.id,
      production_order_no: order.production_order_no || order.show_order_no,
      product_no: order.product_no,
      product_id: order.product_id,
    });
  }
}

/** The server keeps what was selected, and the host's page asks for it by the same `tocken`. */
async function openCutProcessAdd(
  order: ProductionListItem,
  process: ProcessFlowItem,
  { isWanted, refresh }: Opener,
): Promise<void> {
  const { showLoadingToast, hideToast } = useAppStore.getState().actions;
  const flow = getProcessModule(process);
  const orderId = order.production_order_id || order.id;
  if (!flow || !orderId || !order.product_id) {
    tellMissingPage();
    return;
  }
  const tocken = String(Date.now());
  const isCurrent = openings.next();
  showLoadingToast(t('getting_data_ellipsis'));
  const answer = await selectStayProcessProduct({
    product_id: order.product_id,
    flow,
    from: 'stay_list',
    tocken,
    check_all: 'false',
    check_ids: [orderId],
  }).catch(() => undefined);
  if (!isCurrent()) return;
  hideToast();
  // Else the host's page would cover the screen to which the user has gone on.
  if (!isWanted()) return;
  if (isAccepted(answer)) {
    openHostPage('NativeStayProcess', 'add', { flow, production_order_id: order.id, tocken });
    return;
  }
  showToast(messageText(answer?.info) || t('get_data_failed'), 2000);
  if (isRefused(answer)) void refresh();
}

export function tellMissingPage(): void {
  showToast(t('missing_process_jump_info'), 2000);
}

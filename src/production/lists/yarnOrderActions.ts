/*
 * Builds the menu of a listed yarn production order: edit, delete, complete, share, print and
 * copy. Actions that change the order on the server go through `carryOut`, and the list is touched
 * only once that has handed back a result. Editing and copying open the same screen, which reports
 * back through the functions handed over in its navigation parameters.
 */
import {
  completePicture,
  copyPicture,
  deletePicture,
  editPicture,
  printOrderPicture,
  wechatPicture,
} from '#/assets/appPictures';
import type { t } from '#/bridge/platform';
import type { AppNavigation } from '#/ui/ScreenProps';
import { completedProcessFlow } from '../yarn/processFlow';
import { deleteYarnProduction, setFinishDetailState, shareYarnProduction } from '../yarn/productionApi';
import { printYarnProduction, shareOnWechat } from '../yarn/shareProduction';
import type { ProductionListItem } from './productionListItem';
import type { RowAction } from './RowActionSheet';
import { carryOut, completion, deletion } from './rowActions';
import type { ProductionListControl } from './useProductionList';

/**
 * States 0 and 1 still offer completion; 2 and above don't, nor does an order whose state is
 * unknown. `onComplete` sets the row to 3, so the entry is gone the next time the menu is built.
 */
const COMPLETED_FROM = 2;

/** What can be done with a yarn production order. */
export function yarnOrderActions(
  { id, date, yarn_production_state }: ProductionListItem,
  list: Pick<ProductionListControl, 'callbacks' | 'reloadList' | 'readOrderAgain'>,
  navigation: AppNavigation,
  translate: typeof t,
): RowAction[] {
  const { callbacks } = list;
  const complete: RowAction = {
    key: 'complete',
    label: translate('production_completed'),
    icon: completePicture,
    question: {
      title: translate('confirm_production_completed'),
      message: translate('auto_cancel_pending_outside_and_finish_process_order'),
    },
    async run() {
      const request = setFinishDetailState({ ids: [id] });
      const answer = await carryOut(request, { ...completion, tellsExpiry: true }, () =>
        list.readOrderAgain(id),
      );
      // The answer itself yields the finished processes, so the row is updated without another
      // read. Where either is missing, the row stays as it is.
      const processes = answer && completedProcessFlow(answer);
      if (processes) callbacks.onComplete(id, processes);
    },
  };
  return [
    {
      key: 'edit',
      label: translate('Edit'),
      icon: editPicture,
      run: () =>
        navigation.navigate('newProduct', {
          id,
          date,
          type: 'edit',
          // Only this order is read again, so the list keeps its pages and its scroll position.
          onRefresh: () => void list.readOrderAgain(id),
          ...callbacks,
        }),
    },
    {
      key: 'delete',
      label: translate('delete'),
      icon: deletePicture,
      question: { title: translate('sure_delete_production_order') },
      async run() {
        // The row goes only after a truthy result, so an order that couldn't be deleted stays
        // listed.
        if (await carryOut(deleteYarnProduction({ id }), deletion)) callbacks.onDelete(date, id);
      },
    },
    ...(yarn_production_state !== undefined && yarn_production_state < COMPLETED_FROM ? [complete] : []),
    {
      key: 'wechat',
      label: translate('wechat'),
      icon: wechatPicture,
      run: () =>
        shareOnWechat(navigation, () => shareYarnProduction({ id }), {
          requesting: translate('requesting_data_ellipsis'),
          offline: translate('network_error_check_network'),
          refused: translate('request_failed'),
        }),
    },
    {
      key: 'print',
      label: translate('Print'),
      icon: printOrderPicture,
      run: () => printYarnProduction(id),
    },
    {
      key: 'copy',
      label: translate('copy'),
      icon: copyPicture,
      run: () =>
        navigation.navigate('newProduct', {
          id,
          date,
          type: 'copy',
          // A copy is an order of its own with no row to update yet, hence the whole list is
          // refreshed and scrolled to its top.
          onRefresh: () => void list.reloadList(),
        }),
    },
  ];
}

/*
 * Builds the entries of the action sheet for one production order, as the user's rights and the
 * order's state allow. Editing, copying, printing and sharing hand the order's id to pages of the
 * host, and selling goes to a screen of the app or of the host. Deleting and completing send a
 * request through `carryOut` and, by its answer, remove the order from the loaded list, change it
 * there or have the list read again.
 */
import {
  completePicture,
  copyPicture,
  deletePicture,
  editPicture,
  printOrderPicture,
  salePicture,
  wechatPicture,
  whatsappPicture,
} from '#/assets/appPictures';
import { resolveSalesOrderPage } from '#/bridge/nativeRouter';
import { openHostPage } from '#/bridge/openHostPage';
import type { t } from '#/bridge/platform';
import type { AppNavigation } from '#/ui/ScreenProps';
import { deleteProductionOrder, setProductionOrderFinishDetailState } from '../yarn/productionApi';
import {
  FINISHED as FINISHED_FILTER,
  type ProductionListFilters,
  UNFINISHED as UNFINISHED_FILTER,
} from './productionListFilters';
import type { ProductionListItem } from './productionListItem';
import type { ProductionListSettings } from './productionListSettings';
import type { RowAction } from './RowActionSheet';
import { carryOut, completion, deletion } from './rowActions';
import type { ProductionListControl } from './useProductionList';

const URL_PATH = 'ProductionOrder/view';
const UNFINISHED = 1;
/**
 * Numbers as in `appState`, not to be mixed with the filter's texts: finished is 3 here but '2'
 * there.
 */
const FINISHED = 3;

interface Context {
  list: Pick<ProductionListControl, 'removeOrder' | 'changeOrder' | 'reload'>;
  filters: ProductionListFilters;
  settings: ProductionListSettings;
  navigation: AppNavigation;
  translate: typeof t;
}

/** What can be done with a production order, most of it on pages of the host. */
export function productionOrderActions(order: ProductionListItem, context: Context): RowAction[] {
  const { settings, navigation, translate, list } = context;
  const { id } = order;
  // Gives back a function, so nothing is shared until the entry is run.
  const share = (platform: string) => () =>
    openHostPage('NativeShare', 'order', { platform, urlPath: URL_PATH, orderID: id });
  const actions: (RowAction | false)[] = [
    settings.canEdit && {
      key: 'edit',
      label: translate('Edit'),
      icon: editPicture,
      run: () => openHostPage('NativeProductionOrder', 'edit', { id }),
    },
    settings.canDelete && {
      key: 'delete',
      label: translate('delete'),
      icon: deletePicture,
      question: { title: translate('sure_delete_production_order') },
      async run() {
        // `carryOut` answers only when the server accepted. It gets no refresh here, since the
        // other branch reloads after every failure and a refusal would otherwise load twice. No
        // product is named, because the request deletes the order as a whole.
        if (await carryOut(deleteProductionOrder({ id }), deletion)) list.removeOrder(id);
        // It may be gone all the same: the answer was lost, or someone else was quicker.
        else void list.reload();
      },
    },
    {
      key: 'print',
      label: translate('Print'),
      icon: printOrderPicture,
      run: () => openHostPage('NativePrint', 'order', { urlPath: URL_PATH, orderID: id }),
    },
    { key: 'wechat', label: translate('wechat'), icon: wechatPicture, run: share('wechat') },
    { key: 'whatsapp', label: 'whatsapp', icon: whatsappPicture, run: share('whatsapp') },
    settings.canAdd && {
      key: 'copy',
      label: translate('copy'),
      icon: copyPicture,
      run: () => openHostPage('NativeYarnProductionDetail', 'copy', { id }),
    },
    {
      key: 'sale',
      label: translate('sales'),
      icon: salePicture,
      run: () => sell(id, navigation),
    },
    (order.appState === UNFINISHED || order.appState === FINISHED) && finishing(order, context),
  ];
  // A missing right or an unfit state has left `false` in an entry's place, which goes here while
  // the others keep their order. With an `appState` other than 1 or 3 there is no entry for
  // completing.
  return actions.filter(action => action !== false);
}

function sell(id: string, navigation: AppNavigation): void {
  // Asked on each tap, not when the sheet is built. Any answer but 'rn' opens the host's page.
  if (resolveSalesOrderPage('convert') === 'rn') {
    navigation.push('SalesOrder', {
      mode: 'create',
      source: 'convert-production-order',
      sourceId: id,
      order_type: '8',
    });
  } else openHostPage('NativeProductionOrder', 'createSaleFromProduction', { id });
}

/** Of one product of the order. */
function finishing(order: ProductionListItem, { list, filters, settings, translate }: Context): RowAction {
  const { id, product_id } = order;
  const isFinished = order.appState === FINISHED;
  const nextState = isFinished ? UNFINISHED : FINISHED;
  // The order leaves when the filter asks for just the state it is about to lose: completing under
  // '1' removes it, under '-2' it stays and is changed in place.
  const leavesList = filters.productionState === (isFinished ? FINISHED_FILTER : UNFINISHED_FILTER);
  return {
    key: 'complete',
    label: translate(isFinished ? 'Cancel completed' : 'production_completed'),
    icon: completePicture,
    question: {
      title: translate(isFinished ? 'confirm_cancel_completed' : 'confirm_production_completed'),
    },
    async run() {
      // `type` is the direction, not the new state: 1 completes, though the state becomes 3, and 2
      // takes it back, though the state becomes 1.
      const request = setProductionOrderFinishDetailState({
        type: isFinished ? 2 : 1,
        show_type: 'by_product',
        product_id,
        production_order_id: id,
      });
      // Without an accepted answer the row stays as it was; a refusal also reads the list again.
      if (!(await carryOut(request, completion, list.reload))) return;
      // The product is named because each product of an order has its own card: completing '12-5'
      // must leave '12-6' alone.
      if (leavesList) list.removeOrder(id, product_id);
      else list.changeOrder(id, row => withState(row, nextState, settings.stateKey), product_id);
    },
  };
}

/** The deadline goes by the order's own state, which is not always the one that the company works with. */
function withState(order: ProductionListItem, state: number, stateKey: string): ProductionListItem {
  // Under the stocked-in state only `appState` changes and `production_order_state` keeps its
  // value; otherwise both take the new one.
  const isOwn = stateKey === 'production_order_state';
  return { ...order, appState: state, ...(isOwn && { production_order_state: state }) };
}

/*
 * Shows the production orders and decides where a tap on them leads. `useOrderList` supplies the
 * settings, the rows, the filters and the reload functions. A native notice and an app event call
 * those functions from outside, while presses on cards, chips and reminders end in a screen of the
 * app, a host page or a changed filter. An order with an empty id takes its own way: it opens in
 * `ProductionDetail` and offers no actions.
 */
import { useEffect, useEffectEvent } from 'react';
import { AppEvent } from '#/bridge/AppEvent';
import { openHostPage } from '#/bridge/openHostPage';
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { ProductionListParams } from '../yarn/productionRoutes';
import { openHostProcess, tellMissingPage } from './hostProcesses';
import { OrderListView } from './OrderListView';
import type { ProcessChip } from './orderChips';
import type { ProductionListItem } from './productionListItem';
import { productionOrderActions } from './productionOrderActions';
import { RemindSummaryBar } from './RemindSummaryBar';
import { opensStayProcess, type RemindSummaryItem, withToggledRemind } from './remindSummary';
import { useOrderList } from './useOrderList';

interface Props {
  navigation: AppNavigation;
  /** What the host wants to see first. */
  seeds: ProductionListParams | undefined;
}

/** One card for each product of an order. */
export function ProductionOrderList({ navigation, seeds }: Props) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const control = useOrderList(false, seeds);
  const { settings, list } = control;
  const { filters, change } = control.search;
  // Without a summary this is an empty list, and the reminder bar is not drawn at all.
  const reminders = list.summary ?? [];

  useNativeEvent('NativeNotProductionOrderList', notice => {
    console.log('收到原生通知：收到生产订单列表', notice);
    // The product id goes along because one order can have several cards. A notice without an
    // order id has nothing to locate, so the list is only reloaded.
    const orderId = textOf(notice.orderID);
    if (orderId === '') void list.reloadList();
    else list.reloadAndLocate(orderId, textOf(notice.productId));
  });

  // An effect event sees the `list` of the latest render. That lets the effect below subscribe
  // once, with no dependencies, and still call current reload functions.
  const follow = useEffectEvent((notice: unknown) => {
    const { id, action } = isRecord(notice) ? notice : {};
    if (typeof id !== 'string' || id.trim() === '') return;
    // A deleted order can no longer be located, so only the list is read again. Other actions than
    // these three change nothing.
    if (action === 'deleted') void list.reloadList();
    else if (action === 'created' || action === 'updated') list.reloadAndLocate(id);
  });
  useEffect(() => AppEvent.subscribe('production-order.changed', notice => follow(notice)), []);

  function openOrder({ id, date, product_id }: ProductionListItem): void {
    if (id === '') navigation.navigate('ProductionDetail', { id, date, ...list.callbacks });
    else openHostPage('NativeProductionOrder', 'view', { id, productId: product_id });
  }

  function pressChip(order: ProductionListItem, { process }: ProcessChip): void {
    // A chip without a process acts like a press on its card. `isWanted` is a function so that the
    // focus is read when it is called, not when the chip is pressed.
    if (!process) openOrder(order);
    else openHostProcess(order, process, { isWanted: () => navigation.isFocused(), refresh: list.reload });
  }

  function pressReminder(item: RemindSummaryItem): void {
    // Items that don't open the stay process only switch their filter on or off. The others need a
    // flow to open the host page; an empty one ends in the missing-page message.
    if (!opensStayProcess(item)) change(withToggledRemind(filters, item));
    else if (item.flow !== '') openHostPage('NativeStayProcess', 'index', { flow: item.flow });
    else tellMissingPage();
  }

  return (
    <OrderListView
      control={control}
      navigation={navigation}
      onAdd={() =>
        settings.canAdd
          ? openHostPage('NativeProductionOrder', 'add')
          : showToast({ message: t('Without permission') })
      }
      onOpenOrder={openOrder}
      onPressChip={pressChip}
      actionsOf={order =>
        order.id === ''
          ? []
          : productionOrderActions(order, { list, filters, settings, navigation, translate: t })
      }
    >
      {reminders.length > 0 && (
        <RemindSummaryBar items={reminders} filters={filters} onPress={pressReminder} />
      )}
    </OrderListView>
  );
}

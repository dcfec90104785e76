/*
 * Fills the same `OrderListView` as `ProductionOrderList`, but cards lead to the app's own detail
 * screen and some chips to a send-out popup. `useOrderList` supplies the list and its reload
 * functions, and `useSendOutTarget` holds the popup, which is drawn beside the list while there is
 * a target.
 */
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { OrderListView } from './OrderListView';
import { type ProcessChip, yarnChipTarget } from './orderChips';
import { ProcessSendOutPopup } from './ProcessSendOutPopup';
import type { ProductionListItem } from './productionListItem';
import { useOrderList } from './useOrderList';
import { useSendOutTarget } from './useSendOutTarget';
import { yarnOrderActions } from './yarnOrderActions';

export function YarnOrderList({ navigation }: { navigation: AppNavigation }) {
  const t = useTranslate();
  const control = useOrderList(true);
  const { callbacks, reloadList, readOrderAgain } = control.list;
  const { popup, openProcessSendOut, close } = useSendOutTarget(() => navigation.isFocused(), readOrderAgain);

  useNativeEvent('NativeNotProductionOrderList', notice => {
    console.log('收到原生通知：收到生产订单列表', notice);
    // The notice's content isn't used to find an order; the whole list is read again.
    void reloadList();
  });

  // `activeId` is set when a chip leads here and stays undefined for a press on the card.
  const openOrder = ({ id, date }: ProductionListItem, activeId?: string) =>
    navigation.navigate('ProductionDetail', { id, date, activeId, ...callbacks });

  function pressChip(order: ProductionListItem, { process }: ProcessChip): void {
    // A chip without a process ends in the toast, just like a process without a target. Otherwise
    // the target is either the send-out popup or an id to open the order at.
    const next = process && yarnChipTarget(process);
    if (!next) showToast(t('no_relation_data'), 2000);
    else if (next === 'sendOut') void openProcessSendOut(order, process);
    else openOrder(order, next.activeId);
  }

  return (
    <>
      <OrderListView
        control={control}
        navigation={navigation}
        onAdd={() => navigation.navigate('newProduct', { onRefresh: () => void reloadList() })}
        onOpenOrder={openOrder}
        onPressChip={pressChip}
        actionsOf={order => yarnOrderActions(order, control.list, navigation, t)}
      />
      {popup && <ProcessSendOutPopup target={popup.target} onClose={close} refresh={readOrderAgain} />}
    </>
  );
}

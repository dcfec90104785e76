import { useNativeEvent } from '#/bridge/useNativeEvent';
import { isAccepted } from '#/network/answers';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { getYarnProductionDetail } from '../yarn/productionApi';
import { readYarnProduction } from '../yarn/yarnProduction';
import { OrderListView } from './OrderListView';
import { ProcessSendOutPopup } from './ProcessSendOutPopup';
import { type ProcessChip, yarnChipTarget } from './processChips';
import type { ProductionListItem } from './productionListItem';
import { useOrderList } from './useOrderList';
import { useSendOutTarget } from './useSendOutTarget';
import { yarnOrderActions } from './yarnOrderActions';

export function YarnOrderList({ navigation }: { navigation: AppNavigation }) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const control = useOrderList(true);
  const { callbacks, reloadList } = control.list;
  const { popup, openProcessSendOut, close } = useSendOutTarget(() => navigation.isFocused());

  useNativeEvent('NativeNotProductionOrderList', notice => {
    console.log('收到原生通知：收到生产订单列表', notice);
    void reloadList();
  });

  const openOrder = ({ id, date }: ProductionListItem, activeId?: string) =>
    navigation.navigate('ProductionDetail', { id, date, activeId, ...callbacks });

  function pressChip(order: ProductionListItem, { process }: ProcessChip): void {
    const next = process && yarnChipTarget(process);
    if (!next) showToast({ message: t('no_relation_data'), duration: 2000 });
    else if (next === 'sendOut') void openProcessSendOut(order, process);
    else openOrder(order, next.activeId);
  }

  /** Its card shows what is left. */
  async function showSentOut({ id }: ProductionListItem): Promise<void> {
    const answer = await getYarnProductionDetail({ id }).catch(() => undefined);
    if (isAccepted(answer) && answer.rs) callbacks.onUpdateProcessList(id, readYarnProduction(answer.rs));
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
      {popup && <ProcessSendOutPopup target={popup.target} onClose={close} onSaved={showSentOut} />}
    </>
  );
}

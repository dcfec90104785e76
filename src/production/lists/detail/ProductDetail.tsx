import { useLayoutEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { useAppActions } from '#/store/useAppStore';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import type { ScreenProps } from '#/ui/ScreenProps';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { ProcessPopup } from '../../yarn/ProcessPopup';
import { type ProductionProcess, useProductionSettings } from '../../yarn/productionSettings';
import type { SendOutRecord, StayOutside, YarnProduction } from '../../yarn/yarnProduction';
import { askFirst, chineseAnswers } from '../askFirst';
import { fillSendOutPopupForAdd } from '../listSendOuts';
import { type ActionGroup, RowActionSheet } from '../RowActionSheet';
import { SendOutEditor } from '../SendOutEditor';
import { DetailHeader } from './DetailHeader';
import { CancelledSection, PendingSection, ProductionSection, SendOutSection } from './DetailSections';
import { changeProcessOrder, orderActions, sendOutActions } from './detailActions';
import { applyDyeingColorSelection, fillSendOutPopupForEdit } from './detailSendOuts';
import { ProcessTabBar } from './ProcessTabBar';
import { type DetailListItem, detailItemsOf, type ProcessTab, processTabsOf, tabPress } from './processTabs';
import { RetrieveEditor } from './RetrieveEditor';
import { useEditedGoods } from './useEditedGoods';
import { useProductionDetail } from './useProductionDetail';

const TITLE = '查看生产';
const TAB_SETTLES = 250;
const CLOUDED = 'rgba(255, 255, 255, 0.95)';

/** A yarn production order, process by process: who has what outside, and what has come back. */
export function ProductDetail({ navigation, route }: ScreenProps<'ProductionDetail'>) {
  const { processes, showsPrices } = useProductionSettings();
  const { showToast } = useAppActions();
  const detail = useProductionDetail(navigation, route.params ?? {});
  const { order, activeProcess, reloadProductionDetail } = detail;
  const orderId = order?.id ?? '';
  const editing = useEditedGoods(orderId, () => navigation.isFocused());
  const [isSwitching, setSwitching] = useState(false);
  const [isCancelledShown, setCancelledShown] = useState(false);
  /** Whose actions are shown. */
  const [selected, setSelected] = useState<'order' | SendOutRecord>();

  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <CustomBackButton onPress={() => smartGoBack(navigation)}>{TITLE}</CustomBackButton>,
    });
  }, [navigation]);

  const process = processes.find(({ id }) => String(id) === activeProcess);
  const tabs = order ? processTabsOf(order, processes) : [];

  function pressTab(tab: ProcessTab): void {
    const press = tabPress(tab, activeProcess);
    if (press === 'nothing') return;
    if (press === 'refused') {
      showToast({ message: '无关联数据', duration: 2000 });
      return;
    }
    setSwitching(true);
    setTimeout(() => setSwitching(false), TAB_SETTLES);
    detail.openProcess(tab.id);
    if (press === 'sendOut') void editing.openSendOutPopup(tab.id);
  }

  function cancelPending({ name }: ProductionProcess, { quantity, edml_quantity }: StayOutside): void {
    const question = {
      title: `待${name}${quantity || edml_quantity}件`,
      message: `确定取消，无需${name}？`,
    };
    askFirst(question, chineseAnswers, () =>
      runAfterStableLayout(async () => {
        if (await changeProcessOrder(orderId, 'cancel', activeProcess)) await reloadProductionDetail();
      }),
    );
  }

  function drawItem(order: YarnProduction, item: DetailListItem) {
    if (item.type === 'processFlow') {
      return (
        <ProcessTabBar
          order={order}
          tabs={tabs}
          activeProcess={activeProcess}
          processes={processes}
          onPress={pressTab}
        />
      );
    }
    if (item.type === 'production') {
      return <ProductionSection order={order} showPrice={showsPrices} onMore={() => setSelected('order')} />;
    }
    if (!process) return null;
    switch (item.type) {
      case 'stayOutside':
        return (
          <PendingSection
            processName={process.name}
            pending={item.item}
            showPrice={showsPrices}
            onSendOut={() => editing.openSendOutPopup(activeProcess)}
            onCancel={() => cancelPending(process, item.item)}
          />
        );
      case 'cancel':
        return (
          <CancelledSection
            processName={process.name}
            cancelled={item.item}
            isExpanded={isCancelledShown}
            onToggle={() => setCancelledShown(!isCancelledShown)}
            showPrice={showsPrices}
            onSendOut={() => editing.openSendOutPopup(activeProcess, true)}
          />
        );
      case 'outside':
        return (
          <SendOutSection
            process={process}
            sendOut={item.item}
            showPrice={showsPrices}
            onRetrieve={() => editing.openRetrievePopup(activeProcess, item.item)}
            onMore={() => setSelected(item.item)}
          />
        );
    }
  }

  function actionsOf(order: YarnProduction, shown: 'order' | SendOutRecord): ActionGroup[] {
    const control = { order, navigation, opener: route.params ?? {}, reloadProductionDetail };
    if (shown === 'order' || !process) return orderActions(control);
    return sendOutActions(control, process, shown, {
      editSendOut: sendOut => editing.openSendOutEditor(activeProcess, sendOut),
      editRetrieve: (sendOut, retrieve) => editing.openRetrieveEditor(activeProcess, sendOut, retrieve),
    });
  }

  return (
    <View style={styles.screen}>
      {order && (
        <FlatList
          data={detailItemsOf(tabs, activeProcess)}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => drawItem(order, item)}
          ListHeaderComponent={<DetailHeader order={order} />}
          stickyHeaderIndices={[TAB_BAR]}
          windowSize={SCREENS_DRAWN}
          contentContainerStyle={styles.content}
        />
      )}
      <LoadingOverlay visible={detail.isReloading || isSwitching} backgroundColor={CLOUDED} />
      <LoadingOverlay visible={!order && detail.failure === ''} />
      {detail.failure !== '' && (
        <LoadingOverlay visible={true} errorText={detail.failure} onRefresh={detail.loadProductionDetail} />
      )}
      {order && selected && (
        <RowActionSheet
          groups={actionsOf(order, selected)}
          answers={chineseAnswers}
          onClosed={() => setSelected(current => (current === selected ? undefined : current))}
        />
      )}
      {order && <GoodsPopup order={order} editing={editing} onSaved={reloadProductionDetail} />}
    </View>
  );
}

interface GoodsPopupProps {
  order: YarnProduction;
  editing: Pick<ReturnType<typeof useEditedGoods>, 'goods' | 'close'>;
  onSaved: (resetTab?: boolean) => Promise<void>;
}

function GoodsPopup({ order, editing: { goods, close }, onSaved }: GoodsPopupProps) {
  const { processes } = useProductionSettings();
  const process = processes.find(({ id }) => String(id) === goods?.processId);
  return (
    <ProcessPopup visible={goods !== undefined} onClose={close}>
      {goods?.kind === 'sendOut' && (
        <SendOutEditor
          key={goods.key}
          order={order}
          processId={goods.processId}
          name={goods.proposal.dd_process_order_type}
          fill={(isDyeing, today) =>
            goods.edited
              ? fillSendOutPopupForEdit(goods.proposal, today)
              : fillSendOutPopupForAdd(goods.proposal, isDyeing, today)
          }
          divideColors={applyDyeingColorSelection}
          edited={goods.edited}
          isCancelled={goods.isCancelled}
          onSaved={() => onSaved(!goods.edited)}
          onClose={close}
        />
      )}
      {goods?.kind === 'retrieve' && process && (
        <RetrieveEditor
          key={goods.key}
          orderId={order.id}
          process={process}
          sendOut={goods.sendOut}
          edited={goods.edited}
          onSaved={() => onSaved()}
          onClose={close}
        />
      )}
    </ProcessPopup>
  );
}

/** Below the order's header, and at the top once that has gone. */
const TAB_BAR = 1;
/** Also one above and one below: the tables are large. */
const SCREENS_DRAWN = 3;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  content: { paddingBottom: 24 },
});

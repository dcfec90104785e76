/*
 * Shows one yarn production order as a list: its header, a sticky tab bar, and the sections that
 * belong to the open tab. `useProductionDetail` holds the order, the open process and the failure;
 * a pressed tab is judged by `tabPress` before it gets there. Popups for send-outs and retrieves
 * are run by `useEditedGoods`, the sheet of further actions by `useRowSheet`. Popups, sheet
 * actions and cancelling are all handed the same reload, so that the order is read again after a
 * change.
 */
import { useLayoutEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { showToast } from '#/store/showToast';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { CustomBackButton } from '#/ui/header/navigationHeader';
import type { ScreenProps } from '#/ui/ScreenProps';
import { useRowSheet } from '#/ui/sheet/useRowSheet';
import { normalColors } from '#/ui/theme';
import { useGoBack } from '#/ui/useGoBack';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { type ProductionProcess, useProductionSettings } from '../../yarn/productionSettings';
import type { SendOutRecord, StayOutside, YarnProduction } from '../../yarn/yarnProduction';
import { askFirst, chineseAnswers } from '../askFirst';
import { type ActionGroup, RowActionSheet } from '../RowActionSheet';
import { DetailHeader } from './DetailHeader';
import { CancelledSection, PendingSection, ProductionSection, SendOutSection } from './DetailSections';
import { changeProcessOrder, orderActions, sendOutActions } from './detailActions';
import { EditedGoodsPopup } from './EditedGoodsPopup';
import { ProcessTabBar } from './ProcessTabBar';
import { type DetailListItem, detailItemsOf, type ProcessTab, processTabsOf, tabPress } from './processTabs';
import { useEditedGoods } from './useEditedGoods';
import { useProductionDetail } from './useProductionDetail';

const TITLE = '查看生产';
/**
 * Milliseconds for which the overlay covers the list after a tab was pressed.
 */
const TAB_SETTLES = 250;
/** Inside the app, where the list below shows without the order. */
const DELETED_SHOWN = 1000;
const CLOUDED = 'rgba(255, 255, 255, 0.95)';
/** Below the order's header, and at the top once that has gone. */
const TAB_BAR = 1;
/** Also one above and one below: the tables are large. */
const SCREENS_DRAWN = 3;

/** Whose actions are shown. While they are, a reload may open another process. */
type SheetSubject = 'order' | { process: ProductionProcess; sendOut: SendOutRecord };

/** A yarn production order, process by process: who has what outside, and what has come back. */
export function ProductDetail({ navigation, route }: ScreenProps<'ProductionDetail'>) {
  const { processes, showsPrices } = useProductionSettings();
  const detail = useProductionDetail(route.params ?? {});
  const { order, activeProcess, reloadProductionDetail } = detail;
  // Empty until the order has been read: the hooks below have to run on every draw, also on those
  // without an order.
  const orderId = order?.id ?? '';
  // Focus is handed over as a function, so that it is asked for when it matters and not as it was
  // at this draw.
  const editing = useEditedGoods(
    orderId,
    () => navigation.isFocused(),
    () => reloadProductionDetail(),
  );
  const [isSwitching, setSwitching] = useState(false);
  // Kept here and not in the section, so it outlives a change of tab: once expanded, the cancelled
  // goods of the next process are expanded too.
  const [isCancelledShown, setCancelledShown] = useState(false);
  const [isDeleted, setDeleted] = useState(false);
  const deletedShown = navigation.canGoBack() ? DELETED_SHOWN : 0;
  // Gets a delay only once the order is deleted: 1000 with a screen to go back to, 0 without one.
  const goBack = useGoBack(navigation, isDeleted ? deletedShown : undefined);
  const { opened, open: openMore, onClosed } = useRowSheet<SheetSubject>();

  // A layout effect, so that the back button is set before the screen is painted.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <CustomBackButton onPress={goBack}>{TITLE}</CustomBackButton>,
    });
  }, [navigation, goBack]);

  // Ids are compared as text, since `activeProcess` is a string. When none matches, the sections
  // that need a process draw nothing.
  const process = processes.find(({ id }) => String(id) === activeProcess);
  const tabs = order ? processTabsOf(order, processes) : [];

  // A tab can do nothing, be refused with a toast, or open. Only in the last case does the overlay
  // come up, and with 'sendOut' the popup opens as well.
  function pressTab(tab: ProcessTab): void {
    const press = tabPress(tab, activeProcess);
    if (press === 'nothing') return;
    if (press === 'refused') {
      showToast('无关联数据', 2000);
      return;
    }
    setSwitching(true);
    // The overlay goes by time, not by the end of drawing, so a slower list can still be at work
    // when it lifts.
    setTimeout(() => setSwitching(false), TAB_SETTLES);
    detail.openProcess(tab.id);
    // Takes the id of the tab: `activeProcess` in this closure is still the process that was open
    // before the press.
    if (press === 'sendOut') void editing.openSendOutPopup(tab.id);
  }

  function cancelPending({ id, name }: ProductionProcess, { quantity, edml_quantity }: StayOutside): void {
    // With the name '缝合' and a quantity of 120 the title reads '待缝合120件'. `edml_quantity` steps in
    // where `quantity` is empty or 0.
    const question = {
      title: `待${name}${quantity || edml_quantity}件`,
      message: `确定取消，无需${name}？`,
    };
    // `changeProcessOrder` tells its reload whether it succeeded. The wrapper drops that, as
    // `reloadProductionDetail` would take it for `resetTab`; so the user stays on this process
    // after cancelling.
    askFirst(question, chineseAnswers, () =>
      runAfterStableLayout(() => changeProcessOrder(orderId, 'cancel', id, () => reloadProductionDetail())),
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
    // Comes before the check for a process, because the production's own section needs none.
    if (item.type === 'production') {
      return <ProductionSection order={order} showPrice={showsPrices} onMore={() => openMore('order')} />;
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
            onMore={() => openMore({ process, sendOut: item.item })}
          />
        );
    }
  }

  // Built anew on each draw, so `control` holds the latest order, while process and send-out stay
  // those with which the sheet was opened. For that reason the editors get the id from `shown` and
  // not `activeProcess`.
  function actionsOf(order: YarnProduction, shown: SheetSubject): ActionGroup[] {
    const control = {
      order,
      navigation,
      opener: route.params ?? {},
      reloadProductionDetail,
      onDeleted: () => setDeleted(true),
    };
    if (shown === 'order') return orderActions(control);
    const processId = String(shown.process.id);
    return sendOutActions(control, shown.process, shown.sendOut, {
      editSendOut: sendOut => editing.openSendOutEditor(processId, sendOut),
      editRetrieve: (sendOut, retrieve) => editing.openRetrieveEditor(processId, sendOut, retrieve),
    });
  }

  // The list header counts as child 0 for `stickyHeaderIndices`, so the tab bar has to be the
  // first item of the data. Of the overlays, the first lies over an order that stays drawn during
  // a reload or switch, the second waits for the first reading, and the third tells of a failure
  // and offers to load again, also where an older order is still there.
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
      {order && opened && (
        <RowActionSheet
          key={opened.key}
          groups={actionsOf(order, opened.row)}
          answers={chineseAnswers}
          onClosed={onClosed}
        />
      )}
      {order && <EditedGoodsPopup order={order} editing={editing} refresh={reloadProductionDetail} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  content: { paddingBottom: 24 },
});

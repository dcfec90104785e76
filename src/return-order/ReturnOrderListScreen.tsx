/*
 * Shows the returns found by the current filters, grouped by day, and leads from there to viewing,
 * editing, creating, sharing and deleting. The controller owns the filters, items, sums and
 * loading state, and the screen draws whatever it currently holds. Date bar, search bar, customer
 * picker and drawer all end in `loadReturnOrderList` with `reset` and new filters, while scrolling
 * to the end calls it without either. Coming back from an order changes the list through the
 * `onRefresh` callback handed to that screen. Rights decide which sums and actions appear.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { useQuestion } from '#/ui/dialog/useQuestion';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { FilterPopup } from '#/ui/filter/FilterPopup';
import { chosenId, completionText, emptyRange, isFilterRange } from '#/ui/filter/filterValues';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import type { ScreenProps } from '#/ui/ScreenProps';
import { useRowSheet } from '#/ui/sheet/useRowSheet';
import { normalColors } from '#/ui/theme';
import { DateFormatter } from '#/utils/DateFormatter';
import { ReturnOrderCustomerPicker } from './ReturnOrderCustomerPicker';
import { ReturnOrderListCard } from './ReturnOrderListCard';
import { ReturnOrderListDateBar } from './ReturnOrderListDateBar';
import { ReturnOrderListDateRow } from './ReturnOrderListDateRow';
import { ReturnOrderListHeaderAdd, ReturnOrderListHeaderBack } from './ReturnOrderListHeader';
import { ReturnOrderListMoreActionSheet } from './ReturnOrderListMoreActionSheet';
import { ReturnOrderListSearchBar } from './ReturnOrderListSearchBar';
import { ReturnOrderListTotalsBar } from './ReturnOrderListTotalsBar';
import { createReturnOrderListController } from './returnOrderListController';
import { returnOrderListFilterConfigs } from './returnOrderListFilterConfigs';
import {
  createReturnOrderListFilters,
  type ReturnOrderListFilters,
  returnedGoods,
} from './returnOrderListFilters';
import type { ReturnOrderListItem } from './returnOrderListItem';
import { returnOrderListRights } from './returnOrderListRights';
import { buildReturnOrderListRows, orderRowKey, type ReturnOrderListRow } from './returnOrderListRows';
import { useReadingPosition } from './useReadingPosition';

/**
 * Adds this route to the shared table of screens, so that `ScreenProps<'ReturnOrderList'>`
 * type-checks. The route takes no parameters.
 */
declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ReturnOrderList: undefined;
  }
}

/** What customers have brought back, by day, with the sums of all that was found. */
export function ReturnOrderListScreen({ navigation }: ScreenProps<'ReturnOrderList'>) {
  const t = useTranslate();
  const rights = returnOrderListRights(useAppFixedConfig().objectForNestedKeyPath);
  const { showsMoney, showsTotals } = rights;
  // The function itself is passed, not its result, so React calls it once and the controller stays
  // the same for as long as the screen is mounted.
  const [controller] = useState(createReturnOrderListController);
  // `current` has to return the same object until something changes, since React compares the
  // snapshots by identity and would otherwise keep redrawing.
  const state = useSyncExternalStore(controller.subscribe, controller.current);
  const { filters, loading, totals } = state;
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  /** The same until it opens again: others would take the place of what was typed there. */
  const [drawer, setDrawer] = useState(() => drawerFilters(filters));
  const [isCustomerPickerOpen, setCustomerPickerOpen] = useState(false);
  // `opened` carries a key that becomes the React key of the action sheet. A new key mounts a new
  // sheet, which matters because the sheet opens itself on mounting.
  const { opened, open: openSheet, onClosed } = useRowSheet<ReturnOrderListItem>();
  const { ask, question } = useQuestion();
  const keyboard = useInputKeyboard({ enabled: isDrawerOpen });

  // Shared by the list, which fills it, and `useReadingPosition`, which works on the list through
  // it.
  const list = useRef<FlashListRef<ReturnOrderListRow>>(null);
  const rows = buildReturnOrderListRows(state.items, state.dateTotals);
  // `reports` is spread into the list ahead of the other props, so a prop of the same name written
  // out there wins over it.
  const { anchorAt, reports } = useReadingPosition(list, rows, state.restore, controller);

  // The first load, with the filters the controller starts with. Leaving the screen stops the
  // controller.
  useEffect(() => {
    void controller.loadReturnOrderList({ reset: true });
    return controller.stop;
  }, [controller]);

  // An effect event sees the latest values without being a dependency, so the header is not set
  // again each time the list is redrawn.
  const createOrder = useEffectEvent(() =>
    navigation.navigate('ReturnOrder', { mode: 'create', onRefresh: () => void controller.showNewOrder() }),
  );
  const { canCreate } = rights;
  // A layout effect, so that the header has its buttons before the screen is painted. Without the
  // right to create there is no add button at all.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => <ReturnOrderListHeaderBack navigation={navigation} />,
      headerRight: canCreate ? () => <ReturnOrderListHeaderAdd onPress={() => createOrder()} /> : undefined,
    });
  }, [navigation, canCreate]);

  function openOrder({ id }: ReturnOrderListItem, mode: 'view' | 'edit'): void {
    // Without an id there is nothing to open or to refresh later.
    if (id === '') return;
    // Before leaving, so that the reading position is tied to the order being opened.
    anchorAt(orderRowKey(id));
    navigation.navigate('ReturnOrder', {
      mode,
      id,
      // Runs while the order screen is in use or closing, and touches just this one order: it is
      // taken out if it was deleted and fetched again for any other kind of change. The rest of
      // the list is not reloaded.
      onRefresh: kind =>
        void (kind === 'deleted'
          ? controller.removeReturnOrderListItem(id)
          : controller.refreshReturnOrderListItem(id)),
    });
  }

  // Outside of the rows, which are then redrawn only for their own order.
  const viewOrder = (item: ReturnOrderListItem) => openOrder(item, 'view');

  // Lays the changes over the filters in force and loads from the start, so picking a customer
  // keeps the date. The button for all orders passes a complete set with an empty date range,
  // which leaves nothing of the old ones.
  function search(changes: Partial<ReturnOrderListFilters>): void {
    void controller.loadReturnOrderList({ reset: true, filters: { ...filters, ...changes } });
  }

  // The sums of an order say nothing of the searched lines alone.
  const showsLines = chosenId(filters.product) !== '' || isOneKindOfGoods(filters);
  // The rows read these flags besides their own data, so they also go to the list as `extraData`;
  // a change in rights or filters would otherwise not reach rows already drawn. With `showsLines`
  // on, a card has neither a red total nor a refund.
  const rowFlags = { showsMoney, showsTotals, showsLines };

  // Each loading state has its own look: 'first' covers the list and holds back the text for an
  // empty one, 'refresh' and 'more' use the list's own signs, and 'reload' lays a pale veil over
  // the screen. An error waits until nothing is loading, so a retry hides it while it runs.
  return (
    <View style={styles.screen}>
      <ReturnOrderListDateBar range={filters.date} onChange={date => search({ date })} />
      <ReturnOrderListSearchBar
        customerName={completionText(filters.customer)}
        onShowAll={() => search({ ...createReturnOrderListFilters(), date: emptyRange })}
        onPickCustomer={() => setCustomerPickerOpen(true)}
        onFilter={() => {
          // Taken afresh at each opening, so the drawer starts from the filters in force,
          // including those set by the bars since last time.
          setDrawer(drawerFilters(filters));
          setDrawerOpen(true);
        }}
      />
      <View style={styles.list}>
        <PagedList
          {...reports}
          ref={list}
          data={rows}
          extraData={rowFlags}
          isHeading={isDateRow}
          getItemType={rowKind}
          keyExtractor={row => row.key}
          renderItem={({ item: row }) =>
            row.type === 'date' ? (
              <ReturnOrderListDateRow
                date={row.date}
                total={row.total}
                orderCount={row.orderCount}
                showsTotals={showsTotals}
                showsMoney={showsMoney}
              />
            ) : (
              <ReturnOrderListCard
                item={row.item}
                onPress={viewOrder}
                onMorePress={openSheet}
                showMoney={showsMoney}
                showUnsettledTotal={row.item.hasOutstandingBalance && !showsLines}
                showRefundAmount={showsMoney && row.item.hasPartialRefund && !showsLines}
              />
            )
          }
          showsVerticalScrollIndicator={false}
          isLoading={loading === 'more'}
          emptyText={t('No record exists')}
          emptyView={loading === 'first' ? null : undefined}
          isRefreshing={loading === 'refresh'}
          onRefresh={() => controller.loadReturnOrderList({ reset: true })}
          onLoadMore={() => controller.loadReturnOrderList()}
          onEndReachedThreshold={0.25}
        />
        <LoadingOverlay visible={loading === 'first'} />
      </View>
      {showsTotals && totals && <ReturnOrderListTotalsBar totals={totals} showMoney={showsMoney} />}
      <LoadingOverlay visible={loading === 'reload'} backgroundColor="rgba(255, 255, 255, 0.3)" />
      <LoadingOverlay
        visible={state.errorText !== '' && loading === undefined}
        errorText={state.errorText}
        onRefresh={() => void controller.retry()}
      />

      <FilterPopup
        visible={isDrawerOpen}
        configs={returnOrderListFilterConfigs(
          { hasSalesmen: rights.hasSalesmen, productKeyboard: keyboard.field },
          t,
        )}
        {...drawer}
        dateRangeHeaderAutoFit={true}
        onClose={() => setDrawerOpen(false)}
        onConfirm={values => void controller.loadReturnOrderList({ reset: true, filters: values })}
      />
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
      <ReturnOrderCustomerPicker
        visible={isCustomerPickerOpen}
        onClose={() => setCustomerPickerOpen(false)}
        onSelect={({ id, name }) => {
          setCustomerPickerOpen(false);
          // Stored as an id with its text, the form from which `completionText` gets the name for
          // the search bar.
          search({ customer: { id, value: name } });
        }}
      />
      {opened && (
        <ReturnOrderListMoreActionSheet
          key={opened.key}
          item={opened.row}
          canEdit={rights.canEdit}
          canDelete={rights.canDelete}
          onClose={onClosed}
          onEdit={() => openOrder(opened.row, 'edit')}
          onRequestDelete={() =>
            ask(t('sure_to_delete_it'), () => controller.deleteReturnOrderListItem(opened.row))
          }
        />
      )}
      {question}
    </View>
  );
}

function isDateRow({ type }: ReturnOrderListRow): boolean {
  return type === 'date';
}

/** A row takes over the views of one that has the same parts, so that scrolling makes hardly any new ones. */
function rowKind(row: ReturnOrderListRow): string {
  if (row.type === 'date') return 'date';
  // A partly refunded order can have an extra block with icon and amount, so it shares views with
  // its own kind.
  return row.item.hasPartialRefund ? 'refunded' : 'order';
}

/**
 * Either status narrows the search to some of an order's lines, just as a chosen product does.
 */
function isOneKindOfGoods({ status }: ReturnOrderListFilters): boolean {
  return status === returnedGoods.available || status === returnedGoods.unavailable;
}

/** Of the day on which the drawer opens. It shows ranges with both ends alone: one that runs up to now ends today. */
function drawerFilters(filters: ReturnOrderListFilters) {
  const { date } = filters;
  // A range from 1 May with an empty end, opened on 31 May, is shown as 1 May to 31 May. If it is
  // confirmed like that, the end is fixed, and the date bar treats it as a picked range and no
  // longer as a shortcut.
  const isOpenEnded = isFilterRange(date) && date.start && !date.end;
  return {
    initialValues: isOpenEnded
      ? { ...filters, date: { start: date.start, end: DateFormatter.now() } }
      : filters,
    resetValues: createReturnOrderListFilters(),
  };
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  list: { flex: 1 },
});

/*
 * Shows the customers of the local database with search, filters, swipe actions and loading by
 * page. The search bar and the filter drawer both write to `filters`; from it comes `sqlFilter`,
 * and a change in its content starts a new search from the top. Notices from the native side
 * either reload the list or patch the loaded rows. The rows get their handlers and permissions
 * through one context value, in which `lastSwipeAction` keeps a hasty second tap from opening a
 * customer.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { openHostPage } from '#/bridge/openHostPage';
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { hasVerb } from '#/config/hasVerb';
import { useSqlApi } from '#/data/useSqlApi';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { FilterPopup, type FilterPopupHandle } from '#/ui/filter/FilterPopup';
import { HeaderAddButton } from '#/ui/header/HeaderAddButton';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import type { ScreenProps } from '#/ui/ScreenProps';
import { ListSwipeAction, type ListSwipeActionHandle } from '#/ui/swipe/ListSwipeAction';
import { normalColors } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { buildClientListSql, type ClientListRecord, clientRowProcessor } from './buildClientListSql';
import { ClientListRow, ClientListRowContext } from './ClientListRow';
import { ClientSearchBar } from './ClientSearchBar';
import {
  clientListFilterConfigs,
  clientListFilterOf,
  defaultClientListFilters,
  drawerResetValues,
  hasActiveFilters,
} from './clientListFilters';
import { patchClients } from './patchClients';
import { useClientRemoval } from './useClientRemoval';

/**
 * Milliseconds after a swipe action during which a press on a row is ignored.
 */
const SECOND_TAP = 500;

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    ClientList: undefined;
  }
}

/** All customers of the local database, page by page. */
export function CustomerList({ navigation }: ScreenProps<'ClientList'>) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const configuration = useAppStore(state => state.fixConfiguration);
  // The permissions are read only if `purview` is a record; otherwise `verbs` is undefined and is
  // passed to `hasVerb` like that.
  const verbs = isRecord(configuration.purview) ? configuration.purview.Client : undefined;
  const [filters, setFilters] = useState(defaultClientListFilters);
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);
  // The first draw comes before the effect that starts the search. Until then the list counts as
  // loading, so it doesn't claim that there are no customers.
  const [hasSearched, setHasSearched] = useState(false);
  const drawer = useRef<FilterPopupHandle>(null);
  const swipe = useRef<ListSwipeActionHandle>(null);
  const listView = useRef<FlashListRef<ClientListRecord>>(null);

  const sqlFilter = clientListFilterOf(filters);
  // Taken from the converted filter and not from the raw input, so the rows mark the same term
  // that the query uses.
  const searchTerm = sqlFilter.process_name_complex ?? '';
  const list = useSqlApi<ClientListRecord>({
    buildSql: () => buildClientListSql(sqlFilter),
    rowProcessor: clientRowProcessor,
    pageSize: 50,
  });
  const { tableList: clients, isLoading, netError, getIsBottom: isComplete, setTableList } = list;

  // As an effect event it calls the current `list.search` without being a dependency of the
  // effect, which therefore follows the filters alone. It scrolls up after the answer, once the
  // layout has settled.
  const searchFromTop = useEffectEvent(async () => {
    setHasSearched(true);
    await list.search();
    runAfterStableLayout(() => listView.current?.scrollToOffset({ offset: 0, animated: false }));
  });
  // Compares filters by content: even if `clientListFilterOf` returns a new object on each draw,
  // equal filters give the same text and start no search.
  const filterKey = JSON.stringify(sqlFilter);
  useEffect(() => {
    void searchFromTop();
  }, [filterKey]);

  // Reloads with the current filters but, unlike `searchFromTop`, leaves the scroll position
  // alone.
  const refresh = async () => {
    setRefreshing(true);
    await list.search();
    setRefreshing(false);
  };

  // A `refresh` of 1, as number or text, wins over a customer id and reloads the list. Otherwise a
  // notice with an id changes just the loaded rows, and one with neither is ignored.
  useNativeEvent('NativeNotClientList', notice => {
    if (String(notice.refresh) === '1') void refresh();
    else if (notice.clientID) setTableList(rows => patchClients(rows, notice, searchTerm));
  });

  const canInsert = hasVerb(verbs, 'insert');
  // Runs before the screen is painted, so the button doesn't appear late. Passing undefined takes
  // it away again when the permission is gone.
  useLayoutEffect(() => {
    navigation.setOptions({ headerRight: canInsert ? () => <AddClientButton /> : undefined });
  }, [navigation, canInsert]);

  const changeClientState = useClientRemoval(sqlFilter.to_hide, setTableList);
  // The second of two quick taps on a swipe's button falls on the row that has come to its place.
  const lastSwipeAction = useRef(0);
  const hasEditPermission = hasVerb(verbs, 'edit');
  const hasDeletePermission = hasVerb(verbs, 'delete');
  const rowContext = {
    openClientDetail(client: ClientListRecord) {
      // With a deletion finished at 10,000 ms, a press at 10,200 is ignored and one at 10,500
      // opens the customer.
      if (Date.now() - lastSwipeAction.current < SECOND_TAP) return;
      if (hasVerb(verbs, 'view')) {
        navigation.navigate('ClientDetail', {
          from: 'ClientList',
          client,
          timestamp: new Date().toISOString(),
        });
      } else showToast({ message: t('Without permission') });
    },
    editClient({ id, comp_name }: ClientListRecord) {
      // Stamped at the tap itself, since there is no answer to wait for.
      lastSwipeAction.current = Date.now();
      openHostPage('NativeClientDetail', 'editClientAction', { clientID: id, clientName: comp_name });
    },
    async deleteClientItem(id: ClientListRecord['id'], action: 'delete' | 'restore') {
      await changeClientState(id, action);
      // Stamped after the wait, because the list changes only when the deletion is through. A
      // stamp from the tap could be older than 500 ms by then and no longer hold back the second
      // tap.
      lastSwipeAction.current = Date.now();
    },
    // Also called when the user starts to drag the list, so a swiped row doesn't stay open while
    // scrolling.
    resetActiveSwipe: () => swipe.current?.close(),
    hasEditPermission,
    hasDeletePermission,
    openClientCategory: configuration.multi_client === '1',
    searchValue: searchTerm,
  };

  // Search bar and drawer merge their values into the current filters instead of replacing them,
  // so a new search term keeps the drawer's choices.
  return (
    <View style={styles.screen}>
      <ClientSearchBar
        isFiltered={hasActiveFilters(filters)}
        searchTerm={searchTerm}
        onSearch={term => setFilters(current => ({ ...current, process_name_complex: term }))}
        onReset={() => {
          setFilters(defaultClientListFilters);
          // The drawer is reset through its handle as well, and not left to follow the changed
          // `filters` by itself.
          drawer.current?.handleReset();
        }}
        onFilter={() => {
          // The keyboard goes first and the drawer opens once the layout is stable, so it doesn't
          // open while the screen is still changing its height.
          Keyboard.dismiss();
          runAfterStableLayout(() => setDrawerOpen(true));
        }}
      />
      <ClientListRowContext value={rowContext}>
        <ListSwipeAction ref={swipe} enabled={hasEditPermission || hasDeletePermission}>
          <PagedList
            ref={listView}
            data={clients}
            keyExtractor={client => String(client.id)}
            renderItem={({ item }) => <ClientListRow client={item} />}
            onScrollBeginDrag={rowContext.resetActiveSwipe}
            isLoading={isLoading || !hasSearched}
            hasFailed={netError}
            emptyText={t('no_customer_data')}
            onRefresh={refresh}
            isRefreshing={isRefreshing}
            onLoadMore={list.currentChangehandle}
            loadingText={`${t('Loading more')}...`}
            endText={isComplete && t('no_more_items')}
          />
        </ListSwipeAction>
      </ClientListRowContext>
      <FilterPopup
        ref={drawer}
        visible={isDrawerOpen}
        configs={clientListFilterConfigs(configuration, t)}
        initialValues={filters}
        resetValues={drawerResetValues}
        onClose={() => setDrawerOpen(false)}
        onConfirm={values => {
          setFilters(current => ({ ...current, ...values }));
          setDrawerOpen(false);
        }}
      />
    </View>
  );
}

/**
 * A component of its own, because the navigation header draws it and the translation hook has to
 * run inside a component.
 */
function AddClientButton() {
  const t = useTranslate();
  return (
    <HeaderAddButton
      label={t('New customers')}
      onPress={() => openHostPage('NativeClientList', 'newClientAction')}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
});

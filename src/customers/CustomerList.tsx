import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { ActivityIndicator, Keyboard, Pressable, RefreshControl, StyleSheet, View } from 'react-native';
import { networkPicture, noDataPicture } from '#/assets/appPictures';
import { useNativeEvent } from '#/bridge/useNativeEvent';
import { hasVerb } from '#/config/hasVerb';
import { useSqlApi } from '#/data/useSqlApi';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { EmptyFill } from '#/ui/fill/EmptyFill';
import { FilterPopup, type FilterPopupHandle } from '#/ui/filter/FilterPopup';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ScreenProps } from '#/ui/ScreenProps';
import { ListSwipeAction, type ListSwipeActionHandle } from '#/ui/swipe/ListSwipeAction';
import { Text } from '#/ui/Text';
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
import { openClientPage } from './openClientPage';
import { patchClients } from './patchClients';
import { useClientRemoval } from './useClientRemoval';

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
  const verbs = isRecord(configuration.purview) ? configuration.purview.Client : undefined;
  const [filters, setFilters] = useState(defaultClientListFilters);
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);
  const [hasSearched, setHasSearched] = useState(false);
  const drawer = useRef<FilterPopupHandle>(null);
  const swipe = useRef<ListSwipeActionHandle>(null);
  const listView = useRef<FlashListRef<ClientListRecord>>(null);

  const sqlFilter = clientListFilterOf(filters);
  const searchTerm = sqlFilter.process_name_complex ?? '';
  const list = useSqlApi<ClientListRecord>({
    buildSql: () => buildClientListSql(sqlFilter),
    rowProcessor: clientRowProcessor,
    pageSize: 50,
  });
  const { tableList: clients, isLoading, netError, getIsBottom: isComplete, setTableList } = list;

  const searchFromTop = useEffectEvent(async () => {
    setHasSearched(true);
    await list.search();
    runAfterStableLayout(() => listView.current?.scrollToOffset({ offset: 0, animated: false }));
  });
  const filterKey = JSON.stringify(sqlFilter);
  useEffect(() => {
    void searchFromTop();
  }, [filterKey]);

  const refresh = async () => {
    setRefreshing(true);
    await list.search();
    setRefreshing(false);
  };

  useNativeEvent('NativeNotClientList', notice => {
    if (String(notice.refresh) === '1') void refresh();
    else if (notice.clientID) setTableList(rows => patchClients(rows, notice, searchTerm));
  });

  const canInsert = hasVerb(verbs, 'insert');
  useLayoutEffect(() => {
    navigation.setOptions({ headerRight: canInsert ? () => <AddClientButton /> : undefined });
  }, [navigation, canInsert]);

  const deleteClientItem = useClientRemoval(sqlFilter.to_hide, setTableList);
  const hasEditPermission = hasVerb(verbs, 'edit');
  const hasDeletePermission = hasVerb(verbs, 'delete');
  const rowContext = {
    openClientDetail(client: ClientListRecord) {
      if (hasVerb(verbs, 'view')) {
        navigation.navigate('ClientDetail', {
          from: 'ClientList',
          client,
          timestamp: new Date().toISOString(),
        });
      } else showToast({ message: t('Without permission') });
    },
    editClient: ({ id, comp_name }: ClientListRecord) =>
      openClientPage('NativeClientDetail', 'editClientAction', { clientID: id, clientName: comp_name }),
    deleteClientItem,
    resetActiveSwipe: () => swipe.current?.close(),
    hasEditPermission,
    hasDeletePermission,
    openClientCategory: configuration.multi_client === '1',
    searchValue: searchTerm,
  };

  return (
    <View style={styles.screen}>
      <ClientSearchBar
        isFiltered={hasActiveFilters(filters)}
        searchTerm={searchTerm}
        onSearch={term => setFilters(current => ({ ...current, process_name_complex: term }))}
        onReset={() => {
          setFilters(defaultClientListFilters);
          drawer.current?.handleReset();
        }}
        onFilter={() => {
          Keyboard.dismiss();
          runAfterStableLayout(() => setDrawerOpen(true));
        }}
      />
      <ClientListRowContext value={rowContext}>
        <ListSwipeAction ref={swipe} enabled={hasEditPermission || hasDeletePermission}>
          <FlashList
            ref={listView}
            data={clients}
            keyExtractor={client => String(client.id)}
            renderItem={({ item }) => <ClientListRow client={item} />}
            keyboardShouldPersistTaps="handled"
            onScrollBeginDrag={rowContext.resetActiveSwipe}
            onEndReachedThreshold={0.2}
            onEndReached={() => {
              if (clients.length > 0 && !isRefreshing) void list.currentChangehandle();
            }}
            refreshControl={
              <RefreshControl
                refreshing={isRefreshing}
                onRefresh={refresh}
                colors={[normalColors.themePrimary]}
                title={t(isRefreshing ? 'Refreshing' : 'pull-to-refresh')}
              />
            }
            ListEmptyComponent={
              isRefreshing ? null : (
                <EmptyClientList isBusy={isLoading || !hasSearched} hasFailed={netError} onRetry={refresh} />
              )
            }
            ListFooterComponent={
              clients.length > 0 ? <ClientListFooter isLoading={isLoading} isComplete={isComplete} /> : null
            }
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

function AddClientButton() {
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('new_customer')}
      hitSlop={10}
      onPress={() => openClientPage('NativeClientList', 'newClientAction')}
    >
      <PlusIcon />
    </Pressable>
  );
}

interface EmptyProps {
  isBusy: boolean;
  hasFailed: boolean;
  onRetry: () => void;
}

function EmptyClientList({ isBusy, hasFailed, onRetry }: EmptyProps) {
  const t = useTranslate();
  if (isBusy && !hasFailed) {
    return <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.spinner} />;
  }
  return (
    <Pressable accessibilityRole="button" onPress={onRetry}>
      <EmptyFill
        image={hasFailed ? networkPicture : noDataPicture}
        text={t(hasFailed ? 'network_error_click_retry' : 'no_customer_data')}
      />
    </Pressable>
  );
}

function ClientListFooter({ isLoading, isComplete }: { isLoading: boolean; isComplete: boolean }) {
  const t = useTranslate();
  if (!isLoading && !isComplete) return null;
  return (
    <View style={styles.footer}>
      {isLoading && <ActivityIndicator size="small" color={normalColors.themePrimary} />}
      <Text style={styles.footerText}>{isLoading ? `${t('Loading more')}...` : t('no_more_items')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  spinner: { marginTop: 120 },
  footer: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', gap: 8, padding: 16 },
  footerText: { fontSize: 13, color: normalColors.grayText },
});
